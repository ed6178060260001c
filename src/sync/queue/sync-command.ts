import {
  type CommandPayloadInput,
  type CommandType,
  type TypedCommandPayload,
  typedCommandPayloadSchema,
} from '../../domain/commands/command-payloads';
import { hashCommandPayload } from '../../domain/commands/payload-hash';
import type { SyncCommand } from '../../domain/commands/wire';
import { generateUuid } from '../../domain/records/ids';
import type { AuthSession } from '../../domain/records/session';
import { posDatabase } from '../../store/database';
import { saveResolvedStoreContext } from '../../store/store-context';
import { newestUnresolvedCreationTime } from './mutation-store';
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

/**
 * Wraps a change into the envelope that travels to the server. The payload is brought into its final form
 * before it is hashed, so that the stored, the pushed and the hashed payload are one.
 */
export async function buildSyncCommand(request: CommandRequest): Promise<SyncCommand> {
  const [{ deviceId }, createdAt] = await Promise.all([loadOrCreateSyncState(), nextCommandTimestamp()]);
  const stamped = await stampCurrentStoreInCommand(request, deviceId);
  await assertDraftStoreUnchanged(stamped);

  const content: TypedCommandPayload = typedCommandPayloadSchema.parse(stamped);
  const baseUpdatedAt = request.baseUpdatedAt ?? null;
  const payloadHash = hashCommandPayload({ ...content, baseUpdatedAt });
  return { commandId: generateUuid(), deviceId, createdAt, baseUpdatedAt, payloadHash, ...content };
}

let lastCommandTimestamp = 0;

/**
 * Commands go out in the order of their times. So a time never lies before that of a waiting command, even
 * when the phone's clock was set back or forgot itself while the app was closed.
 */
export async function nextCommandTimestamp(): Promise<number> {
  const newestWaiting = await newestUnresolvedCreationTime();
  lastCommandTimestamp = Math.max(Date.now(), lastCommandTimestamp + 1, newestWaiting + 1);
  return lastCommandTimestamp;
}

async function stampCurrentStoreInCommand(
  request: CommandRequest,
  deviceId: string,
): Promise<CommandRequest> {
  if (!storeScopedCommandTypes.has(request.type)) return request;
  const session = await loadAuthSession();
  if (!session) return request;
  const context = await saveResolvedStoreContext(session, deviceId);
  if (!context?.storeId) {
    throw new Error(
      'Для операции нужно выбрать магазин. Обновите данные и выберите текущий магазин перед продолжением.',
    );
  }
  return stampStoreIdInCommandPayload(request, context.storeId);
}

interface DraftStore {
  id: string;
  storeId?: string | null;
}

/** A draft begun in one store must not be sold or moved in another one. */
async function assertDraftStoreUnchanged(request: CommandRequest): Promise<void> {
  switch (request.type) {
    case 'draft.upsert':
      return assertSaleDraftStore(request.payload.draft);
    case 'sale.finalize':
      return assertSaleDraftStore(request.payload.finalizedDraft);
    case 'sale.replace':
      return assertSaleDraftStore(request.payload.replacementRecords.finalizedDraft);
    case 'transferDraft.upsert':
    case 'transferDraft.execute':
      return assertTransferDraftStore(request.payload.draft);
  }
}

async function assertSaleDraftStore(draft: DraftStore): Promise<void> {
  const stored = await posDatabase.saleDrafts.get(draft.id);
  if (stored && (stored.storeId ?? null) !== (draft.storeId ?? null)) throw draftOfAnotherStore();
}

/** Transfer lists from before there were stores take the store in which they are next saved. */
async function assertTransferDraftStore(draft: DraftStore): Promise<void> {
  const stored = await posDatabase.transferDrafts.get(draft.id);
  if (stored?.storeId && stored.storeId !== draft.storeId) throw draftOfAnotherStore();
}

function draftOfAnotherStore(): Error {
  return new Error(
    'Черновик уже относится к другому магазину. Создайте новый черновик в выбранном магазине.',
  );
}
