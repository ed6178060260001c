import { appSettingsSchema, type TagOptionChange } from '../../domain/records/app-settings';
import { collectionSizeLimits, productTextLimits, textLengthLimits } from '../../domain/records/limits';
import {
  type GarmentType,
  maxSizeRunsPerProduct,
  type Product,
  productSchema,
  type Season,
} from '../../domain/records/products';
import { beginWrite } from '../../session/begin-write';
import { assertMaxLength } from '../../store/field-guards';
import { loadSettingsToChange } from '../../store/settings-to-change';
import { writeChange } from '../../sync/queue/write-change';
import { toggleHiddenTagOption } from '../attributes/hidden-tag-options';
import {
  type AttributeChange,
  type AttributeValueRef,
  copyProductAttributes,
  productSeasonValues,
  removeProductAttributeValue,
  restoreRemovedAttributes,
} from '../attributes/product-attributes';
import { dedupeTagTexts } from '../attributes/product-tags';
import { dedupeSizeRunTexts } from '../attributes/size-runs';
import { loadEditableProduct, productSaveCommand } from './stored-product';

export interface ProductTagsInput {
  seasons: readonly Season[];
  garmentType: GarmentType | null;
  sizeRuns: readonly string[];
  tags: readonly string[];
}

/** Without a time of confirmation it is confirmed now; null makes the product untagged again. */
export function applyProductTags(
  existing: Product,
  input: ProductTagsInput,
  now: number,
  tagsConfirmedAt: number | null = now,
): Product {
  const sizeRuns = dedupeSizeRunTexts(input.sizeRuns);
  for (const run of sizeRuns) assertMaxLength(run, textLengthLimits.short, 'Размерный ряд');
  if (sizeRuns.length > maxSizeRunsPerProduct) {
    throw new Error(`Слишком много размерных рядов: максимум ${maxSizeRunsPerProduct}.`);
  }
  const tags = dedupeTagTexts(input.tags);
  for (const tag of tags) assertMaxLength(tag, productTextLimits.tag, 'Тег');
  if (tags.length > collectionSizeLimits.productTags) {
    throw new Error(`Слишком много тегов: максимум ${collectionSizeLimits.productTags}.`);
  }
  return productSchema.parse({
    ...existing,
    seasons: productSeasonValues.filter((season) => input.seasons.includes(season)),
    garmentType: input.garmentType,
    sizeRuns,
    tags,
    tagsConfirmedAt,
    updatedAt: now,
  });
}

export function saveProductTags(
  productId: string,
  input: ProductTagsInput,
  { tagsConfirmedAt }: { tagsConfirmedAt?: number | null } = {},
): Promise<AttributeChange> {
  return changeProductTags(productId, () => ({ ...input, tagsConfirmedAt }));
}

/** Takes it out of the product as it is stored, which may be newer than what the screen shows. */
export function removeProductTag(productId: string, value: AttributeValueRef): Promise<AttributeChange> {
  return changeProductTags(productId, (product) => removeProductAttributeValue(product, value));
}

export async function restoreProductTag(productId: string, removal: AttributeChange): Promise<void> {
  await changeProductTags(productId, (product) => restoreRemovedAttributes(product, removal));
}

async function changeProductTags(
  productId: string,
  change: (stored: Product) => ProductTagsInput & { tagsConfirmedAt: number | null | undefined },
): Promise<AttributeChange> {
  const { session } = await beginWrite('canManageProducts');
  return writeChange(session, async (pendingChanges) => {
    const stored = await loadEditableProduct(productId, pendingChanges);
    const { tagsConfirmedAt, ...input } = change(stored.product);
    const product = applyProductTags(stored.product, input, Date.now(), tagsConfirmedAt);
    const command =
      stored.variants.length > 0
        ? productSaveCommand(stored, { ...stored, product })
        : ({
            type: 'product.upsert',
            payload: { product },
            baseUpdatedAt: stored.product.updatedAt,
          } as const);
    return {
      commands: [command],
      basis: [stored.product, ...stored.variants],
      result: { before: copyProductAttributes(stored.product), after: copyProductAttributes(product) },
    };
  });
}

/** A hidden option is no longer offered; products that have it keep it. */
export async function setTagOptionHidden(change: TagOptionChange): Promise<void> {
  const { session } = await beginWrite('canManageProducts');
  return writeChange(session, async (pendingChanges) => {
    const settings = await loadSettingsToChange(pendingChanges);
    const appSettings = appSettingsSchema.parse({
      ...settings,
      hiddenTagOptions: toggleHiddenTagOption(settings.hiddenTagOptions, change),
      updatedAt: Date.now(),
    });
    return {
      commands: [{ type: 'settings.update-tag-options', payload: { appSettings, change } }],
      result: undefined,
    };
  });
}
