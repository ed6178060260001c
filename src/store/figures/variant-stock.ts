import { groupBy } from '../../domain/collections';
import type { LocalPendingChange } from '../../domain/commands/sync-records';
import { compareTexts } from '../../domain/format/collation';
import { subtractSafeIntegers } from '../../domain/format/integers';
import type { ProductVariant } from '../../domain/records/products';
import type { StockLot } from '../../domain/records/stock';
import { TranslatedError } from '../../domain/text/validation-texts';
import { type MovedLotPieces, onHandAtLocation, stockBalanceByLot } from '../stock-balances';
import { loadRecordsWhere } from '../table-readers';
import { hasLotSums, loadLotSums } from './stock-sums';

export interface StockRows {
  stockLots: readonly StockLot[];
  stockMovements: readonly MovedLotPieces[];
}

/** The movements of the variants, wherever the pieces lie; of goods with many movements their sums, which say the same. */
export async function loadMovedPieces(
  variantIds: Iterable<string>,
  pendingChanges: readonly LocalPendingChange[],
): Promise<MovedLotPieces[]> {
  const ids = [...new Set(variantIds)];
  const sums = ids.some(hasLotSums) ? await loadLotSums(ids, pendingChanges) : [];
  const summed = new Set(sums.map(({ variantId }) => variantId));
  const others = ids.filter((id) => !summed.has(id));
  return [...sums, ...(await loadRecordsWhere('stockMovements', 'variantId', others, pendingChanges))];
}

/** The variants with all their lots and what was moved of them. */
export async function loadVariantStock(
  variantIds: readonly string[],
  pendingChanges: readonly LocalPendingChange[],
): Promise<StockRows & { variants: ProductVariant[] }> {
  const [variants, stockMovements, stockLots] = await Promise.all([
    loadRecordsWhere('productVariants', 'id', variantIds, pendingChanges),
    loadMovedPieces(variantIds, pendingChanges),
    loadRecordsWhere('stockLots', 'variantId', variantIds, pendingChanges),
  ]);
  return { variants, stockMovements, stockLots };
}

/** A cart of many lines asks for the stock of each: the rows are sorted out once. */
export function groupStockByVariant({
  stockLots,
  stockMovements,
}: StockRows): (variantId: string) => StockRows {
  const lots = groupBy(stockLots, ({ variantId }) => variantId);
  const movements = groupBy(stockMovements, ({ variantId }) => variantId);
  return (variantId) => ({
    stockLots: lots.get(variantId) ?? [],
    stockMovements: movements.get(variantId) ?? [],
  });
}

interface VariantPlace extends StockRows {
  variantId: string;
  locationId: string;
}

/** All lots of the variant, the oldest first, with what each has there; cancelled moves can leave it below 0. */
export function lotsAtLocation({
  variantId,
  locationId,
  stockLots,
  stockMovements,
}: VariantPlace): { lot: StockLot; pieces: number }[] {
  const balances = stockBalanceByLot(stockMovements, { variantIds: [variantId], locationIds: [locationId] });
  return stockLots
    .filter((lot) => lot.variantId === variantId)
    .sort((a, b) => a.createdAt - b.createdAt || compareTexts(a.id, b.id))
    .map((lot) => ({ lot, pieces: balances.get(lot.id) ?? 0 }));
}

interface LotRequest extends VariantPlace {
  quantity: number;
}

interface OldestLots {
  takes: { lot: StockLot; quantity: number }[];
  /** What no lot at the location covers. */
  missing: number;
}

/** The oldest pieces go first. Stock without a lot can't be taken this way. */
export function takeOldestLots({ quantity, ...place }: LotRequest): OldestLots {
  const takes: OldestLots['takes'] = [];
  let missing = quantity;
  for (const { lot, pieces } of lotsAtLocation(place)) {
    const taken = Math.min(pieces, missing);
    if (taken <= 0) continue;
    takes.push({ lot, quantity: taken });
    missing = subtractSafeIntegers(missing, taken, 'Remaining lot quantity');
  }
  return { takes, missing };
}

const tooLittleTexts = {
  ru: 'Недостаточно остатка в выбранной локации.',
  'uz-Latn': 'Tanlangan joyda qoldiq yetarli emas.',
};

/** For goods that only change their place, or are written off. Where a lot is below 0, the others say more than there is. */
export function allocateTransferLotsOldestFirst(request: LotRequest): { lotId: string; quantity: number }[] {
  const { stockMovements, variantId, locationId, quantity } = request;
  const { takes, missing } = takeOldestLots(request);
  if (missing > 0 || onHandAtLocation(stockMovements, variantId, locationId) < quantity) {
    throw new TranslatedError((locale) => tooLittleTexts[locale]);
  }
  return takes.map(({ lot, quantity }) => ({ lotId: lot.id, quantity }));
}
