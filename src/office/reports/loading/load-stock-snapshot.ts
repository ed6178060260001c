// Reads what the stock and the debts of this moment are worked out from.
import type { LocalPendingChange } from '../../../domain/commands/sync-records';
import { sumMoneyAmounts } from '../../../domain/format/money';
import type { Payment, PaymentAllocation } from '../../../domain/records/payments';
import type { Product, ProductVariant } from '../../../domain/records/products';
import type { Sale } from '../../../domain/records/sales';
import type { StockLot, StockMovement } from '../../../domain/records/stock';
import { isRemoteSyncEnabled } from '../../../platform/run-mode';
import { loadOverlayPendingChanges } from '../../../store/overlay';
import { uniqueById } from '../../../store/record-lists';
import {
  loadLocalCustomerDebtProjections,
  loadLocalProducts,
  loadLocalProductVariants,
  loadLocalSales,
  loadLocalStockLots,
  loadLocalStockMovements,
  loadRecordsWhere,
} from '../../../store/table-readers';
import { isInReportScope, type RecordScope } from '../scope/report-scope';

export interface StockSnapshotData extends CurrentDebtData {
  products: readonly Product[];
  variants: readonly ProductVariant[];
  stockLots: readonly StockLot[];
  /** Of the whole business: goods in the warehouse belong to no single store. */
  stockMovements: readonly StockMovement[];
}

interface CurrentDebtData {
  debtSales: readonly Sale[];
  debtPayments: readonly Payment[];
  debtPaymentAllocations: readonly PaymentAllocation[];
  /** Known from the server, in place of the rows. */
  currentDebtTotalOverride?: number;
}

export async function loadStockSnapshotData(scope: RecordScope): Promise<StockSnapshotData> {
  const pending = await loadOverlayPendingChanges();
  const [products, variants, stockMovements, stockLots, debt] = await Promise.all([
    loadLocalProducts(pending),
    loadLocalProductVariants(pending),
    loadLocalStockMovements(pending),
    loadLocalStockLots(pending),
    loadCurrentDebtData(scope, pending),
  ]);
  return { products, variants, stockMovements, stockLots, ...debt };
}

const debtTables: ReadonlySet<string> = new Set(['sales', 'payments', 'paymentAllocations']);

/** A sale that the server has not counted yet makes its own count of the debts too old. */
export function hasPendingSaleChanges(pendingChanges: readonly LocalPendingChange[]): boolean {
  return pendingChanges.some(({ table }) => debtTables.has(table));
}

async function loadCurrentDebtData(
  scope: RecordScope,
  pending: readonly LocalPendingChange[],
): Promise<CurrentDebtData> {
  const noRows = { debtSales: [], debtPayments: [], debtPaymentAllocations: [] };
  if (isRemoteSyncEnabled() && scope.kind === 'all' && !hasPendingSaleChanges(pending)) {
    const projections = await loadLocalCustomerDebtProjections(pending);
    const debts = projections.map(({ outstandingBalance, creditBalance }) =>
      Math.max(outstandingBalance - creditBalance, 0),
    );
    return { ...noRows, currentDebtTotalOverride: sumMoneyAmounts(debts) };
  }
  const debtSales = (await loadLocalSales(pending)).filter((sale) => isInReportScope(sale, scope));
  if (debtSales.length === 0) return noRows;
  const saleIds = debtSales.map(({ id }) => id);
  const [debtPaymentAllocations, paymentsOfSales] = await Promise.all([
    loadRecordsWhere('paymentAllocations', 'saleId', saleIds, pending),
    loadRecordsWhere('payments', 'saleId', saleIds, pending),
  ]);
  const paymentIds = debtPaymentAllocations.map(({ paymentId }) => paymentId);
  const allocatedPayments = await loadRecordsWhere('payments', 'id', paymentIds, pending);
  return {
    debtSales,
    debtPayments: uniqueById([...allocatedPayments, ...paymentsOfSales]),
    debtPaymentAllocations,
  };
}
