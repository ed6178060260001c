import { expect, test } from 'vitest';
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
import { procurementReportSummary } from './report-summary';
import { supplierLedgersBySupplier } from './supplier-ledger';

const noRecords = {
  suppliers: [],
  purchases: [],
  lines: [],
  receipts: [],
  shortages: [],
  corrections: [],
  payments: [],
};
const bishkek = { region: 'bishkek', currency: 'KGS' } as const;

test('nothing comes to nothing, in both currencies', () => {
  const summary = procurementReportSummary(noRecords);
  const { supplierCount, ...totals } = summary;
  expect(supplierCount).toBe(0);
  expect(new Set(Object.values(totals).map((total) => JSON.stringify(total)))).toEqual(
    new Set(['0', '{"CNY":0,"KGS":0}']),
  );
});

test('counts, pieces and money, each currency by itself', () => {
  const archived = { archivedAt: testNow, archiveReason: 'Дубль' };
  const records = {
    suppliers: [
      testSupplier(),
      testSupplier({ id: testId(201), ...bishkek }),
      testSupplier({ id: testId(301), isActive: false }),
    ],
    purchases: [
      testPurchase(),
      testPurchase({ id: testId(202), supplierId: testId(201), mode: 'historical' }),
      testPurchase({ id: testId(302), supplierId: testId(301), ...archived }),
      testPurchase({ id: testId(402) }),
    ],
    lines: [
      testPurchaseLine(),
      testPurchaseLine({ id: testId(203), purchaseId: testId(202) }),
      testPurchaseLine({ id: testId(303), purchaseId: testId(302) }),
    ],
    receipts: [
      testReceipt({ receivedQuantityPieces: 4 }),
      testReceipt({ id: testId(204), purchaseId: testId(202), purchaseLineId: testId(203) }),
      testReceipt({ id: testId(304), voidedAt: testNow }),
    ],
    shortages: [testShortage({ quantityPieces: 2 }), testShortage({ id: testId(205), voidedAt: testNow })],
    corrections: [testCorrection(), testCorrection({ id: testId(206), quantityDeltaPieces: -1 })],
    payments: [
      testSupplierPayment(),
      testSupplierPayment({ id: testId(207), supplierId: testId(201), amountLocal: 1_500_000 }),
    ],
  };
  expect(procurementReportSummary(records)).toEqual({
    supplierCount: 2,
    purchaseCount: 4,
    operationalPurchaseCount: 3,
    historicalPurchaseCount: 1,
    // The first, of which four pieces are still to come, and the one that has no lines yet.
    openPurchaseCount: 2,
    lineCount: 3,
    inTransitLineCount: 1,
    orderedQuantityPieces: 30,
    receivedQuantityPieces: 14,
    shortageQuantityPieces: 2,
    correctionQuantityPieces: -1,
    paymentTotalsByCurrency: { CNY: 50_000, KGS: 1_500_000 },
    positiveBalanceTotalsByCurrency: { CNY: 740_000, KGS: 0 },
    negativeBalanceTotalsByCurrency: { CNY: 0, KGS: 500_000 },
    shortageTotalsByCurrency: { CNY: 200_000, KGS: 0 },
    correctionTotalsByCurrency: { CNY: -10_000, KGS: 0 },
  });
});

test('a period that holds only a reversal paid less than nothing, while the balance is that of today', () => {
  const suppliers = [testSupplier()];
  const payment = testSupplierPayment();
  const reversal = testSupplierPayment({ id: testId(108), kind: 'reversal', originalPaymentId: payment.id });
  const wholeBooks = { ...noRecords, purchases: [testPurchase()], lines: [testPurchaseLine()] };
  const summary = procurementReportSummary({
    ...noRecords,
    suppliers,
    payments: [reversal],
    ledgerEntriesBySupplierId: supplierLedgersBySupplier({
      ...wholeBooks,
      suppliers,
      payments: [payment, reversal],
    }),
  });
  expect(summary.paymentTotalsByCurrency.CNY).toBe(-50_000);
  expect(summary.positiveBalanceTotalsByCurrency.CNY).toBe(1_000_000);
});
