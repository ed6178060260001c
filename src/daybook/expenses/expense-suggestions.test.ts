import { expect, test } from 'vitest';
import { type Expense, expenseCategorySchema, expenseSchema } from '../../domain/records/expenses';
import { testId } from '../../store/test-device';
import {
  expenseDetailSuggestions,
  filterExpenseCategories,
  recentExpenseCategories,
  topExpenseCategories,
} from './expense-suggestions';

const category = (number: number, label: string, sortOrder = number) =>
  expenseCategorySchema.parse({
    id: testId(number),
    businessId: null,
    label,
    sortOrder,
    isActive: true,
    createdAt: 1,
    updatedAt: 1,
  });

const expense = (categoryNumber: number | null, createdAt: number, fields: Partial<Expense> = {}) =>
  expenseSchema.parse({
    id: testId(100 + createdAt),
    businessId: null,
    categoryId: categoryNumber && testId(categoryNumber),
    categoryLabel: 'Расход',
    amount: 1_000,
    dayKey: '2026-12-22',
    note: null,
    createdAt,
    ...fields,
  });

const labelsOf = (categories: readonly { label: string }[]) => categories.map(({ label }) => label);

const rent = category(1, 'Аренда', 3);
const tea = category(2, 'Чай', 1);
const taxi = category(3, 'Такси', 2);
const gifts = category(4, 'Подарки', 0);
const all = [gifts, tea, taxi, rent];

test('the chips are the most used categories, the selected one always among them', () => {
  const expenses = [1, 1, 2, 2, 3, null].map((number, index) => expense(number, index));
  expenses.push(expense(4, 50, { voidedAt: 60 }), expense(4, 51, { voidedAt: 61 }), expense(9, 52));

  expect(labelsOf(topExpenseCategories(all, expenses, null))).toEqual(['Чай', 'Аренда', 'Такси']);
  expect(labelsOf(topExpenseCategories(all, expenses, gifts.id))).toEqual(['Чай', 'Аренда', 'Подарки']);
  expect(labelsOf(topExpenseCategories(all, expenses, rent.id))).toEqual(['Чай', 'Аренда', 'Такси']);
  expect(labelsOf(topExpenseCategories(all, expenses, testId(9)))).toEqual(['Чай', 'Аренда', 'Такси']);
  expect(labelsOf(topExpenseCategories(all, [], null))).toEqual(['Подарки', 'Чай', 'Такси']);
  expect(topExpenseCategories(all, expenses, rent.id, 0)).toEqual([]);
});

test('recent categories are those of the newest standing expenses, each once', () => {
  const expenses = [
    expense(1, 1),
    expense(2, 2),
    expense(3, 3),
    expense(2, 4),
    expense(4, 5, { voidedAt: 9 }),
    expense(9, 6),
    expense(null, 7),
  ];
  expect(labelsOf(recentExpenseCategories(all, expenses))).toEqual(['Чай', 'Такси', 'Аренда']);
  expect(labelsOf(recentExpenseCategories(all, expenses, 1))).toEqual(['Чай']);
});

test('details are grouped whatever their case and blanks, and shown in the newest wording', () => {
  const notes = ['до рынка', ' До   рынка ', 'домой', 'до рынка ночью', 'склад'];
  const expenses = [
    ...notes.map((note, index) => expense(3, index + 1, { note })),
    expense(3, 8, { note: 'домой', voidedAt: 9 }),
    expense(2, 10, { note: 'зелёный' }),
  ];
  expect(expenseDetailSuggestions(expenses, taxi.id)).toEqual(['До рынка', 'склад', 'до рынка ночью']);
  expect(expenseDetailSuggestions(expenses, null)).toEqual([]);
});

test('the category search minds neither case nor the form of an apostrophe', () => {
  const categories = [category(1, 'Yoʻl kira'), category(2, 'Choy')];
  expect(labelsOf(filterExpenseCategories(categories, " YO'L "))).toEqual(['Yoʻl kira']);
  expect(filterExpenseCategories(categories, '  ')).toEqual(categories);
  expect(filterExpenseCategories(categories, 'ijara')).toEqual([]);
});
