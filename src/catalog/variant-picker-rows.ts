import { isReturnSaleType } from '../accounting/drafts/draft-rules';
import { sortByLocalizedLabel } from '../domain/format/collation';
import { addSafeIntegers, sumSafeIntegers } from '../domain/format/integers';
import type { MoneyConfig } from '../domain/format/money';
import { formatMoneyAmount } from '../domain/format/money';
import { perLocale } from '../domain/format/numbers';
import { type KeptEntries, keptEntry } from '../domain/kept-entries';
import { oncePerList } from '../domain/once-per-list';
import { textLengthLimits } from '../domain/records/limits';
import { pickCanonicalVariant } from '../domain/records/merged-goods';
import {
  formatCategoryLabel,
  formatColorsLabel,
  formatProductLabel,
  formatVariantLabel,
  readVariantSizeText,
} from '../domain/records/names';
import type { Product, ProductVariant } from '../domain/records/products';
import type { SaleType } from '../domain/records/sales';
import type { UiLocale } from '../domain/text/translate';
import {
  type StockSyncTrust,
  type StockSyncTrustByVariant,
  strongestStockSyncTrust,
} from '../inventory/stock-trust';
import { type ProductSearchTexts, productSearchTexts, searchProducts } from './product-search';
import {
  groupVariantsByProduct,
  productColorList,
  variantColor,
  variantColorLabel,
  variantDifference,
  variantLabelIsEmpty,
} from './variant-labels';
import { translateVariantPickerText } from './variant-picker-texts';

/** One product of the catalogue, with its colours to choose from, or its sizes where these are counted. */
export interface VariantPickerRow {
  /** The variant that a tap on the row itself adds. */
  variantId: string;
  productLabel: string;
  categoryLabel: string | null;
  colorsLabel: string | null;
  sizeRangeText: string | null;
  wholesalePriceLabel: string;
  retailPriceLabel: string;
  piecesPerPack: number | null;
  defaultUnitCostLabel: string;
  storeOnHand: number;
  warehouseOnHand: number;
  stockSyncTrust: StockSyncTrust | null;
  colorOptions: ColorOption[];
}

export interface ColorOption {
  id: string;
  label: string;
  /** The variant has neither colour nor size: the picker names it itself. */
  usesNoColorFallback: boolean;
  variantId: string;
  colorNote: string | null;
  storeOnHand: number;
  warehouseOnHand: number;
  piecesPerPack: number | null;
  /** Only where it is sold at another price than the row says. */
  ownPriceLabel?: string;
  /** The colour is a variant with stock of its own. */
  isTrackedStock: boolean;
  isAvailable: boolean;
}

export interface SearchableVariantRow {
  row: VariantPickerRow;
  texts: ProductSearchTexts;
}

export interface VariantPickerSources {
  products: readonly Product[];
  variants: readonly ProductVariant[];
  storeStockByVariant: ReadonlyMap<string, number>;
  warehouseStockByVariant: ReadonlyMap<string, number>;
  saleType: SaleType;
  stockSyncTrustByVariant?: StockSyncTrustByVariant | undefined;
  locale?: UiLocale;
  moneyConfig?: MoneyConfig | undefined;
}

export function buildVariantPickerRows({
  variantQuery,
  ...sources
}: VariantPickerSources & { variantQuery: string }): VariantPickerRow[] {
  return searchVariantRows(indexVariantRows(sources), variantQuery);
}

export type KnownVariantRows = KeptEntries<SearchableVariantRow | null>;

/** One row for each product that can be chosen, in the order of their names. */
export function indexVariantRows(
  sources: VariantPickerSources,
  known: KnownVariantRows = new Map(),
): SearchableVariantRow[] {
  const { products, locale = 'ru' } = sources;
  const rowOf = variantRowMaker(sources, known);
  return sortByLocalizedLabel({
    items: inOrderOfNames(locale)(products).flatMap((product) => rowOf(product) ?? []),
    labelOf: ({ row }) => nameWithCategory(row.productLabel, row.categoryLabel),
    stableKeyOf: ({ row }) => row.variantId,
    locale,
  });
}

/** The row of a product, null where it can't be chosen; it is made anew only when something in it has changed. */
export function variantRowMaker(
  { locale = 'ru', ...sources }: VariantPickerSources,
  known: KnownVariantRows,
): (product: Product) => SearchableVariantRow | null {
  const context = { ...sources, locale };
  const variantsByProduct = groupVariantsByProduct(sources.variants);
  return (product) => {
    const variants = variantsByProduct.get(product.id) ?? [];
    const madeOf = [product, ...variants, ...circumstancesOf(variants, context)];
    return keptEntry(known, product.id, madeOf, () => buildEntry(product, variants, context));
  };
}

const nameWithCategory = (name: string, category: string | null) => (category ? `${name} ${category}` : name);

/** Sorting is many times faster when only products of one name still have to change places. */
const inOrderOfNames = perLocale((locale) =>
  oncePerList((products: readonly Product[]) =>
    sortByLocalizedLabel({
      items: products,
      labelOf: ({ modelName, category }) =>
        nameWithCategory(formatProductLabel(modelName), formatCategoryLabel(category)),
      stableKeyOf: ({ id }) => id,
      locale,
    }),
  ),
);

