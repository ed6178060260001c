// What one receipt of goods says about itself, ready to be read: how much came, what a piece cost in the end and how that
// came about, and where the goods went. Prices and rates read as they were typed.
import { multiplySafeIntegers } from '../../domain/format/integers';
import { formatMoneyAmount, getActiveMoneyConfig, keepDigitGroupsTogether } from '../../domain/format/money';
import { formatCount, formatNumber } from '../../domain/format/numbers';
import { formatScaledAmountWithCurrency, scaledDecimalToText } from '../../domain/format/scaled-decimals';
import type { PurchaseReceipt, SupplierCurrency } from '../../domain/records/procurement';
import { type TranslationParameters, translatorOf, type UiLocale } from '../../domain/text/translate';
import { pieceUnitForms } from '../../domain/text/unit-forms';
import { procurementReceiptMessagesRu } from './procurement-receipt-texts.ru';
import { procurementReceiptMessagesUzLatn } from './procurement-receipt-texts.uz';

export const translateProcurementReceiptText = translatorOf({
  ru: procurementReceiptMessagesRu,
  'uz-Latn': procurementReceiptMessagesUzLatn,
});

type ReceiptTextKey = keyof typeof procurementReceiptMessagesRu;

export interface ReceiptDetailItem {
  label: string;
  value: string;
}

export interface ReceiptDetails {
  figures: ReceiptDetailItem[];
  totals: ReceiptDetailItem[];
  cost: ReceiptDetailItem[];
  placement: ReceiptDetailItem[];
  /** What was written down beside the figures, often longer than a line. */
  remarks: ReceiptDetailItem[];
}

export interface ReceiptDetailsInput {
  receipt: PurchaseReceipt;
  supplierCurrency: SupplierCurrency;
  /** Null when the place is not known to the screen. */
  locationLabel: string | null;
}

export function receiptDetails(
  { receipt, supplierCurrency, locationLabel }: ReceiptDetailsInput,
  locale: UiLocale,
): ReceiptDetails {
  const t = (key: ReceiptTextKey, parameters?: TranslationParameters) =>
    translateProcurementReceiptText(locale, key, parameters);
  const item = (key: ReceiptTextKey, value: string, parameters?: TranslationParameters) => ({
    label: t(key, parameters),
    value: keepDigitGroupsTogether(value),
  });
  const perPiece = (amount: string) => t('mobileProcurementReceipt.value.perPiece', { amount });
  const money = (amount: number) => formatMoneyAmount(amount, locale);
  const rate = (scaledRate: number, currency: string) =>
    t('mobileProcurementReceipt.value.exchangeRate', { rate: scaledDecimalToText(scaledRate), currency });
  const times = (amount: number, label: string) =>
    multiplySafeIntegers(amount, receipt.receivedQuantityPieces, label);

  const ownCurrency = getActiveMoneyConfig().currency;
  const { actualUnitPriceLocal, cargoUsdPerUnit, calculatedUnitCostUzs, finalUnitCostUzs } = receipt;
  const isCostTyped = finalUnitCostUzs !== calculatedUnitCostUzs;
  const place =
    locationLabel ??
    t(
      receipt.locationId === null
        ? 'mobileProcurementReceipt.location.historical'
        : 'mobileProcurementReceipt.location.notFound',
    );
  const remarks: [ReceiptTextKey, string | null][] = [
    ['mobileProcurementReceipt.label.cargoType', receipt.cargoType],
    ['mobileProcurementReceipt.label.weight', receipt.weightText],
    ['mobileProcurementReceipt.label.volume', receipt.volumeText],
    ['mobileProcurementReceipt.label.note', receipt.note],
  ];

  return {
    figures: [
      item(
        'mobileProcurementReceipt.label.received',
        formatCount(receipt.receivedQuantityPieces, locale, pieceUnitForms),
      ),
      item('mobileProcurementReceipt.label.finalUnitCost', perPiece(money(finalUnitCostUzs))),
    ],
    totals: [
      item('mobileProcurementReceipt.label.quantityBreakdown', packingText(receipt, locale)),
      item(
        'mobileProcurementReceipt.label.finalCostTotal',
        money(times(finalUnitCostUzs, 'Receipt final cost total')),
      ),
    ],
    cost: [
      item(
        'mobileProcurementReceipt.label.productUnitPrice',
        perPiece(formatScaledAmountWithCurrency(actualUnitPriceLocal, supplierCurrency)),
      ),
      item(
        'mobileProcurementReceipt.label.productTotal',
        formatScaledAmountWithCurrency(
          times(actualUnitPriceLocal, 'Receipt product total'),
          supplierCurrency,
        ),
      ),
      item(
        'mobileProcurementReceipt.label.cargoUnitPrice',
        perPiece(formatScaledAmountWithCurrency(cargoUsdPerUnit, 'USD')),
      ),
      item(
        'mobileProcurementReceipt.label.cargoTotal',
        formatScaledAmountWithCurrency(times(cargoUsdPerUnit, 'Receipt cargo total'), 'USD'),
      ),
      item(
        'mobileProcurementReceipt.label.supplierCurrencyRate',
        rate(receipt.usdToLocalRate, supplierCurrency),
      ),
      item('mobileProcurementReceipt.label.uzsRate', rate(receipt.usdToUzsRate, ownCurrency), {
        currency: ownCurrency,
      }),
      item('mobileProcurementReceipt.label.calculatedUnitCost', perPiece(money(calculatedUnitCostUzs))),
      ...(isCostTyped
        ? [item('mobileProcurementReceipt.label.manualFinalUnitCost', perPiece(money(finalUnitCostUzs)))]
        : []),
    ],
    placement: [
      item('mobileProcurementReceipt.label.storage', place),
      item('mobileProcurementReceipt.label.wholesalePrice', money(receipt.wholesalePriceUzs)),
      item('mobileProcurementReceipt.label.retailPrice', money(receipt.retailPriceUzs)),
    ],
    remarks: remarks.flatMap(([key, value]) => (value === null ? [] : [{ label: t(key), value }])),
  };
}

function packingText(
  { receivedPackCount, receivedLooseQuantity, piecesPerPackSnapshot }: PurchaseReceipt,
  locale: UiLocale,
): string {
  const part = (key: ReceiptTextKey, count: number) =>
    translateProcurementReceiptText(locale, key, { count: formatNumber(count, locale) });
  return [
    receivedPackCount > 0 && part('mobileProcurementReceipt.quantity.fullPacks', receivedPackCount),
    receivedLooseQuantity > 0 && part('mobileProcurementReceipt.quantity.loose', receivedLooseQuantity),
    part('mobileProcurementReceipt.quantity.packSize', piecesPerPackSnapshot),
  ]
    .filter(Boolean)
    .join(' · ');
}
