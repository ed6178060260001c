// Where the demo shop's goods came from: one supplier is owed yuan and has goods on the road, the other is paid in full.
import { addDaysToDayKey, type DayKey, parseDayKey, toDayKey } from '../../domain/format/days';
import { generateUuid } from '../../domain/records/ids';
import { normalizeSearchText } from '../../domain/records/names';
import {
  type Purchase,
  type PurchaseLine,
  type PurchaseReceipt,
  type PurchaseShortage,
  purchaseLineSchema,
  purchaseReceiptSchema,
  purchaseSchema,
  purchaseShortageSchema,
  type Supplier,
  type SupplierPayment,
  supplierPaymentSchema,
  supplierSchema,
} from '../../domain/records/procurement';
import type { ProductVariant } from '../../domain/records/products';
import type { StockMovement } from '../../domain/records/stock';
import type { DemoCatalogue } from './demo-catalogue';
import type { DemoMoments } from './demo-moments';

/** Always the same, so that an account can be opened by its address. */
export const demoSupplierIds = {
  china: '00000000-0000-4000-8000-000000000101',
  bishkek: '00000000-0000-4000-8000-000000000102',
} as const;

export interface DemoPurchases {
  suppliers: Supplier[];
  purchases: Purchase[];
  purchaseLines: PurchaseLine[];
  purchaseReceipts: PurchaseReceipt[];
  purchaseShortages: PurchaseShortage[];
  supplierPayments: SupplierPayment[];
}

/** Prices of the day, scaled like all foreign money. */
const yuanRate = { usdToLocalRate: 72_000, usdToUzsRate: 126_500_000 };
const somRate = { usdToLocalRate: 870_000, usdToUzsRate: 126_500_000 };

/** Names the stock that the movements brought in, and moves none itself. */
export function buildDemoPurchases(
  { variants }: DemoCatalogue,
  stockMovements: readonly StockMovement[],
  { today, twoDaysAgo, yesterday }: DemoMoments,
): DemoPurchases {
  const daysAgo = (days: number) => addDaysToDayKey(today, -days);
  const china = buildSupplier(1, daysAgo(60), {
    id: demoSupplierIds.china,
    region: 'china',
    currency: 'CNY',
    note: '30% вперёд, остальное при отправке.',
  });
  const bishkek = buildSupplier(2, daysAgo(14), {
    id: demoSupplierIds.bishkek,
    region: 'bishkek',
    currency: 'KGS',
    note: null,
  });

  const pastOrder = buildPurchase(china, daysAgo(60), {
    mode: 'historical',
    note: 'Перенесено из тетради.',
    closedAt: noonOf(daysAgo(35)),
  });
  const openOrder = buildPurchase(china, daysAgo(20), {
    estimatedArrivalDayKey: addDaysToDayKey(today, 10),
    updatedAt: twoDaysAgo,
  });
  const closedOrder = buildPurchase(bishkek, daysAgo(14), { closedAt: yesterday });

  const kidsLine = buildLine(pastOrder, {
    modelName: 'Kids Soft',
    category: 'Детское',
    color: 'Розовый',
    sizeRangeText: '6-10',
    piecesPerPack: 5,
    orderedQuantityPieces: 40,
    orderedUnitPriceLocal: 380_000,
  });
  const classicLine = buildLine(openOrder, {
    ...linkTo(variants.blackClassic),
    modelName: '2512 Классик',
    category: 'Рубашки',
    piecesPerPack: 10,
    orderedQuantityPieces: 20,
    orderedUnitPriceLocal: 840_000,
  });
  const basicLine = buildLine(openOrder, {
    modelName: 'City Basic',
    category: 'Повседневное',
    color: 'Оливковый',
    sizeRangeText: 'M-L',
    piecesPerPack: 10,
    orderedQuantityPieces: 30,
    orderedUnitPriceLocal: 475_500,
    // Lines of one moment would stand in another order in every new demo.
    createdAt: openOrder.createdAt + 1,
  });
  const linenLine = buildLine(closedOrder, {
    ...linkTo(variants.blueLinen),
    modelName: '2345 Лён',
    category: 'Рубашки',
    piecesPerPack: 4,
    orderedQuantityPieces: 10,
    orderedUnitPriceLocal: 7_000_000,
  });

  return {
    suppliers: [china, bishkek],
    purchases: [pastOrder, openOrder, closedOrder],
    purchaseLines: [kidsLine, classicLine, basicLine, linenLine],
    purchaseReceipts: [
      buildReceipt(kidsLine, variants.pinkKids, noonOf(daysAgo(35)), {
        ...yuanRate,
        receivedQuantityPieces: 40,
        cargoUsdPerUnit: 5_000,
      }),
      buildReceipt(classicLine, variants.blackClassic, twoDaysAgo, {
        ...yuanRate,
        ...stockThatCame(variants.blackClassic, stockMovements),
        cargoUsdPerUnit: 12_000,
      }),
      buildReceipt(linenLine, variants.blueLinen, yesterday, {
        ...somRate,
        ...stockThatCame(variants.blueLinen, stockMovements),
        cargoUsdPerUnit: 13_000,
      }),
    ],
    purchaseShortages: [buildShortage(linenLine, 2, yesterday)],
    supplierPayments: [
      buildPayment(china, daysAgo(34), 15_200_000),
      buildPayment(china, daysAgo(19), 10_000_000),
      buildPayment(bishkek, daysAgo(1), 56_000_000),
    ],
  };
}

