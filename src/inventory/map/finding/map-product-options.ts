import { byId } from '../../../domain/collections';
import { sortByLocalizedLabel } from '../../../domain/format/collation';
import { livingProducts, livingVariants } from '../../../domain/records/merged-goods';
import {
  formatProductLabel,
  formatVariantLabel,
  normalizeForSearch,
  readVariantSizeText,
} from '../../../domain/records/names';
import type { Product, ProductVariant } from '../../../domain/records/products';
import type { UiLocale } from '../../../domain/text/translate';

/** One colour and size of a product, as the map places and finds it. */
export interface MapProductOption {
  variantId: string;
  label: string;
  searchText: string;
  metaLabel: string | null;
}

interface MapProducts {
  products: readonly Product[];
  variants: readonly ProductVariant[];
  /** Stands in for a model without a name. */
  unnamedLabel: string;
  locale: UiLocale;
}

export function buildMapProductOptions({
  products,
  variants,
  unnamedLabel,
  locale,
}: MapProducts): MapProductOption[] {
  const productById = byId(livingProducts(products));
  const options = livingVariants(variants).flatMap((variant): MapProductOption[] => {
    const product = productById.get(variant.productId);
    if (!product || !variant.isActive) return [];
    const labels = [
      formatProductLabel(product.modelName) || unnamedLabel,
      formatVariantLabel(variant.color, readVariantSizeText(variant)),
    ];
    return [
      {
        variantId: variant.id,
        label: joinTexts(labels, ' · '),
        searchText: joinTexts([product.searchText, variant.searchText, ...labels], ' '),
        metaLabel: product.category ?? null,
      },
    ];
  });
  return sortByLocalizedLabel({
    items: options,
    labelOf: ({ label }) => label,
    stableKeyOf: ({ variantId }) => variantId,
    locale,
  });
}

const joinTexts = (texts: readonly string[], separator: string) => texts.filter(Boolean).join(separator);

/** Typing works over texts that are made once: there are thousands of options, and each letter looks at all. */
const matchTexts = new WeakMap<MapProductOption, string>();

function matchTextOf(option: MapProductOption): string {
  const known = matchTexts.get(option);
  if (known !== undefined) return known;
  const text = normalizeForSearch(`${option.searchText} ${option.label} ${option.metaLabel ?? ''}`);
  matchTexts.set(option, text);
  return text;
}

/** The options with every word of the query, in any order; without words it finds none. */
export function optionsWithWords(
  options: readonly MapProductOption[],
  query: string,
): readonly MapProductOption[] {
  const words = normalizeForSearch(query).split(' ').filter(Boolean);
  if (words.length === 0) return [];
  return options.filter((option) => {
    const text = matchTextOf(option);
    return words.every((word) => text.includes(word));
  });
}

/** «2512», «Классик», «П-204» or «12/4». */
const labelWord = /[0-9A-Za-zА-Яа-яЁё]+(?:[-/][0-9A-Za-zА-Яа-яЁё]+)?/g;
const shortLabelLength = 6;

/** What fits a cell of the map: the model's number, or its first word. */
export function shortProductLabel(label: string): string {
  const product = label.split(' · ')[0]?.trim() || label.trim();
  const words = product.match(labelWord) ?? [];
  const word = words.find((text) => /\d/.test(text)) ?? words[0] ?? product;
  return word.replace(/\s+/g, '').slice(0, shortLabelLength);
}
