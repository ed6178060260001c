import { recordCountForms } from '../../../accounting/report/report-unit-forms';
import { subtractSafeIntegers } from '../../../domain/format/integers';
import { formatMoneyAmount } from '../../../domain/format/money';
import { formatCount, formatNumber, formatPercentOf } from '../../../domain/format/numbers';
import type { UiLocale } from '../../../domain/text/translate';
import { Band } from '../../../ui/Band';
import { useLocale } from '../../../ui/LocaleProvider';
import { Money, type MoneyProps } from '../../../ui/Money';
import { StatTile, StatTiles } from '../../../ui/StatTile';
import { useText } from '../../../ui/use-text';
import type { PreviousPeriodSummary } from '../loading/load-previous-period';
import { formatReportRangeLabel } from '../period/period-labels';
import { perReceiptForms, positionUnitForms } from '../texts/count-forms';
import { translateReportsText } from '../texts/reports-texts';
import { DeltaPill } from './DeltaPill';
import type { ReportDetailTabKey } from './detail-tabs';
import type { ComparedReport } from './ReceivedMoneyOverview';
import { averageCheck, profitAfterExpenses, profitSharePercent, reportDeltaBadge } from './report-figures';

interface ReportSummaryTilesProps extends ComparedReport {
  onOpenDetail: (tab: ReportDetailTabKey) => void;
  onOpenDefinitions: () => void;
}

export function ReportSummaryTiles({
  report,
  comparison,
  isComparisonPending,
  onOpenDetail,
  onOpenDefinitions,
}: ReportSummaryTilesProps) {
  const { locale } = useLocale();
  const t = useText(translateReportsText);
  const { grossSalesTotal: gross, finalizedSalesCount: count, expensesTotal, expenseRows } = report;
  const money = (amount: number, tone: MoneyProps['tone'] = 'plain') => (
    <Money size="heading" tone={tone}>
      {formatMoneyAmount(amount, locale)}
    </Money>
  );
  const change = (current: number, previous: number | null | undefined, goodWhen: 'up' | 'down' = 'up') => {
    const badge = reportDeltaBadge({ current, previous, goodWhen, locale });
    return badge && <DeltaPill badge={badge} />;
  };
  const noSales = t('mobileReports.tiles.noSales');
  const positionCount = report.topSoldVariants?.length;
  const positions = positionCount === undefined ? '…' : formatCount(positionCount, locale, positionUnitForms);
  const profit = profitAfterExpenses(report);
  const paidUpfront = subtractSafeIntegers(
    gross,
    report.salesOutstandingCreatedTotal,
    'Report sales paid upfront',
  );

  return (
    <Band aria-label={t('mobileReports.tiles.aria')}>
      <StatTiles>
        <StatTile
          label={t('mobileReports.tiles.sales')}
          change={change(gross, comparison?.grossSalesTotal)}
          caption={
            gross > 0
              ? t('mobileReports.tiles.paidUpfront', { amount: formatMoneyAmount(paidUpfront, locale) })
              : noSales
          }
          onClick={() => onOpenDetail('sales')}
        >
          {money(gross)}
        </StatTile>
        <StatTile
          label={t('mobileReports.tiles.profitShort')}
          change={change(profit, comparison && profitAfterExpenses(comparison))}
          caption={
            gross > 0
              ? t('mobileReports.tiles.profitShare', { percent: profitSharePercent(profit, gross, locale) })
              : t('mobileReports.tiles.profitCaption')
          }
          onClick={onOpenDefinitions}
        >
          {money(profit, profit >= 0 ? 'in' : 'out')}
        </StatTile>
        <StatTile
          label={t('mobileReports.overview.expenses')}
          change={change(expensesTotal, comparison?.expensesTotal, 'down')}
          caption={
            expenseRows.length > 0
              ? formatCount(expenseRows.length, locale, recordCountForms)
              : t('mobileReports.tiles.noExpenses')
          }
          onClick={() => onOpenDetail('expenses')}
        >
          {money(expensesTotal, 'out')}
        </StatTile>
        <StatTile
          label={t('mobileReports.overview.newDebt')}
          change={change(report.outstandingCreatedTotal, comparison?.outstandingCreatedTotal, 'down')}
          caption={
            gross > 0
              ? t('mobileReports.tiles.debtShare', {
                  percent: formatPercentOf(report.salesOutstandingCreatedTotal, gross),
                })
              : noSales
          }
          onClick={() => onOpenDetail('settlements')}
        >
          {money(report.outstandingCreatedTotal, 'debt')}
        </StatTile>
        <StatTile
          label={t('mobileReports.metrics.averageCheck')}
          change={change(averageCheck(report), comparison && averageCheck(comparison))}
          caption={
            count > 0
              ? t('mobileReports.tiles.perChecks', { count: formatCount(count, locale, perReceiptForms) })
              : noSales
          }
          onClick={() => onOpenDetail('sales')}
        >
          {count > 0 ? money(averageCheck(report)) : '—'}
        </StatTile>
        <StatTile
          label={t('mobileReports.tiles.soldPieces')}
          change={change(report.totalSoldQuantity, comparison?.totalSoldQuantity)}
          caption={positionCount === 0 ? noSales : positions}
          onClick={() => onOpenDetail('products')}
        >
          {formatNumber(report.totalSoldQuantity, locale)}
        </StatTile>
      </StatTiles>
      {(comparison || isComparisonPending) && (
        <p className="min-h-[calc(1rem+21px)] border-t border-line px-4 py-2.5 text-micro text-ink-muted">
          {comparison && comparisonNote(comparison, locale)}
        </p>
      )}
    </Band>
  );
}

function comparisonNote({ range, finalizedSalesCount }: PreviousPeriodSummary, locale: UiLocale): string {
  return finalizedSalesCount > 0
    ? translateReportsText(locale, 'mobileReports.kpi.comparedTo', {
        range: formatReportRangeLabel(range, locale),
      })
    : translateReportsText(locale, 'mobileReports.kpi.noComparison');
}
