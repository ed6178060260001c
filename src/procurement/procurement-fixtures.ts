// Records of one small order for tests: a supplier, his purchase, a line of ten pieces at 10 CNY, and what becomes of it.
import {
  type ProcurementCargo,
  type ProcurementCargoItem,
  type ProcurementCorrection,
  type Purchase,
  type PurchaseLine,
  type PurchaseReceipt,
  type PurchaseShortage,
  procurementCargoItemSchema,
  procurementCargoSchema,
  procurementCorrectionSchema,
  purchaseLineSchema,
  purchaseReceiptSchema,
  purchaseSchema,
  purchaseShortageSchema,
  type Supplier,
  type SupplierPayment,
  supplierPaymentSchema,
  supplierSchema,
} from '../domain/records/procurement';
import { testId, testNow } from '../store/test-device';
import type { CatalogueMerges } from './commands/catalogue-merges';
import type { Obstacles } from './purchases/overview/transit-rows';

const day = { dayKey: '2026-12-22', note: null, createdAt: testNow };
const times = { note: null, createdAt: testNow, updatedAt: testNow };
const ofLine = { purchaseId: testId(102), purchaseLineId: testId(103) };

export const testSupplier = (fields: Partial<Supplier> = {}) =>
  supplierSchema.parse({
    ...times,
    id: testId(101),
    name: 'Ли Вэй',
    searchText: 'ли вэй',
    region: 'china',
    currency: 'CNY',
    isActive: true,
    ...fields,
  });

export const testPurchase = (fields: Partial<Purchase> = {}) =>
  purchaseSchema.parse({
    ...times,
    id: testId(102),
    supplierId: testId(101),
    mode: 'operational',
    orderedDayKey: '2026-12-22',
    orderedAt: testNow,
    ...fields,
  });

export const testPurchaseLine = (fields: Partial<PurchaseLine> = {}) =>
  purchaseLineSchema.parse({
    ...times,
    id: testId(103),
    purchaseId: testId(102),
    modelName: '2512 Классик',
    category: null,
    color: null,
    sizeRangeText: null,
    piecesPerPack: 10,
    orderedQuantityPieces: 10,
    orderedUnitPriceLocal: 100_000,
    ...fields,
  });

export const testCargo = (fields: Partial<ProcurementCargo> = {}) =>
  procurementCargoSchema.parse({
    ...times,
    id: testId(108),
    cargoKind: 'bag',
    label: null,
    totalCostUsd: 0,
    ...fields,
  });

export const testCargoItem = (fields: Partial<ProcurementCargoItem> = {}) =>
  procurementCargoItemSchema.parse({
    ...times,
    id: testId(109),
    cargoId: testId(108),
    purchaseLineId: testId(103),
    allocatedQuantityPieces: 4,
    ...fields,
  });

/** All pieces are loose unless packs are given. */
export const testReceipt = (fields: Partial<PurchaseReceipt> = {}) =>
  purchaseReceiptSchema.parse({
    ...ofLine,
    id: testId(104),
    receivedDayKey: '2026-12-22',
    receivedAt: testNow,
    receivedQuantityPieces: 10,
    receivedPackCount: 0,
    receivedLooseQuantity: fields.receivedQuantityPieces ?? 10,
    piecesPerPackSnapshot: 10,
    actualUnitPriceLocal: 100_000,
    cargoUsdPerUnit: 0,
    usdToLocalRate: 72_000,
    usdToUzsRate: 126_500_000,
    cargoType: null,
    weightText: null,
    volumeText: null,
    calculatedUnitCostUzs: 20_000,
    finalUnitCostUzs: 20_000,
    wholesalePriceUzs: 30_000,
    retailPriceUzs: 40_000,
    note: null,
    createdAt: testNow,
    ...fields,
  });

export const testShortage = (fields: Partial<PurchaseShortage> = {}) =>
  purchaseShortageSchema.parse({
    ...ofLine,
    ...day,
    id: testId(105),
    shortageAt: testNow,
    quantityPieces: 1,
    ...fields,
  });

/** Of the amount unless pieces are given. */
export const testCorrection = (fields: Partial<ProcurementCorrection> = {}) =>
  procurementCorrectionSchema.parse({
    ...ofLine,
    ...day,
    id: testId(106),
    kind: 'manual',
    quantityDeltaPieces: 0,
    amountLocalDelta: fields.quantityDeltaPieces ? 0 : -10_000,
    ...(fields.quantityDeltaPieces && { locationId: testId(10), variantId: testId(11) }),
    ...fields,
  });

export const testSupplierPayment = (fields: Partial<SupplierPayment> = {}) =>
  supplierPaymentSchema.parse({
    ...day,
    id: testId(107),
    supplierId: testId(101),
    amountLocal: 50_000,
    ...fields,
  });

export const nothingMerged: CatalogueMerges = { productTargets: new Map(), mergedVariantIds: new Set() };
export const noObstacles: Obstacles = {
  blockedRecordIds: new Set(),
  idsBlockedForEdits: new Set(),
  merges: nothingMerged,
};
