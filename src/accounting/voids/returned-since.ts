// Pieces that came back as a return after their sale: a void or a correction of it would bring them back once more.
import { byId, sumByKey } from '../../domain/collections';
import type { LocalPendingChange } from '../../domain/commands/sync-records';
import { toDayKey } from '../../domain/format/days';
import { sumSafeIntegers } from '../../domain/format/integers';
import type { CustomerPurchaseSale } from '../../domain/records/projections';
import type { Sale, SaleLine } from '../../domain/records/sales';
import { loadOtherStoreGoods } from '../../store/other-stores';
import { loadOverlayPendingChanges } from '../../store/overlay';
import { loadRecordsBetween, loadRecordsWhere } from '../../store/table-readers';

type Pieces = Pick<SaleLine, 'variantId' | 'quantity'>;

/** Only of goods that the corrected sale has fewer of: whatever else it changes brings nothing back. */
export async function loadReturnedSince(saleId: string, correctedLines: readonly Pieces[]): Promise<number> {
  const pendingChanges = await loadOverlayPendingChanges();
  const [[sale], saleLines] = await Promise.all([
    loadRecordsWhere('sales', 'id', [saleId], pendingChanges),
    loadRecordsWhere('saleLines', 'saleId', [saleId], pendingChanges),
  ]);
  const [sold, kept] = [piecesByVariant(saleLines), piecesByVariant(correctedLines)];
  const fewer = saleLines.filter(({ variantId: id }) => (kept.get(id) ?? 0) < (sold.get(id) ?? 0));
  if (!sale || fewer.length === 0) return 0;
  const customerSales = await loadRecordsWhere('sales', 'customerId', [sale.customerId], pendingChanges);
  return countReturnedSince({ sale, saleLines: fewer, customerSales, pendingChanges });
}

/**
 * Never more than these lines have. No return names its sale: it is known by customer, goods and time. Where no customer
 * was named, it must be of the same store and day, or every old sale of a best seller would have some.
 */
export async function countReturnedSince({
  sale,
  saleLines,
  customerSales,
  pendingChanges,
}: {
  sale: Sale;
  saleLines: readonly SaleLine[];
  customerSales: readonly Sale[];
  pendingChanges: readonly LocalPendingChange[];
}): Promise<number> {
  const { customerId, storeId, dayKey } = sale;
  if (sale.saleType === 'return' || saleLines.length === 0) return 0;
  const sales = customerId
    ? customerSales
    : (await loadRecordsBetween('sales', dayKey, dayKey, pendingChanges)).filter(
        (other) => other.customerId === null && other.storeId === storeId,
      );
  const soldAt = await loadFirstEnteredAt(sale, pendingChanges);
  const isReturnSince = (other: CustomerPurchaseSale) => {
    const day = 'dayKey' in other ? other.dayKey : toDayKey(other.finalizedAt);
    const isLater = day === dayKey ? other.finalizedAt > soldAt : day > dayKey;
    return isLater && other.saleType === 'return' && other.status === 'finalized';
  };
  const returnIds = sales.filter(isReturnSince).map(({ id }) => id);
  const [here, elsewhere] = await Promise.all([
    loadRecordsWhere('saleLines', 'saleId', returnIds, pendingChanges),
    customerId ? loadOtherStoreGoods(customerId, sales, isReturnSince) : { saleLines: [] },
  ]);
  const returnedLines = [...here, ...elsewhere.saleLines];
  const returnedIds = returnedLines.map(({ variantId }) => variantId);
  const variants = byId(await loadRecordsWhere('productVariants', 'id', returnedIds, pendingChanges));
  // What was taken back as a duplicate may have been merged since.
  const returned = piecesByVariant(returnedLines, (id) => variants.get(id)?.mergedIntoVariantId ?? id);
  const twice = [...piecesByVariant(saleLines)].map(([id, pieces]) =>
    Math.min(pieces, returned.get(id) ?? 0),
  );
  return sumSafeIntegers(twice);
}

/** Before all corrections of the sale, for whomever they were. */
async function loadFirstEnteredAt(
  { correctsSaleId, finalizedAt }: Sale,
  pendingChanges: readonly LocalPendingChange[],
): Promise<number> {
  const [corrected] = await loadRecordsWhere('sales', 'id', [correctsSaleId], pendingChanges);
  return corrected ? loadFirstEnteredAt(corrected, pendingChanges) : finalizedAt;
}

const piecesByVariant = (lines: readonly Pieces[], mainIdOf = (variantId: string) => variantId) =>
  sumByKey(
    lines,
    ({ variantId }) => mainIdOf(variantId),
    ({ quantity }) => quantity,
    'Pieces of a sale',
  );
