// What arrived of a purchase. Goods of an operational purchase go into stock; those of a historical one only count
// towards the supplier's account.

import type { PurchaseReceivePayload } from '../../domain/commands/procurement-commands';
import type { LocalPendingChange } from '../../domain/commands/sync-records';
import { addSafeIntegers, multiplySafeIntegers, subtractSafeIntegers } from '../../domain/format/integers';
import { isCountableAmount } from '../../domain/format/money';
import { generateUuid } from '../../domain/records/ids';
import { normalizeOptionalText } from '../../domain/records/names';
import {
  type ProcurementCargoItem,
  type PurchaseLine,
  type PurchaseReceipt,
  procurementCargoItemSchema,
  purchaseLineSchema,
  purchaseReceiptSchema,
} from '../../domain/records/procurement';
import { type ProductVariant, productVariantSchema } from '../../domain/records/products';
import { addSchemaIssue } from '../../domain/text/schema-issues';
import type { Writer } from '../../session/begin-write';
import { loadRecordsWhere } from '../../store/table-readers';
import type { RenewCommand } from '../../sync/exchange/renewal';
import { writeChange } from '../../sync/queue/write-change';
import { calculateLandedCost } from '../rules/landed-cost';
import { lineOpenQuantity, lineUnassignedQuantity } from '../rules/line-quantities';
import { dayKeyToNoonUtc, nextActionTimestamp } from '../rules/moments';
import { goodsIdsOf } from '../rules/receipt-catalogue';
import { assertNoLaterReceipt } from '../rules/receipt-order';
import { refusal } from '../rules/refusal-texts';
import { isArchivedPurchase } from '../rules/statuses';
import { assertNonNegativeInt32, assertPositiveInt32 } from '../rules/whole-quantities';
import { loadCargoItemOf } from './cargoes';
import { requireProcurementOwner } from './procurement-owner';
import {
  assertNoneInDoubt,
  bookedMeanwhile,
  bookedSoFar,
  changedPurchase,
  type PurchaseBundle,
  requirePurchaseBundle,
  requirePurchaseLine,
} from './purchase-bundle';
import { type PurchaseReceiveInput, receiveInputOf } from './receive-input';
import { historicalGoods, stockReceivedGoods } from './received-goods';

const newReceiptSchema = purchaseReceiptSchema.superRefine((receipt, context) => {
  const { receivedQuantityPieces, actualUnitPriceLocal, cargoUsdPerUnit, finalUnitCostUzs } = receipt;
  const prices = [actualUnitPriceLocal, cargoUsdPerUnit, finalUnitCostUzs];
  if (!prices.every((price) => isCountableAmount(price, receivedQuantityPieces))) {
    addSchemaIssue(context, 'purchaseLine.totalOutOfRange', ['receivedQuantityPieces']);
  }
});

export async function receivePurchaseLine(input: PurchaseReceiveInput): Promise<string> {
  const writer = await requireProcurementOwner();
  assertPositiveInt32(input.receivedQuantityPieces, 'receipt.noQuantity');
  assertNonNegativeInt32(input.receivedPackCount, 'receipt.negativePacks');
  assertNonNegativeInt32(input.receivedLooseQuantity, 'receipt.negativeLoose');
  return writeChange(writer.session, async (pendingChanges) => {
    const ids = input.id ? [input.id] : [];
    const [received] = await loadRecordsWhere('purchaseReceipts', 'id', ids, pendingChanges);
    if (received) return { commands: [], result: received.id };
    const bundle = await requirePurchaseBundle(input.purchaseId, pendingChanges);
    const { basis, ...command } = await receiveCommand(input, bundle, writer, pendingChanges);
    await assertNoneInDoubt(basis);
    return { commands: [command], basis, result: command.payload.receipt.id };
  });
}

