// What the expense panel tells the user: its texts, the codes of its failures and the notes after a success.
import { formatMoneyAmount } from '../../domain/format/money';
import { translatorOf, type UiLocale } from '../../domain/text/translate';
import { localizedValidationMessage } from '../../domain/text/validation-texts';
import { expensesMessagesRu } from './expenses-texts.ru';
import { expensesMessagesUzLatn } from './expenses-texts.uz';

export type ExpensesTextKey = keyof typeof expensesMessagesRu;

const dictionaries = { ru: expensesMessagesRu, 'uz-Latn': expensesMessagesUzLatn };

export const translateExpensesText = translatorOf(dictionaries);

export const expenseErrorCodes = {
  expenseLabelRequired: 1,
  expenseAmountInvalid: 2,
  expenseAmountPositive: 3,
  expenseSave: 4,
  categoryNameRequired: 5,
  categoryDuplicate: 6,
  categoryNotFound: 7,
  categoryCreate: 8,
  categoryUpdate: 9,
  categoryArchive: 10,
  expenseAmountTooLarge: 11,
} as const;
export type ExpenseErrorCode = (typeof expenseErrorCodes)[keyof typeof expenseErrorCodes];

const errorTextKeys: Readonly<Record<ExpenseErrorCode, ExpensesTextKey>> = {
  [expenseErrorCodes.expenseLabelRequired]: 'mobileExpenses.validation.expense.labelRequired',
  [expenseErrorCodes.expenseAmountInvalid]: 'mobileExpenses.validation.expense.amountInvalid',
  [expenseErrorCodes.expenseAmountPositive]: 'mobileExpenses.validation.expense.amountPositive',
  [expenseErrorCodes.expenseAmountTooLarge]: 'mobileExpenses.validation.expense.amountTooLarge',
  [expenseErrorCodes.expenseSave]: 'mobileExpenses.error.expense.save',
  [expenseErrorCodes.categoryNameRequired]: 'mobileExpenses.validation.category.nameRequired',
  [expenseErrorCodes.categoryDuplicate]: 'mobileExpenses.validation.category.duplicate',
  [expenseErrorCodes.categoryNotFound]: 'mobileExpenses.error.category.notFound',
  [expenseErrorCodes.categoryCreate]: 'mobileExpenses.error.category.create',
  [expenseErrorCodes.categoryUpdate]: 'mobileExpenses.error.category.update',
  [expenseErrorCodes.categoryArchive]: 'mobileExpenses.error.category.archive',
};

export interface ExpenseErrorInfo {
  code: ExpenseErrorCode;
  /** Absent when the panel itself refused the input. */
  failure?: unknown;
}

export function expenseErrorText(error: ExpenseErrorInfo | null, locale: UiLocale): string | null {
  if (error === null) return null;
  return localizedValidationMessage(
    error.failure,
    locale,
    translateExpensesText(locale, errorTextKeys[error.code]),
  );
}

export const expenseFeedbackKinds = { created: 1, categoryUpdated: 2, categoryArchived: 3 } as const;

export type ExpenseFeedback =
  | { kind: typeof expenseFeedbackKinds.created; amount: number; pendingServer: boolean }
  | { kind: typeof expenseFeedbackKinds.categoryUpdated | typeof expenseFeedbackKinds.categoryArchived };

export function expenseFeedbackText(feedback: ExpenseFeedback | null, locale: UiLocale): string | null {
  switch (feedback?.kind) {
    case undefined:
      return null;
    case expenseFeedbackKinds.categoryUpdated:
      return translateExpensesText(locale, 'mobileExpenses.feedback.category.updated');
    case expenseFeedbackKinds.categoryArchived:
      return translateExpensesText(locale, 'mobileExpenses.feedback.category.archived');
    case expenseFeedbackKinds.created:
      return translateExpensesText(
        locale,
        `mobileExpenses.feedback.create.${feedback.pendingServer ? 'shared' : 'local'}`,
        { amount: formatMoneyAmount(feedback.amount, locale) },
      );
  }
}
