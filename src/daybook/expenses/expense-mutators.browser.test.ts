import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest';
import type { ExpenseCategory } from '../../domain/records/expenses';
import { posDatabase } from '../../store/database';
import { loadLocalActiveExpenses, loadLocalExpenseCategories } from '../../store/table-readers';
import { signInOnDevice, testId, testNow, testSession, testStoreId } from '../../store/test-device';
import { closeDevice, type DeviceMode, openDevice } from '../../sync/test-modes';
import {
  createExpense,
  createExpenseCategory,
  deactivateExpenseCategory,
  deleteExpense,
  renameExpenseCategory,
} from './expense-mutators';

const { expenses, expenseCategories, syncMutations } = posDatabase;
const tea = { categoryId: null, categoryLabel: 'Чай', amount: 20_000, note: null };

/** The only category, as the screens read it. */
async function onlyCategory(): Promise<ExpenseCategory> {
  const [category, ...others] = await loadLocalExpenseCategories();
  expect(others).toEqual([]);
  return category!;
}

async function openBook(mode: DeviceMode): Promise<void> {
  await openDevice(mode);
  // Already the 23rd in Tashkent.
  vi.setSystemTime(Date.UTC(2026, 11, 22, 20));
}
afterEach(closeDevice);

describe.each(['demo', 'owner'] as const)('two windows (%s)', (mode) => {
  beforeEach(() => openBook(mode));

  test('number their new categories one after another', async () => {
    await Promise.all([createExpenseCategory('Такси'), createExpenseCategory('Чай')]);
    await createExpenseCategory('Аренда');
    const categories = await loadLocalExpenseCategories();
    expect(categories.map(({ sortOrder }) => sortOrder).sort()).toEqual([0, 1, 2]);
  });

  test('a category that one has deleted does not come back from the other', async () => {
    await createExpenseCategory('Такси');
    const shown = await onlyCategory();
    await deactivateExpenseCategory(shown);
    const deleted = await onlyCategory();
    vi.setSystemTime(Date.now() + 1_000);

    await expect(renameExpenseCategory(shown, 'Доставка')).rejects.toThrow(
      'Удаленную категорию нельзя редактировать.',
    );
    await deactivateExpenseCategory(shown);
    expect(deleted).toMatchObject({ label: 'Такси', isActive: false });
    expect(await onlyCategory()).toEqual(deleted);
  });

  test('a new name that one gives is not lost when the other deletes', async () => {
    await createExpenseCategory('Такси');
    const shown = await onlyCategory();
    await renameExpenseCategory(shown, 'Доставка');
    await deactivateExpenseCategory(shown);
    expect(await onlyCategory()).toMatchObject({ label: 'Доставка', isActive: false });
  });
});

describe('in the demo', () => {
  beforeEach(() => openBook('demo'));

  test('categories are numbered on, also past deleted ones, and their names are cleaned', async () => {
    const firstId = await createExpenseCategory('  Аренда \n  склада ');
    const first = await onlyCategory();
    expect(first).toMatchObject({ id: firstId, label: 'Аренда склада', sortOrder: 0, isActive: true });

    await deactivateExpenseCategory(first);
    await createExpenseCategory('Такси');
    expect(await expenseCategories.orderBy('sortOrder').toArray()).toMatchObject([
      { isActive: false, sortOrder: 0 },
      { label: 'Такси', sortOrder: 1 },
    ]);
    await expect(createExpenseCategory('  ')).rejects.toThrow();
    await expect(renameExpenseCategory({ ...first, isActive: false }, 'Офис')).rejects.toThrow(
      'Удаленную категорию нельзя редактировать.',
    );
    expect(await expenseCategories.count()).toBe(2);
  });

  test('an expense counts for the day given, else for today in Tashkent', async () => {
    await createExpense(tea);
    await createExpense({ ...tea, dayKey: '2026-12-01' });
    expect((await expenses.toArray()).map(({ dayKey }) => dayKey).sort()).toEqual([
      '2026-12-01',
      '2026-12-23',
    ]);
    await expect(createExpense({ ...tea, amount: 0 })).rejects.toThrow();
    expect(await expenses.count()).toBe(2);
  });

  test('a deleted expense stays with the time of its first deletion', async () => {
    const id = await createExpense(tea);
    await deleteExpense(id);
    const deleted = await expenses.get(id);
    expect(deleted?.voidedAt).toBe(Date.now());
    vi.setSystemTime(Date.now() + 1_000);
    await deleteExpense(id);
    await deleteExpense(testId(99));
    expect(await expenses.toArray()).toEqual([deleted]);
    expect(await syncMutations.count()).toBe(0);
  });
});

describe('with a server', () => {
  beforeEach(() => openBook('owner'));

  const queuedCommands = async () => (await syncMutations.toArray()).map(({ command }) => command);

  test('a new expense is on the screens at once, in the current store', async () => {
    const id = await createExpense(tea);
    expect(await expenses.count()).toBe(0);
    expect(await loadLocalActiveExpenses()).toMatchObject([{ id, storeId: testStoreId, amount: 20_000 }]);
  });

  test('without a current store nothing is queued', async () => {
    await posDatabase.stores.clear();
    await expect(createExpense(tea)).rejects.toThrow('Для операции нужно выбрать магазин.');
    expect(await queuedCommands()).toEqual([]);
  });

  test('a deletion marks the stored row with the time of its command', async () => {
    const id = testId(30);
    const stored = {
      ...tea,
      id,
      businessId: null,
      storeId: null,
      dayKey: '2026-12-22',
      createdAt: testNow,
      voidedAt: null,
    };
    await expenses.put(stored);
    await deleteExpense(id);
    const [command] = await queuedCommands();
    expect(command).toMatchObject({ type: 'expense.delete', payload: { expenseId: id } });
    expect((await expenses.get(id))?.voidedAt).toBe(command?.createdAt);
    expect(await loadLocalActiveExpenses()).toEqual([]);
  });

  test('a renamed category names the version it was changed from', async () => {
    await createExpenseCategory('Такси');
    const created = await onlyCategory();
    vi.setSystemTime(Date.now() + 5_000);
    await renameExpenseCategory(created, 'Такси и доставка');
    const renamed = await onlyCategory();
    expect(renamed).toMatchObject({ label: 'Такси и доставка', sortOrder: created.sortOrder });
    await deactivateExpenseCategory({ ...renamed, isActive: false });
    const commands = await queuedCommands();
    expect(commands.map(({ baseUpdatedAt }) => baseUpdatedAt).sort()).toEqual([created.updatedAt, null]);
  });

  test('a seller may change nothing, and nobody may without signing in', async () => {
    await signInOnDevice(testSession({ role: 'seller' }));
    await expect(createExpense(tea)).rejects.toThrow('Только владелец может записывать расходы.');
    await expect(deleteExpense(testId(30))).rejects.toThrow('Только владелец может удалять расходы.');
    await expect(createExpenseCategory('Чай')).rejects.toThrow(
      'Только владелец может менять категории расходов.',
    );
    await posDatabase.authSession.clear();
    await expect(createExpense(tea)).rejects.toThrow('Сначала войдите в систему.');
    expect(await queuedCommands()).toEqual([]);
  });
});
