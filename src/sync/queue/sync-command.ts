import {
  type CommandPayloadInput,
  type CommandType,
  type TypedCommandPayload,
  typedCommandPayloadSchema,
} from '../../domain/commands/command-payloads';
import { hashCommandPayload } from '../../domain/commands/payload-hash';
import type { SyncCommand } from '../../domain/commands/wire';
import type { UserRole } from '../../domain/records/app-settings';
import { generateUuid } from '../../domain/records/ids';
import type { AuthSession } from '../../domain/records/session';
import { posDatabase } from '../../store/database';
import { saveResolvedStoreContext } from '../../store/store-context';
import { refuseWithoutStore } from './missing-store';
import { newestUnresolvedTime } from './mutation-store';
import { enqueueSyncCommand, type SyncEnqueueRequest } from './queue';
import { stampStoreIdInCommandPayload, storeScopedCommandTypes } from './store-stamp';
import { loadAuthSession, loadOrCreateSyncState, NotSignedInError } from './sync-state';

/** What a mutator describes. Members that the payload's schema fills may be left out. */
export type CommandRequest = {
  [Type in CommandType]: { type: Type; payload: CommandPayloadInput<Type>; baseUpdatedAt?: number | null };
}[CommandType];

/** Mutators read the session when they start and hand it on as `expectedSession`. */
export async function requireAuthSession(): Promise<AuthSession> {
  const session = await loadAuthSession();
  if (!session) throw new NotSignedInError();
  return session;
}

/** Returns what `applyLocal` returned. */
export function submitSyncCommand<Result = void>(
  submission: SyncEnqueueRequest<Result>,
): Promise<Result | undefined> {
  return enqueueSyncCommand(submission);
}

/** The device that a command comes from, and the store at work there. */
export interface CommandOrigin {
  deviceId: string;
  /** Undefined when nobody is signed in, null while he has no store. */
  storeId?: string | null;
  role?: UserRole;
}

export async function loadCommandOrigin(): Promise<CommandOrigin> {
  const [{ deviceId }, session] = await Promise.all([loadOrCreateSyncState(), loadAuthSession()]);
  if (!session) return { deviceId };
  const context = await saveResolvedStoreContext(session, deviceId);
  return { deviceId, storeId: context?.storeId ?? null, role: session.user.role };
}

/**
 * Wraps a change into the envelope that travels to the server. The payload is brought into its final form
 * before it is hashed, so that the stored, the pushed and the hashed payload are one.
 */
export async function buildSyncCommand(
  request: CommandRequest,
  knownOrigin?: CommandOrigin,
): Promise<SyncCommand> {
  const [origin, createdAt, storedDraft] = await Promise.all([
    knownOrigin ?? loadCommandOrigin(),
    nextCommandTimestamp(),
    loadStoredDraft(request),
  ]);
  const stamped = await stampCurrentStoreInCommand(request, origin);
  assertDraftStoreUnchanged(stamped, storedDraft);

  const content: TypedCommandPayload = typedCommandPayloadSchema.parse(stamped);
  const baseUpdatedAt = request.baseUpdatedAt ?? null;
  const payloadHash = hashCommandPayload({ ...content, baseUpdatedAt });
  const { deviceId } = origin;
  return { commandId: generateUuid(), deviceId, createdAt, baseUpdatedAt, payloadHash, ...content };
}

let lastCommandTimestamp = 0;

/**
 * Commands go out in the order of their times. So a time never lies before that of a waiting command, even
 * when the phone's clock was set back or forgot itself while the app was closed.
 */
export async function nextCommandTimestamp(): Promise<number> {
  const newestWaiting = await newestUnresolvedTime();
  lastCommandTimestamp = Math.max(Date.now(), lastCommandTimestamp + 1, newestWaiting + 1);
  return lastCommandTimestamp;
}

async function stampCurrentStoreInCommand(
  request: CommandRequest,
  { storeId, role }: CommandOrigin,
): Promise<CommandRequest> {
  if (!storeScopedCommandTypes.has(request.type) || storeId === undefined) return request;
  if (!storeId) {
    return refuseWithoutStore(
      role,
      new Error(
        'Для операции нужно выбрать магазин. Обновите данные и выберите текущий магазин перед продолжением.',
      ),
    );
  }
  return stampStoreIdInCommandPayload(request, storeId);
}

interface DraftStore {
  id: string;
  storeId?: string | null;
}

/** The cart or the transfer list that a command takes along. */
function draftOf(
  request: CommandRequest,
): { table: 'saleDrafts' | 'transferDrafts'; draft: DraftStore } | null {
  switch (request.type) {
    case 'draft.upsert':
      return { table: 'saleDrafts', draft: request.payload.draft };
    case 'sale.finalize':
      return { table: 'saleDrafts', draft: request.payload.finalizedDraft };
    case 'sale.replace':
      return { table: 'saleDrafts', draft: request.payload.replacementRecords.finalizedDraft };
    case 'transferDraft.upsert':
    case 'transferDraft.execute':
      return { table: 'transferDrafts', draft: request.payload.draft };
    default:
      return null;
  }
}

async function loadStoredDraft(request: CommandRequest): Promise<DraftStore | undefined> {
  const taken = draftOf(request);
  return taken ? posDatabase.table<DraftStore, string>(taken.table).get(taken.draft.id) : undefined;
}

/** A draft begun in one store must not be sold or moved in another one. */
function assertDraftStoreUnchanged(request: CommandRequest, stored: DraftStore | undefined): void {
  const taken = draftOf(request);
  if (!taken || !stored) return;
  // Transfer lists from before there were stores take the store in which they are next saved.
  const isFree = taken.table === 'transferDrafts' && !stored.storeId;
  if (isFree || (stored.storeId ?? null) === (taken.draft.storeId ?? null)) return;
  throw new Error('Черновик уже относится к другому магазину. Создайте новый черновик в выбранном магазине.');
}
