// What turns out later: pieces that were counted wrongly, or another amount than agreed. A correction is never changed,
// only made up for by a further one.

import type { LocalPendingChange } from '../../domain/commands/sync-records';
import type { DayKey } from '../../domain/format/days';
import { addSafeIntegers } from '../../domain/format/integers';
import { isCountableAmount } from '../../domain/format/money';
import { int32Max } from '../../domain/records/fields';
import { generateUuid } from '../../domain/records/ids';
import { normalizeOptionalText } from '../../domain/records/names';
import {
  type Purchase,
  type PurchaseLine,
  procurementCorrectionSchema,
} from '../../domain/records/procurement';
import {
  buildStockLot,
  buildStockMovement,
  type StockLot,
  type StockMovement,
} from '../../domain/records/stock';
import { assertStockValueCountable } from '../../inventory/operation-store';
import type { Writer } from '../../session/begin-write';
import { allocateTransferLotsOldestFirst, loadVariantStock } from '../../store/figures/variant-stock';
import { onHandAtLocation } from '../../store/stock-balances';
import type { RenewCommand } from '../../sync/exchange/renewal';
import { writeChange } from '../../sync/queue/write-change';
import { nextActionTimestamp } from '../rules/moments';
import { refusal } from '../rules/refusal-texts';
import { assertPositiveCost } from '../rules/whole-quantities';
import { requireProcurementOwner } from './procurement-owner';
import {
  assertReceivedCovers,
  bookedMeanwhile,
  bookedSoFar,
  changedPurchase,
  requirePurchaseBundle,
  requirePurchaseLine,
} from './purchase-bundle';
import { requireActiveLocation, resolveStockOperationStore } from './stock-operation-store';

export interface ProcurementCorrectionInput {
  purchaseId: string;
  purchaseLineId: string;
  /** Above 0: more pieces came than were booked. */
  quantityDeltaPieces: number;
  /** Above 0: more is owed to the supplier. */
  amountLocalDelta: number;
  /** Where pieces are added or missing. */
  locationId: string | null;
  dayKey: DayKey;
  note: string | null;
}

export async function correctProcurement(input: ProcurementCorrectionInput): Promise<string> {
  const writer = await requireProcurementOwner();
  assertCorrectionInRange(input);
  return writeChange(writer.session, async (pendingChanges) => {
    const { basis, ...command } = await correctionCommand(input, writer, pendingChanges);
    return { commands: [command], basis, result: command.payload.correction.id };
  });
}

/** Its lot keeps its id: what was sold of it meanwhile names it. */
export const renewCorrection: RenewCommand<'procurement.correct'> = async (refused, pendingChanges) => {
  const writer = await requireProcurementOwner();
  const { payload: made } = refused;
  const { id, purchaseId, purchaseLineId, stockLotId } = made.correction;
  // Without a line it is no correction of this form.
  if (purchaseLineId === null) return refused;
  const { corrections } = await requirePurchaseBundle(purchaseId, pendingChanges);
  if (bookedMeanwhile(corrections, made.correction, refused).length > 0) {
    throw refusal('purchase.bookedMeanwhile');
  }
  const input = { ...made.correction, purchaseLineId };
  const { payload, ...command } = await correctionCommand(input, writer, pendingChanges);
  const { correction, lot, movements } = payload;
  const withLot = lot && stockLotId ? { lot: { ...lot, id: stockLotId }, lotId: stockLotId } : null;
  return {
    ...command,
    payload: {
      ...payload,
      correction: { ...correction, id, stockLotId: withLot?.lotId ?? correction.stockLotId },
      lot: withLot?.lot ?? lot,
      movements: movements.map((movement) => ({ ...movement, lotId: withLot?.lotId ?? movement.lotId })),
    },
  };
};

