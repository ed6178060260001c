import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { posDatabase } from '../../store/database';
import {
  signInOnDevice,
  testBusinessId,
  testId,
  testNow,
  testSession,
  testStoreId,
} from '../../store/test-device';
import { answerRequests } from '../test-network';
import {
  createSeller,
  deactivateSeller,
  moveSellerToStore,
  refreshStaffProfiles,
  renameStaffMember,
} from './admin-calls';

const profile = { membershipId: testId(5), userId: testId(4), displayName: 'Дилноза', updatedAt: testNow };
const former = { ...profile, membershipId: testId(50), displayName: 'Акмал' };

function storedNames(): Promise<string[]> {
  return posDatabase.businessStaffProfiles
    .toArray()
    .then((profiles) => profiles.map(({ displayName }) => displayName));
}

beforeEach(async () => {
  await signInOnDevice();
  await posDatabase.businessStaffProfiles.put(former);
});
afterEach(() => vi.restoreAllMocks());

test.each([
  { profiles: [profile], names: ['Дилноза'] },
  { profiles: [], names: [] },
])('the names of the staff are those that the server has now: $names', async ({ profiles, names }) => {
  answerRequests(() => Response.json({ businessId: testBusinessId, profiles }));
  expect(await refreshStaffProfiles()).toEqual(profiles);
  expect(await storedNames()).toEqual(names);
});

test('names of another business are not taken', async () => {
  answerRequests(() => Response.json({ businessId: testId(99), profiles: [profile] }));
  await expect(refreshStaffProfiles()).rejects.toThrow('Сервер вернул имена сотрудников другого бизнеса.');
  expect(await storedNames()).toEqual(['Акмал']);
});

test('an account without a business has no staff to ask for', async () => {
  const sent = answerRequests(() => Response.json(null));
  await posDatabase.authSession.put(testSession({ businessId: null }));
  expect(await refreshStaffProfiles()).toEqual([]);
  expect(sent).toEqual([]);
});

test('a new seller and a new name show at once', async () => {
  const seller = {
    ...profile,
    membershipId: testId(51),
    username: 'malika',
    displayName: 'Малика',
    email: 'malika@example.com',
    role: 'seller',
    isActive: true,
    createdAt: testNow,
  };
  const sent = answerRequests(({ method }) =>
    Response.json(
      method === 'POST' ? { user: seller } : { profile: { ...former, displayName: 'Акмал-ака' } },
    ),
  );
  await createSeller('Малика', 'malika@example.com', 'тайна', testStoreId);
  await renameStaffMember(former.membershipId, 'Акмал-ака');
  expect(await storedNames()).toEqual(['Акмал-ака', 'Малика']);
  expect(sent[0]?.body).toEqual({
    displayName: 'Малика',
    email: 'malika@example.com',
    password: 'тайна',
    storeId: testStoreId,
  });
});

test('an id cannot change where a call goes', async () => {
  const sent = answerRequests(() => new Response(null, { status: 204 }));
  await deactivateSeller('a/../b c');
  expect(sent).toMatchObject([{ method: 'POST', path: '/api/business/users/a%2F..%2Fb%20c/deactivate' }]);
});

test.each([
  [{ message: 'Магазин закрыт.' }, 'Магазин закрыт.'],
  [{}, 'Не удалось переместить продавца.'],
])('a refused call fails with the reason of the server, if it gives one', async (body, message) => {
  answerRequests(() => Response.json(body, { status: 409 }));
  await expect(moveSellerToStore(testId(5), testStoreId)).rejects.toThrow(message);
});
