import { type SyncState, syncStateSchema } from '../../domain/commands/sync-records';
import { currentCacheShapeVersion } from '../../domain/commands/wire';
import { generateUuid } from '../../domain/records/ids';
import type { AuthSession, LocalDataOwner } from '../../domain/records/session';
import { businessDataTables } from '../../store/change-writer';
import { posDatabase } from '../../store/database';

/** Nobody is signed in, or no longer. */
export class NotSignedInError extends Error {
  constructor(message = 'Сначала войдите в систему.') {
    super(message);
  }
}

/** The stored session is not the one that the operation started with. */
export class SessionChangedError extends Error {
  constructor() {
    super('Сессия была изменена в другой вкладке. Повторите действие.');
  }
}

export const sessionExpiredSyncMessage = 'Сессия истекла. Войдите снова, чтобы продолжить синхронизацию.';

export async function readSyncState(): Promise<SyncState | null> {
  return (await posDatabase.syncState.get('sync')) ?? null;
}

/** Nothing has been loaded since the phone was new, or since its data had to go. */
export function awaitsFirstData(state: SyncState | null | undefined): boolean {
  return state?.lastSyncAt === null;
}

export async function loadOrCreateSyncState(): Promise<SyncState> {
  const stored = await readSyncState();
  if (stored) return stored;
  return posDatabase.transaction('rw', posDatabase.syncState, async () => {
    // Another window may have drawn the device's id in the meantime.
    const current = await readSyncState();
    if (current) return current;
    const created = syncStateSchema.parse({ ...newSyncState(), cacheShapeVersion: currentCacheShapeVersion });
    await posDatabase.syncState.put(created);
    return created;
  });
}

/** A record that first appears here says nothing of its caches' shape, so the next run loads them in full. */
export async function updateSyncState(fields: Partial<Omit<SyncState, 'id'>>): Promise<void> {
  await posDatabase.transaction('rw', posDatabase.syncState, async () => {
    const stored = (await readSyncState()) ?? newSyncState();
    await posDatabase.syncState.put(syncStateSchema.parse({ ...stored, ...fields }));
  });
}

/** After a sign-out in another window the tables are empty, and a cursor of before would be wrong. */
export async function updateSyncStateOf(
  session: AuthSession,
  fields: Partial<Omit<SyncState, 'id'>>,
): Promise<void> {
  await posDatabase.transaction('rw', posDatabase.authSession, posDatabase.syncState, async () => {
    await assertSessionIdentity(session);
    await updateSyncState(fields);
  });
}

function newSyncState() {
  return {
    id: 'sync',
    deviceId: generateUuid(),
    lastCursor: 0,
    lastSyncAt: null,
    status: 'idle',
    errorMessage: null,
  } as const;
}

export function hasGenerationBinding(
  state: SyncState,
): state is SyncState & { businessGeneration: string; databaseEpoch: string } {
  return Boolean(state.businessGeneration && state.databaseEpoch);
}

export async function isLocalDataOwnedBy(session: AuthSession): Promise<boolean> {
  return isOwnedBy(session, await loadLocalDataOwner());
}

export function isOwnedBy({ user }: AuthSession, owner: LocalDataOwner | undefined): boolean {
  return isOwner(owner, user.id, user.businessId ?? null);
}

export async function isLocalDataOwner(userId: string, businessId: string | null): Promise<boolean> {
  return isOwner(await loadLocalDataOwner(), userId, businessId);
}

export function loadLocalDataOwner(): Promise<LocalDataOwner | undefined> {
  return posDatabase.localDataOwners.get('owner');
}

function isOwner(owner: LocalDataOwner | undefined, userId: string, businessId: string | null): boolean {
  return owner?.userId === userId && owner.businessId === businessId;
}

/** Runs inside the caller's transaction, which names these tables. */
export async function clearBusinessTables(): Promise<void> {
  for (const table of businessDataTables) await table.clear();
}

export async function loadAuthSession(): Promise<AuthSession | null> {
  return (await posDatabase.authSession.get('session')) ?? null;
}

export async function deleteAuthSession(): Promise<void> {
  await posDatabase.authSession.delete('session');
}

/** The same person with the same rights in the same business, whatever the tokens. */
export function isSameSessionIdentity(left: AuthSession, right: AuthSession): boolean {
  return (
    left.user.id === right.user.id &&
    (left.user.businessId ?? null) === (right.user.businessId ?? null) &&
    (left.user.membershipId ?? null) === (right.user.membershipId ?? null) &&
    left.user.role === right.user.role
  );
}

export function isSameSessionToken(left: AuthSession, right: AuthSession): boolean {
  return (
    left.token === right.token &&
    (left.refreshToken ?? null) === (right.refreshToken ?? null) &&
    left.issuedAt === right.issuedAt
  );
}

export async function loadSessionExpecting(expected?: AuthSession): Promise<AuthSession | null> {
  const stored = await loadAuthSession();
  if (stored && expected && !isSameSessionIdentity(stored, expected)) throw new SessionChangedError();
  return stored;
}

export async function requireUnchangedSession(session: AuthSession): Promise<AuthSession> {
  const stored = await loadSessionExpecting(session);
  if (!stored) throw new SessionChangedError();
  return stored;
}

/** `requireUnchangedSession` for writers that only want the refusal, inside their transaction. */
export async function assertSessionIdentity(session: AuthSession): Promise<void> {
  await requireUnchangedSession(session);
}

export async function assertSessionTokenUnchanged(session: AuthSession): Promise<void> {
  const stored = await requireUnchangedSession(session);
  if (!isSameSessionToken(stored, session)) throw new SessionChangedError();
}
