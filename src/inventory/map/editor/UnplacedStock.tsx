import { sumSafeIntegers } from '../../../domain/format/integers';
import { formatCount } from '../../../domain/format/numbers';
import { pieceUnitForms } from '../../../domain/text/unit-forms';
import { IconButton } from '../../../ui/IconButton';
import { ChevronDownIcon, CloseIcon } from '../../../ui/icons';
import { ButtonRow } from '../../../ui/ListRow';
import { useLocale } from '../../../ui/LocaleProvider';
import { classNames } from '../../../ui/styles';
import { useText } from '../../../ui/use-text';
import type { UnplacedStockEntry } from '../finding/placed-stock';
import { mapProductUnitForms, translateMapText } from '../map-texts';
import { noOpenCell } from './map-view';
import type { MapEditor } from './use-map-editor';

const shownEntries = 12;

/** What the warehouses have and no map shows. */
export function UnplacedStock({ editor }: { editor: MapEditor }) {
  const { locale } = useLocale();
  const t = useText(translateMapText);
  const { isFinder, isMobilePlacement, isUnplacedListOpen: isOpen, setUnplacedListOpen, data } = editor;
  const entries = data.unplacedStock;
  if (isFinder || entries.length === 0 || (isMobilePlacement && !isOpen)) return null;
  const pieces = sumSafeIntegers(
    entries.map(({ totalOnHand }) => totalOnHand),
    'Unplaced warehouse stock total',
  );
  const summary = t('warehouseMap.coverage.summary', {
    products: formatCount(entries.length, locale, mapProductUnitForms),
    pieces: formatCount(pieces, locale, pieceUnitForms),
  });
  const hiddenCount = entries.length - shownEntries;
  return (
    <section className="-mx-4 border-b-8 border-page">
      {isMobilePlacement ? (
        <div className="flex items-center pl-4">
          <div className="min-w-0 flex-1 py-2">
            <h3 className="text-heading">{t('warehouseMap.coverage.shortTitle')}</h3>
            <p className="text-small text-ink-muted">{summary}</p>
          </div>
          <IconButton label={t('warehouseMap.coverage.close')} onClick={() => setUnplacedListOpen(false)}>
            <CloseIcon className="size-5" />
          </IconButton>
        </div>
      ) : (
        <button
          type="button"
          aria-expanded={isOpen}
          onClick={() => setUnplacedListOpen(!isOpen)}
          className="focus-inside flex min-h-15 w-full items-center gap-3 px-4 py-2 text-left"
        >
          <span className="min-w-0 flex-1">
            <span className="block font-semibold">{t('warehouseMap.coverage.title')}</span>
            <span className="block text-small text-ink-muted">{summary}</span>
          </span>
          <span className="font-medium text-action-ink">
            {t(isOpen ? 'warehouseMap.coverage.hide' : 'warehouseMap.coverage.show')}
          </span>
          <ChevronDownIcon className={classNames('size-4.5 text-ink-muted', isOpen && 'rotate-180')} />
        </button>
      )}
      {isOpen &&
        entries
          .slice(0, shownEntries)
          .map((entry) => <UnplacedRow key={entry.variantId} entry={entry} editor={editor} />)}
      {isOpen && hiddenCount > 0 && (
        <p className="border-t border-line px-4 py-3 text-small text-ink-muted">
          {t('warehouseMap.coverage.more', {
            products: formatCount(hiddenCount, locale, mapProductUnitForms),
          })}
        </p>
      )}
    </section>
  );
}

function UnplacedRow({ entry, editor }: { entry: UnplacedStockEntry; editor: MapEditor }) {
  const { locale } = useLocale();
  const { shown, search, isMobilePlacement, setUnplacedListOpen } = editor;

  function pick() {
    const [place] = entry.locations;
    if (place && place.locationId !== shown.location?.id) shown.showLevel(place.locationId, null);
    if (!isMobilePlacement) return search.setQuery(entry.label);
    shown.update({ ...noOpenCell, placementVariantId: entry.variantId });
    setUnplacedListOpen(false);
    search.setQuery('');
  }

  const places = entry.locations.map(
    ({ label, onHand }) => `${label}: ${formatCount(onHand, locale, pieceUnitForms)}`,
  );
  return (
    <ButtonRow onClick={pick} className="border-t border-line">
      <span className="block font-semibold">{entry.label}</span>
      <span className="block text-small text-ink-muted">{places.join(' · ')}</span>
    </ButtonRow>
  );
}
