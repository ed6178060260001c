import { appSettingsSchema, type TagOptionChange } from '../../domain/records/app-settings';
import { collectionSizeLimits, productTextLimits, textLengthLimits } from '../../domain/records/limits';
import {
  copyProductAttributes,
  type Described,
  mergeAttributes,
  type ProductAttributeSet,
  withProposals,
} from '../../domain/records/product-attributes';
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
import { dedupeTagTexts } from '../attributes/attribute-words';
import { toggleHiddenTagOption } from '../attributes/hidden-tag-options';
import {
  type AttributeChange,
  type AttributeValueRef,
  productSeasonValues,
  removeProductAttributeValue,
} from '../attributes/product-attributes';
import { dedupeSizeRunTexts } from '../attributes/size-runs';
import { loadEditableProduct, productSaveCommand } from './stored-product';

export interface ProductTagsInput {
  seasons: readonly Season[];
  garmentType: GarmentType | null;
  sizeRuns: readonly string[];
  tags: readonly string[];
}

export interface ProductTagsForm extends ProductTagsInput {
  /** As the form was opened, with what it proposed: only what is different by now was answered in it. */
  opened?: Described;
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

/** Another owner may have tagged the product meanwhile: what he has answered stays. */
export function saveProductTags(
  productId: string,
  { opened, ...input }: ProductTagsForm,
): Promise<AttributeChange> {
  const typed = { ...input, tagsConfirmedAt: Date.now() };
  return changeProductTags(
    productId,
    (found) => (opened ? mergeAttributes({ typed, opened, stored: found }) : typed),
    opened,
  );
}

/** Takes it out of the product as it is stored, which may be newer than what the screen shows. */
export function removeProductTag(productId: string, value: AttributeValueRef): Promise<AttributeChange> {
  return changeProductTags(productId, (found) => removeProductAttributeValue(found, value));
}

/** Takes back only what the change had changed: what was answered since stays. */
export async function undoTagChange(productId: string, { before, after }: AttributeChange): Promise<void> {
  await changeProductTags(productId, (found) =>
    mergeAttributes({ typed: found, opened: after, stored: before }),
  );
}

async function changeProductTags(
  productId: string,
  change: (found: Product) => ProductTagsInput & Pick<ProductAttributeSet, 'tagsConfirmedAt'>,
  proposed?: Described,
): Promise<AttributeChange> {
  const { session } = await beginWrite('canManageProducts');
  return writeChange(session, async (pendingChanges) => {
    const stored = await loadEditableProduct(productId, pendingChanges);
    const found = { ...stored.product, ...(proposed && withProposals(stored.product, proposed)) };
    const { tagsConfirmedAt, ...input } = change(found);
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
      basis: [found, ...stored.variants],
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
