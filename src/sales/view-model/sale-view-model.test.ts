import { expect, test } from 'vitest';
import { buildCustomerRecord } from '../../customers/editing/create-customer';
import {
  sampleFinalizedDraft,
  sampleId,
  sampleLot,
  sampleMovement,
  samplePayment,
  samplePaymentAllocation,
  sampleProduct,
  sampleSale,
  sampleSaleLine,
  sampleVariant,
} from '../../domain/commands/sample-records';
import { defaultMoneyConfig } from '../../domain/format/money';
import { buildDefaultContainers, buildStoreLocation } from '../../domain/records/locations';
import type { SaleDraft, SaleDraftLine } from '../../domain/records/sale-drafts';
import type { StockMovement } from '../../domain/records/stock';
import type { DraftCatalogData, SaleDraftPageData } from './sale-page-records';
import { buildSaleViewModel } from './sale-view-model';

const store = buildStoreLocation();
const [container] = buildDefaultContainers();
const customer = buildCustomerRecord({
  input: { name: 'Азиз ака', shopName: 'Ипподром, 214', phone: '90 123' },
  now: 1,
});
const variant = sampleVariant();
const sibling = sampleVariant({ id: sampleId(41) });
const product = sampleProduct();

const stock = (variantId: string, locationId: string | undefined, quantityDelta: number): StockMovement =>
  sampleMovement({ id: sampleId(70 + quantityDelta), variantId, locationId, quantityDelta, storeId: null });

const line = (id: number, quantity: number): SaleDraftLine => {
  const { id: _id, saleId, storeId, costTotal, profitTotal, ...goods } = sampleSaleLine();
  return { ...goods, id: sampleId(id), quantity, lineTotal: quantity * goods.finalUnitPrice };
};
const draftOf = (changes: Partial<SaleDraft> = {}) =>
  sampleFinalizedDraft({
    status: 'draft',
    storeId: null,
    customerId: customer.id,
    lines: [line(80, 3), line(81, 2)],
    ...changes,
  });

const catalogData: DraftCatalogData = {
  products: [product],
  variants: [variant, sibling],
  locations: [store, ...buildDefaultContainers()],
  stores: [],
  currentStoreContext: null,
  stockLots: [],
  movements: [
    stock(variant.id, store.id, 1),
    stock(sibling.id, store.id, 3),
    stock(variant.id, container?.id, 9),
  ],
  stockAvailabilityProjections: [],
};

function viewOf(draft: SaleDraft, changes: Partial<SaleDraftPageData> = {}) {
  const customerData = {
    customers: [customer],
    customerDebtProjections: [],
    sales: [],
    payments: [],
    paymentAllocations: [],
    ...changes.customerData,
  };
  return buildSaleViewModel({
    draft,
    activeDrafts: [draft],
    correctionSourceData: null,
    catalogData,
    ...changes,
    customerData,
    deferCostResolutionToServer: false,
    locale: 'ru',
    moneyConfig: defaultMoneyConfig,
    today: '2026-12-22',
  });
}

test('goods without colours are one heap, and two lines of them are short together', () => {
  const { lines } = viewOf(draftOf());
  expect(lines).toMatchObject([
    { storeOnHand: 4, warehouseOnHand: 9, stockWarningLabel: expect.stringContaining('перенесите товар') },
    { storeOnHand: 4, stockWarningLabel: expect.stringContaining('перенесите товар') },
  ]);
  expect(viewOf(draftOf({ lines: [line(80, 4)] })).lines[0]?.stockWarningLabel).toBeNull();
  expect(viewOf(draftOf({ saleType: 'return' })).lines[0]?.stockWarningLabel).toBeNull();
});

test('a correction may take again what the replaced sale took', () => {
  const sale = sampleSale();
  const correcting = draftOf({ correctionSourceSaleId: sale.id, lines: [line(80, 6)] });
  const source = (quantity: number) => ({
    correctionSourceData: {
      sale,
      saleLines: [sampleSaleLine({ quantity })],
      payments: [],
      paymentAllocations: [],
    },
  });
  expect(viewOf(correcting, source(2)).lines[0]?.stockWarningLabel).toBeNull();
  expect(viewOf(correcting, source(1)).lines[0]?.stockWarningLabel).toContain('перенесите товар');
});

test('a lot without a cost that the replaced sale had not reached does not stop its correction', () => {
  const sale = sampleSale();
  const withOldLot = {
    catalogData: {
      ...catalogData,
      stockLots: [sampleLot({ unitCost: 0 })],
      movements: [sampleMovement({ lotId: sampleLot().id, locationId: store.id, quantityDelta: 6 })],
    },
  };
  const correctionSourceData = { sale, saleLines: [], payments: [], paymentAllocations: [] };
  const reasonOf = ({ lines }: ReturnType<typeof viewOf>) => lines[0]?.costIssueReason;
  expect(reasonOf(viewOf(draftOf(), withOldLot))).toBe('legacy-zero-cost-lots');
  const correcting = draftOf({ correctionSourceSaleId: sale.id });
  expect(reasonOf(viewOf(correcting, { ...withOldLot, correctionSourceData }))).toBeNull();
});

