import {
  copyProductAttributes,
  type Described,
  type ProductAttributeSet,
} from '../../domain/records/product-attributes';
import { decodeProductTags, encodeProductTags } from '../../domain/records/product-tags';
import {
  type GarmentType,
  garmentTypeSchema,
  type Season,
  seasonSchema,
} from '../../domain/records/products';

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

/** Without a season a product counts as not confirmed, whatever was removed from it. */
export function removeProductAttributeValue(
  product: Described,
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
