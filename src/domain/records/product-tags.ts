/** The kinds of tags, in the order in which they are stored. */
export const productTagGroups = ['cut', 'fabric', 'details', 'style', 'sizeGroup'] as const;
export type ProductTagGroup = (typeof productTagGroups)[number];

/** A product has any number of details, and one value of each other kind. */
export interface DecodedProductTags {
  cut: string | null;
  fabric: string | null;
  details: string[];
  style: string | null;
  sizeGroup: string | null;
  /** Tags of no kind, as they are stored. */
  other: string[];
}

export type ProductTagValues = Readonly<Record<ProductTagGroup, string | null | readonly string[]>> & {
  readonly other?: readonly string[];
};

export function isProductTagGroup(text: string): text is ProductTagGroup {
  return (productTagGroups as readonly string[]).includes(text);
}

export function decodeProductTags(tags: readonly string[] | null | undefined): DecodedProductTags {
  const decoded: DecodedProductTags = {
    cut: null,
    fabric: null,
    details: [],
    style: null,
    sizeGroup: null,
    other: [],
  };
  for (const tag of tags ?? []) {
    const { group, value } = splitTag(tag);
    if (!isProductTagGroup(group) || value === '') decoded.other.push(tag);
    else if (group !== 'details') decoded[group] ??= value;
    else if (!decoded.details.includes(value)) decoded.details.push(value);
  }
  return decoded;
}

/** "cut:трубы" is a value of its kind. */
export function encodeProductTags(tags: ProductTagValues): string[] {
  const grouped = productTagGroups.flatMap((group) =>
    [tags[group] ?? []]
      .flat()
      .map((value) => value.trim())
      .filter(Boolean)
      .map((value) => `${group}:${value}`),
  );
  return [...grouped, ...(tags.other ?? [])];
}

function splitTag(tag: string): { group: string; value: string } {
  const colon = tag.indexOf(':');
  return colon > 0
    ? { group: tag.slice(0, colon), value: tag.slice(colon + 1).trim() }
    : { group: '', value: '' };
}
