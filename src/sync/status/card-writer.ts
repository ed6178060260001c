import type { SyncedTable } from '../../domain/commands/change-records';
import { formatDayKey } from '../../domain/format/dates';
import type { DayKey } from '../../domain/format/days';
import { formatUzsAmount } from '../../domain/format/money';
import { formatNumber } from '../../domain/format/numbers';
import { formatScaledAmountWithCurrency } from '../../domain/format/scaled-decimals';
import { formatProductLabel, formatVariantLabel, readVariantSizeText } from '../../domain/records/names';
import type { Purchase } from '../../domain/records/procurement';
import type { ProductVariant } from '../../domain/records/products';
import type { TableRecords } from '../../domain/records/record-schemas';
import { translateUiText } from '../../domain/text/labels';
import type { TranslationParameters, UiLocale } from '../../domain/text/translate';
import { type AppShellTextKey, translateAppShellText } from './app-shell-texts';

/** The phone's own records, by what a command says of them; null for one that is gone or never came. */
export type RecordLookup = <Name extends SyncedTable>(
  table: Name,
  id: string | null | undefined,
) => TableRecords[Name] | null;

/** Facts that belong together; those that a command does not have are left out. */
export type CardLine = readonly (string | null | undefined | false)[];

type FactName = AppShellTextKey extends infer Key
  ? Key extends `appShell.fact.${infer Name}`
    ? Name
    : never
  : never;

/** Says in the reader's words what a command holds as figures and ids. */
export function cardWriter(locale: UiLocale, recordOf: RecordLookup) {
  const text = (key: AppShellTextKey, parameters?: TranslationParameters) =>
    translateAppShellText(locale, key, parameters);
  const fact = (name: FactName, value: string | null | undefined) =>
    value ? text(`appShell.fact.${name}`, { value }) : null;
  const day = (dayKey: DayKey) => formatDayKey(dayKey, locale);
  const supplier = (id: string | null | undefined) =>
    fact('supplier', recordOf('suppliers', id)?.name ?? text('appShell.unknown.supplier'));
  const variant = ({ productId, ...look }: Pick<ProductVariant, 'productId' | 'color' | 'sizeRangeText'>) => {
    const product = recordOf('products', productId);
    const name = product ? formatProductLabel(product.modelName) : null;
    return joinFacts([
      name ?? translateUiText(locale, 'uiText.common.unknownProduct'),
      formatVariantLabel(look.color, readVariantSizeText(look)),
    ]);
  };
  return {
    locale,
    text,
    recordOf,
    fact,
    day,
    supplier,
    variant,
    pieces: (count: number) => piecesText(count, locale),
    money: (amount: number) => formatUzsAmount(amount, locale),
    dollars: (amount: number) => formatScaledAmountWithCurrency(amount, 'USD', locale),
    /** In the money in which this supplier is paid, unless it is known to have been another. */
    localMoney: (
      amount: number,
      supplierId: string,
      currency: string = recordOf('suppliers', supplierId)?.currency ?? '',
    ) => formatScaledAmountWithCurrency(amount, currency, locale).trimEnd(),
    purchase: ({ supplierId, orderedDayKey }: Purchase): CardLine => [
      supplier(supplierId),
      fact('purchaseOf', day(orderedDayKey)),
    ],
    goods: (variantId: string) => {
      const known = recordOf('productVariants', variantId);
      return known ? variant(known) : translateUiText(locale, 'uiText.common.unknownProduct');
    },
    place: (locationId: string) =>
      recordOf('stockLocations', locationId)?.label ?? text('appShell.unknown.place'),
  };
}

export type CardWriter = ReturnType<typeof cardWriter>;

export function joinFacts(facts: CardLine): string {
  return facts.filter(Boolean).join(' · ');
}

export function piecesText(count: number, locale: UiLocale): string {
  return translateAppShellText(locale, 'appShell.sync.context.pieces', {
    count: formatNumber(count, locale),
  });
}
