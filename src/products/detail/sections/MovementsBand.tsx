// How the pieces came and went, day by day, the newest first.
import { useState } from 'react';
import type { ProductHistory, ProductMovementRow } from '../../../catalog/summary/product-history';
import { formatDayKey, formatTime } from '../../../domain/format/dates';
import { type CountForms, formatCount } from '../../../domain/format/numbers';
import { Band } from '../../../ui/Band';
import { Button } from '../../../ui/Button';
import { ListRow } from '../../../ui/ListRow';
import { useLocale } from '../../../ui/LocaleProvider';
import { useText } from '../../../ui/use-text';
import { VirtualRows } from '../../../ui/VirtualRows';
import { translateProductDetailText } from '../model/detail-texts';
import { movementDetails, movementTypeLabel } from '../model/movement-labels';
import { Pieces } from './Pieces';

/**
 * Russian needs three forms, as in 1 событие, 2 события, 5 событий; Uzbek does with one.
 */
const eventUnitForms: CountForms = { ru: ['событие', 'события', 'событий'], 'uz-Latn': 'ta harakat' };

/**
 * The history must have been read before this is drawn, as null is not accepted here.
 */
export function MovementsBand({ history }: { history: ProductHistory }) {
  const { locale } = useLocale();
  const t = useText(translateProductDetailText);
  // Closed, the recent rows stand in a plain list. Open, the full list goes through VirtualRows,
  // because a best seller can have tens of thousands of movements.
  const [showsAll, setShowsAll] = useState(false);
  const { allMovementRows, recentMovementRows } = history;
  // The note counts these rows, so its number is that of the list now chosen and changes with the
  // button.
  const rows = showsAll ? allMovementRows : recentMovementRows;
  // A row opens a day when its dayKey differs from that of the row before. The first row is
  // compared with undefined and so opens one: the days A, A, B give true, false, true. Rows of one
  // day must lie next to each other, or its heading would appear twice. It is worked out here
  // because Movement doesn't know its neighbours.
  const entries = rows.map((row, index) => ({ row, opensDay: row.dayKey !== rows[index - 1]?.dayKey }));
  // The estimated heights belong to Movement's layout: 55 for a row and 28 more for a day heading,
  // 83 together. Change them along with its padding or text sizes. The button appears only when
  // the full list is longer than the recent one.
  return (
    <Band
      title={t('mobileProductDetail.movements.title')}
      caption={<span className="max-sm:hidden">{t('mobileProductDetail.movements.description')}</span>}
      note={formatCount(rows.length, locale, eventUnitForms)}
    >
      {rows.length === 0 && (
        <p className="border-t border-line px-4 py-3 text-ink-muted">
          {t('mobileProductDetail.movements.empty')}
        </p>
      )}
      {showsAll ? (
        <VirtualRows
          items={entries}
          keyOf={({ row }) => row.id}
          estimateHeight={({ opensDay }) => (opensDay ? 83 : 55)}
          resetKey=""
        >
          {(entry) => <Movement {...entry} />}
        </VirtualRows>
      ) : (
        <ul>
          {entries.map((entry) => (
            <li key={entry.row.id}>
              <Movement {...entry} />
            </li>
          ))}
        </ul>
      )}
      {allMovementRows.length > recentMovementRows.length && (
        <Button
          look="text"
          aria-expanded={showsAll}
          onClick={() => setShowsAll(!showsAll)}
          className="w-full rounded-none! border-t border-line"
        >
          {t(`mobileProductDetail.movements.${showsAll ? 'hide' : 'showAll'}`)}
        </Button>
      )}
    </Band>
  );
}

function Movement({ row, opensDay }: { row: ProductMovementRow; opensDay: boolean }) {
  const { locale } = useLocale();
  // The sign picks the tone: -3 is 'out', 3 is 'in' and written as +3. Zero also takes the 'in'
  // tone, but Pieces gives it no plus.
  const { quantityDelta } = row;
  return (
    <div className="border-t border-line">
      {opensDay && (
        <h3 className="px-4 pt-2 text-small font-medium text-ink-muted">
          {formatDayKey(row.dayKey, locale)}
        </h3>
      )}
      <ListRow className="py-1.5!">
        <div className="flex justify-between gap-3">
          <div className="min-w-0">
            <span className="font-semibold">{movementTypeLabel(row.movementType, locale)}</span>
            <span className="sr-only"> • </span>
            <span className="block text-small text-ink-muted">{movementDetails(row, locale)}</span>
          </div>
          <div className="shrink-0 text-right">
            <Pieces signed tone={quantityDelta < 0 ? 'out' : 'in'}>
              {quantityDelta}
            </Pieces>
            <span className="block text-small text-ink-muted">{formatTime(row.latestCreatedAt)}</span>
          </div>
        </div>
      </ListRow>
    </div>
  );
}
