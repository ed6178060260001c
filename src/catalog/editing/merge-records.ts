import { sellAs } from '../../accounting/drafts/merged-variants';
import type { ProductMergePayload } from '../../domain/commands/catalog-commands';
import { pickCanonicalVariant } from '../../domain/records/merged-goods';
import {
  buildProductSearchText,
  buildVariantSearchText,
  dedupeLabels,
  formatColorsLabel,
  normalizeForSearch,
} from '../../domain/records/names';
import {
  type Product,
  type ProductVariant,
  productSchema,
  productVariantSchema,
} from '../../domain/records/products';
import { isCorrectionDraft, type SaleDraft, saleDraftSchema } from '../../domain/records/sale-drafts';
import type { TransferDraft } from '../../domain/records/transfer-drafts';
import { type WarehouseMapLevel, warehouseMapLevelSchema } from '../../domain/records/warehouse-map';
import { variantColor, variantHasColor } from '../variant-labels';
import { mergeRefusal } from './merge-refusals';
import { buildMergeStockMovements, type MergeStockRows } from './merge-stock';

/** All that names the duplicate and is still in use. */
export interface ProductMergeInputs extends MergeStockRows {
  sourceProduct: Product;
  sourceProductAliases: readonly Product[];
  sourceVariants: readonly ProductVariant[];
  targetProduct: Product;
  targetVariants: readonly ProductVariant[];
  openSaleDrafts: readonly SaleDraft[];
  transferDrafts: readonly TransferDraft[];
  warehouseMapLevels: readonly WarehouseMapLevel[];
}

/** The duplicate lies on a list by which goods are being fetched right now. */
export class ProductMergeTransferDraftError extends Error {
  override readonly name = 'ProductMergeTransferDraftError';
  readonly transferDraftTitle: string;

  constructor(transferDraftTitle: string) {
    super(
      `Нельзя объединить карточки: дубль есть в незавершённом списке переноса «${transferDraftTitle}». Выполните этот список или уберите из него дубль и повторите объединение.`,
    );
    this.transferDraftTitle = transferDraftTitle;
  }
}

/**
 * The duplicate stays as an alias of the main product, so that sales and purchases that name it keep their meaning. What
 * is still alive moves over: stock, open carts and places on the map.
 */
export function planProductMerge(inputs: ProductMergeInputs, now: number): ProductMergePayload {
  const { sourceProduct, targetProduct } = inputs;
  if (inputs.sourceProductAliases.length > 0) {
    throw mergeRefusal('hasAliases');
  }
  const sourceVariant = mergeableAccountingVariant(sourceProduct, inputs.sourceVariants);
  const targetVariant = mergeableAccountingVariant(targetProduct, inputs.targetVariants);
  if (changesColors(inputs)) {
    const colorsOf = (product: Product, variant: ProductVariant) =>
      formatColorsLabel(countedColors(product, variant)) ?? '';
    throw mergeRefusal('otherColor', {
      name: sourceProduct.modelName,
      color: colorsOf(sourceProduct, sourceVariant),
      otherName: targetProduct.modelName,
      otherColor: colorsOf(targetProduct, targetVariant),
    });
  }
  if (!targetVariant.isActive) throw mergeRefusal('mainArchived');
  const blocking = inputs.transferDrafts.find(
    (draft) => draft.status === 'draft' && !draft.deletedAt && hasLineOf(sourceVariant, draft),
  );
  if (blocking) throw new ProductMergeTransferDraftError(blocking.title);

  const stock = buildMergeStockMovements({ ...inputs, sourceVariant, targetVariant, now });
  const merged = buildMergedProductRecords({
    sourceProduct,
    sourceVariant,
    targetProduct,
    targetVariant,
    now,
  });
  return {
    sourceBaseUpdatedAt: sourceProduct.updatedAt,
    sourceVariantBaseUpdatedAt: sourceVariant.updatedAt,
    targetBaseUpdatedAt: targetProduct.updatedAt,
    targetVariantBaseUpdatedAt: targetVariant.updatedAt,
    sourceProduct: merged.sourceProduct,
    sourceVariant: merged.sourceVariant,
    targetProduct: merged.product,
    targetVariant: merged.variant,
    updatedSaleDrafts: openCartsAfterMerge(inputs.openSaleDrafts, sourceVariant, merged),
    ...stock,
    // Old versions rewrote history. The form of the command keeps the lists.
    updatedSaleLines: [],
    updatedStockLots: [],
    updatedStockMovements: [],
    updatedPurchaseLines: [],
    updatedPurchaseReceipts: [],
    updatedProcurementCorrections: [],
    updatedWarehouseMapLevels: inputs.warehouseMapLevels.flatMap(
      (level) => repointMapLevelVariant(level, sourceVariant.id, targetVariant.id, now) ?? [],
    ),
    deletedProductId: sourceProduct.id,
    deletedVariantIds: [sourceVariant.id],
  };
}

/**
 * Whether the duplicate's pieces would be counted as another colour than they are. A card that has never had a piece may
 * say what it likes, and one that counts several colours together takes in any other.
 */
