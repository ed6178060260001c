// What the receive sheet shows: whatever was typed, and elsewhere what it proposes. The proposals follow the books while
// the sheet is open, so that pieces which another phone receives meanwhile are not received twice.
import { z } from 'zod';
import { addSafeIntegers, multiplySafeIntegers } from '../../../../domain/format/integers';
import { toMoneyInputText } from '../../../../domain/format/money';
import { scaledDecimalToText } from '../../../../domain/format/scaled-decimals';
import { readNumber, requireNumber } from '../../../../domain/format/typed-numbers';
import { canonicalProductIdMap } from '../../../../domain/records/merged-goods';
import type { PurchaseReceipt } from '../../../../domain/records/procurement';
import type { UiLocale } from '../../../../domain/text/translate';
import type { PurchaseReceiveInput } from '../../../commands/receive-input';
import type { Catalogue } from '../../../line-form/catalog-product-options';
import { cargoUsdPerPiece } from '../../../rules/landed-cost';
import { amountOfOtherPrice } from '../../../rules/line-quantities';
import { latestBookableDay } from '../../../rules/moments';
import { latestReceiptForPrefill } from '../../../rules/receipt-order';
import type { ProcurementOverview, TransitLineRow } from '../../overview/procurement-overview';
import { receiveCatalogDefaults } from '../../overview/receive-proposals';
import type { ReceiveTarget } from './receive-target';

const text = z.string();

export const typedReceiptSchema = z
  .object({
    /** Of the receipt that it becomes. */
    id: text,
    receivedDayKey: text,
    receivedPackCount: text,
    receivedLooseQuantity: text,
    actualUnitPriceLocal: text,
    cargoUsdPerUnit: text,
    usdToLocalRate: text,
    usdToUzsRate: text,
    manualFinalUnitCostUzs: text,
    existingProductId: text,
    existingVariantId: text,
    wholesalePriceUzs: text,
    retailPriceUzs: text,
    locationId: text,
    note: text,
  })
  .partial();

export const receiptFormPrefix = 'receipt:';
export const receiptFormName = ({
  cargoItemId,
  purchaseLineId,
}: Pick<PurchaseReceipt, 'cargoItemId' | 'purchaseLineId'>) =>
  `${receiptFormPrefix}${cargoItemId ?? purchaseLineId}`;

/** Only what somebody has typed or chosen; undefined where the proposal shall stand again. */
export type TypedReceipt = z.infer<typeof typedReceiptSchema>;
export type ReceiveForm = Required<Omit<TypedReceipt, 'id'>>;

export type CostFields = Pick<
  ReceiveForm,
  'actualUnitPriceLocal' | 'cargoUsdPerUnit' | 'usdToLocalRate' | 'usdToUzsRate'
>;

export type SalePrices = Pick<ReceiveForm, 'wholesalePriceUzs' | 'retailPriceUzs'>;

/** The price as it was ordered, the freight as the cargo costs, and what is unknown as it was last time. */
export function proposeCost(
  row: TransitLineRow,
  productId: string | null,
  overview: ProcurementOverview,
): CostFields {
  const freight = freightOfCargo(row, overview);
  return {
    actualUnitPriceLocal: scaledDecimalToText(row.orderedUnitPriceLocal),
    cargoUsdPerUnit: freight === null ? '' : scaledDecimalToText(freight),
    usdToLocalRate: '',
    usdToUzsRate: '',
    ...costOfLatestReceipt(row, productId, overview),
  };
}

/** Without the freight where the cargo itself tells it. */
export function costOfLatestReceipt(
  row: TransitLineRow,
  linkedProductId: string | null,
  overview: ProcurementOverview,
): Partial<CostFields> {
  const { purchaseReceipts: receipts, purchases, suppliers } = overview;
  const { supplierId } = row;
  const latest = latestReceiptForPrefill({ purchases, suppliers, receipts, supplierId, linkedProductId });
  if (!latest) return {};
  const rates = {
    usdToLocalRate: scaledDecimalToText(latest.usdToLocalRate),
    usdToUzsRate: scaledDecimalToText(latest.usdToUzsRate),
  };
  return freightOfCargo(row, overview) === null
    ? { ...rates, cargoUsdPerUnit: scaledDecimalToText(latest.cargoUsdPerUnit) }
    : rates;
}

