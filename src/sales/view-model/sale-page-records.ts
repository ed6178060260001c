import { isDraftInStoreScope } from '../../accounting/drafts/draft-rules';
import { loadOpenSaleDrafts } from '../../accounting/drafts/draft-store';
import { loadWithMainVariants } from '../../accounting/drafts/merged-variants';
import { type CustomerLedgers, loadCustomerLedger } from '../../customers/balances/load-customer-ledger';
import type { LocalPendingChange } from '../../domain/commands/sync-records';
import { toDayKey } from '../../domain/format/days';
import type { Payment, PaymentAllocation } from '../../domain/records/payments';
import type { Product, ProductVariant } from '../../domain/records/products';
import { isCorrectionDraft, isOpenSaleDraft, type SaleDraft } from '../../domain/records/sale-drafts';
import type { Sale, SaleLine } from '../../domain/records/sales';
import type { LocalCurrentStoreContext } from '../../domain/records/session';
import type { StockLot } from '../../domain/records/stock';
import type { StockSources } from '../../inventory/stock-figures';
import { loadStockSyncTrustByVariant, type StockSyncTrustByVariant } from '../../inventory/stock-trust';
import { effectiveCustomerDebtProjections } from '../../store/debt-projections';
import { loadCurrentGoods } from '../../store/figures/current-goods';
import { loadStockOfGoods } from '../../store/figures/stock-sums';
import { loadMovedPieces } from '../../store/figures/variant-stock';
import { loadOverlayPendingChanges, loadPendingChangesOfTables } from '../../store/overlay';
import { uniqueById } from '../../store/record-lists';
import type { MovedLotPieces } from '../../store/stock-balances';
import {
  loadLocalStockLocations,
  loadLocalStores,
  loadRecordsWhere,
  loadStockAvailabilityProjections,
} from '../../store/table-readers';

type PendingChanges = readonly LocalPendingChange[];
type StoreContext = LocalCurrentStoreContext | null;

export interface DraftCatalogData extends StockSources {
  products: Product[];
  variants: ProductVariant[];
  stockLots: StockLot[];
  movements: MovedLotPieces[];
}

/** The sale that a correction draft is to replace. */
export interface CorrectionSourceData {
  sale: Sale;
  saleLines: SaleLine[];
  payments: Payment[];
  paymentAllocations: PaymentAllocation[];
}

export interface SaleDraftPageData {
  /** What this result answers; another draft may have been asked for since. */
  draftRequestId: string | null;
  latestDraftId: string | null;
  draft: SaleDraft | null;
  activeDrafts: SaleDraft[];
  correctionSourceData: CorrectionSourceData | null;
  customerData: CustomerLedgers;
  catalogData: DraftCatalogData;
}

export interface VariantPickerCatalog extends StockSources {
  products: readonly Product[];
  variants: readonly ProductVariant[];
  stockSyncTrustByVariant: StockSyncTrustByVariant;
}

/** A draft that was finalized meanwhile or lies in another store gives way to the latest open one. */
export async function loadSaleDraftPageData(
  draftRequestId: string | null,
  currentStore: StoreContext | Promise<StoreContext>,
): Promise<SaleDraftPageData> {
  const [openDrafts, currentStoreContext] = await Promise.all([loadOpenSaleDrafts(), currentStore]);
  const activeDrafts = filterDraftsToCurrentStore(openDrafts, currentStoreContext).sort(
    (left, right) => editedAt(left) - editedAt(right),
  );
  // After a day without a connection thousands wait, and an empty cart needs none of them to open. An emptied correction
  // still names its sale, which may be one of them.
  const needsThem = (draft: SaleDraft) => isOpenSaleDraft(draft) || isCorrectionDraft(draft);
  const pendingChanges = await (activeDrafts.some(needsThem)
    ? loadOverlayPendingChanges()
    : loadPendingChangesOfTables(['stockLocations', 'stores']));
  const latest = activeDrafts.at(-1) ?? null;
  const stored = activeDrafts.find(({ id }) => id === draftRequestId) ?? latest;
  const loadRows = (draft: SaleDraft | null) =>
    Promise.all([
      loadDraftCustomerData(draft, activeDrafts, pendingChanges),
      loadDraftCatalogData(draft, currentStoreContext, pendingChanges),
      loadCorrectionSourceData(draft, pendingChanges),
    ]);
  const { draft, rows } = stored
    ? await loadWithMainVariants(stored, pendingChanges, loadRows)
    : { draft: null, rows: await loadRows(null) };
  const [customerData, catalogData, correctionSourceData] = rows;
  return {
    draftRequestId,
    latestDraftId: latest?.id ?? null,
    draft,
    activeDrafts,
    correctionSourceData,
    customerData,
    catalogData,
  };
}

