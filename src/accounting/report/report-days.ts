// What a business day comes to in one store. Days add up to any period, and stores to the business: whoever keeps the
// days needs none of the sales that they are made of.
import { groupBy } from '../../domain/collections';
import type { DayKey } from '../../domain/format/days';
import { sumSafeIntegers } from '../../domain/format/integers';
import { sumMoneyAmounts, sumSignedMoneyAmounts } from '../../domain/format/money';
import {
  type Payment,
  type PaymentKind,
  type PaymentMethod,
  paymentMethodSchema,
} from '../../domain/records/payments';
import type { Sale, SaleLine } from '../../domain/records/sales';
import { collectedPaymentEffect, sumAmounts } from '../ledger/customer-ledger';
import { isSalesHistorySale, sortOutSales } from './period-sales';
import { realizedProfitTotal } from './realized-profit';
import { addSellers, type SellerSum, sumSellers } from './seller-rows';

/** Money in whole units. A debt entry is no sale: only `outstandingCreatedTotal` knows it. */
export interface PeriodTotals {
  grossSalesTotal: number;
  returnSalesTotal: number;
  finalizedSalesCount: number;
  returnSalesCount: number;
  /** Voids count on the day of the sale that they cancel. */
  voidedSalesCount: number;
  voidedSalesTotal: number;
  /** How many rows the sales history of the period has. */
  salesRowCount: number;
  costOfGoodsSoldTotal: number;
  /** Before expenses. */
  profitTotal: number;
  /** Pieces sold minus pieces returned. */
  totalSoldQuantity: number;

  salePaymentsCollectedTotal: number;
  settlementsCollectedTotal: number;
  returnCashRefundsTotal: number;
  creditPayoutsTotal: number;

  /** What the period's sales and debt entries left unpaid when they were written. */
  outstandingCreatedTotal: number;
  salesOutstandingCreatedTotal: number;
}

export const noTotals: PeriodTotals = {
  grossSalesTotal: 0,
  returnSalesTotal: 0,
  finalizedSalesCount: 0,
  returnSalesCount: 0,
  voidedSalesCount: 0,
  voidedSalesTotal: 0,
  salesRowCount: 0,
  costOfGoodsSoldTotal: 0,
  profitTotal: 0,
  totalSoldQuantity: 0,
  salePaymentsCollectedTotal: 0,
  settlementsCollectedTotal: 0,
  returnCashRefundsTotal: 0,
  creditPayoutsTotal: 0,
  outstandingCreatedTotal: 0,
  salesOutstandingCreatedTotal: 0,
};

export interface PeriodSums extends PeriodTotals {
  /** Only those with which money came in or went out. */
  methods: readonly MethodSum[];
  sellers: readonly SellerSum[];
}

export interface MethodSum {
  method: PaymentMethod;
  paymentCount: number;
  /** Below zero when more was paid out than taken. */
  amountTotal: number;
}

export interface ReportDay extends PeriodSums {
  id: string;
  dayKey: DayKey;
  storeId: string | null;
  /** When the last of its sales was finalized, which may be days later; 0 without one. */
  latestAt: number;
}

export interface DayRows {
  sales: readonly Sale[];
  /** A line counts where its sale was made. */
  saleLines: readonly SaleLine[];
  /** Money that really came in or went out. */
  countedPayments: readonly Payment[];
}

export function countReportDays({ sales, saleLines, countedPayments }: DayRows): ReportDay[] {
  const linesBySale = groupBy(saleLines, ({ saleId }) => saleId);
  const movedMoney = countedPayments.filter((payment) => collectedPaymentEffect(payment) !== 0);
  const salesOf = groupBy(sales, reportDayId);
  const paymentsOf = groupBy(movedMoney, reportDayId);
  const days = new Map([...sales, ...movedMoney].map((row) => [reportDayId(row), row]));
  return [...days].map(([id, { dayKey, storeId = null }]) => {
    const daySales = salesOf.get(id) ?? [];
    return {
      id,
      dayKey,
      storeId,
      latestAt: daySales.reduce((latest, { finalizedAt }) => Math.max(latest, finalizedAt), 0),
      ...sumSales(daySales, linesBySale),
      ...sumPayments(paymentsOf.get(id) ?? []),
    };
  });
}

