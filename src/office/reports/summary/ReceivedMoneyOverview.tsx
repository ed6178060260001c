/*
 * Draws the leading figure of the report: the money received, with its change against the previous
 * period and the number of receipts and pieces below. The report is there from the start while the
 * comparison may come later, so everything that depends on the comparison has to cope with its
 * absence.
 */
import type { ReportSummary } from '../../../accounting/report/report-summary-types';
import { receiptCountForms } from '../../../accounting/report/report-unit-forms';
import { formatMoneyAmount, keepDigitGroupsTogether } from '../../../domain/format/money';
import { formatCount, formatSignedCount } from '../../../domain/format/numbers';
import { pieceUnitForms } from '../../../domain/text/unit-forms';
import { Hero, HeroFigure } from '../../../ui/Hero';
import { useLocale } from '../../../ui/LocaleProvider';
import { Money } from '../../../ui/Money';
import { useText } from '../../../ui/use-text';
import type { PreviousPeriodSummary } from '../loading/load-previous-period';
import { formatReportRangeLabel } from '../period/period-labels';
import { translateReportsText } from '../texts/reports-texts';
import { DeltaPill } from './DeltaPill';
import { reportDeltaBadge } from './report-figures';

/**
 * The comparison is null both while it loads and when there is none; the pending flag tells the
 * two apart.
 */
export interface ComparedReport {
  report: ReportSummary;
  comparison: PreviousPeriodSummary | null;
  isComparisonPending: boolean;
}

export function ReceivedMoneyOverview({ report, comparison, isComparisonPending }: ComparedReport) {
  const { locale } = useLocale();
  const t = useText(translateReportsText);
  const { collectedTotal, finalizedSalesCount, totalSoldQuantity } = report;
  // Without a comparison the previous amount is undefined. The pill is drawn only if a badge comes
  // back.
  const badge = reportDeltaBadge({
    current: collectedTotal,
    previous: comparison?.collectedTotal,
    goodWhen: 'up',
    locale,
  });
  // A previous total of 0 or less is treated like a missing period, as it gives nothing to compare
  // with. While the comparison is pending this also holds the "no previous" text, which would be
  // untrue at that point, so the line below is left out until loading ends.
  const previous =
    comparison && comparison.collectedTotal > 0
      ? t('mobileReports.hero.previousShort', {
          range: formatReportRangeLabel(comparison.range, locale),
          amount: keepDigitGroupsTogether(formatMoneyAmount(comparison.collectedTotal, locale)),
        })
      : t('mobileReports.hero.noPrevious');
  return (
    <Hero aria-label={t('mobileReports.overview.receivedMoney')}>
      <HeroFigure
        caption={t('mobileReports.overview.receivedMoney')}
        aside={badge && <DeltaPill badge={badge} />}
      >
        <Money size="figure">{formatMoneyAmount(collectedTotal, locale)}</Money>
      </HeroFigure>
      <div className="flex min-h-5 flex-wrap justify-between gap-x-3 text-small text-ink-muted">
        <span>
          {formatCount(finalizedSalesCount, locale, receiptCountForms)} ·{' '}
          {formatSignedCount(totalSoldQuantity, locale, pieceUnitForms)}
        </span>
        {!isComparisonPending && <span className="ml-auto text-right">{previous}</span>}
      </div>
    </Hero>
  );
}
