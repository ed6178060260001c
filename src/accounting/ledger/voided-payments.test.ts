import { expect, test } from 'vitest';
import type { Payment, PaymentAllocation } from '../../domain/records/payments';
import { testId } from '../../store/test-device';
import { allocation, payment, sale } from '../accounting-fixtures';
import {
  creditReversalTargetId,
  isImportedOpeningCredit,
  normalizeTypedNote,
  saleCorrectionCreditSourceId,
} from './reversal-links';
import { findVoidedCreditPayoutIds, findVoidedSettlementIds } from './voided-payments';

const settlementId = testId(11);
const onFirstSale = { saleId: testId(1) };
const voidNote = { note: `settlement-void:${settlementId}` };
const creditNote = { note: `credit-reversal:${settlementId}` };

test.each([
  { note: `credit-reversal:${settlementId}`, links: true },
  { note: `  credit-reversal:${settlementId} `, links: true },
  { note: `credit-reversal: ${settlementId}`, links: false },
  { note: 'credit-reversal:11', links: false },
  { note: null, links: false },
])('the note "$note" names a settlement: $links', ({ note, links }) => {
  expect(creditReversalTargetId(payment(12, 'void-reversal', 1, 1, { note }))).toBe(
    links ? settlementId : null,
  );
});

test('a link counts only on a reversal, and only where such a reversal belongs', () => {
  expect(creditReversalTargetId(payment(12, 'settlement', 1, 1, creditNote))).toBeNull();
  expect(
    creditReversalTargetId(payment(12, 'void-reversal', 1, 1, { ...creditNote, ...onFirstSale })),
  ).toBeNull();
  const note = `sale-correction-credit:${settlementId}`;
  expect(saleCorrectionCreditSourceId(payment(12, 'void-reversal', 1, 1, { note }))).toBeNull();
});

test.each([
  { typed: '  за  куртки ', stored: 'за куртки' },
  { typed: ' ', stored: null },
  { typed: 'Стартовый  кредит (импорт)', stored: '«Стартовый кредит (импорт)»' },
  { typed: 'Стартовый долг (импорт)', stored: '«Стартовый долг (импорт)»' },
  { typed: `credit-payout-void:${settlementId}`, stored: `«credit-payout-void:${settlementId}»` },
  { typed: `settlement-void:${'я'.repeat(240)}`, stored: `«settlement-void:${'я'.repeat(222)}»` },
])('the typed note "$typed" is no command', ({ typed, stored }) => {
  const note = normalizeTypedNote(typed);
  expect(note).toBe(stored);
  expect(isImportedOpeningCredit(payment(11, 'settlement', 1, 1, { note }))).toBe(false);
});

test.each<{ name: string; reversal: Partial<Payment>; isVoided: boolean }>([
  { name: 'the same', reversal: {}, isVoided: true },
  { name: 'another amount', reversal: { amount: 29 }, isVoided: false },
  { name: 'another method', reversal: { method: 'card' }, isVoided: false },
  { name: 'another customer', reversal: { customerId: testId(99) }, isVoided: false },
  { name: 'the same millisecond', reversal: { createdAt: 10 }, isVoided: false },
])('a payout is cancelled by a reversal with $name: $isVoided', ({ reversal, isVoided }) => {
  const note = `credit-payout-void:${testId(11)}`;
  const payments = [
    payment(11, 'credit-payout', 30, 10),
    payment(12, 'void-reversal', 30, 11, { note, ...reversal }),
  ];
  expect(findVoidedCreditPayoutIds(payments).has(testId(11))).toBe(isVoided);
});

const reversal60 = payment(12, 'void-reversal', 60, 20, { ...voidNote, ...onFirstSale });
const reversal40 = { ...reversal60, amount: 40 };
const credit = (amount: number, number = 13) => payment(number, 'void-reversal', amount, 21, creditNote);
/** The first sale was corrected before: 20 of what the settlement had paid on it are credit again. */
const released20 = payment(14, 'void-reversal', 20, 15, {
  ...onFirstSale,
  note: `sale-correction-credit:${settlementId}`,
});

test.each<{ name: string; reversals: Payment[]; allocations: PaymentAllocation[]; isVoided: boolean }>([
  {
    name: 'all of it',
    reversals: [reversal60, credit(40)],
    allocations: [allocation(12, 1, 60, 20)],
    isVoided: true,
  },
  {
    name: 'not its credit',
    reversals: [reversal60],
    allocations: [allocation(12, 1, 60, 20)],
    isVoided: false,
  },
  {
    name: 'its credit twice',
    reversals: [reversal60, credit(40), credit(40, 15)],
    allocations: [allocation(12, 1, 60, 20)],
    isVoided: false,
  },
  {
    name: 'less credit than it left',
    reversals: [reversal60, credit(39)],
    allocations: [allocation(12, 1, 60, 20)],
    isVoided: false,
  },
  {
    name: 'only what is left on a corrected sale',
    reversals: [released20, reversal40, credit(60)],
    allocations: [allocation(12, 1, 40, 20), allocation(14, 1, 20, 15)],
    isVoided: true,
  },
  {
    name: 'the whole part of a corrected sale',
    reversals: [released20, reversal60, credit(40)],
    allocations: [allocation(12, 1, 60, 20), allocation(14, 1, 20, 15)],
    isVoided: true,
  },
  { name: 'everything as credit', reversals: [credit(100)], allocations: [], isVoided: true },
  {
    name: 'a part allocated at another time',
    reversals: [reversal60, credit(40)],
    allocations: [allocation(12, 1, 60, 22)],
    isVoided: false,
  },
  {
    name: 'a part on another day',
    reversals: [{ ...reversal60, dayKey: '2026-12-21' }, credit(40)],
    allocations: [allocation(12, 1, 60, 20)],
    isVoided: false,
  },
])('a settlement of 100 that paid 60 is undone by reversals of $name: $isVoided', (row) => {
  const voided = findVoidedSettlementIds({
    sales: [sale(1, 60, 1)],
    payments: [payment(11, 'settlement', 100, 10), ...row.reversals],
    paymentAllocations: [allocation(11, 1, 60, 10), ...row.allocations],
  });
  expect(voided.has(settlementId)).toBe(row.isVoided);
});
