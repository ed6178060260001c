/*
 * Explains the terms used in the report in a sheet, pairing each term with its meaning and
 * translating both when the sheet renders.
 */
import { DefinitionsSheet } from '../../../ui/DefinitionsSheet';
import { useText } from '../../../ui/use-text';
import { type ReportsTextKey, translateReportsText } from '../texts/reports-texts';

/**
 * The sheet keeps this order. The terms reuse the text keys of the figures' own labels, such as
 * those for received money, cost and returns, so a renamed label changes here too. A new entry
 * needs both keys.
 */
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
    <DefinitionsSheet
      title={t('mobileReports.metrics.calculationDetails')}
      definitions={reportDefinitions.map(([term, meaning]) => ({ term: t(term), meaning: t(meaning) }))}
      onClose={onClose}
    />
  );
}
