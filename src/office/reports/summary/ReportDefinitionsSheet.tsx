import { BottomSheet } from '../../../ui/BottomSheet';
import { useText } from '../../../ui/use-text';
import { type ReportsTextKey, translateReportsText } from '../texts/reports-texts';

const reportDefinitions: readonly [term: ReportsTextKey, description: ReportsTextKey][] = [
  ['mobileReports.overview.receivedMoney', 'mobileReports.definitions.received'],
  ['mobileReports.tiles.sales', 'mobileReports.definitions.sales'],
  ['mobileReports.overview.costOfGoodsSold', 'mobileReports.definitions.cost'],
  ['mobileReports.overview.profitAfterExpenses', 'mobileReports.definitions.profit'],
  ['mobileReports.overview.expenses', 'mobileReports.definitions.expenses'],
  ['mobileReports.overview.newDebt', 'mobileReports.definitions.newDebt'],
  ['mobileReports.metrics.returns', 'mobileReports.definitions.returns'],
];

export function ReportDefinitionsSheet({ onClose }: { onClose: () => void }) {
  const t = useText(translateReportsText);
  return (
    <BottomSheet compact title={t('mobileReports.metrics.calculationDetails')} onClose={onClose}>
      <dl className="flex flex-col gap-3">
        {reportDefinitions.map(([term, description]) => (
          <div key={term}>
            <dt className="font-semibold">{t(term)}</dt>
            <dd className="text-ink-muted">{t(description)}</dd>
          </div>
        ))}
      </dl>
    </BottomSheet>
  );
}
