import { useEffect, useRef } from 'react';
import { formatCount, formatNumber } from '../../../domain/format/numbers';
import { textLengthLimits } from '../../../domain/records/limits';
import { pieceUnitForms } from '../../../domain/text/unit-forms';
import { focusWithoutScroll } from '../../../ui/focus';
import { useLocale } from '../../../ui/LocaleProvider';
import { SearchField } from '../../../ui/SearchField';
import { useText } from '../../../ui/use-text';
import { rankProductSuggestions } from '../finding/placed-stock';
import { formatPlaceCount, translateMapText } from '../map-texts';
import { type OpenCellProps, onHandHere } from './open-cell';
import { ProductButton } from './ProductButton';

const shelfSuggestionLimit = 8;
const roomForAll = 480;

/** The keyboard leaves the panel so little room that the field moves to its top, and what is found shows under it. */
function keepOverKeyboard(field: HTMLElement | null): () => void {
  const scroller = field?.closest('[data-shelf-scroll]');
  const section = field?.closest('section');
  if (!field || !scroller || !section) return () => {};
  const heights = new ResizeObserver(() => {
    if (document.activeElement !== field || scroller.clientHeight >= roomForAll) return;
    scroller.scrollTop += section.getBoundingClientRect().top - scroller.getBoundingClientRect().top;
  });
  heights.observe(scroller);
  return () => heights.disconnect();
}

/** Finds what comes on the open shelf; before anything is typed, what this warehouse has and shows nowhere. */
export function AddProduct({ cell, editor }: OpenCellProps) {
  const { locale } = useLocale();
  const t = useText(translateMapText);
  const fieldRef = useRef<HTMLInputElement>(null);
  const rowsRef = useRef<HTMLDivElement>(null);
  const { isMobilePlacement, isBusy, data, shown, unplacedHere, addProduct } = editor;
  const { productQuery: query, setProductQuery: setQuery } = editor;

  useEffect(() => {
    if (!isMobilePlacement) return;
    const frame = requestAnimationFrame(() => fieldRef.current && focusWithoutScroll(fieldRef.current));
    const stopWatching = keepOverKeyboard(fieldRef.current);
    return () => {
      cancelAnimationFrame(frame);
      stopWatching();
    };
  }, [isMobilePlacement]);

  async function add(variantId: string) {
    // Without the room of the row that goes, the others would move under the thumb at the end of the list.
    if (rowsRef.current) rowsRef.current.style.minHeight = `${rowsRef.current.offsetHeight}px`;
    setQuery('');
    if (isMobilePlacement && fieldRef.current) focusWithoutScroll(fieldRef.current);
    const isAdded = await addProduct(cell, variantId);
    // By then he may look for something else, or on another shelf.
    if (!isAdded && fieldRef.current) setQuery((now) => now || query);
  }

  const searched = query.trim();
  const isUnplacedHere = new Set(unplacedHere.map(({ variantId }) => variantId));
  const shelfSuggestions =
    isMobilePlacement && searched === ''
      ? unplacedHere.filter(({ variantId }) => !cell.variantIds.includes(variantId))
      : [];
  const suggestions = rankProductSuggestions({
    productOptions: data.productOptions,
    query: searched,
    selectedVariantIds: cell.variantIds,
    preferredLocationId: shown.location?.id,
    stockByVariantLocation: data.stockByVariantLocation,
    placementLocationsByVariantId: data.placementStats.locationsByVariantId,
  });

  function stockLine(variantId: string): string | null {
    const onHand = onHandHere(editor, variantId);
    return onHand === null
      ? null
      : t('warehouseMap.stock.onHand', { pieces: formatCount(onHand, locale, pieceUnitForms) });
  }

  function placesLine(variantId: string): string | null {
    const count = data.placementStats.countByVariantId.get(variantId) ?? 0;
    return count === 0 ? null : t('warehouseMap.stock.mapPlaces', { count: formatPlaceCount(count, locale) });
  }

  function emptyHint(): string {
    if (searched !== '') return t('warehouseMap.search.empty');
    return t(
      isMobilePlacement && data.isStockKnown
        ? 'warehouseMap.stock.allPlaced'
        : 'warehouseMap.stock.searchHint',
    );
  }

  const label = t(isMobilePlacement ? 'warehouseMap.cell.addHere' : 'warehouseMap.cell.findAndAdd');
  return (
    <section className="-mx-4 border-t-8 border-page">
      <div className="px-4 pt-3 pb-2">
        <h4 className="pb-1 text-small font-medium">{label}</h4>
        <SearchField
          ref={fieldRef}
          label={label}
          placeholder={t('warehouseMap.search.queryPlaceholder')}
          maxLength={textLengthLimits.searchQuery}
          value={query}
          onChange={setQuery}
        />
        {shelfSuggestions.length > 0 && (
          <>
            <div className="flex items-baseline justify-between gap-3 pt-3">
              <h4 className="font-semibold">{t('warehouseMap.stock.unplacedHere')}</h4>
              <span className="text-small text-ink-muted">{formatNumber(unplacedHere.length, locale)}</span>
            </div>
            <p className="text-small text-ink-muted">{t('warehouseMap.stock.positiveFirst')}</p>
          </>
        )}
        {shelfSuggestions.length + suggestions.length === 0 && (
          <p className="pt-2 text-small text-ink-muted">{emptyHint()}</p>
        )}
      </div>
      <div key={searched} ref={rowsRef}>
        {shelfSuggestions.slice(0, shelfSuggestionLimit).map(({ variantId, label: name }) => (
          <ProductButton
            key={variantId}
            label={name}
            facts={[t('warehouseMap.stock.unplaced'), stockLine(variantId)]}
            disabled={isBusy}
            onClick={() => void add(variantId)}
          />
        ))}
        {suggestions.map(({ variantId, label: name, metaLabel }) => (
          <ProductButton
            key={variantId}
            label={name}
            facts={[
              isUnplacedHere.has(variantId) ? t('warehouseMap.stock.unplaced') : null,
              stockLine(variantId),
              placesLine(variantId),
              metaLabel,
            ]}
            disabled={isBusy}
            onClick={() => void add(variantId)}
          />
        ))}
      </div>
    </section>
  );
}
