// What the purchases come to over the records of a period: counts, pieces, and money in each currency by itself.
import { groupBy } from '../../domain/collections';
import { addSafeIntegers, subtractSafeIntegers, sumSafeIntegers } from '../../domain/format/integers';
import { multiplyMoneyAmount } from '../../domain/format/money';
import type { Supplier, SupplierCurrency } from '../../domain/records/procurement';
import { isNotVoided } from '../../store/record-lists';
import { sumLedgerAmounts } from '../rules/amounts';
import { historyBy, lineIdOf } from '../rules/line-quantities';
import { isArchivedPurchase, isOpenLineStatus, purchaseLineStatus } from '../rules/statuses';
import {
  paidAmount,
  type SupplierBooks,
  type SupplierLedgerEntry,
  supplierLedgersBySupplier,
} from './supplier-ledger';

export type CurrencyTotals = Record<SupplierCurrency, number>;

export interface ProcurementReportSummary {
  supplierCount: number;
  purchaseCount: number;
  operationalPurchaseCount: number;
  historicalPurchaseCount: number;
  openPurchaseCount: number;
  lineCount: number;
  inTransitLineCount: number;
  orderedQuantityPieces: number;
  receivedQuantityPieces: number;
  shortageQuantityPieces: number;
  correctionQuantityPieces: number;
  /** Below zero when a period holds only the reversal of an older payment. */
  paymentTotalsByCurrency: CurrencyTotals;
  /** What the business owes. */
  positiveBalanceTotalsByCurrency: CurrencyTotals;
  /** What suppliers owe the business, without a sign. */
  negativeBalanceTotalsByCurrency: CurrencyTotals;
  shortageTotalsByCurrency: CurrencyTotals;
  correctionTotalsByCurrency: CurrencyTotals;
}

export interface ProcurementReportRecords extends Required<SupplierBooks> {
  suppliers: readonly Supplier[];
  /** The whole ledgers where the other records are only those of a period: a balance is always as of today. */
  ledgerEntriesBySupplierId?: ReadonlyMap<string, readonly SupplierLedgerEntry[]>;
}

export function procurementReportSummary(records: ProcurementReportRecords): ProcurementReportSummary {
  const { suppliers, purchases, lines, receipts, corrections } = records;
  const activeSuppliers = suppliers.filter(({ isActive }) => isActive);
  const openLines = openLinesOf(records);
  const openLinesByPurchase = groupBy(openLines, ({ purchaseId }) => purchaseId);
  const purchasesWithLines = new Set(lines.map(({ purchaseId }) => purchaseId));
  const currentPurchases = purchases.filter((purchase) => !isArchivedPurchase(purchase));
  const currentPurchaseIds = new Set(currentPurchases.map(({ id }) => id));
  return {
    supplierCount: activeSuppliers.length,
    purchaseCount: purchases.length,
    operationalPurchaseCount: purchases.filter(({ mode }) => mode === 'operational').length,
    historicalPurchaseCount: purchases.filter(({ mode }) => mode === 'historical').length,
    openPurchaseCount: currentPurchases.filter(
      ({ id }) => openLinesByPurchase.has(id) || !purchasesWithLines.has(id),
    ).length,
    lineCount: lines.length,
    inTransitLineCount: openLines.filter(({ purchaseId }) => currentPurchaseIds.has(purchaseId)).length,
    orderedQuantityPieces: sumSafeIntegers(
      lines.map((line) => line.orderedQuantityPieces),
      'Ordered procurement quantity',
    ),
    receivedQuantityPieces: sumSafeIntegers(
      receipts.filter(isNotVoided).map((receipt) => receipt.receivedQuantityPieces),
      'Received procurement quantity',
    ),
    shortageQuantityPieces: sumSafeIntegers(
      records.shortages.filter(isNotVoided).map((shortage) => shortage.quantityPieces),
      'Procurement shortage quantity',
    ),
    correctionQuantityPieces: sumSafeIntegers(
      corrections.map((correction) => correction.quantityDeltaPieces),
      'Procurement correction quantity',
    ),
    ...balanceTotals(records, activeSuppliers),
    ...movedTotals(records),
  };
}

