import type {
  ProcurementCargo,
  PurchaseMode,
  PurchaseReceipt,
  Supplier,
  SupplierRegion,
} from '../../domain/records/procurement';
import { labelForCargoKind } from '../../domain/text/labels';
import type { UiLocale } from '../../domain/text/translate';
import { translateProcurementText } from './procurement-texts';

export function purchaseModeLabel(mode: PurchaseMode, locale: UiLocale): string {
  return translateProcurementText(locale, `mobileProcurement.mode.${mode}`);
}

type CargoLabel = Pick<ProcurementCargo, 'cargoKind' | 'label'>;

/** What a cargo goes by: its own name, else what it is packed as. */
export function cargoName({ cargoKind, label }: CargoLabel, locale: UiLocale): string {
  return label || labelForCargoKind(cargoKind, locale);
}

/** «Мешок · 7» */
export function cargoKindAndName({ cargoKind, label }: CargoLabel, locale: UiLocale): string {
  return [labelForCargoKind(cargoKind, locale), label].filter(Boolean).join(' · ');
}

/** A purchase may outlive its supplier. */
export function supplierNameOf(supplier: Supplier | null | undefined, locale: UiLocale): string {
  return supplier?.name ?? translateProcurementText(locale, 'mobileProcurement.fallback.unknownSupplier');
}

const regionKeys = {
  china: 'mobileProcurement.suppliers.regionChina',
  bishkek: 'mobileProcurement.suppliers.regionBishkek',
} as const;

/** With the currency that is paid there («Китай · CNY»). */
export function supplierRegionLabel(region: SupplierRegion, locale: UiLocale): string {
  return translateProcurementText(locale, regionKeys[region]);
}

/** In what received goods came, as far as that is still known. */
export function receiptSourceLabel(
  { cargoItemId, cargoType }: Pick<PurchaseReceipt, 'cargoItemId' | 'cargoType'>,
  cargo: ProcurementCargo | undefined,
  locale: UiLocale,
): string {
  if (cargo) return cargoKindAndName(cargo, locale);
  if (cargoType) return cargoType;
  return translateProcurementText(
    locale,
    cargoItemId ? 'mobilePurchaseDetail.receipt.cargo' : 'mobilePurchaseDetail.receipt.noCargo',
  );
}
