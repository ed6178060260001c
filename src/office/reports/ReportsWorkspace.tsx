// The reports: which period and which stores, and then either the figures or the records behind them.
import { type ReactNode, useRef, useState } from 'react';
import type { ReportRange } from '../../accounting/report/report-periods';
import type { DayKey } from '../../domain/format/days';
import { Band } from '../../ui/Band';
import { Choice } from '../../ui/Choice';
import { useLocale } from '../../ui/LocaleProvider';
import { PageHeader } from '../../ui/PageHeader';
import { useText } from '../../ui/use-text';
import { translateSettingsText } from '../settings/settings-texts';
import type { OwnerReportState } from './loading/use-owner-report';
import { reportContextLabel } from './period/period-labels';
import type { RememberedDays } from './period/period-sheet-form';
import type { QuickPeriod, ReportPeriodRequest } from './period/quick-periods';
import { ReportPeriodChips } from './period/ReportPeriodChips';
import { ReportDetails, type ReportDetailsProps } from './ReportDetails';
import { ReportLoadErrorCard, ReportLoadingState } from './ReportLoadingState';
import { describeReportScope } from './scope/describe-report-scope';
import { ReportScopeChip } from './scope/ReportScopeChip';
import type { ReportStoreOption, ReportStoreScope } from './scope/report-scope';
import type { ReportDetailTabKey } from './summary/detail-tabs';
import { ReportMetricsSection } from './summary/ReportMetricsSection';
import { translateReportsText } from './texts/reports-texts';

type ReportWorkspaceMode = 'metrics' | 'operations';

export interface ReportsWorkspaceProps
  extends OwnerReportState,
    Pick<ReportDetailsProps, 'onRequestVoidSale' | 'onRequestDeleteExpense'> {
  activeRange: ReportRange;
  todayDayKey: DayKey;
  rememberedDays: RememberedDays;
  storeScope: ReportStoreScope;
  stores: readonly ReportStoreOption[];
  currentStoreId: string | null;
  headerAction: ReactNode;
  onQuickPeriodChange: (period: QuickPeriod) => void;
  onApplyPeriod: (request: ReportPeriodRequest) => void;
  onApplyStoreScope: (scope: ReportStoreScope) => void;
}

export function ReportsWorkspace(props: ReportsWorkspaceProps) {
  const { report, activeRange, todayDayKey, storeScope, stores, currentStoreId } = props;
  const { locale } = useLocale();
  const t = useText(translateReportsText);
  const settingsText = useText(translateSettingsText);
  const modeSwitchRef = useRef<HTMLDivElement>(null);
  const [mode, setMode] = useState<ReportWorkspaceMode>('metrics');
  const [tab, setTab] = useState<ReportDetailTabKey>('sales');
  const contextLabel = reportContextLabel(activeRange, todayDayKey, locale);
  const scopeLabel = describeReportScope({ scope: storeScope, stores, currentStoreId, locale }).label;
  const isOfWholeBusiness = storeScope.mode === 'all' || stores.length < 2;

  function show(nextMode: ReportWorkspaceMode) {
    setMode(nextMode);
    requestAnimationFrame(() => {
      const isCalm = window.matchMedia('(prefers-reduced-motion: reduce)').matches;
      modeSwitchRef.current?.scrollIntoView({ behavior: isCalm ? 'instant' : 'smooth', block: 'start' });
    });
  }

  return (
    <>
      <Band data-tour="mobile-owner-settings">
        <p className="px-4 pt-3 text-small text-ink-muted">{settingsText('mobileSettings.owner.kicker')}</p>
        <PageHeader
          className="pt-0!"
          title={settingsText('mobileSettings.reports.title')}
          status={<span aria-live="polite">{contextLabel}</span>}
          action={props.headerAction}
        />
        {stores.length > 1 && (
          <div className="px-4 pt-1">
            <ReportScopeChip
              scope={storeScope}
              stores={stores}
              currentStoreId={currentStoreId}
              onApply={props.onApplyStoreScope}
            />
          </div>
        )}
        <ReportPeriodChips
          range={activeRange}
          todayDayKey={todayDayKey}
          rememberedDays={props.rememberedDays}
          onQuickPeriodChange={props.onQuickPeriodChange}
          onApplyPeriod={props.onApplyPeriod}
        />
        <div ref={modeSwitchRef} className="px-4 pb-3">
          <Choice
            label={t('mobileReports.workspace.modeLabel')}
            options={[
              { value: 'metrics', label: t('mobileReports.workspace.metrics') },
              { value: 'operations', label: t('mobileReports.workspace.operations') },
            ]}
            value={mode}
            onChange={show}
          />
        </div>
      </Band>
      {report === null && !props.hasFailed && (
        <ReportLoadingState rangeLabel={contextLabel} progress={props.loadProgress} />
      )}
      {props.hasFailed && <ReportLoadErrorCard onRetry={props.retry} />}
      {report && mode === 'metrics' && (
        <>
          {!hasActivity(props) && <EmptyPeriodNotice />}
          <ReportMetricsSection
            report={report}
            comparison={props.comparison}
            isComparisonPending={props.isComparisonPending}
            stock={props.stock}
            scopeLabel={isOfWholeBusiness ? null : scopeLabel}
            todayDayKey={todayDayKey}
            onOpenDetail={(nextTab) => {
              setTab(nextTab);
              show('operations');
            }}
          />
        </>
      )}
      {report && mode === 'operations' && (
        <ReportDetails
          {...props}
          report={report}
          isOfWholeBusiness={isOfWholeBusiness}
          tab={tab}
          onTabChange={setTab}
        />
      )}
    </>
  );
}

/** As long as the movements are not counted, nobody can say that there was nothing. */
function hasActivity({ report, movements }: Pick<OwnerReportState, 'report' | 'movements'>): boolean {
  if (report === null || movements === null) return true;
  return (
    report.salesRowCount > 0 ||
    report.voidedSalesCount > 0 ||
    report.settlementCustomerRows.length > 0 ||
    report.expenseRows.length > 0 ||
    report.outstandingCreatedTotal > 0 ||
    report.collectedTotal !== 0 ||
    movements.movementRecordCount > 0
  );
}

function EmptyPeriodNotice() {
  const t = useText(translateReportsText);
  return (
    <Band padded role="status">
      <p className="text-heading">{t('mobileReports.state.emptyTitle')}</p>
      <p className="text-small text-ink-muted">{t('mobileReports.state.emptyDetail')}</p>
    </Band>
  );
}
