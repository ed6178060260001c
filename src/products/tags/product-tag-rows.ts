import type { AttributeGroup } from '../../catalog/attributes/product-attributes';
import { decodeProductTags } from '../../domain/records/product-tags';
import type { Product } from '../../domain/records/products';

export interface TagRow {
  group: Exclude<AttributeGroup, 'sizeGroup'> | 'other';
  values: readonly string[];
  /** Shown beside the sizes, and never without them. */
  sizeGroup: string | null;
}

/** Groups without a value have no row. */
export function productTagRows(
  product: Pick<Product, 'seasons' | 'garmentType' | 'sizeRuns' | 'tags'>,
): TagRow[] {
  const { cut, fabric, details, style, sizeGroup, other } = decodeProductTags(product.tags);
  const valuesByGroup: [TagRow['group'], readonly string[] | string | null | undefined][] = [
    ['season', product.seasons],
    ['garmentType', product.garmentType],
    ['cut', cut],
    ['fabric', fabric],
    ['details', details],
    ['style', style],
    ['size', product.sizeRuns],
    ['other', other],
  ];
  return valuesByGroup
    .map(([group, values]) => ({
      group,
      values: [values ?? []].flat(),
      sizeGroup: group === 'size' ? sizeGroup : null,
    }))
    .filter(({ values }) => values.length > 0);
}
