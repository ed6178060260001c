import type { LocalPendingChange } from '../../domain/commands/sync-records';
import { generateUuid } from '../../domain/records/ids';
import { livingVariants, pickCanonicalVariant } from '../../domain/records/merged-goods';
import type { PurchaseLine } from '../../domain/records/procurement';
import type { Product, ProductVariant } from '../../domain/records/products';
import { loadCurrentGoods } from '../../store/figures/current-goods';
import { loadRecordsWhere } from '../../store/table-readers';
import { linesOfSameGoods } from '../rules/purchase-lines';
import {
  catalogItemFromLine,
  type GoodsIds,
  goodsIdsOf,
  isNewKind,
  matchCatalogProductByModelName,
  newKindIdsOf,
  pickLinkedVariant,
  productWithLineColor,
  type ReceiptPrices,
  variantFromLine,
  variantKind,
  variantWithReceiptPrices,
} from '../rules/receipt-catalogue';
import { refusal } from '../rules/refusal-texts';

/** What a receipt writes to the catalogue, and where its pieces go. */
export interface ReceiptCatalogItem {
  /** Null when the product stays as it is. */
  product: Product | null;
  productBaseUpdatedAt: number | null;
  variant: ProductVariant;
  variantBaseUpdatedAt: number | null;
  linkedProductId: string;
  linkedVariantId: string;
}

interface ReceiptGoods extends ReceiptPrices {
  line: PurchaseLine;
  orderedLines: readonly PurchaseLine[];
  /** As chosen in the form. */
  existingProductId: string | null;
  existingVariantId: string | null;
  now: number;
}

export async function resolveReceiptCatalogItem(
  { line, orderedLines, existingProductId, existingVariantId, now, ...prices }: ReceiptGoods,
  pendingChanges: readonly LocalPendingChange[],
): Promise<ReceiptCatalogItem> {
  const { linkedProductId, linkedVariantId } = line;
  const productId =
    linkedProductId ?? existingProductId ?? (await findProductOfLine(line, pendingChanges))?.id;
  if (!productId) {
    // Another phone may receive another colour at the same time: what either sells of them must be the same goods.
    const [first = line] = linesOfSameGoods(line, orderedLines);
    const ids = await unlessTaken(goodsIdsOf(first), pendingChanges);
    const { product, variant } = catalogItemFromLine({ line, ids, now, ...prices });
    return {
      product,
      productBaseUpdatedAt: null,
      variant,
      variantBaseUpdatedAt: null,
      linkedProductId: product.id,
      linkedVariantId: variant.id,
    };
  }
  if (linkedProductId && existingProductId && existingProductId !== linkedProductId) {
    throw refusal('receipt.otherProduct');
  }
  if (linkedVariantId && existingVariantId && existingVariantId !== linkedVariantId) {
    throw refusal('receipt.otherColor');
  }

  const product = await requireUnmergedProduct(productId, pendingChanges);
  const productVariants = await loadRecordsWhere('productVariants', 'productId', [productId], pendingChanges);
  const changedProduct = productWithLineColor({ product, productVariants, line, now });
  const changes = {
    product: changedProduct,
    productBaseUpdatedAt: baseUpdatedAtWhenChanged(changedProduct, product.updatedAt),
    linkedProductId: productId,
  };
  if (!existingVariantId && !linkedVariantId && isNewKind(productVariants, line)) {
    const kind = variantKind(productVariants);
    const { variantId: id } = await unlessTaken(newKindIdsOf(product, line[kind]), pendingChanges);
    // Ordered without sizes, a new colour comes in those of the others.
    const sizeRangeText = line.sizeRangeText ?? pickCanonicalVariant(productVariants)?.sizeRangeText ?? null;
    const sized = { ...line, sizeRangeText };
    const variant = variantFromLine({ line: sized, product, id, kind, now, ...prices });
    return { ...changes, variant, variantBaseUpdatedAt: null, linkedVariantId: id };
  }
  const variant = requireReceivingVariant({
    productVariants,
    linkedProductId: productId,
    linkedVariantId: existingVariantId ?? linkedVariantId,
    preferredColor: line.color,
    preferredSizeRangeText: line.sizeRangeText,
    allowInactiveLinkedVariant: linkedVariantId !== null,
  });
  return {
    ...changes,
    variant: variantWithReceiptPrices({ variant, piecesPerPack: line.piecesPerPack, now, ...prices }),
    variantBaseUpdatedAt: variant.updatedAt,
    linkedVariantId: variant.id,
  };
}

/** Goods that came before, and go by another name by now, stay what they are. */
async function unlessTaken(ids: GoodsIds, pendingChanges: readonly LocalPendingChange[]): Promise<GoodsIds> {
  const taken = await loadRecordsWhere('productVariants', 'id', [ids.variantId], pendingChanges);
  return taken.length === 0 ? ids : { productId: generateUuid(), variantId: generateUuid() };
}

async function findProductOfLine(
  { modelName }: PurchaseLine,
  pendingChanges: readonly LocalPendingChange[],
): Promise<Product | null> {
  const { products, variants } = await loadCurrentGoods(pendingChanges);
  const { status, product } = matchCatalogProductByModelName({
    modelName,
    products,
    productVariants: variants,
  });
  if (status === 'ambiguous') {
    throw refusal('receipt.severalProducts', { product: modelName });
  }
  return product;
}

async function requireUnmergedProduct(
  productId: string,
  pendingChanges: readonly LocalPendingChange[],
): Promise<Product> {
  const [product] = await loadRecordsWhere('products', 'id', [productId], pendingChanges);
  if (!product) throw refusal('receipt.productGone');
  if (product.mergedIntoProductId) {
    throw refusal('receipt.mergedProduct');
  }
  return product;
}

function requireReceivingVariant(wanted: Parameters<typeof pickLinkedVariant>[0]): ProductVariant {
  if (livingVariants(wanted.productVariants).length === 0 && !wanted.allowInactiveLinkedVariant) {
    throw refusal('receipt.noActiveVariant');
  }
  const variant = pickLinkedVariant(wanted);
  if (!variant) {
    throw refusal(wanted.linkedVariantId ? 'receipt.colorGone' : 'receipt.chooseColor');
  }
  if (variant.mergedIntoVariantId) {
    throw refusal('receipt.mergedVariant');
  }
  return variant;
}

/** A record that stays as it is has no version that the server would have to compare. */
function baseUpdatedAtWhenChanged(changed: object | null, updatedAt: number): number | null {
  return changed ? updatedAt : null;
}
