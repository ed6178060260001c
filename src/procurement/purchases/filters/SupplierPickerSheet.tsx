import { UserX } from 'lucide-react';
import { useRef, useState } from 'react';
import { Band } from '../../../ui/Band';
import { BottomSheet } from '../../../ui/BottomSheet';
import { EmptyState } from '../../../ui/EmptyState';
import { ButtonRow } from '../../../ui/ListRow';
import { useLocale } from '../../../ui/LocaleProvider';
import { PickerSearch } from '../../../ui/PickerSearch';
import { useText } from '../../../ui/use-text';
import { matchesSearchQuery } from '../../rules/search-query';
import { translateProcurementText } from '../../ui/procurement-texts';
import type { SupplierOverviewRow } from '../overview/procurement-overview';
import { translateFiltersText } from './filters-texts';

interface SupplierPickerSheetProps {
  suppliers: readonly SupplierOverviewRow[];
  /** Null for all. */
  supplierId: string | null;
  onPick: (supplierId: string | null) => void;
  onClose: () => void;
}

export function SupplierPickerSheet({ suppliers, supplierId, onPick, onClose }: SupplierPickerSheetProps) {
  const { locale } = useLocale();
  const t = useText(translateFiltersText);
  const [query, setQuery] = useState('');
  const searchRef = useRef<HTMLInputElement>(null);
  const found = suppliers.filter(({ supplierName }) => matchesSearchQuery(query, [supplierName]));
  const options = [
    { id: null, name: translateProcurementText(locale, 'mobileProcurement.purchases.allSuppliers') },
    ...found.map((row) => ({ id: row.supplierId, name: row.supplierName })),
  ];
  return (
    <BottomSheet
      fullScreen
      title={t('mobileProcurement.supplierPicker.title')}
      description={t('mobileProcurement.supplierPicker.description')}
      initialFocusRef={searchRef}
      onClose={onClose}
    >
      <PickerSearch
        inputRef={searchRef}
        label={t('mobileProcurement.supplierPicker.searchLabel')}
        placeholder={t('mobileProcurement.supplierPicker.searchPlaceholder')}
        value={query}
        onChange={setQuery}
      />
      <Band divided>
        {options.map(({ id, name }) => (
          <ButtonRow
            key={id}
            chosen={id === supplierId}
            onClick={() => {
              onPick(id);
              onClose();
            }}
          >
            <span className="font-medium wrap-anywhere">{name}</span>
          </ButtonRow>
        ))}
      </Band>
      {found.length === 0 && (
        <EmptyState
          icon={<UserX className="size-7" />}
          title={t('mobileProcurement.supplierPicker.notFound')}
        >
          {t('mobileProcurement.supplierPicker.notFoundDetail')}
        </EmptyState>
      )}
    </BottomSheet>
  );
}
