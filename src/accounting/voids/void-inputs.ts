import { byId } from '../../domain/collections';
import type { LocalPendingChange } from '../../domain/commands/sync-records';
import { toDayKey } from '../../domain/format/days';
import type { Payment } from '../../domain/records/payments';
import type { Sale, SaleLine } from '../../domain/records/sales';
import type { Writer } from '../../session/begin-write';
import { loadCurrentCapabilities } from '../../session/write-guard';
import { loadMovedPieces } from '../../store/figures/variant-stock';
import { loadOverlayPendingChanges } from '../../store/overlay';
import { uniqueById } from '../../store/record-lists';
import type { MovedLotPieces } from '../../store/stock-balances';
import { loadRecordsWhere, loadStockAvailabilityProjections } from '../../store/table-readers';
import { loadCustomerAccountingRows, withPurchasesElsewhere } from '../ledger/accounting-rows';
import { type AccountingRows, collectedPaymentEffect, sumAmounts } from '../ledger/customer-ledger';
import { standingDeliveryCharge } from '../ledger/delivery-charge';
import { countReturnedSince } from './returned-since';
import { previewSaleVoid, type SaleVoidPreview } from './void-rules';

export interface SaleVoidInputs {
  sale: Sale;
  saleLines: SaleLine[];
  preview: SaleVoidPreview;
}

/** Who voids, and which changes still wait for the server. */
export interface VoidTurn {
  writer: Writer;
  pendingChanges: readonly LocalPendingChange[];
}

export interface VoidScope {
  pendingChanges: readonly LocalPendingChange[];
  /** A seller can only take back what was sold today. */
  enforceTodayOnly: boolean;
}

/** Everything that decides whether a sale can be voided, read as the user sees it. */
export async function loadSaleVoidInputs(
  saleId: string,
  { pendingChanges, enforceTodayOnly }: VoidScope,
): Promise<SaleVoidInputs | null> {
  const [[sale], saleLines, saleAllocations, salePayments, stockMovements] = await Promise.all([
    loadRecordsWhere('sales', 'id', [saleId], pendingChanges),
    loadRecordsWhere('saleLines', 'saleId', [saleId], pendingChanges),
    loadRecordsWhere('paymentAllocations', 'saleId', [saleId], pendingChanges),
    loadRecordsWhere('payments', 'saleId', [saleId], pendingChanges),
    loadRecordsWhere('stockMovements', 'refSaleId', [saleId], pendingChanges),
  ]);
  if (sale === undefined) return null;
  if (enforceTodayOnly && sale.dayKey !== toDayKey(Date.now())) {
    throw new Error(
      'Продавец может аннулировать только сегодняшние продажи. Для старых продаж обратитесь к владельцу.',
    );
  }

  const variantIds = saleLines.map(({ variantId }) => variantId);
  const paymentIds = [
    ...saleAllocations.map(({ paymentId }) => paymentId),
    ...salePayments.map(({ id }) => id),
  ];
  const isReturn = sale.saleType === 'return';
  const leftCredit = isReturn && salePayments.some(({ kind }) => kind === 'return-debt-offset');
  const [productVariants, payments, allocations, currentStockMovements] = await Promise.all([
    loadRecordsWhere('productVariants', 'id', variantIds, pendingChanges),
    loadRecordsWhere('payments', 'id', paymentIds, pendingChanges),
    loadRecordsWhere('paymentAllocations', 'paymentId', paymentIds, pendingChanges),
    isReturn ? loadPiecesNow(variantIds, pendingChanges) : undefined,
  ]);
  const known = byId([...salePayments, ...payments]);
  const isPaidElsewhere =
    sumAmounts(saleAllocations) < sale.paidTotal ||
    saleAllocations.some(({ paymentId }) => !known.has(paymentId));
  const customerAccountingRows =
    sale.customerId && (leftCredit || isPaidElsewhere)
      ? await loadRowsOfAllStores(sale.customerId, pendingChanges)
      : undefined;
  const preview = previewSaleVoid({
    sale,
    saleLines,
    productVariants,
    payments: uniqueById([...known.values(), ...(customerAccountingRows?.payments ?? [])]),
    paymentAllocations: uniqueById([
      ...saleAllocations,
      ...allocations,
      ...(customerAccountingRows?.paymentAllocations ?? []),
    ]),
    stockMovements,
    ...(currentStockMovements && { currentStockMovements }),
    ...(customerAccountingRows && { customerAccountingRows }),
  });
  return { sale, saleLines, preview };
}

/** A seller's phone may lack what others have moved in his store: how much lies there is what the server counts. */
async function loadPiecesNow(
  variantIds: readonly string[],
  pendingChanges: readonly LocalPendingChange[],
): Promise<MovedLotPieces[]> {
  const [{ isSeller }, moved] = await Promise.all([
    loadCurrentCapabilities(),
    loadMovedPieces(variantIds, pendingChanges),
  ]);
  const counted = isSeller ? await loadStockAvailabilityProjections(pendingChanges, variantIds) : [];
  if (counted.length === 0) return moved;
  const known = moved.map((pieces) => ({ ...pieces, lotId: null, quantityDelta: -pieces.quantityDelta }));
  const inAll = counted.map((stock) => ({ ...stock, lotId: null, quantityDelta: stock.quantityOnHand }));
  return [...moved, ...known, ...inAll];
}

/** What was brought back here may have paid a debt in another store, and what was paid there a sale of this one. */
async function loadRowsOfAllStores(
  customerId: string,
  pendingChanges: readonly LocalPendingChange[],
): Promise<AccountingRows> {
  const own = await loadCustomerAccountingRows({ customerId, pendingChanges });
  return withPurchasesElsewhere(customerId, own, pendingChanges);
}

/** Null when the sale is gone. */
export async function loadSaleVoidPreview(saleId: string): Promise<SaleVoidPreview | null> {
  const pendingChanges = await loadOverlayPendingChanges();
  const inputs = await loadSaleVoidInputs(saleId, { pendingChanges, enforceTodayOnly: false });
  return inputs?.preview ?? null;
}

/** What the void sheet shows. */
export interface SaleVoidReview extends SaleVoidPreview {
  /** What the customer was charged for the delivery: a debt of its own, which stays. */
  deliveryCharge: number;
  /** Voided money counts on no day. Of an earlier day, it is missed by whoever hands it out today. */
  pastPayment: Payment | null;
  /** Pieces of the sale that have come back already, as a return. */
  returnedSince: number;
}

export async function loadSaleVoidReview(saleId: string): Promise<SaleVoidReview | null> {
  const pendingChanges = await loadOverlayPendingChanges();
  const inputs = await loadSaleVoidInputs(saleId, { pendingChanges, enforceTodayOnly: false });
  if (inputs === null) return null;
  const { sale, saleLines, preview } = inputs;
  const customerSales = await loadRecordsWhere('sales', 'customerId', [sale.customerId], pendingChanges);
  const { originalPayment: paid } = preview;
  const isPastMoney =
    paid !== null && collectedPaymentEffect(paid) !== 0 && paid.dayKey !== toDayKey(Date.now());
  return {
    ...preview,
    deliveryCharge: standingDeliveryCharge(sale, customerSales)?.total ?? 0,
    pastPayment: isPastMoney ? paid : null,
    returnedSince: await countReturnedSince({ sale, saleLines, customerSales, pendingChanges }),
  };
}
