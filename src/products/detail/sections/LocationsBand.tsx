// Where the pieces lie: a bar for each place, as long as its share.
import { formatNumber, formatSignedCount } from '../../../domain/format/numbers';
import { pieceUnitForms } from '../../../domain/text/unit-forms';
import { translateStorageText } from '../../../inventory/warehouses/storage-texts';
import { Badge } from '../../../ui/Badge';
import { Band } from '../../../ui/Band';
import { ColorDot } from '../../../ui/ColorDot';
import { useLocale } from '../../../ui/LocaleProvider';
import { classNames } from '../../../ui/styles';
import { useText } from '../../../ui/use-text';
import { translateProductDetailText } from '../model/detail-texts';
import { buildLocationChartRows, groupLocationRows, type LocationChartRow } from '../model/location-chart';
import type { ProductDetail } from '../model/product-detail';
import { StockShareRing } from './StockShareRing';

/**
 * The chart rows are built once and feed both the grouped list and the ring, so a change to them
 * shows in both places.
 */
export function LocationsBand({ detail }: { detail: ProductDetail }) {
  const { locale } = useLocale();
  const t = useText(translateProductDetailText);
  const { locationRows, totalOnHand } = detail.stock;
  const rows = buildLocationChartRows(locationRows, totalOnHand);
  // For the note and the group totals, which carry the unit; a single place shows a bare number.
  // The signed form is used because a count can fall below zero.
  const pieces = (count: number) => formatSignedCount(count, locale, pieceUnitForms);
  // The empty text and the ring exclude each other: both hang on rows.length, so the ring is drawn
  // only when there is at least one place.
  return (
    <Band
      title={t('mobileProductDetail.locations.title')}
      note={<span className="max-sm:hidden">{pieces(totalOnHand)}</span>}
    >
      {rows.length === 0 && (
        <p className="px-4 pb-3 text-ink-muted">{t('mobileProductDetail.locations.empty')}</p>
      )}
      <div className="xl:flex">
        <div className="min-w-0 flex-1">
          {groupLocationRows(rows).map((group) => (
            <section key={group.kind} className="pb-2">
              <div className="flex flex-wrap items-baseline justify-between gap-x-3 px-4 py-1 text-small text-ink-muted">
                <h3 className="font-medium">{t(`mobileProductDetail.locations.${group.kind}Group`)}</h3>
                <span className="ml-auto">{pieces(group.total)}</span>
              </div>
              <ul>
                {group.rows.map((row) => (
                  <PlaceRow key={row.locationId} row={row} />
                ))}
              </ul>
            </section>
          ))}
        </div>
        {rows.length > 0 && <StockShareRing rows={rows} totalOnHand={totalOnHand} />}
      </div>
    </Band>
  );
}

/**
 * The bar lies absolutely positioned behind the row and comes first. The dot, the name and the
 * number are `relative` so that they are painted over it; without that the tint would cover them.
 * The bar is hidden from screen readers, as the number already tells them the quantity.
 */
function PlaceRow({ row }: { row: LocationChartRow }) {
  const { locale } = useLocale();
  const t = useText(translateProductDetailText);
  // The badge of a hidden place takes its words from the storage texts, hence a second translator
  // beside t.
  const storageText = useText(translateStorageText);
  // Below zero counts as empty too: a place with -1 gets the grey dot and faint text, yet its
  // number is still printed. The current store keeps its bold name when empty but loses the action
  // colour. As weight and colour say nothing to a screen reader, the current store is also named
  // in hidden text.
  const isEmpty = row.quantity <= 0;
  return (
    <li className="relative flex min-h-9 items-center gap-2 px-4">
      <span
        aria-hidden="true"
        className="absolute inset-y-0.5 left-0 rounded-r-bar bg-action-tint"
        style={{ width: `${row.barPercent}%` }}
      />
      <ColorDot color={isEmpty ? 'var(--color-line)' : row.color} className="relative size-2!" />
      <span
        title={row.name}
        className={classNames(
          'relative min-w-0 flex-1',
          isEmpty && 'text-ink-faint',
          row.isCurrentStore && 'font-semibold',
          row.isCurrentStore && !isEmpty && 'text-action-ink',
        )}
      >
        {row.name}
        {row.isHidden && (
          <>
            {' '}
            <Badge small>{storageText('mobileStorage.status.hidden')}</Badge>
          </>
        )}
        {row.isCurrentStore && (
          <span className="sr-only">{` · ${t('mobileProductDetail.locations.currentStore')}`}</span>
        )}
      </span>
      <span
        className={classNames(
          'relative',
          isEmpty ? 'text-ink-faint' : 'font-semibold',
          row.isCurrentStore && !isEmpty && 'text-action-ink',
        )}
      >
        {formatNumber(row.quantity, locale)}
      </span>
    </li>
  );
}
