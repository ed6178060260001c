import type { Customer } from '../records/customers';
import type { Payment, PaymentAllocation } from '../records/payments';
import type { Product, ProductVariant } from '../records/products';
import type { SaleDraft } from '../records/sale-drafts';
import type { Sale, SaleLine } from '../records/sales';
import type { StockLot, StockMovement } from '../records/stock';

// Valid records for tests; each test changes what it is about.

export function sampleId(number: number): string {
  return `00000000-0000-4000-8000-${String(number).padStart(12, '0')}`;
}

const storeId = sampleId(1);
const customerId = sampleId(2);
const productId = sampleId(3);
const variantId = sampleId(4);
const lotId = sampleId(5);
const saleId = sampleId(6);
const dayKey = '2026-12-22';
const stamps = { createdAt: 1_000, updatedAt: 2_000 };

export function sampleCustomer(changes: Partial<Customer> = {}): Customer {
  return {
    id: customerId,
    name: 'Азиз',
    shopName: null,
    phone: null,
    searchText: 'азиз',
    photoId: null,
    deletedAt: null,
    ...stamps,
    ...changes,
  };
}

export function sampleProduct(changes: Partial<Product> = {}): Product {
  return {
    id: productId,
    mergedIntoProductId: null,
    modelName: 'Куртка',
    searchText: 'куртка',
    category: null,
    colors: [],
    notes: null,
    ...stamps,
    ...changes,
  };
}

export function sampleVariant(changes: Partial<ProductVariant> = {}): ProductVariant {
  return {
    id: variantId,
    productId,
    mergedIntoVariantId: null,
    color: null,
    sizeRangeText: null,
    piecesPerPack: 10,
    searchText: 'куртка',
    variantKey: '__empty__',
    defaultUnitCost: 80_000,
    defaultWholesalePrice: 95_000,
    defaultRetailPrice: 120_000,
    isActive: true,
    ...stamps,
    ...changes,
  };
}

export function sampleLot(changes: Partial<StockLot> = {}): StockLot {
  return {
    id: lotId,
    variantId,
    unitCost: 80_000,
    originType: 'receive',
    originRef: productId,
    note: null,
    createdAt: 1_000,
    ...changes,
  };
}

export function sampleMovement(changes: Partial<StockMovement> = {}): StockMovement {
  return {
    id: sampleId(7),
    storeId,
    variantId,
    locationId: sampleId(8),
    lotId,
    dayKey,
    movementType: 'receive',
    quantityDelta: 10,
    reason: null,
    countedOnHand: null,
    note: null,
    refSaleId: null,
    transferGroupId: null,
    createdAt: 1_000,
    ...changes,
  };
}

export function sampleSale(changes: Partial<Sale> = {}): Sale {
  return {
    id: saleId,
    storeId,
    correctsSaleId: null,
    status: 'finalized',
    saleType: 'wholesale',
    originType: 'sale',
    customerId,
    dayKey,
    note: null,
    subtotal: 95_000,
    total: 95_000,
    paidTotal: 0,
    debtRemaining: 95_000,
    voidedBySaleId: null,
    voidsSaleId: null,
    voidReason: null,
    finalizedByUserId: null,
    finalizedByMembershipId: null,
    finalizedByUsername: null,
    finalizedByRole: null,
    finalizedAt: 2_000,
    ...stamps,
    ...changes,
  };
}

/** The two sales of a void: the voided one and its mirror record. */
export function sampleVoidedSales(changes: Partial<Sale> = {}): { originalSale: Sale; reversalSale: Sale } {
  const originalSale = sampleSale({
    status: 'voided',
    voidedBySaleId: sampleId(9),
    voidReason: 'entry-error',
    ...changes,
  });
  const reversalSale = sampleSale({
    ...changes,
    id: sampleId(9),
    status: 'void-reversal',
    voidsSaleId: originalSale.id,
    voidReason: 'entry-error',
    debtRemaining: 0,
  });
  return { originalSale, reversalSale };
}

export function sampleSaleLine(changes: Partial<SaleLine> = {}): SaleLine {
  return {
    id: sampleId(10),
    variantId,
    itemLabel: 'Куртка',
    colorNote: null,
    quantity: 1,
    baseUnitPrice: 95_000,
    finalUnitPrice: 95_000,
    unitDiscount: 0,
    lineTotal: 95_000,
    saleId,
    storeId,
    costTotal: 80_000,
    profitTotal: 15_000,
    ...changes,
  };
}

export function sampleFinalizedDraft(changes: Partial<SaleDraft> = {}): SaleDraft {
  return {
    id: sampleId(11),
    storeId,
    correctionSourceSaleId: null,
    status: 'finalized',
    saleType: 'wholesale',
    customerId,
    dayKey,
    note: null,
    subtotal: 95_000,
    total: 95_000,
    paidTotal: 0,
    debtRemaining: 95_000,
    lines: [],
    ...stamps,
    ...changes,
  };
}

export function samplePayment(changes: Partial<Payment> = {}): Payment {
  return {
    id: sampleId(12),
    storeId,
    saleId: null,
    customerId,
    dayKey,
    amount: 50_000,
    kind: 'settlement',
    method: 'cash',
    note: null,
    createdAt: 1_000,
    ...changes,
  };
}

export function samplePaymentAllocation(changes: Partial<PaymentAllocation> = {}): PaymentAllocation {
  return {
    id: sampleId(13),
    storeId,
    paymentId: sampleId(12),
    saleId,
    amount: 50_000,
    createdAt: 1_000,
    ...changes,
  };
}
