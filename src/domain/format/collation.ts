import type { UiLocale } from '../text/translate';
import { lazily } from './lazily';
import { intlLocaleTags, perLocale } from './numbers';

/** Plain character order, the same on every device whatever its language. */
export function compareTexts(left: string, right: string): number {
  return left < right ? -1 : left > right ? 1 : 0;
}

const russianCollator = lazily(() => new Intl.Collator('ru'));

/** For an order that is the same in both languages of the interface. */
export function compareRussianTexts(left: string, right: string): number {
  return russianCollator().compare(left, right);
}

const russianNumberCollator = lazily(() => new Intl.Collator('ru', { numeric: true }));

/** The same order, but «9» comes before «10», as with sizes and models. */
export function compareRussianNumbers(left: string, right: string): number {
  return russianNumberCollator().compare(left, right);
}

export interface LabelComparison {
  left: string;
  right: string;
  leftStableKey: string;
  rightStableKey: string;
  locale: UiLocale;
}

/** Where a phone has no Uzbek collation, Russian order is the better guess than the phone's own language. */
const collatorOf = perLocale(
  (locale) =>
    new Intl.Collator([intlLocaleTags[locale], intlLocaleTags.ru], {
      usage: 'sort',
      sensitivity: 'base',
      numeric: true,
    }),
);

/** Labels that read the same keep one fixed order through their stable keys. */
export function compareLocalizedLabels(labels: LabelComparison): number {
  const { left, right, leftStableKey, rightStableKey, locale } = labels;
  return collatorOf(locale).compare(left, right) || compareTexts(leftStableKey, rightStableKey);
}

export function sortByLocalizedLabel<Item>({
  items,
  labelOf,
  stableKeyOf,
  locale,
}: {
  items: readonly Item[];
  labelOf: (item: Item) => string;
  stableKeyOf: (item: Item) => string;
  locale: UiLocale;
}): Item[] {
  return items
    .map((item) => ({ item, label: labelOf(item), stableKey: stableKeyOf(item) }))
    .sort((left, right) =>
      compareLocalizedLabels({
        left: left.label,
        right: right.label,
        leftStableKey: left.stableKey,
        rightStableKey: right.stableKey,
        locale,
      }),
    )
    .map(({ item }) => item);
}
