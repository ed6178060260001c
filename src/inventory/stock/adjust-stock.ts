import { normalizeOptionalText } from '../../domain/records/names';
import type { ProductVariant } from '../../domain/records/products';
import {
  type AdjustmentReason,
  buildStockLot,
  buildStockMovement,
  type StockLot,
  type StockMovement,
} from '../../domain/records/stock';
import { beginWrite } from '../../session/begin-write';
import { loadVariantStock, lotsAtLocation } from '../../store/figures/variant-stock';
import { onHandAtLocation } from '../../store/stock-balances';
import { writeChange } from '../../sync/queue/write-change';
import { assertPositiveUnitCost, assertStockValueCountable } from '../operation-store';
import { stockRefusal } from '../stock-refusals';
import { checkAdjustPrecondition } from './adjust-precondition';
import { correctPlace, type PlaceCorrection } from './count-correction';
import { loadOperationPlace, type OperationPlace } from './operation-place';

export interface StockCount {
  variantId: string;
  /** Null for the current store's own place. */
  locationId: string | null;
  countedOnHand: number;
  /** What the books said lay there while he counted. */
  shownOnHand?: number;
  reason: AdjustmentReason;
  note: string | null;
}

/** Makes the books of one place say what was counted there. */
export async function adjustStock(count: StockCount): Promise<void> {
  const writer = await beginWrite('canAdjustInventory');
  const { session, storeContext } = writer;
  const { variantId, countedOnHand } = count;
  if (!Number.isSafeInteger(countedOnHand) || countedOnHand < 0) {
    throw new Error('Фактический остаток должен быть целым числом от 0 и больше.');
  }
  return writeChange(session, async (pendingChanges) => {
    const { variants, ...stock } = await loadVariantStock([variantId], pendingChanges);
    const [variant] = variants;
    if (!variant) throw new Error('Позиция товара не найдена.');
    const place = await loadOperationPlace(count.locationId, writer, pendingChanges);
    const { locationId } = place;

    const observedOnHand = onHandAtLocation(stock.stockMovements, variantId, locationId);
    if (count.shownOnHand !== undefined && count.shownOnHand !== observedOnHand) {
      throw stockRefusal('changedDuringCount');
    }
    const correction = correctPlace({
      lots: lotsAtLocation({ ...stock, variantId, locationId }),
      onHand: observedOnHand,
      counted: countedOnHand,
    });
    if (correction.changes.length === 0 && correction.newLotPieces === 0) {
      throw stockRefusal('countedTheSame');
    }
    if (session && !storeContext) throw stockRefusal('storeChangedDuringCount');

    const records = buildCorrectionRecords(correction, { count, variant, place });
    // The server compares it with its own count, which is never below 0.
    const payload = observedOnHand < 0 ? records : { ...records, observedOnHand };
    return {
      commands: [...place.placeCommands, { type: 'inventory.adjust', payload }],
      inTransaction: checkAdjustPrecondition({ storeContext, variantId, locationId, observedOnHand }),
      result: undefined,
    };
  });
}

function buildCorrectionRecords(
  { changes, newLotPieces }: PlaceCorrection,
  { count, variant, place }: { count: StockCount; variant: ProductVariant; place: OperationPlace },
): { lot: StockLot | null; movements: StockMovement[] } {
  const createdAt = Date.now();
  const note = normalizeOptionalText(count.note);
  const lot = newLotPieces > 0 ? buildFoundLot(variant, newLotPieces, { note, createdAt }) : null;
  const allChanges = lot ? [...changes, { lotId: lot.id, quantityDelta: newLotPieces }] : changes;
  const movements = allChanges.map((change) =>
    buildStockMovement({
      ...change,
      storeId: place.storeId,
      variantId: variant.id,
      locationId: place.locationId,
      movementType: 'adjustment',
      reason: count.reason,
      countedOnHand: count.countedOnHand,
      note,
      createdAt,
    }),
  );
  return { lot, movements };
}

/** Pieces that were not in the books come in at what the variant costs now. */
function buildFoundLot(
  { id: variantId, defaultUnitCost: unitCost }: ProductVariant,
  pieces: number,
  entry: Pick<StockLot, 'note' | 'createdAt'>,
): StockLot {
  assertPositiveUnitCost(unitCost, 'adjustment');
  assertStockValueCountable(unitCost, pieces);
  return buildStockLot({ ...entry, variantId, unitCost, originType: 'adjustment' });
}
