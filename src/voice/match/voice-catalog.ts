// What can be sold by voice: one option for each colour of the goods that the picker offers.
import type { ColorOption, VariantPickerRow } from '../../catalog/variant-picker-rows';
import { joinSearchTexts, normalizeSearchText } from '../../domain/records/names';
import { voiceInputConfig } from '../voice-settings';
import { colorWordsIn, matchTokens, splitSizeRanges } from './match-words';

const maxBiasPhrases = 200;

export interface VoiceCatalogOption {
  variantId: string;
  colorNote: string | null;
  productLabel: string;
  categoryLabel: string | null;
  colorsLabel: string | null;
  variantLabel: string | null;
  sizeRangeText: string | null;
  usesNoColorFallback: boolean;
  isAvailable: boolean;
  storeOnHand: number;
  warehouseOnHand: number;
  piecesPerPack: number | null;
  /** The numbers in the product's name: that is what goods are called by. */
  modelCodes: readonly string[];
  displayCode: string | null;
  productText: string;
  productIdentityTokens: readonly string[];
  colorsText: string;
  /** Its colours as any speaker would name them: «Черно-белый» has two. */
  colorWords: readonly string[];
  /** «46-52», «s-xl», or single sizes. */
  sizeRanges: readonly string[];
  searchText: string;
  productTokens: readonly string[];
}

export function buildVoiceCatalogOptions(rows: readonly VariantPickerRow[]): VoiceCatalogOption[] {
  // The same colours, sizes and categories come back in thousands of options.
  const readText = readOnce(normalizeSearchText);
  const readColors = readOnce(colorWordsIn);
  const readSizes = readOnce(splitSizeRanges);

  function buildOption(row: VariantPickerRow, color: ColorOption | null, product: ProductTexts) {
    const goods = color ?? row;
    const colorsLabel = color ? color.label : row.colorsLabel;
    const variantLabel = color ? color.label : row.sizeRangeText;
    // The label of a variant of its own already names its size.
    const sizeRangeText = color?.isTrackedStock ? null : row.sizeRangeText;
    const searchText = [product.productText, row.categoryLabel, colorsLabel, sizeRangeText]
      .map((text) => readText(text ?? ''))
      .filter((text) => text !== '')
      .join(' ');
    return {
      variantId: goods.variantId,
      colorNote: color?.colorNote ?? null,
      productLabel: row.productLabel,
      categoryLabel: row.categoryLabel,
      colorsLabel,
      variantLabel,
      sizeRangeText,
      usesNoColorFallback: color?.usesNoColorFallback ?? false,
      isAvailable: color?.isAvailable ?? true,
      storeOnHand: goods.storeOnHand,
      warehouseOnHand: goods.warehouseOnHand,
      piecesPerPack: goods.piecesPerPack,
      modelCodes: product.modelCodes,
      displayCode: product.modelCodes[0] ?? null,
      productText: product.productText,
      productIdentityTokens: product.tokens,
      colorsText: readText(colorsLabel ?? '').replaceAll('ё', 'е'),
      colorWords: readColors(color?.colorNote ?? colorsLabel ?? ''),
      sizeRanges: [...readSizes(variantLabel ?? ''), ...readSizes(sizeRangeText ?? '')],
      searchText,
      productTokens: matchTokens(searchText),
    };
  }

  return rows.flatMap((row) => {
    const product = readProduct(row.productLabel);
    const colors = row.colorOptions.length > 0 ? row.colorOptions : [null];
    return colors.map((color) => buildOption(row, color, product));
  });
}

type ProductTexts = ReturnType<typeof readProduct>;

function readProduct(productLabel: string) {
  const productText = normalizeSearchText(productLabel);
  return { productText, tokens: matchTokens(productText), modelCodes: codesIn(productText) };
}

function readOnce<Value>(read: (text: string) => Value): (text: string) => Value {
  const known = new Map<string, Value>();
  return (text) => {
    const value = known.get(text) ?? read(text);
    known.set(text, value);
    return value;
  };
}

/** What a phone's recogniser should rather hear than other words. */
export function voiceBiasPhrases(rows: readonly VariantPickerRow[]): string[] {
  const { code, quantity, units } = voiceInputConfig.commandPhrases;
  const phrases = new Set<string>([
    ...code,
    ...quantity,
    ...units,
    ...['пачка', 'пачки', 'пачек', 'размер', 'товар'],
  ]);
  for (const row of rows) {
    if (phrases.size > maxBiasPhrases) break;
    const texts = [row.productLabel, row.categoryLabel, row.colorsLabel, row.sizeRangeText];
    for (const text of [...texts, ...row.colorOptions.map(({ label }) => label)]) {
      phrases.add(normalizeSearchText(text ?? ''));
    }
    for (const digits of codesIn(joinSearchTexts(texts))) phrases.add(digits);
  }
  phrases.delete('');
  return [...phrases].slice(0, maxBiasPhrases);
}

function codesIn(text: string): string[] {
  return [...new Set(text.match(/\d+/g))];
}
