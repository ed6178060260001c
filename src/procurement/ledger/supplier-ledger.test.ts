import { expect, test } from 'vitest';
import { sumSignedMoneyAmounts } from '../../domain/format/money';
import type { ProcurementCorrection } from '../../domain/records/procurement';
import { buildDemoDataSet } from '../../store/demo/demo-data-set';
import { isNotVoided } from '../../store/record-lists';
import { testId, testNow } from '../../store/test-device';
import {
  testCorrection,
  testPurchase,
  testPurchaseLine,
  testReceipt,
  testShortage,
  testSupplier,
  testSupplierPayment,
} from '../procurement-fixtures';
import { sumLedgerAmounts } from '../rules/amounts';
import { amountOfCorrectedPieces, amountOfOtherPrice } from '../rules/line-quantities';
import {
  purchaseLineContributions,
  type SupplierBooks,
  supplierLedger,
  supplierLedgersBySupplier,
} from './supplier-ledger';

const supplier = testSupplier();
const noBooks: Required<SupplierBooks> = {
  purchases: [testPurchase()],
  lines: [testPurchaseLine()],
  receipts: [],
  shortages: [],
  corrections: [],
  payments: [],
};
const amountsOf = (books: Partial<SupplierBooks>) =>
  supplierLedger({ supplier, ...noBooks, ...books }).map(({ kind, amountLocal }) => [kind, amountLocal]);

/** A hundred pieces ordered, five short, so that the second receipt brings five beyond what was left. */
const eventfulBooks = {
  purchases: [testPurchase()],
  lines: [testPurchaseLine({ orderedQuantityPieces: 100 })],
  receipts: [
    testReceipt({ receivedQuantityPieces: 60, actualUnitPriceLocal: 105_000 }),
    testReceipt({
      id: testId(204),
      receivedQuantityPieces: 40,
      actualUnitPriceLocal: 105_000,
      createdAt: testNow + 2,
      receivedDayKey: '2026-12-24',
    }),
  ],
  shortages: [testShortage({ quantityPieces: 5, createdAt: testNow + 1 })],
  corrections: [testCorrection({ amountLocalDelta: -100_000, createdAt: testNow + 4 })],
  payments: [testSupplierPayment({ amountLocal: 8_000_000, createdAt: testNow + 3 })],
};

test('what is owed follows from the order, what came beyond it, what was missing, corrected and paid', () => {
  const ledger = supplierLedger({ supplier, ...eventfulBooks });
  expect(ledger.map(({ id, amountLocal, dayKey }) => [id, amountLocal, dayKey])).toEqual([
    [`order:${testId(103)}`, 10_000_000, '2026-12-22'],
    [`shortage:${testId(105)}`, -500_000, '2026-12-22'],
    [`over-receipt:${testId(103)}`, 525_000, '2026-12-24'],
    [`payment:${testId(107)}`, -8_000_000, '2026-12-22'],
    [`correction:${testId(106)}`, -100_000, '2026-12-22'],
  ]);
  expect(sumLedgerAmounts(ledger)).toBe(1_925_000);
  expect(purchaseLineContributions({ purchase: testPurchase(), ...eventfulBooks })).toEqual([
    { purchaseLineId: testId(103), amountLocal: 9_925_000 },
  ]);
});

test('a payment that was taken back stands beside its reversal, and neither can be taken back again', () => {
  const payments = [
    testSupplierPayment(),
    testSupplierPayment({ id: testId(108), kind: 'reversal', originalPaymentId: testId(107) }),
    testSupplierPayment({ id: testId(109) }),
  ];
  const ledger = supplierLedger({ supplier, ...noBooks, purchases: [], payments });
  expect(ledger).toMatchObject([
    { amountLocal: -50_000, canReversePayment: false },
    { amountLocal: 50_000, supplierPaymentKind: 'reversal', canReversePayment: false },
    { amountLocal: -50_000, canReversePayment: true },
  ]);
});

test.each([
  ['a line without a price', { lines: [testPurchaseLine({ orderedUnitPriceLocal: 0 })] }, [['order', 0]]],
  [
    'what was voided',
    {
      receipts: [testReceipt({ receivedQuantityPieces: 30, voidedAt: testNow })],
      shortages: [testShortage({ voidedAt: testNow })],
    },
    [['order', 1_000_000]],
  ],
  [
    'a correction of pieces alone',
    { corrections: [testCorrection({ quantityDeltaPieces: 3 })] },
    [['order', 1_000_000]],
  ],
  [
    'an archived purchase',
    { purchases: [testPurchase({ archivedAt: testNow, archiveReason: 'Дубль' })] },
    [['order', 1_000_000]],
  ],
  [
    'entries of one moment',
    { shortages: [testShortage()], corrections: [testCorrection()], payments: [testSupplierPayment()] },
    [
      ['correction', -10_000],
      ['order', 1_000_000],
      ['payment', -50_000],
      ['shortage', -100_000],
    ],
  ],
  ['the purchase of somebody else', { purchases: [testPurchase({ supplierId: testId(9) })] }, []],
])('%s', (_, books, entries) => {
  expect(amountsOf(books)).toEqual(entries);
});

const came = (receivedQuantityPieces: number, actualUnitPriceLocal = 105_001, order = 0) =>
  testReceipt({
    id: testId(110 + order),
    receivedQuantityPieces,
    actualUnitPriceLocal,
    receivedAt: testNow + order,
  });
const dearer = (pieces: number) => came(pieces, 120_000, 1);