test.each([
  ['one coloured variant', { color: 'Синий' }],
  ['another size', { sizeRangeText: '50' }],
])('%s of a product is enough to count each by itself', (_, difference) => {
  const variants = [variant, { ...sibling, ...difference }];
  const { lines } = viewOf(draftOf(), { catalogData: { ...catalogData, variants } });
  expect(lines[0]).toMatchObject({ storeOnHand: 1, warehouseOnHand: 9 });
});

test('as soon as the server sent figures, movements of this device do not count', () => {
  const context = { id: 'c', storeId: sampleId(1), source: 'owner-selected', updatedAt: 1 };
  const location = { ...store, id: sampleId(8) };
  const { lines } = viewOf(draftOf(), {
    catalogData: {
      ...catalogData,
      locations: [location],
      stores: [{ id: sampleId(1), status: 'active', primaryStockLocationId: location.id }],
      currentStoreContext: context,
      stockAvailabilityProjections: [
        { storeId: sampleId(1), locationId: location.id, variantId: variant.id, quantityOnHand: 40 },
      ],
    } as unknown as DraftCatalogData,
  });
  expect(lines[0]).toMatchObject({ storeOnHand: 40, warehouseOnHand: 0 });
});

test('a line whose goods are gone keeps its own words', () => {
  const { lines } = viewOf(draftOf(), { catalogData: { ...catalogData, products: [], variants: [] } });
  expect(lines[0]).toMatchObject({
    productId: null,
    productLabel: 'Куртка',
    variantLabel: null,
    piecesPerPack: null,
    storeOnHand: 0,
    defaultUnitCost: null,
  });
});

test("a customer's balance is the server's word first, else what the ledger says", () => {
  const sale = sampleSale({ customerId: customer.id, total: 95_000 });
  const ledger = { customers: [customer], sales: [sale], payments: [], paymentAllocations: [] };
  const owing = viewOf(draftOf(), { customerData: { ...ledger, customerDebtProjections: [] } });
  expect(owing.selectedCustomer).toMatchObject({
    name: 'Азиз ака',
    subtitle: 'Ипподром, 214 | 90 123',
    outstandingBalance: 95_000,
    availableCredit: 0,
  });
  expect(owing.activeDrafts[0]).toMatchObject({ title: 'Азиз ака', itemCount: 5 });
  expect(owing.activeDrafts[0]?.subtitle).toMatch(/^Опт • 5 товаров • 95/);

  const projection = {
    id: sampleId(90),
    businessId: sampleId(91),
    customerId: customer.id,
    outstandingBalance: 10,
    creditBalance: 40,
    updatedAt: 1,
  };
  const projected = viewOf(draftOf(), { customerData: { ...ledger, customerDebtProjections: [projection] } });
  expect(projected.selectedCustomer).toMatchObject({ outstandingBalance: -30, availableCredit: 30 });

  const hidden = { ...ledger, customers: [{ ...customer, deletedAt: 5 }], customerDebtProjections: [] };
  expect(viewOf(draftOf(), { customerData: hidden }).selectedCustomer).toMatchObject({ isHidden: true });
  expect(viewOf(draftOf({ saleType: 'retail' })).activeDrafts[0]?.title).toBe('Розница');
});

test('a correction knows how its sale was paid, and what credit the sale used and made', () => {
  const sale = sampleSale({ subtotal: 100, total: 90, paidTotal: 60, debtRemaining: 30 });
  const payment = samplePayment({ kind: 'sale-time', saleId: sale.id, amount: 50, method: 'card' });
  const source = {
    sale,
    saleLines: [sampleSaleLine({ quantity: 2 }), sampleSaleLine({ id: sampleId(99), quantity: 3 })],
    payments: [payment],
    paymentAllocations: [samplePaymentAllocation({ paymentId: payment.id, saleId: sale.id, amount: 40 })],
  };
  const correcting = draftOf({ correctionSourceSaleId: sale.id });
  expect(viewOf(correcting, { correctionSourceData: source }).correction).toEqual({
    isSourceVoided: false,
    sourceCustomerId: sale.customerId,
    originalTotal: 90,
    originalDiscountAmount: 10,
    originalPaidTotal: 60,
    originalDebtRemaining: 30,
    suggestedMode: 'partial',
    suggestedPaymentAmount: 50,
    suggestedPaymentMethod: 'card',
    // 20 of the customer's credit went into the sale, 10 of its payment became credit.
    availableCustomerCreditAdjustment: 10,
    restoredQuantityByVariant: new Map([[variant.id, 5]]),
  });
  expect(viewOf(draftOf(), { correctionSourceData: source }).correction).toBeNull();
});
