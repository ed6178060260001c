import type { LocalPendingChange } from '../../domain/commands/sync-records';
import { formatTime } from '../../domain/format/dates';
import { currentStockLocationId } from '../../domain/records/locations';
import type { PaymentMethod } from '../../domain/records/payments';
import type { CustomerDebtProjection } from '../../domain/records/projections';
import type { SaleDraft } from '../../domain/records/sale-drafts';
import { type Sale, type SaleLine, saleSchema } from '../../domain/records/sales';
import { TranslatedError } from '../../domain/text/validation-texts';
import type { Writer } from '../../session/begin-write';
import { loadVariantStock, type StockRows } from '../../store/figures/variant-stock';
import {
  type ProjectedStock,
  projectedStockByVariant,
  stockBalanceByVariant,
} from '../../store/stock-balances';
import { loadRecordsWhere, loadStockAvailabilityProjections } from '../../store/table-readers';
import { customerIdForSaleType, isReturnSaleType } from '../drafts/draft-rules';
import { loadEditableSaleDraft, withCurrentDay } from '../drafts/draft-store';
import { loadWithMainVariants } from '../drafts/merged-variants';
import { loadCustomerWithAccountingRows, loadOrStartDebtProjection } from '../ledger/accounting-rows';
import { type CustomerBalance, customerBalance } from '../ledger/customer-balance';
import { creditUsableForSale } from '../ledger/customer-credit';
import { assertWholeAmount } from '../ledger/customer-ledger';
import { additionalDebtNote } from '../ledger/delivery-charge';
import { type FinalizerFields, finalizerFieldsOf } from '../ledger/finalizer';
import { isCustomerDeleted } from '../ledger/hidden-customers';
import { translateSaleRecordText } from '../ledger/sale-record-texts';
import { buildReturnRecords } from './build-return-records';
import { type BuiltRecords, buildSaleRecords } from './build-sale-records';
import { buildDebtEntry } from './debt-entries';
import { findDuplicateFinalizedSale } from './duplicate-sales';
import { previewReturnFinalize, previewSaleFinalize, type ReturnResolution } from './finalize-checks';
import type { FinalizeRecords } from './finalize-records';
import { loadStoreLocations } from './load-store-locations';

/** What the checkout hands over. */
export interface FinalizeRequest {
  draftId: string;
  paymentAmountNow: number;
  paymentMethod: PaymentMethod | null;
  purchaseDiscountAmount?: number;
  additionalDebtAmount?: number;
  returnResolution?: ReturnResolution;
  refundMethod?: PaymentMethod | null;
  paymentNote?: string | null;
}

export interface FinalizeOptions {
  writer: Writer;
  pendingChanges: readonly LocalPendingChange[];
  /** Whether a return may leave credit with the customer. */
  allowCustomerCredit?: boolean;
  /** Stands in for the customer's stored balance. */
  customerDebtProjection?: CustomerDebtProjection | null;
}

/** Loads, checks and builds everything that a draft becomes; writes nothing. */
export async function prepareFinalizeRecords(
  request: FinalizeRequest,
  options: FinalizeOptions,
): Promise<FinalizeRecords> {
  const { writer, pendingChanges, allowCustomerCredit = false } = options;
  const { storeContext: context, storeId } = writer;
  const [loaded, places] = await Promise.all([
    loadDraftWithRows(request.draftId, options),
    loadStoreLocations(storeId, pendingChanges),
  ]);
  const { draft, customerId, variantIds, stock, customer, serverStock } = loaded;
  // A seller's phone has neither costs nor all of the customer's sales, so the server settles both.
  const isServerResolved = writer.role === 'seller';

  const storeLocationId = currentStockLocationId({ currentStoreContext: context, ...places });
  if (storeLocationId === null) throw new Error('Выберите активный магазин перед оформлением продажи.');
  if (stock.variants.length < variantIds.length) {
    throw new Error('Один или несколько вариантов из черновика уже не существуют.');
  }
  assertCustomerAvailable(customer);

  const now = Date.now();
  const balance = isServerResolved ? await sellerBalance(customerId, options, now) : customer.balance;

  const { records, deferredCustomerCredit } = buildRecords({
    request,
    draft: { ...draft, customerId },
    stock,
    onHandByVariant: countInStore(stock, serverStock, storeLocationId),
    customer,
    balance,
    allowCustomerCredit,
    isServerResolved,
    storeId,
    storeLocationId,
    now,
  });
  const finalizer = finalizerFieldsOf(writer.user);
  const sale = saleSchema.parse({ ...records.sale, ...finalizer });
  const additionalDebtSale = buildAdditionalDebtSale(sale, request.additionalDebtAmount ?? 0, finalizer);
  await refuseRepeat(sale, records.saleLines, customer.sales, pendingChanges);
  return {
    ...records,
    sale,
    additionalDebtSale,
    ...(isServerResolved && { inventoryResolution: 'server', customerCreditResolution: 'server' }),
    deferredCustomerCredit,
  };
}

