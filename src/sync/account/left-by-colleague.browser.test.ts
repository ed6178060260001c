import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { ChangeRecord } from '../../domain/commands/change-records';
import { sampleSaleLine } from '../../domain/commands/sample-records';
import { posDatabase } from '../../store/database';
import { signInOnDevice, storedMutation, testId, testSession, testStore } from '../../store/test-device';
import { discardFailedMutation } from '../exchange/recovery';
import { runSync } from '../exchange/run-sync';
import { sendColleaguesMutation, UnsentChangesOfOthersError } from '../queue/mutation-accounts';
import { loadAuthSession } from '../queue/sync-state';
import { authorizedRequest } from '../server/authorized-request';
import { loadUnresolvedMutationsForDisplay } from '../status/unresolved-mutations';
import { answerRequests, type SentRequest } from '../test-network';
import { pullPage, pushesIn, upsert } from '../test-server';
import { loginWithPassword, logoutAndClearLocalData } from './accounts';

const seller = testSession({ role: 'seller' });
const otherSeller = testSession({ id: testId(40), membershipId: testId(41), role: 'seller' });
const owner = testSession({ id: testId(50), membershipId: testId(51), role: 'owner' });
const stranger = testSession({ id: testId(60), businessId: testId(61), role: 'owner' });
const changeId = testId(10);
const profile = { membershipId: testId(5), userId: seller.user.id, displayName: 'Дилноза', updatedAt: 1 };
let generation: string;
let epoch: string;
/** What the server has besides its store. */
let arrived: ChangeRecord[];

function signIn(session: typeof seller): Promise<SentRequest[]> {
  const { businessId } = session.user;
  const answers: Record<string, (request: SentRequest) => object> = {
    '/api/auth/login': () => session,
    '/api/auth/logout': () => ({}),
    '/api/sync/pull': () =>
      pullPage({
        changes: [upsert('stores', testStore({ businessId: String(businessId) })), ...arrived],
        businessGeneration: generation,
        databaseEpoch: epoch,
      }),
    '/api/sync/push': () => ({
      results: [{ commandId: changeId, status: 'applied', errorCode: null, errorMessage: null }],
      latestCursor: 9,
    }),
    '/api/business/staff-profiles': () => ({ businessId, profiles: [profile] }),
  };
  const sent = answerRequests((request) => Response.json(answers[request.path]?.(request) ?? {}));
  return loginWithPassword('name@example.com', 'тайна').then(() => sent);
}

const stored = () => posDatabase.syncMutations.get(changeId);

/** The seller's session ended before his change was sent. */
beforeEach(async () => {
  generation = testId(70);
  epoch = testId(72);
  arrived = [];
  await signInOnDevice(seller);
  await posDatabase.syncMutations.put(storedMutation({}, { id: changeId }));
  answerRequests(() => Response.json({ code: 'auth-session-invalid' }, { status: 401 }));
  await authorizedRequest('/api/business/users').catch(() => undefined);
});
afterEach(() => {
  vi.restoreAllMocks();
  localStorage.clear();
});

test.each([
  ['a colleague learns whose they are', otherSeller, [seller.user.id], ['Дилноза']],
  ['somebody of another business learns nothing of them', stranger, [], []],
])('unsent changes keep others out, and %s', async (_, session, colleagueIds, colleagueNames) => {
  const refusal = await signIn(session).catch((error: unknown) => error);
  expect(refusal).toBeInstanceOf(UnsentChangesOfOthersError);
  expect(refusal).toMatchObject({ colleagueIds, colleagueNames });
  expect(await loadAuthSession()).toBeNull();
  expect(await stored()).toMatchObject({ status: 'auth_blocked' });
});

test('an owner signs in over them and decides: what he sends is the same command', async () => {
  const before = await stored();
  const sent = await signIn(owner);
  await runSync({ resetRetryTimers: true });
  expect(pushesIn(sent)).toEqual([]);
  expect(await loadUnresolvedMutationsForDisplay(false)).toMatchObject([
    { status: 'conflict', authorName: 'Дилноза' },
  ]);

  await sendColleaguesMutation(changeId);
  const push = sent.find(({ path }) => path === '/api/sync/push');
  expect(push?.body).toEqual({ commands: [before?.command] });
  expect(push?.headers.get('X-Quillet-Membership-Id')).toBe(owner.user.membershipId);
  expect(await stored()).toMatchObject({ status: 'confirmed' });
  await logoutAndClearLocalData();
});

test('what the owner gives up is never sent, and frees the phone', async () => {
  const sent = await signIn(owner);
  await discardFailedMutation(changeId);
  await logoutAndClearLocalData();
  expect(pushesIn(sent)).toEqual([]);
});

test('a seller who comes back first sends them himself', async () => {
  await signIn(owner);
  await posDatabase.authSession.clear();
  expect(pushesIn(await signIn(seller))).toEqual([[changeId]]);
});

test('what only lacked its answer is in the books, and no owner is asked about it', async () => {
  const line = sampleSaleLine();
  await posDatabase.syncMutations.update(changeId, { lastAttemptAt: 1 });
  await posDatabase.localPendingChanges.put({
    id: `${changeId}:1`,
    mutationId: changeId,
    table: 'saleLines',
    recordId: line.id,
    operation: 'upsert',
    payload: line,
    changeIndex: 1,
    createdAt: 1,
  });
  arrived = [upsert('saleLines', line)];
  await signIn(owner);
  expect(await stored()).toMatchObject({ status: 'confirmed' });
});

test("when the server's data are replaced meanwhile, a colleague's changes stop as one's own do", async () => {
  await signIn(owner);
  generation = testId(71);
  await runSync();
  expect(await stored()).toMatchObject({ lastErrorCode: 'sync-generation-changed', userId: seller.user.id });
});

test('after a restore of the database an owner sends again what a colleague had sent from this phone', async () => {
  await posDatabase.syncMutations.update(changeId, { status: 'confirmed' });
  const sent = await signIn(owner);
  expect(pushesIn(sent)).toEqual([]);
  epoch = testId(73);
  await runSync();
  expect(pushesIn(sent)).toEqual([[changeId]]);
  expect(await stored()).toMatchObject({ status: 'confirmed' });
});