/**
 * Heavy goods bear more than their share: what the last of them bore stands until the cargo is changed. Each receipt and
 * each change dates what is left there; a receipt made before a change may arrive after it.
 */
function freightOfCargo(
  { cargoId, cargoItemId }: TransitLineRow,
  { procurementCargoes, procurementCargoItems, purchaseReceipts }: ProcurementOverview,
): number | null {
  const cargo = procurementCargoes.find(({ id }) => id === cargoId);
  if (!cargo) return null;
  const left = procurementCargoItems.find(({ id }) => id === cargoItemId);
  const latest = purchaseReceipts.find(
    (receipt) =>
      receipt.cargoItemId === cargoItemId &&
      receipt.createdAt === left?.updatedAt &&
      receipt.createdAt > cargo.updatedAt,
  );
  return latest?.cargoUsdPerUnit ?? cargoUsdPerPiece(cargo, procurementCargoItems, purchaseReceipts);
}

/** What was typed for the receipt. Goods that it created itself are proposed anew: by now others may go by their name. */
export function typedReceiptOf(receipt: PurchaseReceipt, hasNewGoods: boolean): TypedReceipt {
  const { calculatedUnitCostUzs, finalUnitCostUzs, locationId, productId, variantId } = receipt;
  return {
    id: receipt.id,
    receivedDayKey: receipt.receivedDayKey,
    receivedPackCount: String(receipt.receivedPackCount),
    receivedLooseQuantity: String(receipt.receivedLooseQuantity),
    actualUnitPriceLocal: scaledDecimalToText(receipt.actualUnitPriceLocal),
    cargoUsdPerUnit: scaledDecimalToText(receipt.cargoUsdPerUnit),
    usdToLocalRate: scaledDecimalToText(receipt.usdToLocalRate),
    usdToUzsRate: scaledDecimalToText(receipt.usdToUzsRate),
    manualFinalUnitCostUzs: finalUnitCostUzs === calculatedUnitCostUzs ? '' : String(finalUnitCostUzs),
    wholesalePriceUzs: toMoneyInputText(receipt.wholesalePriceUzs),
    retailPriceUzs: toMoneyInputText(receipt.retailPriceUzs),
    note: receipt.note ?? '',
    ...(locationId && { locationId }),
    ...(productId &&
      variantId &&
      !hasNewGoods && { existingProductId: productId, existingVariantId: variantId }),
  };
}

export interface ReceiveProposals {
  target: ReceiveTarget;
  cost: CostFields;
  /** Of goods that were given up, until others bring their own. */
  keptPrices: Partial<SalePrices>;
  /** Empty for goods that go into no stock, and until it is read. */
  catalogue: Catalogue;
  places: readonly { id: string }[];
  today: string;
}

export function receiveFormOf(
  typed: TypedReceipt,
  { target, cost, keptPrices, catalogue, places, today }: ReceiveProposals,
): ReceiveForm {
  const { row, availablePieces } = target;
  const packSize = Math.max(row.piecesPerPack, 1);
  const goods = receiveCatalogDefaults({
    target: chosenGoods(target, typed, catalogue),
    ...catalogue,
    activeLocations: places,
  });
  // Nobody sells for nothing: a price that the catalogue does not know is still to be typed.
  const price = (proposed: string) =>
    row.purchaseMode === 'operational' && proposed === '0' ? '' : proposed;
  return {
    receivedDayKey: latestBookableDay(today, target.latestReceiptDayKey),
    receivedPackCount: String(Math.floor(availablePieces / packSize)),
    receivedLooseQuantity: String(availablePieces % packSize),
    ...cost,
    manualFinalUnitCostUzs: '',
    note: '',
    ...goods,
    wholesalePriceUzs: price(goods.wholesalePriceUzs),
    retailPriceUzs: price(goods.retailPriceUzs),
    ...keptPrices,
    ...Object.fromEntries(Object.entries(typed).filter(([, value]) => value !== undefined)),
  };
}