async function loadDraftWithRows(draftId: string, { writer, pendingChanges }: FinalizeOptions) {
  const stored = await loadEditableSaleDraft(draftId, writer.storeContext);
  const loadRows = async ({ saleType, customerId: named, lines }: SaleDraft) => {
    const customerId = customerIdForSaleType(saleType, named);
    const variantIds = [...new Set(lines.map(({ variantId }) => variantId))];
    const [stock, customer, serverStock] = await Promise.all([
      loadVariantStock(variantIds, pendingChanges),
      loadFinalizeCustomer(customerId, pendingChanges),
      writer.role === 'seller' ? loadStockAvailabilityProjections(pendingChanges, variantIds) : [],
    ]);
    return { customerId, variantIds, stock, customer, serverStock };
  };
  const today = withCurrentDay(stored, Date.now());
  const { draft, rows } = await loadWithMainVariants(today, pendingChanges, loadRows);
  return { draft, ...rows };
}

interface FinalizeCustomer {
  state: 'none' | 'missing' | 'hidden' | 'active';
  sales: readonly Sale[];
  balance: CustomerBalance;
}

const nothing: CustomerBalance = { openSales: [], credits: [], outstandingBalance: 0, creditBalance: 0 };

async function loadFinalizeCustomer(
  customerId: string | null,
  pendingChanges: readonly LocalPendingChange[],
): Promise<FinalizeCustomer> {
  if (customerId === null) return { state: 'none', sales: [], balance: nothing };
  const { customer, ...rows } = await loadCustomerWithAccountingRows({ customerId, pendingChanges });
  const state = customer === null ? 'missing' : isCustomerDeleted(customer) ? 'hidden' : 'active';
  return { state, sales: rows.sales, balance: customerBalance(customerId, rows) };
}

function assertCustomerAvailable({ state }: FinalizeCustomer): void {
  if (state === 'missing') throw new Error('Выбранный клиент больше не существует.');
  if (state === 'hidden') {
    throw new Error('Выбранный клиент уже скрыт. Выберите другого клиента или уберите привязку.');
  }
}

/** What the server says, or for a customer from this phone, of whom it has not heard, all that was written down here. */
async function sellerBalance(
  customerId: string | null,
  { writer, pendingChanges, customerDebtProjection: given }: FinalizeOptions,
  now: number,
): Promise<Pick<CustomerDebtProjection, 'creditBalance' | 'outstandingBalance'>> {
  if (customerId === null) return nothing;
  if (given?.customerId === customerId) return given;
  return (await loadOrStartDebtProjection(customerId, writer, pendingChanges, now)) ?? nothing;
}

/** A seller's phone may lack what others have moved in his store: he sells what the server, and with it his screen, counts. */
function countInStore(
  { stockMovements }: StockRows,
  serverStock: readonly ProjectedStock[],
  storeLocationId: string,
): ReadonlyMap<string, number> {
  const inStore = { locationIds: [storeLocationId] };
  return serverStock.length > 0
    ? projectedStockByVariant(serverStock, inStore)
    : stockBalanceByVariant(stockMovements, inStore);
}

