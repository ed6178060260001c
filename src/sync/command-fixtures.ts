// One small shop, and a command of every kind that it can send.
import type { CommandPayloadInput, CommandType } from '../domain/commands/command-payloads';
import {
  sampleCustomer,
  sampleFinalizedDraft,
  sampleId,
  sampleLot,
  sampleMovement,
  samplePayment,
  sampleProduct,
  sampleSale,
  sampleSaleLine,
  sampleVariant,
  sampleVoidedSales,
} from '../domain/commands/sample-records';
import { copyDefaultSeasonSellingMonths } from '../domain/records/app-settings';
import { buildContainerLocation, buildStoreLocation } from '../domain/records/locations';
import type { StockMovement } from '../domain/records/stock';
import {
  testCargo,
  testCargoItem,
  testCorrection,
  testPurchase,
  testPurchaseLine,
  testReceipt,
  testShortage,
  testSupplier,
  testSupplierPayment,
} from '../procurement/procurement-fixtures';
import { knownRecords } from './test-refusals';

const note = 'до обеда';
const stamps = { createdAt: 1, updatedAt: 1 };
const variant = sampleVariant({ color: 'синий' });
export const customer = sampleCustomer({ phone: '+998 90 123-45-67', shopName: 'Чорсу 12' });
const shop = buildStoreLocation(1, { id: sampleId(31), label: 'Бозор' });
const warehouse = { ...buildContainerLocation('C1'), id: sampleId(32) };
const level = {
  id: sampleId(33),
  locationId: warehouse.id,
  label: 'Низ',
  rows: 2,
  columns: 2,
  cells: [],
  sortOrder: 1,
  ...stamps,
};
const expense = {
  id: sampleId(34),
  businessId: null,
  storeId: null,
  categoryId: null,
  categoryLabel: 'Обед',
  amount: 45_000,
  dayKey: '2026-12-22',
  note,
  createdAt: 1,
  voidedAt: null,
};
const archived = { archivedAt: 1, archivedByUserId: sampleId(35), archiveReason: 'Ввели дважды' };
const purchase = testPurchase({ note });
const line = testPurchaseLine({ color: 'чёрный' });
const shortage = testShortage({ quantityPieces: 3 });
const cargo = testCargo({ label: '7', totalCostUsd: 1_200_000, estimatedArrivalDayKey: '2026-12-29' });
const list = {
  id: sampleId(36),
  status: 'draft' as const,
  title: 'Утро',
  note: null,
  ...stamps,
  lines: [
    {
      id: sampleId(37),
      variantId: variant.id,
      fromLocationId: warehouse.id,
      toLocationId: shop.id,
      quantity: 12,
      note: null,
    },
  ],
};
const cart = sampleFinalizedDraft({ lines: [sampleSaleLine()] });
/** A phone that has all that the commands name. */
export const recordOf = knownRecords({
  customers: [customer],
  products: [sampleProduct()],
  productVariants: [variant],
  stockLocations: [shop, warehouse],
  warehouseMapLevels: [level],
  expenses: [expense],
  suppliers: [testSupplier()],
  purchases: [purchase],
  purchaseLines: [line],
  purchaseShortages: [shortage],
  procurementCargoes: [cargo],
  transferDrafts: [list as never],
  saleDrafts: [cart],
});

const moved = (fields: Partial<StockMovement>) =>
  sampleMovement({ transferGroupId: sampleId(38), ...fields });