function openLinesOf(records: ProcurementReportRecords) {
  const historyOf = historyBy(lineIdOf, records);
  return records.lines.filter((line) =>
    isOpenLineStatus(purchaseLineStatus({ line, ...historyOf(line.id) })),
  );
}

/** Suppliers that are no longer worked with count in neither total. */
function balanceTotals(
  records: ProcurementReportRecords,
  activeSuppliers: readonly Supplier[],
): Pick<ProcurementReportSummary, 'positiveBalanceTotalsByCurrency' | 'negativeBalanceTotalsByCurrency'> {
  const ledgers = records.ledgerEntriesBySupplierId ?? supplierLedgersBySupplier(records);
  const voidedIds = new Set(
    records.shortages.filter((shortage) => !isNotVoided(shortage)).map(({ id }) => `shortage:${id}`),
  );
  const balances = activeSuppliers.map(({ id, currency }) => {
    const entries = (ledgers.get(id) ?? []).filter((entry) => !voidedIds.has(entry.id));
    return { currency, amount: sumLedgerAmounts(entries) };
  });
  const credits = balances.map(({ currency, amount }) => ({
    currency,
    amount: subtractSafeIntegers(0, amount, 'Supplier credit balance'),
  }));
  return {
    positiveBalanceTotalsByCurrency: totalByCurrency(balances.filter(isAboveZero)),
    negativeBalanceTotalsByCurrency: totalByCurrency(credits.filter(isAboveZero)),
  };
}

function movedTotals({
  suppliers,
  purchases,
  lines,
  shortages,
  corrections,
  payments,
}: ProcurementReportRecords): Pick<
  ProcurementReportSummary,
  'paymentTotalsByCurrency' | 'shortageTotalsByCurrency' | 'correctionTotalsByCurrency'
> {
  const currencyOfSupplier = new Map(suppliers.map(({ id, currency }) => [id, currency]));
  const currencyOfPurchase = new Map(
    purchases.map(({ id, supplierId }) => [id, currencyOfSupplier.get(supplierId)]),
  );
  const linesById = new Map(lines.map((line) => [line.id, line]));
  const shortageAmounts = shortages.filter(isNotVoided).flatMap(({ purchaseLineId, quantityPieces }) => {
    const line = linesById.get(purchaseLineId);
    if (!line) return [];
    const amount = multiplyMoneyAmount(line.orderedUnitPriceLocal, quantityPieces);
    return [{ currency: currencyOfPurchase.get(line.purchaseId), amount }];
  });
  const correctionAmounts = corrections.map(({ purchaseId, amountLocalDelta: amount }) => ({
    currency: currencyOfPurchase.get(purchaseId),
    amount,
  }));
  const paymentAmounts = payments.map((payment) => ({
    currency: currencyOfSupplier.get(payment.supplierId),
    amount: paidAmount(payment),
  }));
  return {
    paymentTotalsByCurrency: totalByCurrency(paymentAmounts),
    shortageTotalsByCurrency: totalByCurrency(shortageAmounts),
    correctionTotalsByCurrency: totalByCurrency(correctionAmounts),
  };
}

interface CurrencyAmount {
  /** Absent when the supplier is not among the records; such an amount counts nowhere. */
  currency: SupplierCurrency | undefined;
  amount: number;
}

const isAboveZero = ({ amount }: CurrencyAmount) => amount > 0;

export function emptyCurrencyTotals(): CurrencyTotals {
  return { CNY: 0, KGS: 0 };
}

function totalByCurrency(amounts: readonly CurrencyAmount[]): CurrencyTotals {
  const totals = emptyCurrencyTotals();
  for (const { currency, amount } of amounts) {
    if (currency) totals[currency] = addSafeIntegers(totals[currency], amount, 'Сумма');
  }
  return totals;
}