function buildRecords({
  request,
  draft,
  stock,
  onHandByVariant,
  customer,
  balance,
  allowCustomerCredit,
  isServerResolved,
  ...place
}: {
  request: FinalizeRequest;
  draft: SaleDraft;
  stock: Awaited<ReturnType<typeof loadVariantStock>>;
  onHandByVariant: ReadonlyMap<string, number>;
  customer: FinalizeCustomer;
  balance: Pick<CustomerDebtProjection, 'creditBalance' | 'outstandingBalance'>;
  allowCustomerCredit: boolean;
  isServerResolved: boolean;
  storeId: string | null;
  storeLocationId: string;
  now: number;
}): { records: BuiltRecords; deferredCustomerCredit: number } {
  const { stockMovements } = stock;
  const { variants, stockLots } = isServerResolved ? { variants: [], stockLots: [] } : stock;
  const common = {
    draft,
    variants,
    deferInventoryResolutionToServer: isServerResolved,
    paymentNote: request.paymentNote || null,
    ...place,
  };

  if (isReturnSaleType(draft.saleType)) {
    const preview = previewReturnFinalize({
      draft,
      returnResolution: request.returnResolution ?? 'cash',
      refundMethod: request.refundMethod ?? null,
      // The server may know a balance below zero; nobody owes less than nothing.
      customerOutstanding: Math.max(0, balance.outstandingBalance),
      allowCustomerCredit,
      variants,
    });
    const isDeferred = isServerResolved && preview.returnResolution === 'debt-offset';
    return {
      records: buildReturnRecords({
        ...common,
        preview,
        openSales: customer.balance.openSales,
        deferDebtOffsetAllocationToServer: isDeferred,
      }),
      deferredCustomerCredit: isDeferred ? preview.debtOffsetAmount : 0,
    };
  }

  const preview = previewSaleFinalize({
    draft,
    paymentAmountNow: request.paymentAmountNow,
    paymentMethod: request.paymentMethod,
    purchaseDiscountAmount: request.purchaseDiscountAmount ?? 0,
    currentOnHandByVariant: onHandByVariant,
    availableCustomerCredit: creditUsableForSale(balance),
    variants,
    stockLots,
    stockMovements,
    storeLocationId: place.storeLocationId,
  });
  return {
    records: buildSaleRecords({
      ...common,
      preview,
      stockLots,
      stockMovements,
      customerCreditBalances: customer.balance.credits,
      deferCustomerCreditResolutionToServer: isServerResolved,
    }),
    deferredCustomerCredit: isServerResolved ? preview.appliedCustomerCredit : 0,
  };
}

function buildAdditionalDebtSale(sale: Sale, amount: number, finalizer: FinalizerFields): Sale | null {
  assertWholeAmount(amount, 'Доплата к долгу должна быть целым числом и не меньше нуля.');
  if (amount === 0) return null;
  if (sale.correctsSaleId !== null) {
    throw new Error('Доплату к долгу можно добавить только при оформлении новой продажи.');
  }
  if (sale.saleType === 'return' || sale.customerId === null) {
    throw new Error('Для доплаты к долгу нужна обычная продажа с выбранным клиентом.');
  }
  const { storeId, customerId, dayKey, finalizedAt: now } = sale;
  return buildDebtEntry({
    storeId,
    customerId,
    dayKey,
    note: additionalDebtNote,
    amount,
    now,
    finalizerFields: finalizer,
  });
}

async function refuseRepeat(
  sale: Sale,
  saleLines: readonly SaleLine[],
  customerSales: readonly Sale[],
  pendingChanges: readonly LocalPendingChange[],
): Promise<void> {
  // Who corrects a sale means it, even when it then equals another one.
  if (sale.customerId === null || sale.correctsSaleId !== null) return;
  const candidates = customerSales.filter(
    (row) => row.status === 'finalized' && row.dayKey === sale.dayKey && row.total === sale.total,
  );
  if (candidates.length === 0) return;
  const candidateIds = candidates.map(({ id }) => id);
  const candidateLines = await loadRecordsWhere('saleLines', 'saleId', candidateIds, pendingChanges);
  assertNotDuplicateSale(sale, saleLines, candidates, candidateLines);
}

export function assertNotDuplicateSale(
  sale: Sale,
  saleLines: readonly SaleLine[],
  existingSales: readonly Sale[],
  existingSaleLines: readonly SaleLine[],
): void {
  const earlier = findDuplicateFinalizedSale({
    candidateSale: sale,
    candidateSaleLines: saleLines,
    sales: existingSales,
    saleLines: existingSaleLines,
  });
  if (earlier === null) return;
  const key = sale.saleType === 'return' ? 'sales.repeated.return' : 'sales.repeated.sale';
  const time = formatTime(earlier.finalizedAt);
  throw new TranslatedError((locale) => translateSaleRecordText(locale, key, { time }));
}
