import { useState } from 'react';
import { Band } from '../../../ui/Band';
import { BottomSheet } from '../../../ui/BottomSheet';
import { Button } from '../../../ui/Button';
import { Chip } from '../../../ui/Choice';
import { Columns } from '../../../ui/Columns';
import { ButtonRow, RowLine } from '../../../ui/ListRow';
import { useLocale } from '../../../ui/LocaleProvider';
import { useText } from '../../../ui/use-text';
import type { SupplierOverviewRow } from '../overview/procurement-overview';
import { translateFiltersText } from './filters-texts';
import { PeriodPickerSheet } from './PeriodPickerSheet';
import { type PurchasePeriod, purchasePeriodLabel } from './purchase-period';
import { SupplierPickerSheet } from './SupplierPickerSheet';
import type { PurchaseFilters } from './use-purchase-filters';

interface PurchaseFiltersSheetProps {
  isReport: boolean;
  filters: PurchaseFilters;
  suppliers: readonly SupplierOverviewRow[];
  onClose: () => void;
}

const fixedPeriods: readonly PurchasePeriod[] = [
  { type: 'all' },
  { type: 'days', days: 7 },
  { type: 'days', days: 30 },
];

export function PurchaseFiltersSheet({ isReport, filters, suppliers, onClose }: PurchaseFiltersSheetProps) {
  const { locale } = useLocale();
  const t = useText(translateFiltersText);
  const [openPicker, setOpenPicker] = useState<'supplier' | 'period' | null>(null);
  const { period } = filters;
  const periodLabel = purchasePeriodLabel(period, locale);
  const closePicker = () => setOpenPicker(null);
  return (
    <>
      <BottomSheet
        title={t(
          isReport ? 'mobileProcurement.filters.reportTitle' : 'mobileProcurement.filters.purchasesTitle',
        )}
        description={t('mobileProcurement.filters.description')}
        onClose={onClose}
        footer={
          <>
            <Button look="secondary" className="basis-0" onClick={filters.reset}>
              {t('mobileProcurement.filters.reset')}
            </Button>
            <Button className="basis-0" onClick={onClose}>
              {t('mobileProcurement.filters.done')}
            </Button>
          </>
        }
      >
        <Band title={t('mobileProcurement.filters.supplier')}>
          <ButtonRow onClick={() => setOpenPicker('supplier')}>
            <RowLine end={<span className="text-action-ink">{t('mobileProcurement.filters.select')}</span>}>
              {filters.supplierLabel}
            </RowLine>
          </ButtonRow>
        </Band>
        <Band padded title={t('mobileProcurement.filters.period')}>
          <Columns>
            {fixedPeriods.map((fixed) => {
              const label = purchasePeriodLabel(fixed, locale);
              return (
                <Chip key={label} chosen={label === periodLabel} onClick={() => filters.setPeriod(fixed)}>
                  {label}
                </Chip>
              );
            })}
            <Chip chosen={period.type === 'custom'} onClick={() => setOpenPicker('period')}>
              {period.type === 'custom' ? periodLabel : t('mobileProcurement.period.custom')}
            </Chip>
          </Columns>
        </Band>
      </BottomSheet>
      {openPicker === 'supplier' && (
        <SupplierPickerSheet
          suppliers={suppliers}
          supplierId={filters.supplierId}
          onPick={filters.setSupplierId}
          onClose={closePicker}
        />
      )}
      {openPicker === 'period' && (
        <PeriodPickerSheet
          period={period}
          today={filters.today}
          onApply={filters.setPeriod}
          onClose={closePicker}
        />
      )}
    </>
  );
}
