import { uiTextsRu } from './labels.ru';
import { uiTextsUz } from './labels.uz';
import { translatorOf, type UiLocale } from './translate';

export type UiTextKey = keyof typeof uiTextsRu;

const dictionaries = { ru: uiTextsRu, 'uz-Latn': uiTextsUz };

export const translateUiText = translatorOf(dictionaries);

/** What the texts of a family name: a value without a text does not compile where it is shown. */
type NamedIn<Family extends string, Key = UiTextKey> = Key extends `uiText.${Family}.${infer Name}`
  ? Name
  : never;

const paymentKindKeys = {
  'sale-time': 'uiText.paymentKind.saleTime',
  settlement: 'uiText.paymentKind.settlement',
  'void-reversal': 'uiText.paymentKind.voidReversal',
  'return-cash': 'uiText.paymentKind.returnCash',
  'return-debt-offset': 'uiText.paymentKind.returnDebtOffset',
  'credit-payout': 'uiText.paymentKind.creditPayout',
} as const;

const saleStatusKeys = {
  finalized: 'uiText.saleStatus.finalized',
  voided: 'uiText.saleStatus.voided',
  'void-reversal': 'uiText.saleStatus.voidReversal',
} as const;

const voidReasonKeys = {
  'entry-error': 'uiText.voidReason.entryError',
  'cancelled-before-delivery': 'uiText.voidReason.cancelledBeforeDelivery',
  'duplicate-sale': 'uiText.voidReason.duplicateSale',
  other: 'uiText.voidReason.other',
} as const;

const adjustmentReasonKeys = {
  'count-correction': 'uiText.adjustmentReason.countCorrection',
  damage: 'uiText.adjustmentReason.damage',
  missing: 'uiText.adjustmentReason.missing',
  other: 'uiText.adjustmentReason.other',
} as const;

const stockMovementTypeKeys = {
  opening: 'uiText.stockMovement.opening',
  receive: 'uiText.stockMovement.receive',
  sale: 'uiText.stockMovement.sale',
  return: 'uiText.stockMovement.return',
  'sale-void': 'uiText.stockMovement.saleVoid',
  adjustment: 'uiText.stockMovement.adjustment',
  'transfer-in': 'uiText.stockMovement.transferIn',
  'transfer-out': 'uiText.stockMovement.transferOut',
  'merge-out': 'uiText.stockMovement.mergeOut',
  'merge-in': 'uiText.stockMovement.mergeIn',
} as const;

type PaymentMethod = NamedIn<'paymentMethod'>;
type MethodLabels = Readonly<Partial<Record<PaymentMethod, string>>>;

/** The business may give its payment methods names of its own; they hold in both languages. */
let paymentMethodLabelOverrides: MethodLabels = {};

export function setPaymentMethodLabelOverrides(labels: MethodLabels | null | undefined): void {
  paymentMethodLabelOverrides = { ...labels };
}

export function getPaymentMethodLabelOverride(method: PaymentMethod): string | null {
  return paymentMethodLabelOverrides[method] ?? null;
}

/** An empty text among the caller's labels asks for the dictionary's word in place of the business's. */
export function labelForPaymentMethod(
  method: PaymentMethod,
  overrides?: MethodLabels | null,
  locale: UiLocale = 'ru',
): string {
  const chosenLabel = overrides?.[method] ?? getPaymentMethodLabelOverride(method);
  return chosenLabel || translateUiText(locale, `uiText.paymentMethod.${method}`);
}

export function labelForPaymentKind(kind: keyof typeof paymentKindKeys, locale: UiLocale = 'ru'): string {
  return translateUiText(locale, paymentKindKeys[kind]);
}

export function labelForSaleStatus(status: keyof typeof saleStatusKeys, locale: UiLocale = 'ru'): string {
  return translateUiText(locale, saleStatusKeys[status]);
}

export function labelForVoidReason(reason: keyof typeof voidReasonKeys, locale: UiLocale = 'ru'): string {
  return translateUiText(locale, voidReasonKeys[reason]);
}

export function labelForSaleType(saleType: NamedIn<'saleType'>, locale: UiLocale = 'ru'): string {
  return translateUiText(locale, `uiText.saleType.${saleType}`);
}

export function labelForStockMovementType(
  movementType: keyof typeof stockMovementTypeKeys,
  locale: UiLocale = 'ru',
): string {
  return translateUiText(locale, stockMovementTypeKeys[movementType]);
}

export function labelForAdjustmentReason(
  reason: keyof typeof adjustmentReasonKeys,
  locale: UiLocale = 'ru',
): string {
  return translateUiText(locale, adjustmentReasonKeys[reason]);
}

export function labelForCargoKind(kind: 'bag' | 'press', locale: UiLocale): string {
  return translateUiText(locale, `uiText.cargoKind.${kind}`);
}
