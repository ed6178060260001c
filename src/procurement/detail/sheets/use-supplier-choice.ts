import { sortByLocalizedLabel } from '../../../domain/format/collation';
import type { SupplierCurrency } from '../../../domain/records/procurement';
import { loadLocalSuppliers } from '../../../store/table-readers';
import { useLocale } from '../../../ui/LocaleProvider';
import { useLiveQuery } from '../../../ui/use-live-query';
import { useText } from '../../../ui/use-text';
import type { PurchaseDetailView } from '../model/purchase-detail';
import { translatePurchaseDetailText } from '../model/purchase-detail-texts';

export interface SupplierChoice {
  options: { value: string; label: string }[];
  /** What the chosen supplier is paid in. */
  currency: SupplierCurrency;
}

/** Whom a purchase can come from. Its own supplier stays among them, also when he is put away or not on this device. */
export function useSupplierChoice(
  { bundle: { purchase }, supplier, supplierCurrency }: PurchaseDetailView,
  chosenId: string,
): SupplierChoice {
  const { locale } = useLocale();
  const t = useText(translatePurchaseDetailText);
  const suppliers = useLiveQuery(() => loadLocalSuppliers(), []) ?? (supplier ? [supplier] : []);
  const offered = suppliers.filter(({ id, isActive }) => isActive || id === purchase.supplierId);
  const options = offered.map(({ id, name }) => ({ value: id, label: name }));
  if (!offered.some(({ id }) => id === purchase.supplierId)) {
    options.push({ value: purchase.supplierId, label: t('mobilePurchaseDetail.supplierFallback') });
  }
  return {
    options: sortByLocalizedLabel({
      items: options,
      labelOf: ({ label }) => label,
      stableKeyOf: ({ value }) => value,
      locale,
    }),
    currency: offered.find(({ id }) => id === chosenId)?.currency ?? supplierCurrency,
  };
}
