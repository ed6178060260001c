// A stored product as its form shows it: everything is text until it is saved.
import type { ProductInput } from '../../../catalog/editing/product-input';
import { type ProductTexts, productInputOfTexts } from '../../../catalog/new-product/typed-product';
import type { ProductDetailSummary } from '../../../catalog/summary/product-detail-summary';
import { readNumber } from '../../../domain/format/typed-numbers';
import { dedupeLabels } from '../../../domain/records/names';
import type { UiLocale } from '../../../domain/text/translate';
import { productColors } from '../model/product-traits';

export interface ProductForm extends ProductTexts {
  colors: readonly string[];
  /** The colour that is being typed. */
  pendingColor: string;
}

export function productFormOf(summary: ProductDetailSummary): ProductForm {
  const { product, ...facts } = summary;
  return {
    modelName: product.modelName,
    category: product.category ?? '',
    colors: productColors(summary),
    pendingColor: '',
    sizeRangeText: facts.sizeRangeText ?? '',
    piecesPerPack: facts.piecesPerPack?.toString() ?? '',
    defaultUnitCost: String(facts.defaultUnitCost ?? 0),
    defaultWholesalePrice: String(facts.defaultWholesalePrice ?? 0),
    defaultRetailPrice: String(facts.defaultRetailPrice ?? 0),
    notes: product.notes ?? '',
  };
}

/** A colour that waits in its field belongs to the product, whether or not it was added with its button. */
export function productInputOfForm(form: ProductForm): ProductInput {
  return productInputOfTexts(form, withPendingColor(form));
}

export function withPendingColor({ colors, pendingColor }: ProductForm): string[] {
  return dedupeLabels([...colors, pendingColor]);
}

/** What is wrong with the first number that can't be read. */
export function findNumberProblem(form: ProductForm, locale: UiLocale): string | null {
  const { piecesPerPack, defaultUnitCost, defaultWholesalePrice, defaultRetailPrice } = form;
  const amounts = [defaultUnitCost, defaultWholesalePrice, defaultRetailPrice];
  const readings = [
    readNumber(piecesPerPack, 'positiveWhole', locale),
    ...amounts.map((text) => readNumber(text, 'whole', locale)),
  ];
  return readings.find(({ error }) => error !== null)?.error ?? null;
}
