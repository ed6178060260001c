import { z } from 'zod';
import {
  colorNameSchema,
  linkedIdSchema,
  moneySchema,
  optionalCategorySchema,
  optionalTextSchema,
  positiveInt32Schema,
  record,
  rejectDuplicateIdentifiers,
  timestampSchema,
  trimmedText,
  uuidSchema,
} from './fields';
import { collectionSizeLimits, productTextLimits, searchTextMaxLength, textLengthLimits } from './limits';

export const maxSizeRunsPerProduct = 3;

export const seasonSchema = z.enum(['winter', 'demi', 'summer', 'all-season']);
export type Season = z.infer<typeof seasonSchema>;

export const garmentTypeSchema = z.enum([
  'pants',
  'jeans',
  'shorts',
  'shirt',
  'tshirt',
  'sweater',
  'hoodie',
  'jacket',
  'coat',
  'puffer',
  'suit',
  'blazer',
  'dress',
  'skirt',
  'vest',
  'underwear',
  'socks',
  'pajamas',
  'overalls',
  'tracksuit',
  'headwear',
  'accessories',
  'other',
]);
export type GarmentType = z.infer<typeof garmentTypeSchema>;

/** A clothing model; what is sold and counted are its variants. */
export const productSchema = record(() => ({
  id: uuidSchema,
  /** A merged product stays as an alias of the one named here. */
  mergedIntoProductId: linkedIdSchema,
  modelName: trimmedText(productTextLimits.modelName),
  searchText: trimmedText(searchTextMaxLength),
  category: optionalCategorySchema,
  colors: z
    .array(colorNameSchema)
    .max(collectionSizeLimits.productColors)
    .default(() => []),
  notes: trimmedText(productTextLimits.notes).nullable(),
  seasons: z.array(seasonSchema).max(seasonSchema.options.length).optional(),
  garmentType: garmentTypeSchema.nullish(),
  sizeRuns: z.array(trimmedText(textLengthLimits.short)).max(maxSizeRunsPerProduct).optional(),
  tags: z.array(trimmedText(productTextLimits.tag)).max(collectionSizeLimits.productTags).optional(),
  /** When the owner last confirmed the attributes that were proposed for the product. */
  tagsConfirmedAt: timestampSchema.nullish(),
  createdAt: timestampSchema,
  updatedAt: timestampSchema,
})).superRefine(({ colors, seasons = [], sizeRuns = [], tags = [] }, context) => {
  rejectDuplicateIdentifiers(context, colors, String, ['colors']);
  rejectDuplicateIdentifiers(context, seasons, String, ['seasons']);
  rejectDuplicateIdentifiers(context, sizeRuns, String, ['sizeRuns']);
  rejectDuplicateIdentifiers(context, tags, (tag) => tag.toLowerCase(), ['tags']);
});
export type Product = z.infer<typeof productSchema>;

export const productVariantSchema = record(() => ({
  id: uuidSchema,
  productId: uuidSchema,
  /** A merged variant stays as an alias of the one named here. */
  mergedIntoVariantId: linkedIdSchema,
  color: optionalTextSchema,
  sizeRangeText: optionalTextSchema.default(null),
  piecesPerPack: positiveInt32Schema.nullable().default(null),
  searchText: trimmedText(searchTextMaxLength),
  /** Identifies the variant within its product. */
  variantKey: trimmedText(textLengthLimits.text),
  /** What a piece of a new stock lot costs. */
  defaultUnitCost: moneySchema.default(0),
  defaultWholesalePrice: moneySchema,
  defaultRetailPrice: moneySchema,
  isActive: z.boolean(),
  createdAt: timestampSchema,
  updatedAt: timestampSchema,
}));
export type ProductVariant = z.infer<typeof productVariantSchema>;
