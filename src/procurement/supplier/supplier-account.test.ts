import { expect, test } from 'vitest';
import { testId, testNow } from '../../store/test-device';
import {
  testPurchase,
  testPurchaseLine,
  testReceipt,
  testShortage,
  testSupplier,
  testSupplierPayment,
} from '../procurement-fixtures';
import { supplierPurchaseProgressText } from './SupplierPurchasesBand';
import { supplierAccountView } from './supplier-account';

test('the balance after each entry, and the purchases with what has come, newest first', () => {
  const older = { id: testId(202), orderedAt: testNow - 1, mode: 'historical' } as const;
  const account = supplierAccountView(testSupplier(), {
    purchases: [testPurchase(older), testPurchase(), testPurchase({ id: testId(302) })],
    lines: [
      testPurchaseLine(),
      testPurchaseLine({ id: testId(113), createdAt: testNow + 1 }),
      testPurchaseLine({ id: testId(123), createdAt: testNow + 2 }),
      testPurchaseLine({ id: testId(203), purchaseId: older.id, createdAt: testNow - 1 }),
    ],
    receipts: [
      testReceipt(),
      testReceipt({ id: testId(204), purchaseId: older.id, purchaseLineId: testId(203) }),
    ],
    shortages: [testShortage({ purchaseLineId: testId(113), quantityPieces: 10, createdAt: testNow + 3 })],
    corrections: [],
    payments: [testSupplierPayment({ amountLocal: 4_000_000, createdAt: testNow + 4 })],
  });
  expect(account.ledgerRows.map(({ runningBalanceLocal }) => runningBalanceLocal)).toEqual([
    1_000_000, 2_000_000, 3_000_000, 4_000_000, 3_000_000, -1_000_000,
  ]);
  expect(account).toMatchObject({ balanceLocal: -1_000_000, purchaseCount: 3 });
  expect(account.purchases).toMatchObject([
    { id: testId(302), status: 'in-transit', lineCount: 0, totalOrderedLocal: 0 },
    { status: 'partially-received', lineCount: 3, receivedLineCount: 2, totalOrderedLocal: 3_000_000 },
    { mode: 'historical', status: 'closed', lineCount: 1, receivedLineCount: 1 },
  ]);
});

test.each([
  [0, 0, 'in-transit', 'Без позиций', 'Pozitsiyasiz'],
  [1, 1, 'closed', '1 позиция закрыто', '1 ta pozitsiya yopilgan'],
  [3, 2, 'partially-received', '2 из 3 позиций принято', '3 pozitsiyadan 2 tasi qabul qilindi'],
] as const)('of %d lines %d have come (%s)', (lineCount, receivedLineCount, status, ru, uzbek) => {
  const purchase = { lineCount, receivedLineCount, status };
  expect(supplierPurchaseProgressText(purchase, 'ru')).toBe(ru);
  expect(supplierPurchaseProgressText(purchase, 'uz-Latn')).toBe(uzbek);
});
