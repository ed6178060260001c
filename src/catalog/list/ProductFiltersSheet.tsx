// Which goods the list shows: those in use or the archive, and from which stores and warehouses.
import { useState } from 'react';
import { formatNumber } from '../../domain/format/numbers';
import { textLengthLimits } from '../../domain/records/limits';
import { normalizeForSearch } from '../../domain/records/names';
import { Band } from '../../ui/Band';
import { BottomSheet } from '../../ui/BottomSheet';
import { Button } from '../../ui/Button';
import { Choice } from '../../ui/Choice';
import { useLocale } from '../../ui/LocaleProvider';
import { SearchField } from '../../ui/SearchField';
import { useText } from '../../ui/use-text';
import type { CatalogStatusFilter } from '../rows/catalog-rows';
import type { CatalogLocationOption } from './catalog-location-options';
import { CheckboxRow, LocationFilterGroup } from './LocationFilterGroup';
import { translateProductsText } from './product-list-texts';

export interface ProductFiltersSheetProps {
  catalogFilter: CatalogStatusFilter;
  locationOptions: readonly CatalogLocationOption[];
  /** Null without a choice of places. */
  selectedLocationIds: readonly string[] | null;
  onApply: (status: CatalogStatusFilter, locationIds: readonly string[] | null) => void;
  onClose: () => void;
}

export function ProductFiltersSheet({
  catalogFilter,
  locationOptions,
  selectedLocationIds,
  onApply,
  onClose,
}: ProductFiltersSheetProps) {
  const text = useText(translateProductsText);
  const [status, setStatus] = useState(catalogFilter);
  const [selection, setSelection] = useState(selectedLocationIds);
  const allIds = locationOptions.map(({ id }) => id);

  function reset() {
    setStatus('active');
    setSelection(null);
  }

  return (
    <BottomSheet
      fullScreen
      title={text('mobileProducts.filters.title')}
      onClose={onClose}
      footer={
        <>
          <SelectionSummary selection={selection} total={allIds.length} />
          <Button look="secondary" onClick={reset}>
            {text('mobileProducts.filters.reset')}
          </Button>
          <Button disabled={selection?.length === 0} onClick={() => onApply(status, selection)}>
            {text('mobileProducts.filters.apply')}
          </Button>
        </>
      }
    >
      <Band padded title={text('mobileProducts.filters.status')}>
        <Choice
          label={text('mobileProducts.filters.status')}
          options={[
            { value: 'active', label: text('mobileProducts.filter.active') },
            { value: 'archived', label: text('mobileProducts.filter.archive') },
          ]}
          value={status}
          onChange={setStatus}
        />
      </Band>
      <Band padded title={text('mobileProducts.filters.availability')}>
        <Choice
          label={text('mobileProducts.filters.availability')}
          options={[
            { value: 'all', label: text('mobileProducts.location.allProducts') },
            {
              value: 'locations',
              label: text('mobileProducts.filters.byLocations'),
              disabled: allIds.length === 0,
            },
          ]}
          value={selection === null ? 'all' : 'locations'}
          onChange={(choice) => setSelection(choice === 'all' ? null : allIds)}
        />
        {allIds.length === 0 && (
          <p className="mt-3 text-small text-ink-muted">{text('mobileProducts.filters.noLocations')}</p>
        )}
      </Band>
      {selection !== null && allIds.length > 0 && (
        <LocationChoice options={locationOptions} selection={selection} onChange={setSelection} />
      )}
    </BottomSheet>
  );
}

function SelectionSummary({ selection, total }: { selection: readonly string[] | null; total: number }) {
  const { locale } = useLocale();
  const text = useText(translateProductsText);
  return (
    <div className="basis-full text-small text-ink-muted">
      {selection === null
        ? text('mobileProducts.location.allProducts')
        : selection.length === total
          ? text('mobileProducts.location.allLocations')
          : text('mobileProducts.filters.selectedCount', {
              selected: formatNumber(selection.length, locale),
              total: formatNumber(total, locale),
            })}
      {selection?.length === 0 && (
        <span role="alert" className="font-medium text-danger">
          {` · ${text('mobileProducts.filters.chooseOne')}`}
        </span>
      )}
    </div>
  );
}

function LocationChoice({
  options,
  selection,
  onChange,
}: {
  options: readonly CatalogLocationOption[];
  selection: readonly string[];
  onChange: (locationIds: readonly string[]) => void;
}) {
  const { locale } = useLocale();
  const text = useText(translateProductsText);
  const [query, setQuery] = useState('');
  const selectedIds = new Set(selection);
  const found = options.filter(({ label }) => normalizeForSearch(label).includes(normalizeForSearch(query)));
  const keepInOrder = (isSelected: (id: string) => boolean) =>
    onChange(options.map(({ id }) => id).filter(isSelected));
  const groupProps = {
    selectedLocationIds: selectedIds,
    onToggle: (locationId: string, isSelected: boolean) =>
      keepInOrder((id) => (id === locationId ? isSelected : selectedIds.has(id))),
  };
  return (
    <Band padded>
      <SearchField
        label={text('mobileProducts.filters.locationSearch.label')}
        placeholder={text('mobileProducts.filters.locationSearch.placeholder')}
        value={query}
        onChange={setQuery}
        maxLength={textLengthLimits.searchQuery}
        spellCheck={false}
        className="mb-3"
      />
      <div className="-mx-4">
        <CheckboxRow
          isChecked={selection.length === options.length}
          isPartly={selection.length > 0 && selection.length < options.length}
          note={formatNumber(options.length, locale)}
          onChange={(isSelected) => keepInOrder(() => isSelected)}
        >
          {text('mobileProducts.location.allLocations')}
        </CheckboxRow>
      </div>
      <LocationFilterGroup
        {...groupProps}
        title={text('mobileProducts.filters.stores')}
        icon="store"
        options={found.filter(({ kind }) => kind === 'store')}
      />
      <LocationFilterGroup
        {...groupProps}
        title={text('mobileProducts.filters.warehouses')}
        icon="warehouse"
        options={found.filter(({ kind }) => kind === 'warehouse-container')}
      />
      {found.length === 0 && (
        <p className="pt-3 text-ink-muted">{text('mobileProducts.filters.noResults', { query })}</p>
      )}
    </Band>
  );
}
