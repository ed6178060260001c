import type { MovementSummaryRow, RecentMovementRow } from '../../../accounting/report/report-rows';
import type { MovementFigures } from '../../../accounting/report/stock-figures';
import { formatNumber } from '../../../domain/format/numbers';
import { Band, BandHeading } from '../../../ui/Band';
import { ListRow, RowLine } from '../../../ui/ListRow';
import { useLocale } from '../../../ui/LocaleProvider';
import { Money } from '../../../ui/Money';
import { ShareBar } from '../../../ui/ShareBar';
import { useText } from '../../../ui/use-text';
import { translateReportsText } from '../texts/reports-texts';

/** The least that a bar shows, in percent. */
const leastBarWidth = 12;

export function MovementsSection({
  movementRecordCount,
  movementSummaryRows,
  recentMovementRows,
}: MovementFigures) {
  const { locale } = useLocale();
  const t = useText(translateReportsText);
  const counts = {
    visible: formatNumber(recentMovementRows.length, locale),
    total: formatNumber(movementRecordCount, locale),
  };
  const mostRecords = Math.max(1, ...movementSummaryRows.map(({ count }) => count));
  if (movementRecordCount === 0) {
    return (
      <Band
        headingLevel={3}
        padded
        title={t('mobileReports.movements.title')}
        caption={t('mobileReports.movements.description')}
      >
        <p className="text-ink-muted">{t('mobileReports.movements.empty')}</p>
      </Band>
    );
  }
  return (
    <>
      <Band
        headingLevel={3}
        title={t('mobileReports.movements.title')}
        note={counts.total}
        caption={t('mobileReports.movements.description')}
      >
        <p className="px-4 pb-3 text-small text-ink-muted">
          {t('mobileReports.movements.summary.explanation')}
        </p>
        <ul aria-label={t('mobileReports.movements.summary.listAria')} className="pb-1">
          {movementSummaryRows.map((row) => (
            <MovementBar
              key={row.movementType}
              row={row}
              widthPercent={movementBarWidthPercent(row.count, mostRecords)}
            />
          ))}
        </ul>
      </Band>
      <Band>
        <BandHeading
          level={3}
          caption={t('mobileReports.movements.recent.description')}
          note={
            <>
              <span aria-hidden="true">
                {movementRecordCount > recentMovementRows.length
                  ? t('mobileReports.movements.recent.count', counts)
                  : counts.total}
              </span>
              <span className="sr-only">{t('mobileReports.movements.recent.status', counts)}</span>
            </>
          }
        >
          {t('mobileReports.movements.recent.title')}
        </BandHeading>
        <ul aria-label={t('mobileReports.movements.recent.listAria')} className="divide-y divide-line">
          {recentMovementRows.map((row) => (
            <RecentMovement key={row.id} row={row} />
          ))}
        </ul>
      </Band>
    </>
  );
}

export function movementBarWidthPercent(count: number, largest: number): number {
  return count <= 0 ? 0 : Math.max((100 * count) / largest, leastBarWidth);
}

function MovementBar({ row, widthPercent }: { row: MovementSummaryRow; widthPercent: number }) {
  const { netQuantityDelta: net } = row;
  const color = net === 0 ? 'stockFlat' : net > 0 ? 'stockIn' : 'stockOut';
  return (
    <li className="px-4 pb-3">
      <RowLine end={<Money tone={net < 0 ? 'out' : 'plain'}>{row.quantityLabel}</Money>}>
        {row.movementLabel}
      </RowLine>
      <RowLine quiet>{row.countLabel}</RowLine>
      <ShareBar className="mt-1" parts={[{ color, share: widthPercent / 100 }]} />
    </li>
  );
}

function RecentMovement({ row }: { row: RecentMovementRow }) {
  return (
    <li>
      <ListRow>
        <RowLine end={<Money tone={row.quantityDelta < 0 ? 'out' : 'in'}>{row.deltaLabel}</Money>}>
          {row.productLabel}
        </RowLine>
        {row.variantLabel && <RowLine quiet>{row.variantLabel}</RowLine>}
        <RowLine quiet>
          {row.movementLabel} · {row.timeLabel}
        </RowLine>
        {/* A movement without a word of its own only has its day there, which stands above already. */}
        {row.detailLabel && !row.timeLabel.startsWith(row.detailLabel) && (
          <RowLine quiet className="whitespace-pre-line">
            {row.detailLabel}
          </RowLine>
        )}
      </ListRow>
    </li>
  );
}