/** All that a product's row shows beside the records themselves. */
function circumstancesOf(variants: readonly ProductVariant[], context: RowContext): unknown[] {
  const { storeStockByVariant, warehouseStockByVariant, stockSyncTrustByVariant } = context;
  return [
    context.saleType,
    context.locale,
    context.moneyConfig,
    ...variants.flatMap(({ id }) => [
      storeStockByVariant.get(id),
      warehouseStockByVariant.get(id),
      stockSyncTrustByVariant?.get(id),
    ]),
  ];
}

function buildEntry(
  product: Product,
  variants: readonly ProductVariant[],
  context: RowContext,
): SearchableVariantRow | null {
  const row = buildRow(product, variants, context);
  return row && { row, texts: productSearchTexts(product, variants) };
}

/** Best matches first; rows that match equally well keep their order. */
export function searchVariantRows(
  index: readonly SearchableVariantRow[],
  variantQuery: string,
): VariantPickerRow[] {
  return searchProducts(index, variantQuery).map(({ row }) => row);
}

type RowContext = Omit<VariantPickerSources, 'products' | 'variants'> & { locale: UiLocale };

function buildRow(
  product: Product,
  variants: readonly ProductVariant[],
  context: RowContext,
): VariantPickerRow | null {
  const representative = pickCanonicalVariant(variants);
  if (!representative?.isActive) return null;

  const { storeStockByVariant, warehouseStockByVariant, saleType, locale, moneyConfig } = context;
  const stockOf = (byVariant: ReadonlyMap<string, number>, label: string) =>
    sumSafeIntegers(
      variants.map(({ id }) => byVariant.get(id) ?? 0),
      label,
    );
  const stock = {
    storeOnHand: stockOf(storeStockByVariant, 'Product store stock quantity'),
    warehouseOnHand: stockOf(warehouseStockByVariant, 'Product warehouse stock quantity'),
  };
  const isAvailable = isForSale(stock, saleType, 'Available product stock');
  if (!isAvailable) return null;

  const colors = productColorList(product, variants);
  const amount = (value: number) => formatMoneyAmount(value, locale, moneyConfig);
  const priceOf = ({ defaultRetailPrice, defaultWholesalePrice }: ProductVariant) =>
    saleType === 'retail' ? defaultRetailPrice : defaultWholesalePrice;
  const active = variants.filter(({ isActive }) => isActive);
  const difference = variantDifference(active);
  return {
    variantId: representative.id,
    productLabel: formatProductLabel(product.modelName),
    categoryLabel: formatCategoryLabel(product.category),
    colorsLabel: formatColorsLabel(colors),
    sizeRangeText: difference === 'size' ? null : readVariantSizeText(representative),
    wholesalePriceLabel: amount(representative.defaultWholesalePrice),
    retailPriceLabel: amount(representative.defaultRetailPrice),
    piecesPerPack: representative.piecesPerPack,
    defaultUnitCostLabel: amount(representative.defaultUnitCost),
    ...stock,
    stockSyncTrust: strongestStockSyncTrust(
      variants.map(({ id }) => id),
      context.stockSyncTrustByVariant,
    ),
    colorOptions: difference
      ? active.flatMap((variant) => {
          const option = {
            ...trackedColorOption(variant, context),
            ...(priceOf(variant) !== priceOf(representative) && { ownPriceLabel: amount(priceOf(variant)) }),
          };
          return difference === 'color' ? option : inAllColors(option, variant, colors, locale);
        })
      : colors.map((color) => ({
          id: `${representative.id}:${color}`,
          label: color,
          usesNoColorFallback: false,
          variantId: representative.id,
          colorNote: color,
          ...stock,
          piecesPerPack: representative.piecesPerPack,
          isTrackedStock: false,
          isAvailable,
        })),
  };
}

/** A size is counted in all colours together. The note names it too, or the lines of a cart would look the same. */
function inAllColors(
  size: ColorOption,
  variant: ProductVariant,
  colors: readonly string[],
  locale: UiLocale,
): ColorOption[] {
  return (colors.length > 0 ? colors : [null]).map((color) => {
    const label = formatVariantLabel(color, readVariantSizeText(variant));
    return {
      ...size,
      id: `${size.id}:${color}`,
      label: label || translateVariantPickerText(locale, 'sales.variantPicker.noSize'),
      usesNoColorFallback: false,
      colorNote: label.slice(0, textLengthLimits.short) || null,
    };
  });
}

function trackedColorOption(
  variant: ProductVariant,
  { storeStockByVariant, warehouseStockByVariant, saleType, locale }: RowContext,
): ColorOption {
  const stock = {
    storeOnHand: storeStockByVariant.get(variant.id) ?? 0,
    warehouseOnHand: warehouseStockByVariant.get(variant.id) ?? 0,
  };
  return {
    id: variant.id,
    label: variantColorLabel(variant, locale),
    usesNoColorFallback: variantLabelIsEmpty(variant),
    variantId: variant.id,
    colorNote: variantColor(variant),
    ...stock,
    piecesPerPack: variant.piecesPerPack,
    isTrackedStock: true,
    isAvailable: isForSale(stock, saleType, 'Available variant stock'),
  };
}

/** What comes back from a customer need not be in stock. */
function isForSale(
  { storeOnHand, warehouseOnHand }: Pick<ColorOption, 'storeOnHand' | 'warehouseOnHand'>,
  saleType: SaleType,
  label: string,
): boolean {
  return isReturnSaleType(saleType) || addSafeIntegers(storeOnHand, warehouseOnHand, label) > 0;
}
