import {
  computeSaleBalances,
  type PaymentEffectRow,
  paymentEffectRows,
  primaryPaymentBySale,
  type SaleBalance,
} from '../../../accounting/ledger/customer-ledger';
import {
  creditPayoutVoidTargetId,
  creditReversalTargetId,
  isLaterReturnCreditAllocation,
  isSaleOfPaymentCustomer,
  saleCorrectionCreditSourceId,
  settlementVoidTargetId,
} from '../../../accounting/ledger/reversal-links';
import { findVoidedCreditPayoutIds } from '../../../accounting/ledger/voided-payments';
import { groupBy } from '../../../domain/collections';
import { formatDate, formatDayKey, formatTime } from '../../../domain/format/dates';
import { subtractSafeIntegers } from '../../../domain/format/integers';
import { lazily } from '../../../domain/format/lazily';
import { sumMoneyAmounts } from '../../../domain/format/money';
import type { Payment } from '../../../domain/records/payments';
import type { Sale } from '../../../domain/records/sales';
import type { LocalCurrentStoreContext } from '../../../domain/records/session';
import type { TranslationParameters, UiLocale } from '../../../domain/text/translate';
import { moneyText } from '../../balances/balance-labels';
import { type BalanceHistory, computeBalanceHistory } from '../../balances/balance-snapshots';
import { allocationRemainingDebts } from '../../balances/remaining-debts';
import { visibleVoidedSettlementIds } from '../../balances/voided-settlements';
import type { CustomerDetailSource } from './load-customer-detail';
import { type RecordTextKey, translateRecordText } from './record-texts';

/** One customer's records, linked once for everything that the page tells about them, and the words to tell it in. */
export interface CustomerBooks extends CustomerDetailSource, BalanceHistory {
  locale: UiLocale;
  t: (key: RecordTextKey, parameters?: TranslationParameters) => string;
  money: (amount: number) => string;
  currentStoreId: string | null;
  salesById: ReadonlyMap<string, Sale>;
  paymentsById: ReadonlyMap<string, Payment>;
  effectsOfPayment: ReadonlyMap<string, PaymentEffectRow[]>;
  balanceOfSale: ReadonlyMap<string, SaleBalance>;
  /** The one payment that stands for a sale. */
  primaryPaymentOfSale: ReadonlyMap<string, Payment>;
  /** The entry that took the place of a corrected one, by the id of that. */
  correctionOf: ReadonlyMap<string, Sale>;
  voidedSettlementIds: ReadonlySet<string>;
  voidedPayoutIds: ReadonlySet<string>;
  /** By the settlement that they undo; under null, the payments that undo none. */
  reversalsOfSettlement: ReadonlyMap<string | null, Payment[]>;
  /** What voided and corrected sales gave back to the payments that had paid them. */
  releasedCredits: readonly Payment[];
  /** What was left on the sale right after each allocation, by the id of its effect row. */
  remainingDebts: () => ReadonlyMap<string, number>;
}

export function openCustomerBooks(
  source: CustomerDetailSource,
  currentStore: LocalCurrentStoreContext | null,
  locale: UiLocale,
): CustomerBooks {
  const { customer, sales, payments, paymentAllocations } = source;
  const rows = { sales, payments, paymentAllocations };
  const effectRows = paymentEffectRows(rows);
  const salesById = new Map(sales.map((sale) => [sale.id, sale]));
  const voidedSettlementIds = visibleVoidedSettlementIds({
    ...rows,
    useSellerVisibleSettlementVoidFallback: currentStore?.source === 'seller-assignment',
  });
  return {
    ...source,
    ...computeBalanceHistory({ customerId: customer?.id ?? '', ...rows }),
    locale,
    t: (key, parameters) => translateRecordText(locale, key, parameters),
    money: (amount) => moneyText(amount, locale),
    currentStoreId: currentStore?.storeId ?? null,
    salesById,
    paymentsById: new Map(payments.map((payment) => [payment.id, payment])),
    effectsOfPayment: groupBy(effectRows, ({ paymentId }) => paymentId),
    balanceOfSale: new Map(computeSaleBalances(rows).map((balance) => [balance.saleId, balance])),
    primaryPaymentOfSale: primaryPaymentBySale(rows),
    correctionOf: new Map(
      sales.flatMap((sale) =>
        sale.originType === 'opening-balance' && sale.correctsSaleId ? [[sale.correctsSaleId, sale]] : [],
      ),
    ),
    voidedSettlementIds,
    voidedPayoutIds: findVoidedCreditPayoutIds(payments),
    reversalsOfSettlement: groupBy(payments, (payment) =>
      voidedSettlementOfPayment(payment, voidedSettlementIds, salesById),
    ),
    releasedCredits: payments.filter((payment) => saleCorrectionCreditSourceId(payment) !== null),
    remainingDebts: lazily(() => allocationRemainingDebts(sales, effectRows)),
  };
}

/** Only a void that is complete undoes a settlement. */
function voidedSettlementOfPayment(
  payment: Payment,
  voidedSettlementIds: ReadonlySet<string>,
  salesById: ReadonlyMap<string, Sale>,
): string | null {
  const creditOf = creditReversalTargetId(payment);
  if (creditOf !== null && voidedSettlementIds.has(creditOf)) return creditOf;
  const settlementId = settlementVoidTargetId(payment);
  const isKnown =
    settlementId !== null &&
    voidedSettlementIds.has(settlementId) &&
    isSaleOfPaymentCustomer(salesById.get(payment.saleId ?? ''), payment);
  return isKnown ? settlementId : null;
}

/** What undoes another payment shows in that one's place, and what was paid with a sale in the sale's. */
export function listedPayments({ reversalsOfSettlement }: CustomerBooks): Payment[] {
  return (reversalsOfSettlement.get(null) ?? []).filter(
    (payment) => payment.kind !== 'sale-time' && creditPayoutVoidTargetId(payment) === null,
  );
}

export interface ReturnSplit {
  /** The debts that the return paid at once. */
  offsetRows: PaymentEffectRow[];
  offsetTotal: number;
  /** What stayed with the customer. */
  keptCredit: number;
}

export function splitReturnPayment(payment: Payment, { effectsOfPayment }: CustomerBooks): ReturnSplit {
  const offsetRows = (effectsOfPayment.get(payment.id) ?? []).filter(
    (row) => row.saleId !== payment.saleId && !isLaterReturnCreditAllocation(payment, row),
  );
  const offsetTotal = sumMoneyAmounts(offsetRows.map(({ amount }) => amount));
  const keptCredit =
    payment.kind === 'return-debt-offset'
      ? Math.max(0, subtractSafeIntegers(payment.amount, offsetTotal, 'Return kept credit'))
      : 0;
  return { offsetRows, offsetTotal, keptCredit };
}

type StoredInStore = { storeId?: string | null };

export function storeLabelOf({ storeId }: StoredInStore, { stores, t }: CustomerBooks): string {
  if (!storeId) return t('customers.store.missing');
  return stores.find(({ id }) => id === storeId)?.name ?? t('customers.store.notFound');
}

export function isOtherStoreRecord({ storeId }: StoredInStore, { currentStoreId }: CustomerBooks): boolean {
  return Boolean(storeId && currentStoreId && storeId !== currentStoreId);
}

export function dayTimeLabel(dayKey: string, instant: number, locale: UiLocale): string {
  return `${formatDayKey(dayKey, locale)} • ${formatTime(instant)}`;
}

export function dateTimeLabel(instant: number, locale: UiLocale): string {
  return `${formatDate(instant, locale)} | ${formatTime(instant)}`;
}
