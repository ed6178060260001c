import { useState } from 'react';
import { formatNumber } from '../../../domain/format/numbers';
import { textLengthLimits } from '../../../domain/records/limits';
import { Button } from '../../../ui/Button';
import { Chip } from '../../../ui/Choice';
import { useLocale } from '../../../ui/LocaleProvider';
import { SearchField } from '../../../ui/SearchField';
import { useText } from '../../../ui/use-text';
import { rankProductSuggestions } from '../finding/placed-stock';
import { formatPlaceCount, translateMapText } from '../map-texts';
import { addProductToCellsEdit, cellsKindEdit, clearCellsEdit, deleteCellsEdit } from './map-edits';
import { noSelection } from './map-view';
import { ProductButton } from './ProductButton';
import type { MapEditor } from './use-map-editor';

/** What can be done with all chosen cells together. */
export function SelectionBar({ editor }: { editor: MapEditor }) {
  const { locale } = useLocale();
  const t = useText(translateMapText);
  const { shown, edits, isBusy, isLayoutEditing, startBlockMove } = editor;
  const { chosenCells, chosen, view, update } = shown;
  const { selectedCellCount, selectedBlockedCount, selectedProductCount } = chosen;
  const isNoneChosen = selectedCellCount === 0;
  const hasAisles = selectedBlockedCount > 0;
  return (
    <section aria-label={t('warehouseMap.selection.aria')} className="border-y border-line px-4 pt-1 pb-2">
      <div className="flex flex-wrap items-center justify-between gap-x-3">
        <div role="status" className="min-w-0 flex-[1_1_8rem]">
          <h3 className="font-semibold">
            {isNoneChosen
              ? t('warehouseMap.selection.aria')
              : t('warehouseMap.selection.selected', { count: formatPlaceCount(selectedCellCount, locale) })}
          </h3>
          <p className="text-small text-ink-muted">{contentLine()}</p>
        </div>
        <Button look="text" onClick={() => update(noSelection)}>
          {t('warehouseMap.selection.clear')}
        </Button>
      </div>
      <div className="flex flex-wrap gap-2 pt-1">
        <Chip
          chosen={view.batchPickerOpen}
          disabled={isNoneChosen || hasAisles || isBusy}
          onClick={() => update({ batchPickerOpen: !view.batchPickerOpen })}
        >
          {t('warehouseMap.selection.addProduct')}
        </Chip>
        <Chip disabled={selectedProductCount === 0 || isBusy} onClick={() => startBlockMove(chosenCells)}>
          {t('warehouseMap.selection.move')}
        </Chip>
        <Chip
          disabled={isNoneChosen || isBusy}
          onClick={() => edits.edit(cellsKindEdit(chosenCells, 'blocked'))}
        >
          {t('warehouseMap.selection.aisle')}
        </Chip>
        {hasAisles && (
          <Chip disabled={isBusy} onClick={() => edits.edit(cellsKindEdit(chosenCells, 'storage'))}>
            {t('warehouseMap.selection.shelf')}
          </Chip>
        )}
        <Chip
          disabled={selectedProductCount === 0 || isBusy}
          onClick={() => edits.edit(clearCellsEdit(chosenCells))}
        >
          {t('warehouseMap.selection.clearProducts')}
        </Chip>
        {isLayoutEditing && (
          <Chip
            disabled={isNoneChosen || isBusy}
            className="not-disabled:text-danger!"
            onClick={() => edits.edit(deleteCellsEdit(chosenCells))}
          >
            {t('warehouseMap.selection.delete')}
          </Chip>
        )}
      </div>
      {hasAisles && (
        <p className="pt-2 text-small text-ink-muted">{t('warehouseMap.selection.storageOnly')}</p>
      )}
      {view.batchPickerOpen && <BatchPicker editor={editor} />}
    </section>
  );

  function contentLine(): string {
    const products = isNoneChosen
      ? t('warehouseMap.selection.tapHint')
      : selectedProductCount > 0
        ? t('warehouseMap.selection.productsInside', { count: formatNumber(selectedProductCount, locale) })
        : t('warehouseMap.selection.noProducts');
    if (!hasAisles) return products;
    const aisles = t('warehouseMap.selection.aisles', { count: formatNumber(selectedBlockedCount, locale) });
    return `${products} · ${aisles}`;
  }
}

function BatchPicker({ editor: { data, shown, edits, isBusy } }: { editor: MapEditor }) {
  const { locale } = useLocale();
  const t = useText(translateMapText);
  const [query, setQuery] = useState('');
  const { chosenCells, location } = shown;
  const searched = query.trim();
  const suggestions = rankProductSuggestions({
    productOptions: data.productOptions,
    query: searched,
    preferredLocationId: location?.id,
    stockByVariantLocation: data.stockByVariantLocation,
    placementLocationsByVariantId: data.placementStats.locationsByVariantId,
  });
  const addTo = t('warehouseMap.selection.addTo', { count: formatPlaceCount(chosenCells.length, locale) });
  return (
    <div className="pt-3">
      <h4 className="pb-1 text-small font-medium">{t('warehouseMap.selection.product')}</h4>
      <SearchField
        label={t('warehouseMap.selection.product')}
        placeholder={t('warehouseMap.search.queryPlaceholder')}
        maxLength={textLengthLimits.searchQuery}
        value={query}
        onChange={setQuery}
      />
      {suggestions.length === 0 && (
        <p className="pt-2 text-small text-ink-muted">
          {t(searched === '' ? 'warehouseMap.selection.productHint' : 'warehouseMap.search.empty')}
        </p>
      )}
      <div className="-mx-4 max-h-60 overflow-y-auto overscroll-contain pt-2">
        {suggestions.map(({ variantId, label, metaLabel }) => (
          <ProductButton
            key={variantId}
            label={label}
            facts={[metaLabel, addTo]}
            disabled={isBusy}
            onClick={() => edits.edit(addProductToCellsEdit(chosenCells, data.namedProduct(variantId)))}
          />
        ))}
      </div>
    </div>
  );
}
