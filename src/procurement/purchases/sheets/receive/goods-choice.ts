// Onto which goods of the catalogue the pieces go, and what of that can still be chosen.

import { catalogProductLabel } from '../../../../catalog/product-picker/picker-options';
import { compareTexts } from '../../../../domain/format/collation';
import { formatVariantLabel } from '../../../../domain/records/names';
import type { Product, ProductVariant } from '../../../../domain/records/products';
import type { UiLocale } from '../../../../domain/text/translate';
import type { Catalogue } from '../../../line-form/catalog-product-options';
import {
  isNewKind,
  matchCatalogProductByModelName,
  receivingVariants,
  type VariantKind,
  variantKind,
} from '../../../rules/receipt-catalogue';
import type { ReceiveForm } from './receive-form';
import type { ReceiveTarget } from './receive-target';
import { translateReceiveText } from './receive-texts';

interface GoodsInput {
  target: ReceiveTarget;
  form: ReceiveForm;
  catalogue: Catalogue;
  /** By hand, and not by the order. */
  isProductChosen: boolean;
}

export interface GoodsChoice {
  /** Null while the receipt would create the product. */
  productLabel: string | null;
  /** Settled by the order, chosen but free to be given up, or open. */
  product: 'linked' | 'resettable' | 'open';
  variantKind: VariantKind;
  /** With an empty value the ordered colour or size, which the receipt would add to the product. */
  variants: readonly { value: string; label: string }[];
  isVariantLinked: boolean;
  isVariantRequired: boolean;
  isVariantMissing: boolean;
}

export function goodsChoiceOf(
  { target: { row, isLinkLoose }, form, catalogue, isProductChosen }: GoodsInput,
  locale: UiLocale,
): GoodsChoice {
  const { existingProductId, existingVariantId } = form;
  const product = catalogue.products.find(({ id }) => id === existingProductId);
  const ofProduct = catalogue.productVariants.filter(({ productId }) => productId === existingProductId);
  const offered = receivingVariants(ofProduct, row);
  const variants = ofProduct
    .filter((variant) => offered.includes(variant) || variant.id === existingVariantId)
    .map((variant) => ({ value: variant.id, label: variantLabel(variant, locale) }))
    .sort((a, b) => a.label.localeCompare(b.label, 'ru') || compareTexts(a.value, b.value));
  const isLinked = row.linkedProductId !== null && !isLinkLoose;
  const isVariantLinked = row.linkedVariantId !== null && !isLinkLoose;
  const kind = variantKind(ofProduct);
  const newKind = !isVariantLinked && isNewKind(ofProduct, row) ? row[kind] : null;
  const newMark = kind === 'color' ? 'newColor' : 'newSize';
  const isVariantRequired = variants.length > 1 && newKind === null;
  return {
    productLabel: product ? catalogProductLabel(product) : existingProductId || null,
    product: productChoice({
      isLinked,
      // Goods of the line's name would be taken anyway, so there is nothing to give up.
      isOpen:
        existingProductId === '' ||
        ((row.linkedProductId === null || isProductChosen) && findNamesake(row, catalogue) !== null),
    }),
    variantKind: kind,
    variants: newKind
      ? [
          {
            value: '',
            label: newKind + translateReceiveText(locale, `mobileProcurement.receive.${newMark}`),
          },
          ...variants,
        ]
      : variants,
    isVariantLinked,
    isVariantRequired,
    isVariantMissing: isVariantRequired && existingVariantId === '',
  };
}

function productChoice({ isOpen, isLinked }: { isOpen: boolean; isLinked: boolean }): GoodsChoice['product'] {
  if (isOpen) return 'open';
  return isLinked ? 'linked' : 'resettable';
}

/** Onto which goods the pieces go when none are chosen; null when the receipt creates them. */
export function findNamesake(
  { modelName }: Pick<ReceiveTarget['row'], 'modelName'>,
  catalogue: Catalogue,
): Product | null {
  return matchCatalogProductByModelName({ modelName, ...catalogue }).product;
}

function variantLabel({ color, sizeRangeText, isActive }: ProductVariant, locale: UiLocale): string {
  const label =
    formatVariantLabel(color, sizeRangeText) ||
    translateReceiveText(locale, 'mobileProcurement.receive.baseVariant');
  return isActive ? label : label + translateReceiveText(locale, 'mobileProcurement.receive.archivedVariant');
}
