// One product of the catalogue, found by a part of its name or type. The caller brings the rows and closes the sheet.
import { Package } from 'lucide-react';
import { useEffect, useMemo, useRef } from 'react';
import { normalizeForSearch } from '../../domain/records/names';
import { Band } from '../../ui/Band';
import { BottomSheet } from '../../ui/BottomSheet';
import { Button } from '../../ui/Button';
import { EmptyState } from '../../ui/EmptyState';
import { ButtonRow } from '../../ui/ListRow';
import { useLocale } from '../../ui/LocaleProvider';
import { PickerSearch } from '../../ui/PickerSearch';
import { type CatalogPickerCopy, catalogPickerDefaultCopy } from './catalog-picker-copy';

export interface CatalogPickerOption {
  /** The product's. */
  id: string;
  modelName: string;
  category: string;
  searchText: string;
}

export interface ProductCatalogPickerSheetProps<Option extends CatalogPickerOption> {
  query: string;
  /** In the order in which they are shown. */
  options: readonly Option[];
  copy?: CatalogPickerCopy;
  onQueryChange: (query: string) => void;
  onSelect: (option: Option) => void;
  onClose: () => void;
}

const catalogPickerRowLimit = (query: string) => (query === '' ? 40 : 80);

export function ProductCatalogPickerSheet<Option extends CatalogPickerOption>({
  query,
  options,
  copy: ownCopy,
  onQueryChange,
  onSelect,
  onClose,
}: ProductCatalogPickerSheetProps<Option>) {
  const { locale } = useLocale();
  const copy = ownCopy ?? catalogPickerDefaultCopy(locale);
  const searchRef = useRef<HTMLInputElement>(null);
  const searchTexts = useMemo(
    () => options.map(({ searchText }) => normalizeForSearch(searchText)),
    [options],
  );
  const searched = normalizeForSearch(query);
  const found = options.filter((_, index) => searchTexts[index]?.includes(searched));
  const limit = catalogPickerRowLimit(searched);
  // What is typed takes the place of a name that was only proposed.
  useEffect(() => searchRef.current?.select(), []);

  return (
    <BottomSheet
      fullScreen
      title={copy.title}
      description={copy.description}
      initialFocusRef={searchRef}
      onClose={onClose}
      footer={
        copy.footerActionLabel && (
          <Button look="secondary" onClick={onClose}>
            {copy.footerActionLabel}
          </Button>
        )
      }
    >
      <PickerSearch
        inputRef={searchRef}
        label={copy.searchLabel}
        placeholder={copy.searchPlaceholder}
        value={query}
        onChange={onQueryChange}
      >
        <p role="status" className="mt-2 flex flex-wrap justify-between gap-x-3 text-small text-ink-muted">
          <span>{copy.formatFoundCount(found.length)}</span>
          {found.length > limit && <span>{copy.formatVisibleLimit(limit)}</span>}
        </p>
      </PickerSearch>
      {found.length === 0 ? (
        <EmptyState icon={<Package className="size-7" />} title={copy.emptyTitle}>
          {copy.emptyDescription}
        </EmptyState>
      ) : (
        <Band divided>
          {found.slice(0, limit).map((option) => (
            <ButtonRow key={option.id} onClick={() => onSelect(option)}>
              <span className="line-clamp-2 text-heading">{option.modelName}</span>
              <span className="block text-small text-ink-muted">
                {option.category || copy.categoryFallback}
              </span>
            </ButtonRow>
          ))}
        </Band>
      )}
    </BottomSheet>
  );
}
