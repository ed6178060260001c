import {
  type GarmentType,
  garmentTypeSchema,
  type Product,
  type Season,
  seasonSchema,
} from '../../domain/records/products';
import { decodeProductTags, encodeProductTags } from './product-tags';

export const productSeasonValues: readonly Season[] = seasonSchema.options;
export const garmentTypeValues: readonly GarmentType[] = garmentTypeSchema.options;

/** What a garment is, by the groups that the user sees, in their order. */
export const attributeGroups = [
  'season',
  'garmentType',
  'cut',
  'fabric',
  'details',
  'style',
  'size',
  'sizeGroup',
] as const;
export type AttributeGroup = (typeof attributeGroups)[number];

/** One value as it is shown: one size run, or the whole text of a tag of no kind. */
export interface AttributeValueRef {
  group: AttributeGroup | 'other';
  value: string;
}

export interface ProductAttributeSet {
  seasons: Season[];
  garmentType: GarmentType | null;
  sizeRuns: string[];
  tags: string[];
  /** Null while the owner has not confirmed the attributes. */
  tagsConfirmedAt: number | null;
}

type AttributedProduct = Pick<Product, 'seasons' | 'garmentType' | 'sizeRuns' | 'tags' | 'tagsConfirmedAt'>;

export function copyProductAttributes(product: AttributedProduct): ProductAttributeSet {
  return {
    seasons: [...(product.seasons ?? [])],
    garmentType: product.garmentType ?? null,
    sizeRuns: [...(product.sizeRuns ?? [])],
    tags: [...(product.tags ?? [])],
    tagsConfirmedAt: product.tagsConfirmedAt ?? null,
  };
}

/** Without a season a product counts as not confirmed, whatever was removed from it. */
export function removeProductAttributeValue(
  product: AttributedProduct,
  { group, value }: AttributeValueRef,
): ProductAttributeSet {
  const attributes = copyProductAttributes(product);
  const tags = decodeProductTags(attributes.tags);
  const isKept = (other: string) => other !== value;
  switch (group) {
    case 'season':
      attributes.seasons = attributes.seasons.filter(isKept);
      break;
    case 'garmentType':
      attributes.garmentType = null;
      break;
    case 'size':
      attributes.sizeRuns = attributes.sizeRuns.filter(isKept);
      if (attributes.sizeRuns.length === 0) tags.sizeGroup = null;
      break;
    case 'details':
    case 'other':
      tags[group] = tags[group].filter(isKept);
      break;
    default:
      tags[group] = null;
  }
  attributes.tags = encodeProductTags(tags);
  if (attributes.seasons.length === 0) attributes.tagsConfirmedAt = null;
  return attributes;
}

export interface AttributeChange {
  before: ProductAttributeSet;
  after: ProductAttributeSet;
}

/** Puts back what the removal took, and leaves alone what has changed since. */
export function restoreRemovedAttributes(
  product: AttributedProduct,
  { before, after }: AttributeChange,
): ProductAttributeSet {
  const now = copyProductAttributes(product);
  const tagsBefore = encodeProductTags(decodeProductTags(before.tags));
  const tags = decodeProductTags(putBack(now.tags, tagsBefore, after.tags));
  const tagsNow = decodeProductTags(now.tags);
  for (const group of ['cut', 'fabric', 'style', 'sizeGroup'] as const)
    tags[group] = tagsNow[group] ?? tags[group];
  return {
    seasons: putBack(now.seasons, before.seasons, after.seasons),
    garmentType: now.garmentType ?? (after.garmentType === null ? before.garmentType : null),
    sizeRuns: putBack(now.sizeRuns, before.sizeRuns, after.sizeRuns),
    tags: encodeProductTags(tags),
    tagsConfirmedAt: now.tagsConfirmedAt ?? (after.tagsConfirmedAt === null ? before.tagsConfirmedAt : null),
  };
}

/** In its old place among those that are still there. */
function putBack<Value>(now: readonly Value[], before: readonly Value[], after: readonly Value[]): Value[] {
  const old = before.filter((value) => now.includes(value) || !after.includes(value));
  return [...old, ...now.filter((value) => !old.includes(value))];
}
