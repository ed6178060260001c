import { formatMoneyAmount, keepDigitGroupsTogether, type MoneyConfig } from '../../domain/format/money';
import { type CountForms, formatCount } from '../../domain/format/numbers';
import type { Payment } from '../../domain/records/payments';
import type { UiLocale } from '../../domain/text/translate';
import { translateBalanceText } from './balance-texts';

/** For lines of text, which may wrap before the currency but never inside the number. */
export function moneyText(amount: number, locale: UiLocale, moneyConfig?: MoneyConfig): string {
  return keepDigitGroupsTogether(formatMoneyAmount(amount, locale, moneyConfig));
}

/** One signed balance: debt above 0, credit below. */
export function customerBalanceLabel(
  balance: number,
  locale: UiLocale = 'ru',
  moneyConfig?: MoneyConfig,
): string {
  if (balance === 0) return translateBalanceText(locale, 'customers.balance.clear');
  const key = balance < 0 ? 'customers.balance.credit' : 'customers.balance.debt';
  return translateBalanceText(locale, key, { amount: moneyText(Math.abs(balance), locale, moneyConfig) });
}

export interface PaymentAllocationSummary {
  payment: Pick<Payment, 'kind' | 'amount' | 'saleId'>;
  allocationCount: number;
  allocatedTotal: number;
  /** What of the payment no sale has used. */
  creditAmount: number;
  isSaleCorrectionCredit?: boolean;
  isDebtEntryCredit?: boolean;
  isVoidedSaleCredit?: boolean;
  isReturnCreditVoid?: boolean;
}

/** "На 1 продажу", "из 1 продажи", "по 1 продаже": each text wants the sales in a case of its own. */
const paidSaleForms: CountForms = { ru: ['продажу', 'продажи', 'продаж'], 'uz-Latn': 'ta savdo' };
const saleFormsByKind: Partial<Record<Payment['kind'], CountForms>> = {
  'return-debt-offset': { ru: ['продажи', 'продаж', 'продаж'], 'uz-Latn': 'ta savdo' },
  'void-reversal': { ru: ['продаже', 'продажам', 'продажам'], 'uz-Latn': 'ta savdo' },
};

/** Where the money of a payment went, in one line. */
export function paymentAllocationText(summary: PaymentAllocationSummary, locale: UiLocale = 'ru'): string {
  const { payment, allocationCount, allocatedTotal, creditAmount } = summary;
  const money = (amount: number) => moneyText(amount, locale);
  const count = formatCount(allocationCount, locale, saleFormsByKind[payment.kind] ?? paidSaleForms);
  const whole = { amount: money(payment.amount) };
  const spread = { amount: money(allocatedTotal), count, credit: money(creditAmount) };
  const hasAllocations = allocationCount > 0;
  const text = (
    key: Parameters<typeof translateBalanceText>[1],
    parameters?: Readonly<Record<string, string>>,
  ) => translateBalanceText(locale, key, parameters);

  switch (payment.kind) {
    case 'void-reversal':
      if (summary.isReturnCreditVoid && creditAmount > 0) {
        return text(
          hasAllocations
            ? 'customers.selector.returnOffsetCreditVoid'
            : 'customers.selector.returnCreditVoid',
          spread,
        );
      }
      if (summary.isSaleCorrectionCredit) return text(keptCreditKey(summary), whole);
      if (!hasAllocations && payment.saleId === null) return text('customers.selector.creditVoid', whole);
      return text('customers.selector.paymentVoid', spread);
    case 'return-cash':
      return text('customers.selector.returnCashDetail');
    case 'credit-payout':
      return text('customers.selector.creditPayoutDetail');
    case 'return-debt-offset':
      if (creditAmount === 0) return text('customers.selector.offsetDetail', spread);
      if (hasAllocations) return text('customers.selector.offsetCreditDetail', spread);
      return text('customers.selector.returnCreditDetail', { amount: spread.credit });
    default:
      if (!hasAllocations) return text('customers.selector.customerCredit', whole);
      return text(
        creditAmount > 0 ? 'customers.selector.allocatedCredit' : 'customers.selector.allocated',
        spread,
      );
  }
}

function keptCreditKey({ isDebtEntryCredit, isVoidedSaleCredit }: PaymentAllocationSummary) {
  if (isDebtEntryCredit) return 'customers.selector.debtPaidKeptDetail';
  if (isVoidedSaleCredit) return 'customers.selector.voidedSaleCreditKeptDetail';
  return 'customers.selector.creditKept';
}