const sale = {
  finalizedDraft: sampleFinalizedDraft(),
  sale: sampleSale(),
  saleLines: [sampleSaleLine()],
  saleLineLotAllocations: [],
  stockLots: [],
  payment: null,
  paymentAllocations: [],
  stockMovements: [sampleMovement({ movementType: 'sale', quantityDelta: -1, refSaleId: sampleSale().id })],
};
const voided = {
  ...sampleVoidedSales(),
  reversalSaleLines: [sampleSaleLine()],
  reversalPayment: null,
  reversalPaymentAllocations: [],
  reversalStockMovements: [sampleMovement({ movementType: 'sale-void', refSaleId: sampleSale().id })],
};
const openingDebt = { id: sampleId(50), originType: 'opening-balance' as const };
const reversal = samplePayment({ kind: 'void-reversal' });
const settings = {
  id: 'app' as const,
  seedVersion: 1,
  roleProfiles: [],
  seasonSellingMonths: copyDefaultSeasonSellingMonths(),
  ...stamps,
};
const goods = {
  product: sampleProduct({
    category: 'Верхняя одежда',
    colors: ['синий'],
    seasons: ['winter'],
    garmentType: 'jacket',
    tags: ['fabric:флис'],
  }),
  variants: [variant],
};
const bareReceipt = { cargoItem: null, product: null, variant: null, lot: null, movement: null };