/** Another product than the line's own brings its own variant along. */
function chosenGoods(
  { row, sameGoodsId }: ReceiveTarget,
  { existingProductId, existingVariantId }: TypedReceipt,
  { products }: Catalogue,
) {
  const sameProductId = canonicalProductIdMap(products).get(sameGoodsId ?? '');
  return {
    ...row,
    linkedProductId: existingProductId || row.linkedProductId || (sameProductId ?? null),
    linkedVariantId: existingVariantId || (existingProductId ? null : row.linkedVariantId),
  };
}

/** 0 while the figures can't be read. */
export function receivedQuantityOfForm(
  form: Pick<ReceiveForm, 'receivedPackCount' | 'receivedLooseQuantity'>,
  piecesPerPack: number,
): number {
  try {
    return readQuantity(form, piecesPerPack).receivedQuantityPieces;
  } catch {
    return 0;
  }
}

/** In the supplier's account, once the receipt is booked; 0 while its price can't be read. */
export function amountToCorrect(
  form: ReceiveForm,
  { piecesPerPack, purchaseLineId }: TransitLineRow,
  overview: ProcurementOverview,
): number {
  const { value: actualUnitPriceLocal } = readNumber(form.actualUnitPriceLocal, 'decimal');
  const line = overview.purchaseLines.find(({ id }) => id === purchaseLineId);
  if (!line || actualUnitPriceLocal === null) return 0;
  return amountOfOtherPrice({
    line,
    receipts: overview.purchaseReceipts,
    shortages: overview.purchaseShortages,
    corrections: overview.procurementCorrections,
    received: { receivedQuantityPieces: receivedQuantityOfForm(form, piecesPerPack), actualUnitPriceLocal },
  });
}

function readQuantity(
  form: Pick<ReceiveForm, 'receivedPackCount' | 'receivedLooseQuantity'>,
  piecesPerPack: number,
) {
  const receivedPackCount = requireNumber(form.receivedPackCount || '0', 'whole');
  const receivedLooseQuantity = requireNumber(form.receivedLooseQuantity || '0', 'whole');
  const packed = multiplySafeIntegers(receivedPackCount, piecesPerPack, 'Received pack quantity');
  return {
    receivedPackCount,
    receivedLooseQuantity,
    receivedQuantityPieces: addSafeIntegers(packed, receivedLooseQuantity, 'Received quantity'),
  };
}

/** Fails with the first figure that can't be read. */
export function receiptInputOf(
  form: ReceiveForm,
  row: TransitLineRow,
  locale: UiLocale,
): PurchaseReceiveInput {
  const isOperational = row.purchaseMode === 'operational';
  const stocked = (id: string) => (isOperational && id) || null;
  const rate = (typed: string) => requireNumber(typed, 'positiveDecimal');
  return {
    purchaseId: row.purchaseId,
    purchaseLineId: row.purchaseLineId,
    cargoItemId: row.cargoItemId,
    receivedDayKey: form.receivedDayKey,
    ...readQuantity(form, row.piecesPerPack),
    actualUnitPriceLocal: requireNumber(form.actualUnitPriceLocal, 'decimal'),
    cargoUsdPerUnit: requireNumber(form.cargoUsdPerUnit || '0', 'decimal'),
    usdToLocalRate: rate(form.usdToLocalRate),
    usdToUzsRate: rate(form.usdToUzsRate),
    wholesalePriceUzs: requireNumber(form.wholesalePriceUzs, 'money', locale),
    retailPriceUzs: requireNumber(form.retailPriceUzs, 'money', locale),
    manualFinalUnitCostUzs:
      form.manualFinalUnitCostUzs.trim() === ''
        ? null
        : requireNumber(form.manualFinalUnitCostUzs, 'money', locale),
    locationId: stocked(form.locationId),
    existingProductId: stocked(form.existingProductId),
    existingVariantId: stocked(form.existingVariantId),
    note: form.note,
  };
}