/** Purchases and payments are dated by their day, at its noon. */
function noonOf(dayKey: DayKey): number {
  return Number(parseDayKey(dayKey));
}

function buildSupplier(
  number: number,
  firstDay: DayKey,
  fields: Pick<Supplier, 'id' | 'region' | 'currency' | 'note'>,
): Supplier {
  const name = `Демо-поставщик ${number}`;
  return supplierSchema.parse({
    ...fields,
    name,
    searchText: normalizeSearchText(name),
    isActive: true,
    createdAt: noonOf(firstDay),
    updatedAt: noonOf(firstDay),
  });
}

function buildPurchase(supplier: Supplier, orderedDayKey: DayKey, fields: Partial<Purchase>): Purchase {
  const orderedAt = noonOf(orderedDayKey);
  return purchaseSchema.parse({
    id: generateUuid(),
    supplierId: supplier.id,
    mode: 'operational',
    orderedDayKey,
    orderedAt,
    note: null,
    createdAt: orderedAt,
    updatedAt: fields.closedAt ?? orderedAt,
    ...fields,
  });
}

type OrderedGoods = Pick<
  PurchaseLine,
  'modelName' | 'category' | 'piecesPerPack' | 'orderedQuantityPieces' | 'orderedUnitPriceLocal'
> &
  Partial<PurchaseLine>;

function buildLine(purchase: Purchase, goods: OrderedGoods): PurchaseLine {
  return purchaseLineSchema.parse({
    id: generateUuid(),
    purchaseId: purchase.id,
    note: null,
    createdAt: purchase.createdAt,
    updatedAt: purchase.createdAt,
    ...goods,
  });
}

function linkTo({ id, productId, color, sizeRangeText }: ProductVariant) {
  return { linkedProductId: productId, linkedVariantId: id, color, sizeRangeText };
}

function stockThatCame(variant: ProductVariant, movements: readonly StockMovement[]) {
  const arrival = movements.find(
    ({ variantId, movementType }) => variantId === variant.id && movementType === 'receive',
  );
  return {
    productId: variant.productId,
    variantId: variant.id,
    locationId: arrival?.locationId,
    stockLotId: arrival?.lotId,
    stockMovementId: arrival?.id,
    receivedQuantityPieces: arrival?.quantityDelta,
  };
}

/** The variant's prices are those that its latest goods came in with. */
function buildReceipt(
  line: PurchaseLine,
  { defaultUnitCost, defaultWholesalePrice, defaultRetailPrice }: ProductVariant,
  createdAt: number,
  fields: Partial<Record<keyof PurchaseReceipt, unknown>> & { receivedQuantityPieces: number | undefined },
): PurchaseReceipt {
  const { receivedQuantityPieces = 0 } = fields;
  const receivedDayKey = toDayKey(createdAt);
  return purchaseReceiptSchema.parse({
    id: generateUuid(),
    purchaseId: line.purchaseId,
    purchaseLineId: line.id,
    receivedDayKey,
    receivedAt: noonOf(receivedDayKey),
    receivedPackCount: Math.floor(receivedQuantityPieces / line.piecesPerPack),
    receivedLooseQuantity: receivedQuantityPieces % line.piecesPerPack,
    piecesPerPackSnapshot: line.piecesPerPack,
    actualUnitPriceLocal: line.orderedUnitPriceLocal,
    cargoType: null,
    weightText: null,
    volumeText: null,
    calculatedUnitCostUzs: defaultUnitCost,
    finalUnitCostUzs: defaultUnitCost,
    wholesalePriceUzs: defaultWholesalePrice,
    retailPriceUzs: defaultRetailPrice,
    note: null,
    createdAt,
    ...fields,
  });
}

function buildShortage(line: PurchaseLine, quantityPieces: number, createdAt: number): PurchaseShortage {
  const dayKey = toDayKey(createdAt);
  return purchaseShortageSchema.parse({
    id: generateUuid(),
    purchaseId: line.purchaseId,
    purchaseLineId: line.id,
    dayKey,
    shortageAt: noonOf(dayKey),
    quantityPieces,
    note: null,
    createdAt,
  });
}

function buildPayment(supplier: Supplier, dayKey: DayKey, amountLocal: number): SupplierPayment {
  return supplierPaymentSchema.parse({
    id: generateUuid(),
    supplierId: supplier.id,
    dayKey,
    amountLocal,
    note: null,
    createdAt: noonOf(dayKey),
  });
}
