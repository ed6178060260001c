/*
 * Lists the period's cost of goods sold, and the returns and voids that were taken back. The cost
 * is shown as an amount, while returns and voids lead with how many there were and put their
 * amount underneath. All figures come straight from the report, so these rows are never pending,
 * and none of them can be pressed.
 */
import type { ReportSummary } from '../../../accounting/report/report-summary-types';
import { recordCountForms } from '../../../accounting/report/report-unit-forms';
import { formatMoneyAmount } from '../../../domain/format/money';
import { type CountForms, formatCount } from '../../../domain/format/numbers';
import { Band } from '../../../ui/Band';
import { useLocale } from '../../../ui/LocaleProvider';
import { Money } from '../../../ui/Money';
import { useText } from '../../../ui/use-text';
import { returnCountForms } from '../texts/count-forms';
import { type ReportsTextKey, translateReportsText } from '../texts/reports-texts';
import { ReportMetricRow } from './ReportMetricRow';

export function PeriodIndicators({ report }: { report: ReportSummary }) {
  const { locale } = useLocale();
  const t = useText(translateReportsText);
  return (
    <Band divided title={t('mobileReports.indicators.title')}>
      <ReportMetricRow
        label={t('mobileReports.overview.costOfGoodsSold')}
        value={<Money>{formatMoneyAmount(report.costOfGoodsSoldTotal, locale)}</Money>}
      />
      <TakenBackRow
        label="mobileReports.metrics.returns"
        count={report.returnSalesCount}
        forms={returnCountForms}
        total={report.returnSalesTotal}
      />
      <TakenBackRow
        label="mobileReports.metrics.voids"
        count={report.voidedSalesCount}
        forms={recordCountForms}
        total={report.voidedSalesTotal}
      />
    </Band>
  );
}

/**
 * The label is a text key, translated inside the row, and the forms supply the counted noun, so
 * returns and voids can share one layout.
 */
interface TakenBackRowProps {
  label: ReportsTextKey;
  count: number;
  forms: CountForms;
  total: number;
}

/**
 * With a total of 0 the caption becomes false, which the metric row leaves out, so no zero amount
 * stands under the count. The count itself is shown even when it is 0.
 */
function TakenBackRow({ label, count, forms, total }: TakenBackRowProps) {
  const { locale } = useLocale();
  const t = useText(translateReportsText);
  return (
    <ReportMetricRow
      label={t(label)}
      caption={total > 0 && formatMoneyAmount(total, locale)}
      value={<Money tone="out">{formatCount(count, locale, forms)}</Money>}
    />
  );
}
