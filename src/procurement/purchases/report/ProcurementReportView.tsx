import { ChartNoAxesColumn } from 'lucide-react';
import { type ReactNode, useMemo } from 'react';
import { formatCount, formatNumber, formatSignedCount } from '../../../domain/format/numbers';
import { formatScaledDecimal, withMinusSign } from '../../../domain/format/scaled-decimals';
import type { SupplierCurrency } from '../../../domain/records/procurement';
import { pieceUnitForms } from '../../../domain/text/unit-forms';
import { Band } from '../../../ui/Band';
import { Button } from '../../../ui/Button';
import { Fact, Facts } from '../../../ui/Columns';
import { EmptyState } from '../../../ui/EmptyState';
import { useLocale } from '../../../ui/LocaleProvider';
import { isZeroText, Money, type MoneyProps } from '../../../ui/Money';
import { StatTile, StatTiles } from '../../../ui/StatTile';
import { useText } from '../../../ui/use-text';
import type { CurrencyTotals, ProcurementReportSummary } from '../../ledger/report-summary';
import { translateProcurementText } from '../../ui/procurement-texts';
import type { PurchaseFilters } from '../filters/use-purchase-filters';
import type { ProcurementOverview } from '../overview/procurement-overview';
import { exportProcurementReport, hasReportData, procurementReport } from './procurement-report';
import { translateReportText } from './report-texts';

interface ProcurementReportViewProps {
  overview: ProcurementOverview;
  filters: PurchaseFilters;
  onChangeFilters: () => void;
  onCreatePurchase: () => void;
}

export function ProcurementReportView({ overview, filters, ...actions }: ProcurementReportViewProps) {
  const { locale } = useLocale();
  const t = useText(translateReportText);
  const { supplierId, range, purchases, purchaseIds, isSet } = filters;
  const report = useMemo(
    () => procurementReport(overview, { supplierId, range, purchases, purchaseIds }),
    [overview, supplierId, range, purchases, purchaseIds],
  );
  if (!hasReportData(report.summary)) {
    return <EmptyReport isFiltered={isSet || overview.purchaseRows.length > 0} {...actions} />;
  }
  return (
    <>
      <SummaryBand summary={report.summary} />
      <CurrencyBand
        summary={report.summary}
        hint={
          range &&
          t(
            supplierId === null
              ? 'mobileProcurement.report.currencyPeriodHintAllSuppliers'
              : 'mobileProcurement.report.currencyPeriodHint',
          )
        }
      />
      <div className="px-4 py-2">
        <Button
          look="secondary"
          className="w-full"
          onClick={() => exportProcurementReport(overview, report, filters, locale)}
        >
          {t('mobileProcurement.report.export')}
        </Button>
      </div>
    </>
  );
}

function SummaryBand({ summary }: { summary: ProcurementReportSummary }) {
  const { locale } = useLocale();
  const t = useText(translateReportText);
  const pieces = (count: number) => formatCount(count, locale, pieceUnitForms);
  const figures: [label: string, figure: string, tone?: string][] = [
    [t('mobileProcurement.report.purchases'), formatNumber(summary.purchaseCount, locale)],
    [
      t('mobileProcurement.report.inTransit'),
      formatNumber(summary.inTransitLineCount, locale),
      'text-warning',
    ],
    [t('mobileProcurement.report.ordered'), pieces(summary.orderedQuantityPieces), 'text-info'],
    [t('mobileProcurement.report.received'), pieces(summary.receivedQuantityPieces), 'text-success'],
    [t('mobileProcurement.report.shortage'), pieces(summary.shortageQuantityPieces), 'text-danger'],
    [
      t('mobileProcurement.report.corrections'),
      withMinusSign(formatSignedCount(summary.correctionQuantityPieces, locale, pieceUnitForms)),
    ],
  ];
  return (
    <Band
      title={t('mobileProcurement.report.summaryTitle')}
      caption={t('mobileProcurement.report.summaryDetail')}
    >
      <StatTiles>
        {figures.map(([label, figure, tone]) => (
          <StatTile key={label} label={label}>
            <span className={isZeroText(figure) ? 'text-ink-faint' : tone}>{figure}</span>
          </StatTile>
        ))}
      </StatTiles>
    </Band>
  );
}

const currencies: readonly SupplierCurrency[] = ['CNY', 'KGS'];

function CurrencyBand({ summary, hint }: { summary: ProcurementReportSummary; hint: ReactNode }) {
  const { locale } = useLocale();
  const t = useText(translateReportText);
  const balanceText = useText(translateProcurementText);
  const figures: [label: string, totals: CurrencyTotals, tone: MoneyProps['tone']][] = [
    [t('mobileProcurement.report.paid'), summary.paymentTotalsByCurrency, 'plain'],
    [balanceText('mobileProcurement.balance.ours'), summary.positiveBalanceTotalsByCurrency, 'owed'],
    [balanceText('mobileProcurement.balance.theirs'), summary.negativeBalanceTotalsByCurrency, 'in'],
    [t('mobileProcurement.report.shortages'), summary.shortageTotalsByCurrency, 'plain'],
  ];
  return (
    <Band divided title={t('mobileProcurement.report.currencyTitle')} caption={hint}>
      {currencies.map((currency) => (
        <div key={currency} className="flex gap-4 px-4 py-3">
          <h3 className="w-10 font-semibold">{currency}</h3>
          <Facts className="min-w-0 flex-1 grid-cols-[repeat(auto-fit,minmax(7.5rem,1fr))]! gap-y-2">
            {figures.map(([label, totals, tone]) => (
              <Fact key={label} label={label}>
                <Money tone={tone}>{formatScaledDecimal(totals[currency], locale)}</Money>
              </Fact>
            ))}
          </Facts>
        </div>
      ))}
    </Band>
  );
}

interface EmptyReportProps extends Pick<ProcurementReportViewProps, 'onChangeFilters' | 'onCreatePurchase'> {
  isFiltered: boolean;
}

function EmptyReport({ isFiltered, onChangeFilters, onCreatePurchase }: EmptyReportProps) {
  const t = useText(translateReportText);
  const icon = <ChartNoAxesColumn className="size-7" />;
  return (
    <Band>
      {isFiltered ? (
        <EmptyState
          icon={icon}
          title={t('mobileProcurement.report.emptyFiltered')}
          action={
            <Button look="secondary" onClick={onChangeFilters}>
              {t('mobileProcurement.report.changeFilters')}
            </Button>
          }
        >
          {t('mobileProcurement.report.emptyFilteredHint')}
        </EmptyState>
      ) : (
        <EmptyState
          icon={icon}
          title={t('mobileProcurement.report.empty')}
          action={
            <Button look="secondary" onClick={onCreatePurchase}>
              {t('mobileProcurement.report.createPurchase')}
            </Button>
          }
        >
          {t('mobileProcurement.report.emptyHint')}
        </EmptyState>
      )}
    </Band>
  );
}
