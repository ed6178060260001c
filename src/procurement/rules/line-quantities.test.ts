import { expect, test } from 'vitest';
import { testId, testNow } from '../../store/test-device';
import {
  testCorrection,
  testPurchase,
  testPurchaseLine,
  testReceipt,
  testShortage,
} from '../procurement-fixtures';
import { lineUnassignedQuantity, receiptCountedQuantity } from './line-quantities';
import { type PurchaseLineStatus, purchaseLineStatus, purchaseStatus } from './statuses';

const line = testPurchaseLine({ orderedQuantityPieces: 10 });
const received = (receivedQuantityPieces: number) => [testReceipt({ receivedQuantityPieces })];
const short = (quantityPieces: number) => [testShortage({ quantityPieces })];
const corrected = (quantityDeltaPieces: number) => [testCorrection({ quantityDeltaPieces })];
const voided = { voidedAt: testNow };
const nothing = { receipts: [], shortages: [], corrections: [], cargoItems: [] };

test.each<[PurchaseLineStatus, number, string, Partial<Parameters<typeof purchaseLineStatus>[0]>]>([
  ['pending', 10, 'nothing came', {}],
  ['pending', 10, 'all was voided', { receipts: [testReceipt(voided)], shortages: [testShortage(voided)] }],
  ['partial', 7, 'three were booked later', { corrections: corrected(3) }],
  ['received', 0, 'more came than ordered', { receipts: received(12) }],
  ['closed-shortage', 0, 'none will come', { shortages: short(10) }],
  [
    'closed-shortage',
    0,
    'two were given up and came after all',
    { receipts: received(10), shortages: short(2) },
  ],
])('a line is %s with %i pieces to come when %s', (status, unassigned, _name, history) => {
  const records = { ...nothing, ...history };
  expect(purchaseLineStatus({ line, ...records })).toBe(status);
  expect(lineUnassignedQuantity({ line, ...records })).toBe(unassigned);
});

test('a purchase is closed when each of its lines is, and on the road without any', () => {
  const purchase = testPurchase();
  const second = testPurchaseLine({ id: testId(203) });
  const statusOf = (lines: (typeof line)[], receipts = received(10)) =>
    purchaseStatus({ purchase, lines, receipts, shortages: [] });
  expect(statusOf([])).toBe('in-transit');
  expect(statusOf([line, second])).toBe('partially-received');
  expect(statusOf([line])).toBe('closed');
});

test('receipts count against the order one after another, whatever the order they are read in', () => {
  const first = testReceipt({ receivedQuantityPieces: 6 });
  const later = testReceipt({ id: testId(204), receivedQuantityPieces: 5, createdAt: testNow + 1 });
  const away = testReceipt({ id: testId(205), receivedQuantityPieces: 5, ...voided });
  const books = { line, receipts: [later, away, first], shortages: [], corrections: corrected(2) };
  expect([first, later, away].map((receipt) => receiptCountedQuantity({ ...books, receipt }))).toEqual([
    6, 2, 0,
  ]);
});