/** Its records keep their ids: what was sold of the goods meanwhile names them. */
export const renewReceipt: RenewCommand<'purchase.receive'> = async (refused, pendingChanges) => {
  const writer = await requireProcurementOwner();
  const { payload: made } = refused;
  const bundle = await requirePurchaseBundle(made.receipt.purchaseId, pendingChanges);
  const cargoItem = await loadCargoItemOf(made, pendingChanges);
  // What had come with a cargo that was given up has come without one, and another phone may have found it anywhere.
  const isCargoGivenUp = refused.isReentered && made.cargoItem && !cargoItem;
  const cargoItemId = isCargoGivenUp ? null : (cargoItem?.id ?? made.receipt.cargoItemId);
  const maybeSame = bookedMeanwhile(
    bundle.receipts,
    made.receipt,
    refused,
    (receipt) => isCargoGivenUp || receipt.cargoItemId === cargoItemId,
  );
  const count = maybeSame.reduce((pieces, { receivedQuantityPieces }) => pieces + receivedQuantityPieces, 0);
  // Made over what he knew, it is refused once more, and he is asked then.
  const isAskedLater = refused.isBehindAnother && refused.baseUpdatedAt !== bundle.purchase.updatedAt;
  if (count > 0 && !isAskedLater) throw refusal('receipt.receivedMeanwhile', { count });
  const goods = await loadPricedGoods(made, pendingChanges);
  const input = {
    ...receiveInputOf(made),
    cargoItemId,
    ...(count === 0 && pricesOfToday(made.receipt, refused.basis, goods)),
    ...(!goods && goodsOfOrder(made.receipt, bundle.lines)),
  };
  const known = { ...bundle, receipts: bundle.receipts.filter((receipt) => !maybeSame.includes(receipt)) };
  const { payload, ...command } = await receiveCommand(input, known, writer, pendingChanges);
  const { id, stockLotId, stockMovementId } = made.receipt;
  return {
    ...command,
    ...(count > 0 && { baseUpdatedAt: refused.baseUpdatedAt, basis: refused.basis }),
    payload: {
      ...payload,
      // Until he has decided, its pieces stay in the cargo: he may receive another of his receipts from there first.
      ...(count > 0 && cargoItem && { cargoItem }),
      ...asOldAsMade(payload, made),
      receipt: { ...payload.receipt, id, stockLotId, stockMovementId },
      lot: payload.lot && made.lot && { ...payload.lot, id: made.lot.id },
      movement: payload.movement &&
        made.movement && { ...payload.movement, id: made.movement.id, lotId: made.movement.lotId },
    },
  };
};

/** They were to come with another receipt of the order. Where that was given up, this one brings them. */
function goodsOfOrder({ productId, variantId }: PurchaseReceipt, lines: readonly PurchaseLine[]) {
  const made = lines.map(goodsIdsOf).find((ids) => ids.variantId === variantId);
  return (
    made && {
      existingProductId: made.productId === productId ? null : productId,
      existingVariantId: null,
    }
  );
}

/**
 * Whoever has tagged the goods since has done so over this receipt, and the server compares the times. They stay, unless
 * another phone has changed the goods.
 */
function asOldAsMade(renewed: PurchaseReceivePayload, made: PurchaseReceivePayload) {
  const isSameProduct = renewed.productBaseUpdatedAt === made.productBaseUpdatedAt;
  const isSameVariant = renewed.variantBaseUpdatedAt === made.variantBaseUpdatedAt;
  return {
    product: isSameProduct ? withTimesOf(made.product, renewed.product) : renewed.product,
    variant: isSameVariant ? withTimesOf(made.variant, renewed.variant) : renewed.variant,
  };
}

function withTimesOf<Row extends Pick<ProductVariant, 'id' | 'createdAt' | 'updatedAt'>>(
  made: Row | null,
  renewed: Row | null,
): Row | null {
  if (renewed === null || renewed.id !== made?.id) return renewed;
  const { createdAt, updatedAt } = made;
  return { ...renewed, createdAt, updatedAt };
}

/** The goods as the form had them; none that the receipt itself creates. */
async function loadPricedGoods(
  { receipt, variantBaseUpdatedAt }: Pick<PurchaseReceivePayload, 'receipt' | 'variantBaseUpdatedAt'>,
  pendingChanges: readonly LocalPendingChange[],
): Promise<ProductVariant | undefined> {
  if (!receipt.variantId || !variantBaseUpdatedAt) return undefined;
  const [variant] = await loadRecordsWhere('productVariants', 'id', [receipt.variantId], pendingChanges);
  return variant;
}

/**
 * A price that he had left as it was must not undo the one that another phone has set since. Where the goods are older
 * than he saw them, it came with a receipt of his own that is gone, and only this one still has it.
 */
function pricesOfToday(
  { wholesalePriceUzs, retailPriceUzs }: PurchaseReceipt,
  openedGoods: unknown,
  goods: ProductVariant | undefined,
) {
  const opened = productVariantSchema.safeParse(openedGoods).data;
  if (!opened || !goods || goods.updatedAt < opened.updatedAt) return {};
  return {
    ...(wholesalePriceUzs === opened.defaultWholesalePrice && {
      wholesalePriceUzs: goods.defaultWholesalePrice,
    }),
    ...(retailPriceUzs === opened.defaultRetailPrice && { retailPriceUzs: goods.defaultRetailPrice }),
  };
}

