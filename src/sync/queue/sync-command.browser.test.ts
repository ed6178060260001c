import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { transferDraftSchema } from '../../domain/records/transfer-drafts';
import type { UiLocale } from '../../domain/text/translate';
import { localizedValidationMessage } from '../../domain/text/validation-texts';
import { posDatabase } from '../../store/database';
import {
  clearDevice,
  signInOnDevice,
  storedMutation,
  testId,
  testNow,
  testSession,
  testStoreId,
} from '../../store/test-device';
import { buildSyncCommand } from './sync-command';
import { updateSyncState } from './sync-state';

const expense = {
  id: testId(10),
  categoryId: null,
  categoryLabel: 'Чай',
  amount: 20_000,
  dayKey: '2026-12-22',
  note: null,
  createdAt: testNow,
};
const deleteExpense = { type: 'expense.delete', payload: { expenseId: testId(10) } } as const;

beforeEach(async () => {
  vi.useFakeTimers({ toFake: ['Date'], now: testNow });
  await signInOnDevice();
});
afterEach(() => vi.useRealTimers());

test('the hash covers the payload as it is stored and sent', async () => {
  const locationId = '11111111-1111-4111-8111-111111111111';
  const command = await buildSyncCommand({
    type: 'location.delete',
    payload: { locationId, deletedAt: 1_736_000_000_000 },
  });
  expect(command.payload).toEqual({ locationId, mapLevelIds: [], deletedAt: 1_736_000_000_000 });
  expect(command.payloadHash).toBe('57e5fb43f5220d3b');
});

test('a command is younger than every waiting one, even when the clock forgot itself', async () => {
  const threeHoursAhead = testNow + 3 * 3_600_000;
  await posDatabase.syncMutations.bulkPut([
    storedMutation({}, { id: testId(20), createdAt: threeHoursAhead }),
    storedMutation({}, { id: testId(21), createdAt: threeHoursAhead + 500, status: 'confirmed' }),
  ]);
  expect((await buildSyncCommand(deleteExpense)).createdAt).toBe(threeHoursAhead + 1);

  await posDatabase.syncMutations.clear();
  vi.setSystemTime(testNow - 60_000);
  const together = await Promise.all([buildSyncCommand(deleteExpense), buildSyncCommand(deleteExpense)]);
  expect(together.map(({ createdAt }) => createdAt).sort()).toEqual([
    threeHoursAhead + 2,
    threeHoursAhead + 3,
  ]);
});

test('what is entered after a refusal has shown is younger than that, although the clock was put back', async () => {
  const shownAt = testNow + 9 * 3_600_000;
  const refusal = {
    createdAt: shownAt - 60_000,
    status: 'rejected',
    authoritativeRefreshAt: shownAt,
  } as const;
  await posDatabase.syncMutations.put(storedMutation({}, { id: testId(20), ...refusal }));
  expect((await buildSyncCommand(deleteExpense)).createdAt).toBe(shownAt + 1);
});

test('records of a store-scoped command get the current store unless they name one', async () => {
  const create = (storeId?: string) =>
    buildSyncCommand({ type: 'expense.create', payload: { expense: { ...expense, storeId } } });
  expect((await create()).payload).toMatchObject({ expense: { storeId: testStoreId } });
  expect((await create(testId(77))).payload).toMatchObject({ expense: { storeId: testId(77) } });
});

test('without a store only commands that need none are built', async () => {
  await posDatabase.stores.clear();
  await expect(buildSyncCommand({ type: 'expense.create', payload: { expense } })).rejects.toThrow(
    'Для операции нужно выбрать магазин.',
  );
  await expect(buildSyncCommand(deleteExpense)).resolves.toMatchObject({ baseUpdatedAt: null });
});

test('a seller without a store is sent to the owner, who alone can give him one, but not while his data load', async () => {
  await signInOnDevice(testSession({ role: 'seller' }));
  const refusalIn = async (locale: UiLocale) => {
    const refusal = await buildSyncCommand({ type: 'expense.create', payload: { expense } }).catch(
      (error) => error,
    );
    return localizedValidationMessage(refusal, locale, '');
  };
  expect(await refusalIn('ru')).toMatch(/^Вам не назначен магазин/);
  expect(await refusalIn('uz-Latn')).toMatch(/^Doʻkon biriktirilmagan/);
  await updateSyncState({ lastSyncAt: null });
  expect(await refusalIn('ru')).toMatch(/^Данные магазина ещё загружаются/);
  expect(await refusalIn('uz-Latn')).toMatch(/hali yuklanmoqda/);
});

test('in the demo nobody is signed in and nothing is stamped', async () => {
  await clearDevice();
  const { payload } = await buildSyncCommand({ type: 'expense.create', payload: { expense } });
  expect(payload).toMatchObject({ expense: { storeId: null } });
});

test('a transfer list of another store is refused, one from before there were stores is taken over', async () => {
  const draft = {
    id: testId(30),
    title: 'Утро',
    note: null,
    status: 'draft' as const,
    lines: [],
    createdAt: testNow,
    updatedAt: testNow,
  };
  const save = () => buildSyncCommand({ type: 'transferDraft.upsert', payload: { draft } });
  await posDatabase.transferDrafts.put(transferDraftSchema.parse({ ...draft, storeId: testId(77) }));
  await expect(save()).rejects.toThrow('Черновик уже относится к другому магазину.');
  await posDatabase.transferDrafts.put(transferDraftSchema.parse(draft));
  await expect(save()).resolves.toMatchObject({ payload: { draft: { storeId: testStoreId } } });
});
