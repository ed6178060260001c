import { keepDigitGroupsTogether } from '../../../domain/format/money';
import { formatNumber } from '../../../domain/format/numbers';
import { useLocale } from '../../../ui/LocaleProvider';
import { TabStrip } from '../../../ui/TabStrip';
import { useText } from '../../../ui/use-text';
import {
  type DetailRecords,
  describeReportTab,
  type ReportDetailTabKey,
  reportDetailTabKeys,
} from '../summary/detail-tabs';
import { translateReportsText } from '../texts/reports-texts';

export const detailTabsId = 'report-detail';

interface ReportDetailTabsProps extends DetailRecords {
  activeKey: ReportDetailTabKey;
  onChange: (tab: ReportDetailTabKey) => void;
}

export function ReportDetailTabs({ activeKey, onChange, ...records }: ReportDetailTabsProps) {
  const { locale } = useLocale();
  const t = useText(translateReportsText);
  const label = t('mobileReports.tabs.navigationLabel');
  const describe = (tab: ReportDetailTabKey) => describeReportTab(tab, records, locale);
  const countOf = (tab: ReportDetailTabKey) => {
    const { count } = describe(tab);
    return count === null ? '—' : formatNumber(count, locale);
  };
  return (
    <nav
      aria-label={label}
      className="border-b border-line bg-surface px-4 py-2 [@media(min-height:34rem)]:sticky [@media(min-height:34rem)]:top-[calc(3.5rem+env(safe-area-inset-top))] [@media(min-height:34rem)]:z-10"
    >
      <TabStrip
        id={detailTabsId}
        look="grid"
        label={label}
        tabs={reportDetailTabKeys.map((value) => ({
          value,
          label: t(`mobileReports.tabs.${value}.label`),
          count: countOf(value),
        }))}
        value={activeKey}
        onChange={onChange}
      />
      <p className="mt-2 text-small text-ink-muted">{keepDigitGroupsTogether(describe(activeKey).summary)}</p>
      <p aria-live="polite" className="sr-only">
        {t(`mobileReports.tabs.${activeKey}.detail`)}
      </p>
    </nav>
  );
}
