import type { PurchaseReceivePayload } from '../../domain/commands/procurement-commands';
import type { DayKey } from '../../domain/format/days';
import type { LandedCostInput } from '../rules/landed-cost';

export interface PurchaseReceiveInput extends LandedCostInput {
  /** Of the form that it was typed in: handed in by two windows, it is still one receipt. */
  id?: string;
  purchaseId: string;
  purchaseLineId: string;
  /** Absent for goods that came without a cargo. */
  cargoItemId?: string | null;
  receivedDayKey: DayKey;
  receivedQuantityPieces: number;
  receivedPackCount: number;
  receivedLooseQuantity: number;
  manualFinalUnitCostUzs?: number | null;
  wholesalePriceUzs: number;
  retailPriceUzs: number;
  /** Only goods of an operational purchase come to lie somewhere. */
  locationId?: string | null;
  existingProductId?: string | null;
  existingVariantId?: string | null;
  cargoType?: string | null;
  weightText?: string | null;
  volumeText?: string | null;
  note: string | null;
}

/** What was typed, read from the command that came of it. Goods that it was to create are no choice of the form's. */
export function receiveInputOf({
  receipt,
  product,
  productBaseUpdatedAt,
  variant,
  variantBaseUpdatedAt,
}: PurchaseReceivePayload): PurchaseReceiveInput {
  const { calculatedUnitCostUzs, finalUnitCostUzs, productId, variantId, ...typed } = receipt;
  const isNewProduct = product !== null && productBaseUpdatedAt === null;
  const isNewVariant = variant !== null && variantBaseUpdatedAt === null;
  return {
    ...typed,
    manualFinalUnitCostUzs: finalUnitCostUzs === calculatedUnitCostUzs ? null : finalUnitCostUzs,
    existingProductId: isNewProduct ? null : productId,
    existingVariantId: isNewVariant ? null : variantId,
  };
}
