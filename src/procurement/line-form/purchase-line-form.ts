// One ordered line while it is being typed. The texts become figures when the form is sent, so that nothing typed is lost.

import { type CatalogProductOption, catalogProductLabel } from '../../catalog/product-picker/picker-options';
import { scaledDecimalToText } from '../../domain/format/scaled-decimals';
import { requireNumber } from '../../domain/format/typed-numbers';
import { generateUuid } from '../../domain/records/ids';
import type { PurchaseLineInput } from '../rules/purchase-lines';

export interface PurchaseLineForm {
  id: string;
  linkedProductId: string | null;
  /** What the product of the catalogue is called; empty without one. */
  productSearchText: string;
  modelName: string;
  category: string;
  color: string;
  sizeRangeText: string;
  piecesPerPack: string;
  orderedQuantityPieces: string;
  /** In the supplier's currency. */
  orderedUnitPriceLocal: string;
  note: string;
}

export function emptyPurchaseLineForm(): PurchaseLineForm {
  return {
    id: generateUuid(),
    linkedProductId: null,
    productSearchText: '',
    modelName: '',
    category: '',
    color: '',
    sizeRangeText: '',
    piecesPerPack: '',
    orderedQuantityPieces: '',
    orderedUnitPriceLocal: '',
    note: '',
  };
}

export function purchaseLineFormOf({
  id = generateUuid(),
  linkedProductId = null,
  ...line
}: PurchaseLineInput): PurchaseLineForm {
  return {
    id,
    linkedProductId,
    productSearchText: linkedProductId === null ? '' : catalogProductLabel(line),
    modelName: line.modelName,
    category: line.category ?? '',
    color: line.color ?? '',
    sizeRangeText: line.sizeRangeText ?? '',
    piecesPerPack: String(line.piecesPerPack),
    orderedQuantityPieces: String(line.orderedQuantityPieces),
    orderedUnitPriceLocal: scaledDecimalToText(line.orderedUnitPriceLocal),
    note: line.note ?? '',
  };
}

/** Goods that get another name or type are no longer those of the catalogue. */
export function unlinkDraftLine<Line extends PurchaseLineForm>(
  line: Line,
  changes: Partial<Pick<PurchaseLineForm, 'modelName' | 'category'>>,
): Line {
  return { ...line, ...changes, linkedProductId: null, productSearchText: '' };
}

export function linkDraftLine<Line extends PurchaseLineForm>(
  line: Line,
  { id, label, modelName, category }: CatalogProductOption,
): Line {
  return { ...line, linkedProductId: id, productSearchText: label, modelName, category };
}

/**
 * Fails with the first figure that can't be read. What nobody touched comes out exactly as it was stored, because a
 * save only writes what differs.
 */
export function purchaseLineInputOf(line: PurchaseLineForm): PurchaseLineInput {
  return {
    id: line.id,
    modelName: line.modelName,
    category: line.category || null,
    color: line.color || null,
    sizeRangeText: line.sizeRangeText || null,
    piecesPerPack: requireNumber(line.piecesPerPack, 'positiveWhole'),
    orderedQuantityPieces: requireNumber(line.orderedQuantityPieces, 'positiveWhole'),
    orderedUnitPriceLocal: requireNumber(line.orderedUnitPriceLocal, 'decimal'),
    linkedProductId: line.linkedProductId,
    note: line.note || null,
  };
}
