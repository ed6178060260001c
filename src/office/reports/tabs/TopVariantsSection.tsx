/*
 * Draws the ranking of sold variants inside a report band, one entry for each row with its place,
 * labels, revenue and a comparison bar. The rows are expected in ranked order already: nothing is
 * sorted here, and a place is simply the row's position in the list. The largest quantity among
 * the rows sets the full length of a bar, and soldShare measures the others against it. Labels for
 * quantities and sums arrive formatted, while the counts in the headings are formatted here for
 * the current locale.
 */
import type { SoldVariantRow } from '../../../accounting/report/report-rows';
import { keepDigitGroupsTogether } from '../../../domain/format/money';
import { formatCount, formatNumber, formatSignedCount } from '../../../domain/format/numbers';
import { pieceUnitForms } from '../../../domain/text/unit-forms';
import { Band, BandHeading } from '../../../ui/Band';
import { RowLine } from '../../../ui/ListRow';
import { useLocale } from '../../../ui/LocaleProvider';
import { Money } from '../../../ui/Money';
import { ShareBar } from '../../../ui/ShareBar';
import { useText } from '../../../ui/use-text';
import { VirtualRows } from '../../../ui/VirtualRows';
import { positionUnitForms } from '../texts/count-forms';
import { translateReportsText } from '../texts/reports-texts';

/**
 * Shortest bar for a quantity other than zero, as a fraction of the full length, so that a small
 * seller still shows a visible mark.
 */
const leastShare = 0.04;
/**
 * Estimated height of one row, given to VirtualRows for every item alike; keep it in step with the
 * row's markup below.
 */
const rowHeight = 82;

export interface TopVariantsSectionProps {
  totalSoldQuantity: number;
  /** The best seller first. */
  rows: readonly SoldVariantRow[];
}

export function TopVariantsSection({ totalSoldQuantity, rows }: TopVariantsSectionProps) {
  const { locale } = useLocale();
  const t = useText(translateReportsText);
  // Starting from 1 keeps the divisor in soldShare above zero when the list is empty or holds only
  // zeros. Absolute values let a negative quantity count by its size: for 5 and -12 the result is
  // 12.
  const best = rows.reduce((most, { quantity }) => Math.max(most, Math.abs(quantity)), 1);
  // The place is fixed before the rows reach VirtualRows, so the number doesn't depend on which
  // rows happen to be drawn.
  const ranked = rows.map((row, index) => ({ row, place: index + 1 }));
  return (
    <Band
      headingLevel={3}
      title={t('mobileReports.topVariants.title', {
        count: formatSignedCount(totalSoldQuantity, locale, pieceUnitForms),
      })}
      caption={t('mobileReports.topVariants.description')}
    >
      <BandHeading
        level={4}
        caption={t('mobileReports.topVariants.list.description')}
        note={rows.length > 0 && formatCount(rows.length, locale, positionUnitForms)}
      >
        {t('mobileReports.topVariants.list.title')}
      </BandHeading>
      {rows.length === 0 && (
        <p className="px-4 pb-4 text-ink-muted">{t('mobileReports.topVariants.list.empty')}</p>
      )}
      <VirtualRows
        items={ranked}
        keyOf={({ row }) => row.variantId}
        estimateHeight={() => rowHeight}
        resetKey=""
      >
        {({ row, place }) => (
          <div className="border-t border-line px-4 py-2">
            <RowLine end={<Money>{row.quantityLabel}</Money>}>
              <span className="font-normal text-ink-muted">{formatNumber(place, locale)}.</span>{' '}
              {row.productLabel}
            </RowLine>
            <RowLine
              quiet
              end={t('mobileReports.topVariants.list.revenue', {
                amount: keepDigitGroupsTogether(row.totalLabel),
              })}
            >
              {row.variantLabel}
            </RowLine>
            <ShareBar className="mt-1" parts={[{ color: 'quiet', share: soldShare(row.quantity, best) }]} />
          </div>
        )}
      </VirtualRows>
    </Band>
  );
}

/**
 * With a best of 200, a quantity of 50 gives 0.25, while 3 would give 0.015 and is raised to 0.04.
 * Zero stays at 0 and gets no minimum.
 */
function soldShare(quantity: number, best: number): number {
  return quantity === 0 ? 0 : Math.max(Math.abs(quantity) / best, leastShare);
}
