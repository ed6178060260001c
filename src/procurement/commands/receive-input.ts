import type { DayKey } from '../../domain/format/days';
import type { LandedCostInput } from '../rules/landed-cost';

export interface PurchaseReceiveInput extends LandedCostInput {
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
