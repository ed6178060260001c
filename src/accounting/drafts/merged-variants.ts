import type { LocalPendingChange } from '../../domain/commands/sync-records';
import { formatProductLabel } from '../../domain/records/names';
import type { Product, ProductVariant } from '../../domain/records/products';
import { isCorrectionDraft, type SaleDraft, type SaleDraftLine } from '../../domain/records/sale-drafts';
import { loadRecordsWhere } from '../../store/table-readers';

/**
 * Goods whose product was merged into another since they were put into the cart are sold as that one: their stock has
 * gone there. A correction gives back what its sale had taken and takes it from there again, so it keeps its goods.
 */
export async function withMainVariants(
  draft: SaleDraft,
  pendingChanges: readonly LocalPendingChange[],
): Promise<SaleDraft> {
  if (isCorrectionDraft(draft)) return draft;
  const variantIds = draft.lines.map(({ variantId }) => variantId);
  const variants = await loadRecordsWhere('productVariants', 'id', variantIds, pendingChanges);
  const mainIds = new Map(variants.map(({ id, mergedIntoVariantId }) => [id, mergedIntoVariantId]));
  if (variants.every(({ mergedIntoVariantId }) => !mergedIntoVariantId)) return draft;

  const mains = await loadRecordsWhere('productVariants', 'id', mainIds.values(), pendingChanges);
  const productIds = mains.map(({ productId }) => productId);
  const products = await loadRecordsWhere('products', 'id', productIds, pendingChanges);
  const lines = draft.lines.map((line) => {
    const main = mains.find(({ id }) => id === mainIds.get(line.variantId));
    const product = products.find(({ id }) => id === main?.productId);
    return main && product ? sellAs(line, main, product) : line;
  });
  return { ...draft, lines };
}

/** Goods are hardly ever merged: what belongs to those of the draft is read together with the look for it. */
export async function loadWithMainVariants<Rows>(
  stored: SaleDraft,
  pendingChanges: readonly LocalPendingChange[],
  load: (draft: SaleDraft) => Promise<Rows>,
): Promise<{ draft: SaleDraft; rows: Rows }> {
  const [draft, rows] = await Promise.all([withMainVariants(stored, pendingChanges), load(stored)]);
  return { draft, rows: draft === stored ? rows : await load(draft) };
}

/** The price was agreed with the customer and stays. */
export function sellAs(line: SaleDraftLine, { id }: ProductVariant, { modelName }: Product): SaleDraftLine {
  return { ...line, variantId: id, itemLabel: formatProductLabel(modelName) };
}
