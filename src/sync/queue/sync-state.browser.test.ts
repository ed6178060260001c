import { beforeEach, expect, test } from 'vitest';
import { posDatabase } from '../../store/database';
import { clearDevice, testId, testSession } from '../../store/test-device';
import {
  assertSessionTokenUnchanged,
  isLocalDataOwnedBy,
  loadOrCreateSyncState,
  loadSessionExpecting,
  requireUnchangedSession,
  SessionChangedError,
  updateSyncState,
} from './sync-state';

beforeEach(clearDevice);

test('a device draws its id once, even when two callers ask at the same time', async () => {
  const [first, second] = await Promise.all([loadOrCreateSyncState(), loadOrCreateSyncState()]);
  expect(second.deviceId).toBe(first.deviceId);
  await updateSyncState({ lastCursor: 7 });
  expect(await loadOrCreateSyncState()).toEqual({ ...first, lastCursor: 7 });
  expect(first.cacheShapeVersion).toBe(7);
});

test('a state that starts with an update has no caches yet, and a wrong one is not stored', async () => {
  await expect(updateSyncState({ lastCursor: -1 })).rejects.toThrow();
  expect(await posDatabase.syncState.count()).toBe(0);
  await updateSyncState({ status: 'offline' });
  expect(await loadOrCreateSyncState()).toMatchObject({ cacheShapeVersion: 0, lastCursor: 0 });
});

test.each([
  { stored: 'a renewed token', session: { ...testSession(), token: 'new' }, sameIdentity: true },
  { stored: 'another role', session: testSession({ role: 'seller' }), sameIdentity: false },
  { stored: 'another business', session: testSession({ businessId: testId(99) }), sameIdentity: false },
])('an operation notices $stored', async ({ session, sameIdentity }) => {
  await posDatabase.authSession.put(session);
  const started = testSession();
  await expect(assertSessionTokenUnchanged(started)).rejects.toThrow(SessionChangedError);
  if (sameIdentity) expect(await requireUnchangedSession(started)).toEqual(session);
  else await expect(loadSessionExpecting(started)).rejects.toThrow(SessionChangedError);
});

test('an absent business is no business', async () => {
  await posDatabase.authSession.put(testSession({ businessId: null }));
  await expect(assertSessionTokenUnchanged(testSession({ businessId: undefined }))).resolves.toBeUndefined();
});

test('data of the same user in another business are not his here', async () => {
  const owner = { id: 'owner', userId: testId(4), snapshotCursor: 0, updatedAt: 1 } as const;
  await posDatabase.localDataOwners.put({ ...owner, businessId: testId(99) });
  expect(await isLocalDataOwnedBy(testSession())).toBe(false);
  expect(await isLocalDataOwnedBy(testSession({ businessId: testId(99) }))).toBe(true);
});
