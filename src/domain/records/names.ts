type OptionalText = string | null | undefined;

export const emptyVariantKeyPart = '__empty__';

const whiteSpaceRun = /\s+/g;
const apostrophes = /['`\u02bb\u02bc\u2018\u2019]/g;
/** The mark of the Uzbek letters oʻ and gʻ. */
const uzbekLetterMark = '\u02bb';

export function normalizeOptionalText(text: OptionalText): string | null {
  return text?.trim().replace(whiteSpaceRun, ' ') || null;
}

export function normalizeSearchText(text: string): string {
  return text.normalize('NFKC').trim().replace(whiteSpaceRun, ' ').toLowerCase();
}

export function normalizeSearchTextOrNull(text: OptionalText): string | null {
  return normalizeSearchText(text ?? '') || null;
}

/** Spoken and typed Uzbek words find stored names whichever apostrophe they are written with. */
export function normalizeForMatching(text: string): string {
  return normalizeSearchText(text).replace(apostrophes, uzbekLetterMark);
}

/** What is typed into a search, and what it is looked for in: "Артем" finds «Артём». */
export function normalizeForSearch(text: string): string {
  return normalizeForMatching(text).replaceAll('ё', 'е');
}

/**
 * Tells which names are this one, whatever the keyboard has made of it: "Do'ppi" is «Doʻppi», and "Артем" is «Артём».
 * Forms ask it of thousands at each letter, and spellings of one name are of one length: few need a closer look.
 */
export function sameNameTest(name: string): (other: string) => boolean {
  const wanted = normalizeForSearch(name);
  return (other) => {
    const text = normalizeSearchText(other);
    return text.length === wanted.length && normalizeForSearch(text) === wanted;
  };
}

/** "2512 чёрный" names a model and a colour, with other words between them. Both sides come from `normalizeForSearch`. */
export function holdsEveryWord(text: string, query: string): boolean {
  return query.split(' ').every((word) => text.includes(word));
}

export function normalizeSearchTextOrFallback(
  storedText: OptionalText,
  computedText: OptionalText,
  fallbackText = 'unknown',
): string {
  return normalizeSearchText(
    normalizeOptionalText(storedText) ?? normalizeOptionalText(computedText) ?? fallbackText,
  );
}

/** Cleans an optional field of a product or purchase line before it is stored. */
export const normalizeProductField = normalizeOptionalText;
export const formatCategoryLabel = normalizeOptionalText;

/** Labels that differ only in case or spaces count as one; the first form wins. */
export function dedupeLabels(labels: readonly OptionalText[]): string[] {
  const firstForms = new Map<string, string>();
  for (const entry of labels) {
    const label = normalizeOptionalText(entry);
    const key = normalizeSearchTextOrNull(label);
    if (label !== null && key !== null && !firstForms.has(key)) firstForms.set(key, label);
  }
  return [...firstForms.values()];
}

export function formatProductLabel(modelName: string): string {
  return normalizeOptionalText(modelName) ?? '';
}

/** What a line of a sale sold, with the colour that was noted for it. */
export function lineDisplayLabel(line: { itemLabel: string; colorNote?: OptionalText }): string {
  const { itemLabel, colorNote } = line;
  return colorNote ? `${itemLabel} (${colorNote})` : itemLabel;
}

export function customerDisplayName(name: string, shopName: OptionalText): string {
  return shopName ? `${name} ${shopName}` : name;
}

export function formatColorsLabel(colors: readonly OptionalText[]): string | null {
  return dedupeLabels(colors).join(', ') || null;
}

export function formatVariantLabel(color: OptionalText, size: OptionalText): string {
  return joinPresent([normalizeOptionalText(color), normalizeOptionalText(size)], ' / ');
}

/** Rows from before size ranges carry their size in a field of its own. */
export function readVariantSizeText(variant: {
  sizeRangeText?: string | null;
  size?: string | null;
}): string | null {
  return normalizeOptionalText(variant.sizeRangeText ?? variant.size);
}

export function buildProductSearchText(
  modelName: string,
  category: OptionalText,
  colors: readonly OptionalText[] = [],
): string {
  return joinSearchTexts([modelName, category, ...dedupeLabels(colors)]);
}

export function buildVariantSearchText(
  modelName: string,
  color: OptionalText,
  size: OptionalText,
  category: OptionalText = null,
): string {
  return joinSearchTexts([category, modelName, color, size]);
}

/** Normalised texts with single spaces between them; blank ones are left out. */
export function joinSearchTexts(texts: readonly OptionalText[]): string {
  return joinPresent(texts.map(normalizeSearchTextOrNull), ' ');
}

/** The size is part of the key only where one is passed, which only upgrades of old rows do. */
export function buildVariantKey(color: OptionalText, size?: string | null): string {
  const colorPart = normalizeSearchTextOrNull(color) ?? emptyVariantKeyPart;
  if (size === undefined) return colorPart;
  return `${colorPart}::${normalizeSearchTextOrNull(size) ?? emptyVariantKeyPart}`;
}

function joinPresent(texts: readonly (string | null)[], separator: string): string {
  return texts.filter((text) => text !== null).join(separator);
}
