// The supplier and the days that the list of the purchases and their report are held to; both share one choice.
import { useMemo, useState } from 'react';
import { type DayKey, isDayKeyInRange } from '../../../domain/format/days';
import type { Purchase } from '../../../domain/records/procurement';
import type { UiLocale } from '../../../domain/text/translate';
import { useLocale } from '../../../ui/LocaleProvider';
import { useLiveTodayDayKey } from '../../../ui/use-live-today-day-key';
import { translateProcurementText } from '../../ui/procurement-texts';
import type { ProcurementOverview } from '../overview/procurement-overview';
import {
  type DayRange,
  type PurchasePeriod,
  purchasePeriodLabel,
  purchasePeriodRange,
} from './purchase-period';

export interface FilterChoice {
  /** Null for all suppliers. */
  supplierId: string | null;
  period: PurchasePeriod;
}

export interface PurchaseFilters extends FilterChoice {
  setSupplierId: (supplierId: string | null) => void;
  setPeriod: (period: PurchasePeriod) => void;
  reset: () => void;
  isSet: boolean;
  supplierLabel: string;
  /** «Все поставщики · 7 дней» */
  summary: string;
  today: DayKey;
  /** Null for all time. */
  range: DayRange | null;
  purchases: readonly Purchase[];
  purchaseIds: ReadonlySet<string>;
}

const allTime: PurchasePeriod = { type: 'all' };

export function usePurchaseFilters(
  overview: ProcurementOverview,
  start: FilterChoice = { supplierId: null, period: allTime },
): PurchaseFilters {
  const { locale } = useLocale();
  const today = useLiveTodayDayKey();
  const [supplierId, setSupplierId] = useState(start.supplierId);
  const [period, setPeriod] = useState(start.period);
  const range = useMemo(() => purchasePeriodRange(period, today), [period, today]);
  const purchases = useMemo(
    () => filterPurchases(overview.purchases, supplierId, range),
    [overview.purchases, supplierId, range],
  );
  const supplierLabel = labelOfSupplier(overview, supplierId, locale);
  return {
    supplierId,
    setSupplierId,
    period,
    setPeriod,
    reset() {
      setSupplierId(null);
      setPeriod(allTime);
    },
    isSet: supplierId !== null || period.type !== 'all',
    supplierLabel,
    summary: `${supplierLabel} · ${purchasePeriodLabel(period, locale)}`,
    today,
    range,
    purchases,
    purchaseIds: useMemo(() => new Set(purchases.map(({ id }) => id)), [purchases]),
  };
}

function filterPurchases(
  purchases: readonly Purchase[],
  supplierId: string | null,
  range: DayRange | null,
): readonly Purchase[] {
  return purchases.filter(
    (purchase) =>
      (supplierId === null || purchase.supplierId === supplierId) &&
      (range === null || isDayKeyInRange(purchase.orderedDayKey, range.startDayKey, range.endDayKey)),
  );
}

/** A supplier that is no longer worked with can't be chosen, but may have been before. */
function labelOfSupplier(
  { supplierRows }: ProcurementOverview,
  supplierId: string | null,
  locale: UiLocale,
): string {
  if (supplierId === null)
    return translateProcurementText(locale, 'mobileProcurement.purchases.allSuppliers');
  return (
    supplierRows.find((row) => row.supplierId === supplierId)?.supplierName ??
    translateProcurementText(locale, 'mobileProcurement.fallback.unknownSupplier')
  );
}