export function changesColors({
  sourceProduct,
  sourceVariants: [sourceVariant],
  targetProduct,
  targetVariants: [targetVariant],
  stockMovements,
}: ProductMergeInputs): boolean {
  if (!sourceVariant || !targetVariant || stockMovements.length === 0) return false;
  const colors = countedColors(sourceProduct, sourceVariant);
  const [mainColor = '', ...others] = countedColors(targetProduct, targetVariant).map(normalizeForSearch);
  return (
    mainColor !== '' &&
    others.length === 0 &&
    (colors.length === 1 || variantHasColor(targetVariant)) &&
    colors.some((color) => normalizeForSearch(color) !== mainColor)
  );
}

/** The colour of goods that were bought lies on their product. */
function countedColors(product: Product, variant: ProductVariant): string[] {
  const color = variantColor(variant);
  return color === null ? product.colors : [color];
}

/** A product whose stock is kept by colour has several, and nobody could say which goes where. */
function mergeableAccountingVariant(product: Product, variants: readonly ProductVariant[]): ProductVariant {
  const name = product.modelName;
  if (variants.length !== 1) throw mergeRefusal('severalVariants', { name });
  const variant = pickCanonicalVariant(variants);
  if (!variant) throw mergeRefusal('noVariant', { name });
  if (product.mergedIntoProductId) throw mergeRefusal('mergedAlready', { name });
  return variant;
}

export function buildMergedProductRecords({
  sourceProduct,
  sourceVariant,
  targetProduct,
  targetVariant,
  now,
}: {
  sourceProduct: Product;
  sourceVariant: ProductVariant;
  targetProduct: Product;
  targetVariant: ProductVariant;
  now: number;
}) {
  const colors = dedupeLabels([
    ...targetProduct.colors,
    ...sourceProduct.colors,
    // What is counted in all colours together names each of them.
    variantHasColor(targetVariant) ? null : sourceVariant.color,
  ]);
  const product = productSchema.parse({
    ...targetProduct,
    mergedIntoProductId: null,
    colors,
    notes: targetProduct.notes ?? sourceProduct.notes,
    searchText: buildProductSearchText(targetProduct.modelName, targetProduct.category, colors),
    updatedAt: now,
  });

  const sizeRangeText = targetVariant.sizeRangeText ?? sourceVariant.sizeRangeText;
  const isSourceNewer = sourceVariant.updatedAt > targetVariant.updatedAt;
  const [newer, older] = isSourceNewer ? [sourceVariant, targetVariant] : [targetVariant, sourceVariant];
  const variant = productVariantSchema.parse({
    ...targetVariant,
    productId: product.id,
    mergedIntoVariantId: null,
    sizeRangeText,
    // A card that was made in a hurry has no prices yet: its zeros are no news.
    defaultUnitCost: newer.defaultUnitCost || older.defaultUnitCost,
    defaultWholesalePrice: newer.defaultWholesalePrice || older.defaultWholesalePrice,
    defaultRetailPrice: newer.defaultRetailPrice || older.defaultRetailPrice,
    searchText: buildVariantSearchText(
      product.modelName,
      targetVariant.color,
      sizeRangeText,
      product.category,
    ),
    isActive: true,
    updatedAt: now,
  });
  return {
    product,
    variant,
    sourceProduct: productSchema.parse({
      ...sourceProduct,
      mergedIntoProductId: product.id,
      updatedAt: now,
    }),
    sourceVariant: productVariantSchema.parse({
      ...sourceVariant,
      mergedIntoVariantId: variant.id,
      isActive: false,
      updatedAt: now,
    }),
  };
}

/** A correction gives back what its sale had taken, and takes it from there again. */
function openCartsAfterMerge(
  openSaleDrafts: readonly SaleDraft[],
  sourceVariant: ProductVariant,
  { product, variant }: { product: Product; variant: ProductVariant },
): SaleDraft[] {
  return openSaleDrafts
    .filter((draft) => !isCorrectionDraft(draft) && hasLineOf(sourceVariant, draft))
    .map((draft) => {
      const lines = draft.lines.map((line) =>
        line.variantId === sourceVariant.id ? sellAs(line, variant, product) : line,
      );
      return saleDraftSchema.parse({ ...draft, lines, updatedAt: product.updatedAt });
    });
}

function hasLineOf({ id }: ProductVariant, { lines }: { lines: readonly { variantId: string }[] }): boolean {
  return lines.some(({ variantId }) => variantId === id);
}

/** Null when the level does not show the duplicate. */
export function repointMapLevelVariant(
  level: WarehouseMapLevel,
  sourceVariantId: string,
  targetVariantId: string,
  now: number,
): WarehouseMapLevel | null {
  if (!mapLevelHoldsVariant(level, new Set([sourceVariantId]))) return null;
  const cells = level.cells.map((cell) => {
    const variantIds = cell.variantIds.map((id) => (id === sourceVariantId ? targetVariantId : id));
    return { ...cell, variantIds: [...new Set(variantIds)] };
  });
  return warehouseMapLevelSchema.parse({ ...level, cells, updatedAt: now });
}

export function mapLevelHoldsVariant({ cells }: WarehouseMapLevel, variantIds: ReadonlySet<string>): boolean {
  return cells.some((cell) => cell.variantIds.some((id) => variantIds.has(id)));
}
