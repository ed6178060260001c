// What the void sheet says about a record: its kind picks the words, its preview the amounts.
import { formatDayKey } from '../../domain/format/dates';
import { formatMoneyAmount, sumMoneyAmounts } from '../../domain/format/money';
import type { VoidReason } from '../../domain/records/sales';
import type { UiLocale } from '../../domain/text/translate';
import { voidBlockingMessageKeys } from './void-blocking';
import type { SaleVoidReview } from './void-inputs';
import type { SaleVoidPreview } from './void-rules';
import { translateVoidText, type VoidTextKey, withWayOut } from './void-texts';

export type VoidRecordKind = 'sale' | 'return' | 'debt';

/** The opener may know the kind before the record is read. */
export function voidRecordKind(
  preview: Pick<SaleVoidPreview, 'saleType' | 'isDebtEntry'> | null,
  known: { isReturn?: boolean | undefined; isDebtEntry?: boolean | undefined },
): VoidRecordKind {
  if (known.isDebtEntry ?? preview?.isDebtEntry) return 'debt';
  return (known.isReturn ?? preview?.saleType === 'return') ? 'return' : 'sale';
}

export interface VoidReasonOption {
  value: VoidReason;
  labelKey: VoidTextKey;
}

const saleReasons: readonly VoidReasonOption[] = [
  { value: 'entry-error', labelKey: 'sales.history.voidReason.entryError' },
  { value: 'cancelled-before-delivery', labelKey: 'sales.history.voidReason.cancelledBeforeDelivery' },
  { value: 'duplicate-sale', labelKey: 'sales.history.voidReason.duplicateSale' },
  { value: 'other', labelKey: 'sales.history.voidReason.other' },
];

const debtReasons: readonly VoidReasonOption[] = [
  { value: 'entry-error', labelKey: 'sales.history.voidReason.entryError' },
  { value: 'duplicate-sale', labelKey: 'sales.voidSheet.reason.duplicateDebt' },
  { value: 'other', labelKey: 'sales.history.voidReason.other' },
];

export function voidReasonOptions(kind: VoidRecordKind): readonly VoidReasonOption[] {
  return kind === 'debt' ? debtReasons : saleReasons;
}

export function voidPaidAmount(kind: VoidRecordKind, preview: SaleVoidPreview): number {
  return kind === 'debt'
    ? Math.max(preview.saleTotal - preview.currentOutstandingAmount, 0)
    : preview.saleTimePaidAmount;
}

/** Null when the record can be voided. */
export function voidBlockingText(
  { eligibility: { canVoid, blockingCode, blockingReason } }: Pick<SaleVoidPreview, 'eligibility'>,
  locale: UiLocale,
): string | null {
  if (blockingCode !== null) {
    return withWayOut(translateVoidText(locale, voidBlockingMessageKeys[blockingCode]), blockingCode, locale);
  }
  if (canVoid) return null;
  return locale === 'ru' && blockingReason !== null
    ? blockingReason
    : translateVoidText(locale, 'sales.voidSheet.block.generic');
}

/** Whoever can't void it, or had better not, reads so before he looks for a reason. */
export function voidWarnings(review: SaleVoidReview, locale: UiLocale): string[] {
  const blocking = voidBlockingText(review, locale);
  if (blocking !== null) return [blocking];
  const { returnedSince: count, deliveryCharge, pastPayment } = review;
  const warnings: string[] = [];
  const warn = (key: VoidTextKey, amount: number, date = '') =>
    warnings.push(translateVoidText(locale, key, { amount: formatMoneyAmount(amount, locale), date }));
  if (count > 0) {
    const returned = translateVoidText(locale, 'sales.voidSheet.returnedSince', { count });
    warnings.push(`${returned} ${translateVoidText(locale, 'sales.voidSheet.wayOut.return')}`);
  }
  if (deliveryCharge > 0) warn('sales.voidSheet.deliveryStays', deliveryCharge);
  if (pastPayment) {
    // A return in cash would pay out what the customer still owes as well.
    const ofSale = review.currentOutstandingAmount > 0 ? 'partOfSale' : 'sale';
    const paidFor = pastPayment.kind === 'return-cash' ? 'return' : ofSale;
    warn(
      `sales.voidSheet.pastMoney.${paidFor}`,
      pastPayment.amount,
      formatDayKey(pastPayment.dayKey, locale),
    );
  }
  return warnings;
}

export interface VoidEffect {
  key: VoidTextKey;
  amount: number;
}

/** What happens to the customer's money besides the record itself. */
export function voidMoneyEffects(kind: VoidRecordKind, preview: SaleVoidPreview): VoidEffect[] {
  const amounts = (rows: readonly { amount: number }[]) => sumMoneyAmounts(rows.map(({ amount }) => amount));
  return effectsOf().filter(({ amount }) => amount > 0);

  function effectsOf(): VoidEffect[] {
    switch (kind) {
      case 'debt':
        return [{ key: 'sales.voidSheet.effect.debtCredit', amount: voidPaidAmount(kind, preview) }];
      case 'sale':
        return [{ key: 'sales.voidSheet.effect.saleCredit', amount: amounts(preview.debtCreditReleases) }];
      case 'return': {
        const isOffset = preview.originalPayment?.kind === 'return-debt-offset';
        return [
          {
            key: 'sales.voidSheet.effect.returnDebt',
            amount: isOffset ? amounts(preview.originalPaymentAllocations) : 0,
          },
          { key: 'sales.voidSheet.effect.returnCredit', amount: preview.customerCreditCancelAmount },
        ];
      }
    }
  }
}

export type VoidSheetFailure =
  { kind: 'reason-missing' } | { kind: 'confirm-failed'; message: string | null };

export interface VoidErrorText {
  text: string;
  /** The refusal in the Russian words of the operation, for a reader of another language. */
  details: string | null;
}

export function voidErrorText(
  errorMessage: string | null,
  failure: VoidSheetFailure | null,
  locale: UiLocale,
): VoidErrorText | null {
  const caught = failure?.kind === 'confirm-failed' ? failure.message : null;
  const rawMessage = caught ?? errorMessage;
  const generic = translateVoidText(locale, 'sales.voidSheet.error.generic');
  const details = locale === 'ru' ? null : rawMessage;
  if (errorMessage !== null) {
    return { text: locale === 'ru' ? (rawMessage ?? generic) : generic, details };
  }
  if (failure === null) return null;
  return failure.kind === 'reason-missing'
    ? { text: translateVoidText(locale, 'sales.voidSheet.reason.required'), details: null }
    : { text: generic, details };
}