/** Two parts of the same day. */
export function joinDays(day: ReportDay, other: ReportDay): ReportDay {
  return { ...day, ...addPeriodSums([day, other]), latestAt: Math.max(day.latestAt, other.latestAt) };
}

export function addPeriodSums(parts: readonly PeriodSums[]): PeriodSums {
  const totals = { ...noTotals };
  for (const name of Object.keys(noTotals) as (keyof PeriodTotals)[]) {
    totals[name] = sumSafeIntegers(
      parts.map((part) => part[name]),
      'Report total',
    );
  }
  return {
    ...totals,
    methods: addMethods(parts.flatMap(({ methods }) => methods)),
    sellers: addSellers(parts.flatMap(({ sellers }) => sellers)),
  };
}

function reportDayId({ dayKey, storeId = null }: { dayKey: DayKey; storeId?: string | null }): string {
  return `${dayKey} ${storeId}`;
}

function sumSales(daySales: readonly Sale[], linesBySale: ReadonlyMap<string, readonly SaleLine[]>) {
  const { finalized, goodsSales, returns, voids } = sortOutSales(daySales);
  const totalOf = (sales: readonly Sale[]) => sumMoneyAmounts(sales.map(({ total }) => total));
  const unpaidOf = (sales: readonly Sale[]) =>
    sumMoneyAmounts(sales.map(({ debtRemaining }) => debtRemaining));
  const sales = [...goodsSales, ...returns];
  const ofLines = (amountOf: (line: SaleLine) => number) =>
    sales.flatMap(({ id, saleType }) =>
      (linesBySale.get(id) ?? []).map((line) => (saleType === 'return' ? -amountOf(line) : amountOf(line))),
    );
  return {
    grossSalesTotal: totalOf(goodsSales),
    returnSalesTotal: totalOf(returns),
    finalizedSalesCount: goodsSales.length,
    returnSalesCount: returns.length,
    voidedSalesCount: voids.length,
    voidedSalesTotal: totalOf(voids),
    salesRowCount: daySales.filter(isSalesHistorySale).length,
    costOfGoodsSoldTotal: sumSignedMoneyAmounts(ofLines(({ costTotal }) => costTotal)),
    profitTotal: realizedProfitTotal({ sales, linesBySale }),
    totalSoldQuantity: sumSafeIntegers(
      ofLines(({ quantity }) => quantity),
      'Report sold quantity',
    ),
    outstandingCreatedTotal: unpaidOf(finalized.filter(({ saleType }) => saleType !== 'return')),
    salesOutstandingCreatedTotal: unpaidOf(goodsSales),
    sellers: sumSellers(goodsSales, linesBySale),
  };
}

function sumPayments(payments: readonly Payment[]) {
  const totalOf = (wanted: PaymentKind) => sumAmounts(payments.filter(({ kind }) => kind === wanted));
  return {
    salePaymentsCollectedTotal: totalOf('sale-time'),
    settlementsCollectedTotal: totalOf('settlement'),
    returnCashRefundsTotal: totalOf('return-cash'),
    creditPayoutsTotal: totalOf('credit-payout'),
    methods: addMethods(
      payments.map((payment) => ({
        method: payment.method,
        paymentCount: 1,
        amountTotal: collectedPaymentEffect(payment),
      })),
    ),
  };
}

export const collectedTotalOfMethods = (methods: readonly MethodSum[]) =>
  sumSignedMoneyAmounts(methods.map(({ amountTotal }) => amountTotal));

/** In the order in which the methods are offered. */
function addMethods(sums: readonly MethodSum[]): MethodSum[] {
  const byMethod = groupBy(sums, ({ method }) => method);
  return paymentMethodSchema.options.flatMap((method) => {
    const ofMethod = byMethod.get(method) ?? [];
    if (ofMethod.length === 0) return [];
    const paymentCount = ofMethod.reduce((count, sum) => count + sum.paymentCount, 0);
    return {
      method,
      paymentCount,
      amountTotal: sumSignedMoneyAmounts(ofMethod.map((sum) => sum.amountTotal)),
    };
  });
}