/** One command of each kind. */
export const samplePayloads: { [Type in CommandType]: CommandPayloadInput<Type> } = {
  'sale.finalize': sale,
  'sale.void': voided,
  'sale.replace': {
    sourceSaleId: voided.originalSale.id,
    draftBaseUpdatedAt: 1,
    voidRecords: voided,
    replacementRecords: {
      ...sale,
      finalizedDraft: sampleFinalizedDraft({ correctionSourceSaleId: voided.originalSale.id }),
      sale: sampleSale({ id: sampleId(52), correctsSaleId: voided.originalSale.id }),
    },
  },
  'sale.correct-customer': { sale: sampleSale(), payments: [] },
  'sale.correct-line-variant': {
    sale: sampleSale(),
    saleLine: sampleSaleLine(),
    deletedSaleLineLotAllocationIds: [],
    saleLineLotAllocations: [],
    stockLots: [],
    stockMovements: [sampleMovement(), sampleMovement({ id: sampleId(53) })],
  },
  'sale.correct-lines': {
    sale: sampleSale(),
    saleLines: [sampleSaleLine()],
    deletedSaleLineIds: [],
    deletedSaleLineLotAllocationIds: [],
    saleLineLotAllocations: [],
    stockLots: [],
    stockMovements: [],
  },
  'payment.settle': { payment: samplePayment({ note }), paymentAllocations: [] },
  'payment.void-settlement': {
    paymentId: sampleId(12),
    paymentAllocationIds: [],
    reversalPayments: [reversal],
  },
  'payment.credit-payout': { payment: samplePayment({ kind: 'credit-payout' }) },
  'payment.void-credit-payout': {
    paymentId: sampleId(12),
    reversalPayment: { ...reversal, note: `credit-payout-void:${sampleId(12)}` },
  },
  'customer.add-debt': { sale: sampleSale({ ...openingDebt, note }) },
  'customer.correct-debt': {
    voidRecords: {
      ...voided,
      ...sampleVoidedSales(openingDebt),
      reversalSaleLines: [],
      reversalStockMovements: [],
    },
    replacementSale: sampleSale({
      ...openingDebt,
      id: sampleId(54),
      correctsSaleId: openingDebt.id,
      subtotal: 70_000,
      total: 70_000,
      debtRemaining: 70_000,
    }),
  },
  'customer.upsert': { customer },
  'customer.delete': { customerId: customer.id },
  'product.upsert': { product: goods.product },
  'product.save': goods,
  'product.save-with-initial-stock': {
    ...goods,
    initialStock: [{ lot: sampleLot(), movement: sampleMovement({ locationId: warehouse.id }) }],
  },
  'product.delete': { productId: goods.product.id, variantIds: [] },
  'product.merge': {
    targetProduct: sampleProduct({ id: sampleId(55), modelName: 'Куртка зимняя' }),
    targetVariant: variant,
    updatedSaleDrafts: [],
    updatedSaleLines: [],
    updatedStockLots: [],
    updatedStockMovements: [],
    updatedPurchaseLines: [],
    updatedPurchaseReceipts: [],
    updatedProcurementCorrections: [],
    updatedWarehouseMapLevels: [],
    deletedProductId: goods.product.id,
    deletedVariantIds: [variant.id],
  },
  'sku.upsert': { variant },
  'sku.setActive': { variant: { ...variant, isActive: false } },
  'supplier.upsert': { supplier: testSupplier({ note }) },
  'purchase.save': { purchase, lines: [line] },
  'purchase.delete': { purchaseId: purchase.id, lineIds: [], deletedAt: 1 },
  'purchase.archive': { purchase: { ...purchase, ...archived }, supplierBalanceTreatment: 'preserve' },
  'purchase.archive-duplicate': { purchase: { ...purchase, ...archived }, offsetCorrections: [] },
  'purchase.receive': {
    purchase,
    line,
    receipt: testReceipt({ locationId: warehouse.id, cargoUsdPerUnit: 5_000, note }),
    ...bareReceipt,
  },
  'purchase.void-receipt': { purchase, receipt: testReceipt(), cargoItem: null, reversalMovement: null },
  'purchase.record-shortage': { purchase, shortage },
  'purchase.delete-shortage': { purchase, purchaseId: purchase.id, shortageId: shortage.id, deletedAt: 1 },
  'purchase.set-estimated-arrival': { purchase: { ...purchase, estimatedArrivalDayKey: '2026-12-29' } },
  'procurement.correct': {
    purchase,
    correction: testCorrection({
      quantityDeltaPieces: -2,
      amountLocalDelta: 5_000,
      locationId: warehouse.id,
      variantId: variant.id,
    }),
    lot: null,
    movements: [],
  },
  'supplierPayment.create': { supplierPayment: testSupplierPayment({ note }) },
  'supplierPayment.reverse': {
    reversalPayment: testSupplierPayment({ kind: 'reversal', originalPaymentId: sampleId(56) }),
  },
  'cargo.save': { cargo, items: [testCargoItem()] },
  'cargo.delete': { cargoId: cargo.id, deletedAt: 1 },
  'inventory.receive': { variant, lot: sampleLot(), movement: sampleMovement({ locationId: warehouse.id }) },
  'inventory.transfer': {
    movements: [
      moved({ movementType: 'transfer-out', quantityDelta: -10, locationId: warehouse.id }),
      moved({ id: sampleId(57), movementType: 'transfer-in', locationId: shop.id }),
    ],
  },
  'inventory.adjust': {
    observedOnHand: 10,
    lot: null,
    movements: [
      sampleMovement({
        locationId: shop.id,
        movementType: 'adjustment',
        reason: 'missing',
        countedOnHand: 7,
        quantityDelta: -3,
        note,
      }),
    ],
  },
  'location.createContainer': { location: warehouse },
  'location.update': { location: warehouse },
  'location.setActive': { location: { ...warehouse, isActive: false } },
  'location.delete': { locationId: warehouse.id, deletedAt: 1 },
  'warehouseMap.saveLevel': { level },
  'warehouseMap.deleteLevel': { levelId: level.id, deletedAt: 1 },
  'transferDraft.upsert': { draft: list },
  'transferDraft.delete': { draftId: list.id, deletedAt: 1 },
  'transferDraft.execute': { draft: list },
  'settings.update-seasons': { appSettings: settings },
  'settings.update-tag-options': {
    appSettings: settings,
    change: { group: 'garmentType', value: 'coat', hidden: true },
  },
  'expenseCategory.upsert': {
    category: { id: sampleId(58), label: 'Обед', sortOrder: 1, isActive: true, ...stamps },
  },
  'expense.create': { expense },
  'expense.delete': { expenseId: expense.id },
  'draft.upsert': { draft: cart },
  'draft.delete': { draftId: cart.id, deletedAt: 1 },
};
