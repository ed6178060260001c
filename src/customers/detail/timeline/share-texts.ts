// The receipts that go to the customer as plain text.
import { formatDayKey, formatTime } from '../../../domain/format/dates';
import type { DayKey } from '../../../domain/format/days';
import { subtractSafeIntegers } from '../../../domain/format/integers';
import { formatCount, formatNumber } from '../../../domain/format/numbers';
import { customerDisplayName } from '../../../domain/records/names';
import type { TranslationParameters, UiLocale } from '../../../domain/text/translate';
import { pieceUnitForms } from '../../../domain/text/unit-forms';
import { moneyText } from '../../balances/balance-labels';
import type { PaymentShareReceipt, SaleShareReceipt } from '../model/share-receipts';
import { translateTimelineText } from './timeline-texts';

export interface ReceiptShareContext {
  customerName: string;
  shopName: string | null;
  /** As it is now, whatever day the receipt is of. */
  customerBalance: number;
  businessName: string | null;
  locale: UiLocale;
}

type Key = Parameters<typeof translateTimelineText>[1];

export function buildSaleShareText({
  receipt,
  ...context
}: ReceiptShareContext & { receipt: SaleShareReceipt }): string {
  const { t, money, number, locale } = wordsOf(context);
  const { subtotal, total, paidAmount, outstandingAmount } = receipt;
  const discount = Math.max(0, subtractSafeIntegers(subtotal, total, 'Shared sale discount'));
  return joinReceiptBlocks([
    receiptHeaderLines(
      context,
      receipt.storeName,
      'customers.share.title',
      receipt.dayKey,
      receipt.finalizedAt,
    ),
    receipt.lines.flatMap(({ itemLabel, quantity, unitPrice, lineTotal }, index) => [
      `${index + 1}. ${itemLabel}`,
      `   ${formatCount(quantity, locale, pieceUnitForms)} × ${number(unitPrice)} = ${number(lineTotal)}`,
    ]),
    [
      ...(discount > 0
        ? [
            t('customers.share.subtotal', { amount: money(subtotal) }),
            t('customers.share.discount', { amount: money(discount) }),
          ]
        : []),
      t('customers.share.total', { amount: money(total) }),
      t('customers.share.paid', { amount: money(paidAmount) }),
      outstandingAmount > 0
        ? t('customers.share.saleDebt', { amount: money(outstandingAmount) })
        : t('customers.share.salePaidInFull'),
    ],
    [receiptBalanceLine(context)],
  ]);
}

export function buildPaymentShareText({
  receipt,
  ...context
}: ReceiptShareContext & { receipt: PaymentShareReceipt }): string {
  const { t, money } = wordsOf(context);
  const { allocations, creditAmount } = receipt;
  return joinReceiptBlocks([
    receiptHeaderLines(
      context,
      receipt.storeName,
      'customers.share.payment.title',
      receipt.dayKey,
      receipt.createdAt,
    ),
    [
      t('customers.share.payment.received', { amount: money(receipt.amount), method: receipt.methodLabel }),
      ...(allocations?.length ? [t('customers.share.payment.allocations')] : []),
      ...(allocations ?? []).map(
        (allocation, index) => `${index + 1}. ${allocationLine(allocation, context)}`,
      ),
      ...(allocations && creditAmount > 0
        ? [t('customers.share.payment.credit', { amount: money(creditAmount) })]
        : []),
    ],
    [receiptBalanceLine(context)],
  ]);
}

function allocationLine(
  { label, amount, remainingAfter }: NonNullable<PaymentShareReceipt['allocations']>[number],
  context: ReceiptShareContext,
): string {
  const { t, money } = wordsOf(context);
  const words = { label: label ?? t('customers.share.payment.otherPurchase'), amount: money(amount) };
  if (remainingAfter === null) return t('customers.share.payment.line', words);
  return remainingAfter > 0
    ? t('customers.share.payment.lineLeft', { ...words, left: money(remainingAfter) })
    : t('customers.share.payment.lineClosed', words);
}

function receiptHeaderLines(
  context: ReceiptShareContext,
  storeName: string | null,
  titleKey: 'customers.share.title' | 'customers.share.payment.title',
  dayKey: DayKey,
  instant: number,
): string[] {
  const { t, locale } = wordsOf(context);
  const places = [context.businessName, storeName].map((name) => name?.trim()).filter(Boolean);
  return [
    [...new Set(places)].join(' · '),
    t(titleKey, { date: formatDayKey(dayKey, locale), time: formatTime(instant) }),
    t('customers.share.customer', { name: customerDisplayName(context.customerName, context.shopName) }),
  ].filter((line) => line !== '');
}

function receiptBalanceLine(context: ReceiptShareContext): string {
  const { t, money } = wordsOf(context);
  const { customerBalance: balance } = context;
  if (balance > 0) return t('customers.share.customerDebt', { amount: money(balance) });
  if (balance < 0) return t('customers.share.customerCredit', { amount: money(-balance) });
  return t('customers.share.customerClear');
}

/** Chats break lines at plain blanks, so the numbers have none. */
function wordsOf({ locale }: ReceiptShareContext) {
  return {
    locale,
    t: (key: Key, parameters?: TranslationParameters) => translateTimelineText(locale, key, parameters),
    money: (amount: number) => moneyText(amount, locale),
    number: (amount: number) => formatNumber(amount, locale).replace(/\s/g, '\u00a0'),
  };
}

function joinReceiptBlocks(blocks: readonly (readonly string[])[]): string {
  return blocks
    .filter((lines) => lines.length > 0)
    .map((lines) => lines.join('\n'))
    .join('\n\n');
}