/** What was edited on a later day than today was so before the phone forgot the date. */
function editedAt({ updatedAt }: SaleDraft): number {
  return toDayKey(updatedAt) > toDayKey(Date.now()) ? 0 : updatedAt;
}

function filterDraftsToCurrentStore(
  drafts: readonly SaleDraft[],
  currentStoreContext: StoreContext,
): SaleDraft[] {
  return drafts.filter((draft) => isDraftInStoreScope(draft, currentStoreContext));
}

async function loadDraftCustomerData(
  draft: SaleDraft | null,
  activeDrafts: readonly SaleDraft[],
  pendingChanges: PendingChanges,
): Promise<CustomerLedgers> {
  const draftCustomerId = draft?.customerId ?? null;
  const customerIds = [draftCustomerId, ...activeDrafts.map(({ customerId }) => customerId)];
  const [customers, projections, ledger] = await Promise.all([
    loadRecordsWhere('customers', 'id', customerIds, pendingChanges),
    loadRecordsWhere('customerDebtProjections', 'customerId', customerIds, pendingChanges),
    loadCustomerLedger(draftCustomerId, pendingChanges),
  ]);
  const customerDebtProjections = effectiveCustomerDebtProjections(projections, pendingChanges);
  return { customers, customerDebtProjections, ...ledger };
}

/** The goods of the draft with all variants of their products, which may share their stock. */
async function loadDraftCatalogData(
  draft: SaleDraft | null,
  currentStoreContext: StoreContext,
  pendingChanges: PendingChanges,
): Promise<DraftCatalogData> {
  const lineVariantIds = draft?.lines.map(({ variantId }) => variantId) ?? [];
  const [lineVariants, locations, stores, stockLots] = await Promise.all([
    loadRecordsWhere('productVariants', 'id', lineVariantIds, pendingChanges),
    loadLocalStockLocations(pendingChanges),
    loadLocalStores(pendingChanges),
    loadRecordsWhere('stockLots', 'variantId', lineVariantIds, pendingChanges),
  ]);
  const productIds = lineVariants.map(({ productId }) => productId);
  const [products, productVariants] = await Promise.all([
    loadRecordsWhere('products', 'id', productIds, pendingChanges),
    loadRecordsWhere('productVariants', 'productId', productIds, pendingChanges),
  ]);
  const variants = uniqueById([...productVariants, ...lineVariants]);
  const variantIds = variants.map(({ id }) => id);
  const [movements, stockAvailabilityProjections] = await Promise.all([
    loadMovedPieces(variantIds, pendingChanges),
    loadStockAvailabilityProjections(pendingChanges, variantIds),
  ]);
  return {
    products,
    variants,
    locations,
    stores,
    currentStoreContext,
    stockLots,
    movements,
    stockAvailabilityProjections,
  };
}

async function loadCorrectionSourceData(
  draft: SaleDraft | null,
  pendingChanges: PendingChanges,
): Promise<CorrectionSourceData | null> {
  const saleIds = [draft?.correctionSourceSaleId];
  const [[sale], saleLines, payments, paymentAllocations] = await Promise.all([
    loadRecordsWhere('sales', 'id', saleIds, pendingChanges),
    loadRecordsWhere('saleLines', 'saleId', saleIds, pendingChanges),
    loadRecordsWhere('payments', 'saleId', saleIds, pendingChanges),
    loadRecordsWhere('paymentAllocations', 'saleId', saleIds, pendingChanges),
  ]);
  return sale ? { sale, saleLines, payments, paymentAllocations } : null;
}

export async function loadVariantPickerCatalog(
  currentStoreContext: StoreContext,
): Promise<VariantPickerCatalog> {
  const [pendingChanges, stockSyncTrustByVariant] = await Promise.all([
    loadOverlayPendingChanges(),
    loadStockSyncTrustByVariant(),
  ]);
  const loadingGoods = loadCurrentGoods(pendingChanges);
  const [goods, locations, stores, stockAvailabilityProjections] = await Promise.all([
    loadingGoods,
    loadLocalStockLocations(pendingChanges),
    loadLocalStores(pendingChanges),
    loadStockAvailabilityProjections(pendingChanges),
  ]);
  // By far the largest table, and not looked at where the server sends the figures.
  const storeId = currentStoreContext?.storeId;
  const isProjected = Boolean(storeId) && stockAvailabilityProjections.some((row) => row.storeId === storeId);
  return {
    ...goods,
    locations,
    stores,
    currentStoreContext,
    movements: isProjected ? [] : await loadStockOfGoods(loadingGoods, pendingChanges),
    stockAvailabilityProjections,
    stockSyncTrustByVariant,
  };
}