// Ten were ordered at 10 CNY, and cost 10.5001 when they came.
test.each([
  { name: 'then missing', booked: [came(10)], right: [came(7)], taken: [3], short: 3 },
  {
    name: 'then received again',
    booked: [came(10)],
    right: [came(7)],
    taken: [3],
    again: [came(3, 105_001, 2)],
  },
  { name: 'never ordered', booked: [came(100)], right: [came(10)], taken: [90] },
  { name: 'in part never ordered', booked: [came(70)], right: [came(7)], taken: [63], short: 3 },
  { name: 'in two steps', booked: [came(10)], right: [came(7)], taken: [1, 2], short: 3 },
  { name: 'of two prices', booked: [came(5), dearer(5)], right: [came(2)], taken: [8], short: 8 },
  { name: 'that a correction had added', booked: [came(7)], right: [came(7)], taken: [-3, 3], short: 3 },
  { name: 'but found beyond the order', booked: [came(10)], right: [came(12)], taken: [-2] },
  { name: 'that were found by mistake', booked: [came(10)], right: [came(10)], taken: [-2, 2] },
])('pieces taken back with their amount leave the account right: $name', (example) => {
  const { booked, right, taken, short = 0, again = [] } = example;
  const corrections: ProcurementCorrection[] = [];
  for (const pieces of taken) {
    const quantityDeltaPieces = -pieces;
    const rows = { line: testPurchaseLine(), receipts: booked, shortages: [], corrections };
    const amountLocalDelta = amountOfCorrectedPieces({ ...rows, quantityDeltaPieces });
    corrections.push(testCorrection({ quantityDeltaPieces, amountLocalDelta }));
  }
  const shortages = short > 0 ? [testShortage({ quantityPieces: short })] : [];
  const balanceOf = (books: Pick<SupplierBooks, 'receipts' | 'corrections'>) =>
    sumLedgerAmounts(supplierLedger({ supplier, ...noBooks, shortages, ...books }));
  expect(balanceOf({ receipts: [...booked, ...again], corrections })).toBe(
    balanceOf({ receipts: [...right, ...again] }),
  );
});

test('written-off pieces that turn up cost what was ordered, and those beyond the order what the last ones cost', () => {
  const rows = {
    line: testPurchaseLine(),
    receipts: [came(7)],
    shortages: [testShortage({ quantityPieces: 3 })],
  };
  const amountOf = (quantityDeltaPieces: number) =>
    amountOfCorrectedPieces({ ...rows, corrections: [], quantityDeltaPieces });
  expect([2, 5].map(amountOf)).toEqual([200_000, 300_000 + 2 * 105_001]);
  // Taken back without their sum, they are still paid.
  const corrections = [testCorrection({ quantityDeltaPieces: -2, amountLocalDelta: 0 })];
  expect(amountOfCorrectedPieces({ ...rows, corrections, quantityDeltaPieces: 2 })).toBe(0);
});

const voided = (receipt: ReturnType<typeof came>) => ({ ...receipt, voidedAt: testNow });

// Ten were ordered at 10 CNY.
test.each([
  { name: 'that is dearer', received: came(10), named: 50_010 },
  { name: 'that is cheaper', received: came(10, 90_000), named: -100_000 },
  { name: 'of more than was ordered', received: came(12), named: 50_010 },
  { name: 'of pieces that were written off', short: 4, received: came(10), named: 30_006 },
  { name: 'of the second half', earlier: [came(5)], entered: [25_005], received: dearer(5), named: 100_000 },
  {
    name: 'after a void at another one',
    earlier: [voided(came(10))],
    entered: [50_010],
    received: dearer(10),
    named: 149_990,
  },
  {
    name: 'as ordered, after a void',
    earlier: [voided(came(10))],
    entered: [50_010],
    received: came(10, 100_000, 1),
    named: -50_010,
  },
  {
    name: 'whose receipt is void before its sum was entered',
    earlier: [voided(came(10))],
    received: dearer(10),
    named: 200_000,
  },
  {
    name: 'after half at another one, and a discount',
    earlier: [came(5, 100_000)],
    entered: [-20_000],
    discount: -20_000,
    received: came(5, 90_000, 1),
    named: -50_000,
  },
])('a price $name is in the account once the named sum is entered', (example) => {
  const { short = 0, earlier = [], entered = [], discount = 0, received, named } = example;
  const shortages = short > 0 ? [testShortage({ quantityPieces: short })] : [];
  const corrections = entered.map((amountLocalDelta) => testCorrection({ amountLocalDelta }));
  const rows = { line: testPurchaseLine(), receipts: earlier, shortages, corrections };
  const amountLocalDelta = amountOfOtherPrice({ ...rows, received });
  expect(amountLocalDelta).toBe(named);

  const receipts = [...earlier, received];
  const after = {
    shortages,
    receipts,
    corrections: [...corrections, { ...testCorrection(), amountLocalDelta }],
  };
  const cost = receipts
    .filter(isNotVoided)
    .map((receipt) => receipt.actualUnitPriceLocal * receipt.receivedQuantityPieces);
  expect(sumLedgerAmounts(supplierLedger({ supplier, ...noBooks, ...after }))).toBe(
    sumSignedMoneyAmounts([...cost, discount]),
  );
});

test('all ledgers at once are the same as each by itself', () => {
  const { suppliers, supplierPayments: payments, ...demo } = buildDemoDataSet(testNow);
  const books = {
    purchases: demo.purchases,
    lines: demo.purchaseLines,
    receipts: demo.purchaseReceipts,
    shortages: demo.purchaseShortages,
    payments,
  };
  const ledgers = supplierLedgersBySupplier({ suppliers, ...books });
  expect([...ledgers]).toEqual(suppliers.map((one) => [one.id, supplierLedger({ supplier: one, ...books })]));
  // The demo shop owes the one and is even with the other.
  expect([...ledgers.values()].map(sumLedgerAmounts)).toEqual([21_065_000, 0]);
});