async function receiveCommand(
  input: PurchaseReceiveInput,
  bundle: PurchaseBundle,
  writer: Writer,
  pendingChanges: readonly LocalPendingChange[],
) {
  if (isArchivedPurchase(bundle.purchase)) throw refusal('receipt.archived');
  const line = requirePurchaseLine(bundle, input.purchaseLineId);
  assertPacksAddUp(line, input);
  const openQuantity = lineOpenQuantity({ line, ...bundle });
  if (openQuantity <= 0) throw refusal('receipt.lineClosed');

  const place = placeNewReceipt(bundle, input);
  const cargoItem = takeFromSource(
    bundle,
    line,
    input.cargoItemId ?? null,
    Math.min(input.receivedQuantityPieces, openQuantity),
    place.createdAt,
  );
  const cost = calculateLandedCost(input);
  const { links, ...stocked } =
    bundle.purchase.mode === 'operational'
      ? await stockReceivedGoods({ input, line, bundle, ...cost }, writer, place.createdAt, pendingChanges)
      : historicalGoods;
  const receipt = buildReceipt(input, {
    ...place,
    businessId: writer.businessId,
    piecesPerPackSnapshot: line.piecesPerPack,
    calculatedUnitCostUzs: cost.suggestedUnitCostUzs,
    finalUnitCostUzs: cost.finalUnitCostUzs,
    locationId: stocked.movement?.locationId ?? null,
    productId: links.linkedProductId,
    variantId: links.linkedVariantId,
    stockLotId: stocked.lot?.id ?? null,
    stockMovementId: stocked.movement?.id ?? null,
  });
  const after = { ...bundle, receipts: [...bundle.receipts, receipt] };
  return {
    type: 'purchase.receive',
    payload: {
      purchase: changedPurchase(after, receipt.createdAt),
      line: purchaseLineSchema.parse({ ...line, ...links, updatedAt: receipt.createdAt }),
      receipt,
      cargoItem,
      ...stocked,
    },
    baseUpdatedAt: bundle.purchase.updatedAt,
    basis: {
      ...(await loadPricedGoods({ receipt, ...stocked }, pendingChanges)),
      ...bookedSoFar(bundle.receipts, line),
    },
  } as const;
}

/** The catalogue's goods that the form names are no part of the receipt: it has those that the pieces went to. */
function buildReceipt(
  { existingProductId, existingVariantId, manualFinalUnitCostUzs, ...entered }: PurchaseReceiveInput,
  settled: Partial<PurchaseReceipt>,
): PurchaseReceipt {
  return newReceiptSchema.parse({
    ...entered,
    cargoItemId: entered.cargoItemId ?? null,
    cargoType: normalizeOptionalText(entered.cargoType),
    weightText: normalizeOptionalText(entered.weightText),
    volumeText: normalizeOptionalText(entered.volumeText),
    note: normalizeOptionalText(entered.note),
    voidedAt: null,
    ...settled,
  });
}

function assertPacksAddUp({ piecesPerPack }: PurchaseLine, input: PurchaseReceiveInput): void {
  const packed = multiplySafeIntegers(piecesPerPack, input.receivedPackCount, 'Received pack quantity');
  const pieces = addSafeIntegers(packed, input.receivedLooseQuantity, 'Received quantity');
  if (pieces !== input.receivedQuantityPieces) {
    throw refusal('receipt.packsDiffer');
  }
}

/** It comes after every receipt that the line has: which pieces were ordered and which came on top is settled then. */
function placeNewReceipt(
  { purchase, receipts }: PurchaseBundle,
  { id = generateUuid(), purchaseLineId, receivedDayKey }: PurchaseReceiveInput,
): Pick<PurchaseReceipt, 'id' | 'receivedAt' | 'createdAt'> {
  const receivedAt = dayKeyToNoonUtc(receivedDayKey);
  const ofSameDay = receipts.filter(
    (receipt) => receipt.purchaseLineId === purchaseLineId && receipt.receivedAt === receivedAt,
  );
  const priorTimes = [purchase.updatedAt, ...ofSameDay.map(({ createdAt }) => createdAt)];
  const createdAt = nextActionTimestamp('Receipt timestamp', ...priorTimes);
  assertNoLaterReceipt({
    receipts,
    purchaseLineId,
    receiptId: id,
    receivedAt,
    createdAt,
    refusalKey: 'receipt.beforeLater',
  });
  return { id, receivedAt, createdAt };
}

/** Answers with the cargo item that holds less now; null for goods that came without a cargo. */
function takeFromSource(
  { cargoItems, ...bundle }: PurchaseBundle,
  line: PurchaseLine,
  cargoItemId: string | null,
  quantity: number,
  updatedAt: number,
): ProcurementCargoItem | null {
  if (cargoItemId === null) {
    if (quantity > lineUnassignedQuantity({ line, cargoItems, ...bundle })) {
      throw refusal('receipt.inCargo');
    }
    return null;
  }
  const item = cargoItems.find(({ id, purchaseLineId }) => id === cargoItemId && purchaseLineId === line.id);
  if (!item) throw refusal('receipt.cargoGone');
  if (quantity > item.allocatedQuantityPieces) {
    throw refusal('receipt.notInCargo');
  }
  const allocatedQuantityPieces = subtractSafeIntegers(item.allocatedQuantityPieces, quantity);
  return procurementCargoItemSchema.parse({ ...item, allocatedQuantityPieces, updatedAt });
}