async function correctionCommand(
  input: ProcurementCorrectionInput,
  writer: Writer,
  pendingChanges: readonly LocalPendingChange[],
) {
  const bundle = await requirePurchaseBundle(input.purchaseId, pendingChanges);
  const { purchase } = bundle;
  const line = requirePurchaseLine(bundle, input.purchaseLineId);
  assertReceivedCovers(-input.quantityDeltaPieces, line, bundle);
  const createdAt = nextActionTimestamp('Procurement correction action timestamp', purchase.updatedAt);
  const { lot, movements, ...place } =
    input.quantityDeltaPieces === 0
      ? unchangedStock
      : await correctStock({ ...input, purchase, line, createdAt }, writer, pendingChanges);
  const correction = procurementCorrectionSchema.parse({
    ...input,
    ...place,
    id: generateUuid(),
    businessId: writer.businessId,
    kind: 'manual',
    stockLotId: lot?.id ?? null,
    note: normalizeOptionalText(input.note),
    createdAt,
  });
  const after = { ...bundle, corrections: [...bundle.corrections, correction] };
  return {
    type: 'procurement.correct',
    payload: { purchase: changedPurchase(after, createdAt), correction, lot, movements },
    baseUpdatedAt: purchase.updatedAt,
    basis: bookedSoFar(bundle.corrections, line),
  } as const;
}

function assertCorrectionInRange({
  quantityDeltaPieces,
  amountLocalDelta,
}: ProcurementCorrectionInput): void {
  if (!Number.isSafeInteger(quantityDeltaPieces) || Math.abs(quantityDeltaPieces) > int32Max) {
    throw new Error('Изменение количества вышло за допустимый диапазон.');
  }
  if (!Number.isSafeInteger(amountLocalDelta) || !isCountableAmount(amountLocalDelta)) {
    throw new Error('Изменение суммы вышло за безопасный числовой диапазон.');
  }
  if (quantityDeltaPieces === 0 && amountLocalDelta === 0) {
    throw refusal('correction.nothing');
  }
}

interface CorrectedStock {
  locationId: string | null;
  variantId: string | null;
  lot: StockLot | null;
  movements: StockMovement[];
}

const unchangedStock: CorrectedStock = { locationId: null, variantId: null, lot: null, movements: [] };

interface CorrectedPieces extends ProcurementCorrectionInput {
  purchase: Purchase;
  line: PurchaseLine;
  createdAt: number;
}

async function correctStock(
  { purchase, line, quantityDeltaPieces, dayKey, createdAt, ...input }: CorrectedPieces,
  { storeContext }: Writer,
  pendingChanges: readonly LocalPendingChange[],
): Promise<CorrectedStock> {
  const { linkedVariantId: variantId } = line;
  if (purchase.mode !== 'operational') {
    throw refusal('correction.historical');
  }
  if (!variantId) throw refusal('correction.receiveFirst');
  if (!input.locationId) throw refusal('correction.choosePlace');
  const { id: locationId } = await requireActiveLocation(input.locationId, pendingChanges);
  const { variants, ...stock } = await loadVariantStock([variantId], pendingChanges);
  const [variant] = variants;
  if (!variant?.isActive) throw refusal('correction.variantGone');

  const note = normalizeOptionalText(input.note);
  const storeId = await resolveStockOperationStore(locationId, storeContext, pendingChanges);
  let countedOnHand = onHandAtLocation(stock.stockMovements, variantId, locationId);
  const move = (lotId: string, quantityDelta: number) => {
    countedOnHand = addSafeIntegers(countedOnHand, quantityDelta, 'Corrected on-hand quantity');
    return buildStockMovement({
      storeId,
      variantId,
      locationId,
      lotId,
      dayKey,
      movementType: 'adjustment',
      quantityDelta,
      reason: 'count-correction',
      // Cancelled moves can leave the books below 0, but nobody counts less than nothing.
      countedOnHand: Math.max(countedOnHand, 0),
      note,
      createdAt,
    });
  };

  if (quantityDeltaPieces < 0) {
    const quantity = -quantityDeltaPieces;
    const takes = allocateTransferLotsOldestFirst({ ...stock, variantId, locationId, quantity });
    const movements = takes.map((take) => move(take.lotId, -take.quantity));
    return { locationId, variantId, lot: null, movements };
  }
  assertPositiveCost(variant.defaultUnitCost, 'correction.noCost');
  assertStockValueCountable(variant.defaultUnitCost, quantityDeltaPieces);
  const lot = buildStockLot({
    variantId,
    unitCost: variant.defaultUnitCost,
    originType: 'adjustment',
    originRef: line.id,
    note,
    createdAt,
  });
  return { locationId, variantId, lot, movements: [move(lot.id, quantityDeltaPieces)] };
}
