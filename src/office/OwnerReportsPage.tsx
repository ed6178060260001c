// What the owner has chosen to see, and the two changes that can be made from the records.
import { useMemo, useState } from 'react';
import { useSearchParams } from 'react-router';
import { periodRangeForPreset, type ReportRange } from '../accounting/report/report-periods';
import { useSaleVoid } from '../accounting/voids/use-sale-void';
import { VoidSaleSheet } from '../accounting/voids/VoidSaleSheet';
import { translateVoidText } from '../accounting/voids/void-texts';
import { ExpenseDeleteSheet } from '../daybook/expenses/ExpenseDeleteSheet';
import type { DayKey } from '../domain/format/days';
import { useSyncContext } from '../session/SyncProvider';
import { requestOnboardingRestart } from '../session/shell-requests';
import { useCurrentCapabilities } from '../session/use-current-capabilities';
import { Button } from '../ui/Button';
import { triggerLightHaptic } from '../ui/haptics';
import { SlidersIcon } from '../ui/icons';
import { PageContainer, PageEnter } from '../ui/PageContainer';
import { useToast } from '../ui/toasts';
import { useLiveTodayDayKey } from '../ui/use-live-today-day-key';
import { useText } from '../ui/use-text';
import { useOwnerReport } from './reports/loading/use-owner-report';
import { useReportStores } from './reports/loading/use-report-stores';
import type { RememberedDays } from './reports/period/period-sheet-form';
import {
  monthRangeOfDayKey,
  type QuickPeriod,
  quickPeriodRange,
  type ReportPeriodRequest,
  rangeOnDay,
  requestedRange,
} from './reports/period/quick-periods';
import { ReportsWorkspace } from './reports/ReportsWorkspace';
import { defaultReportStoreScope } from './reports/scope/report-scope';
import type { RestoreFocus } from './reports/tabs/ExpensesSection';
import { translateReportsText } from './reports/texts/reports-texts';
import { SettingsPanel } from './settings/SettingsPanel';
import { translateSettingsText } from './settings/settings-texts';

const settingsViewParam = 'view';

export function OwnerReportsPage() {
  const settingsText = useText(translateSettingsText);
  const voidText = useText(translateVoidText);
  const { currentStoreContext } = useSyncContext();
  const { canDeleteExpenses } = useCurrentCapabilities();
  const [searchParams, setSearchParams] = useSearchParams();
  const todayDayKey = useLiveTodayDayKey();
  const period = useReportPeriod(todayDayKey);
  const [storeScope, setStoreScope] = useState(defaultReportStoreScope);
  const stores = useReportStores();
  const reportState = useOwnerReport(period.range, storeScope, stores);
  const saleVoid = useSaleVoid(
    (saleId) => reportState.sales.getRows?.().find(({ id }) => id === saleId),
    (sale, isShared) => ({
      failure: voidText('sales.voidSheet.error.generic'),
      success: voidText(
        `sales.voidSheet.success.${sale?.isReturn ? 'return' : 'sale'}.${isShared ? 'shared' : 'local'}`,
      ),
    }),
  );
  const expenseDeletion = useExpenseDeletion();
  const doomedExpense = reportState.report?.expenseRows.find(({ id }) => id === expenseDeletion.expenseId);

  if (searchParams.get(settingsViewParam) === 'settings') {
    // In its place, or the phone's back button would open the settings again.
    return <SettingsPanel isOwner onBack={() => setSearchParams({}, { replace: true })} />;
  }
  return (
    <PageEnter>
      <PageContainer>
        <ReportsWorkspace
          {...reportState}
          activeRange={period.range}
          todayDayKey={todayDayKey}
          rememberedDays={period.rememberedDays}
          storeScope={storeScope}
          stores={stores ?? []}
          currentStoreId={currentStoreContext?.storeId ?? null}
          headerAction={
            <Button
              look="secondary"
              compact
              icon={<SlidersIcon className="size-5" />}
              onClick={() => setSearchParams({ [settingsViewParam]: 'settings' })}
            >
              {settingsText('mobileSettings.owner.openSettings')}
            </Button>
          }
          onQuickPeriodChange={period.chooseQuickly}
          onApplyPeriod={period.apply}
          onApplyStoreScope={setStoreScope}
          onRequestVoidSale={saleVoid.ask}
          onRequestDeleteExpense={canDeleteExpenses ? expenseDeletion.ask : undefined}
        />
        <div className="px-4 pb-4 text-center">
          <Button look="text" className="text-ink-muted!" onClick={requestOnboardingRestart}>
            {settingsText('mobileSettings.owner.restartOnboarding')}
          </Button>
        </div>
        {saleVoid.sale && saleVoid.sheet && (
          <VoidSaleSheet
            {...saleVoid.sheet}
            customerLabel={saleVoid.sale.customerName}
            saleDateLabel={`${saleVoid.sale.dayLabel} | ${saleVoid.sale.timeLabel}`}
          />
        )}
        {doomedExpense && (
          <ExpenseDeleteSheet
            expense={doomedExpense}
            onClose={expenseDeletion.close}
            onDeleteSuccess={expenseDeletion.confirmDone}
          />
        )}
      </PageContainer>
    </PageEnter>
  );
}

/** The period in use, and the days that were chosen last, which the sheet offers again. */
function useReportPeriod(todayDayKey: DayKey) {
  const [chosenRange, setRange] = useState(() => periodRangeForPreset('today', todayDayKey));
  const range = useMemo(() => rangeOnDay(chosenRange, todayDayKey), [chosenRange, todayDayKey]);
  const [rememberedDays, setRememberedDays] = useState<RememberedDays>(() => {
    const { startDayKey: start, endDayKey: end } = monthRangeOfDayKey(todayDayKey);
    return { day: todayDayKey, start, end };
  });

  function show(next: ReportRange) {
    setRange(next);
    const { preset, startDayKey: start, endDayKey: end } = next;
    if (preset !== 'custom') return;
    setRememberedDays((days) => (start === end ? { ...days, day: start } : { ...days, start, end }));
  }

  return {
    range,
    rememberedDays,
    chooseQuickly: (quickPeriod: QuickPeriod) => {
      show(quickPeriodRange(quickPeriod, todayDayKey));
      void triggerLightHaptic();
    },
    apply: (request: ReportPeriodRequest) => show(requestedRange(request, todayDayKey)),
  };
}

function useExpenseDeletion() {
  const t = useText(translateReportsText);
  const toast = useToast();
  const [target, setTarget] = useState<{ expenseId: string; restoreFocus: RestoreFocus } | null>(null);
  return {
    expenseId: target?.expenseId,
    ask: (expenseId: string, restoreFocus: RestoreFocus) => setTarget({ expenseId, restoreFocus }),
    close: () => setTarget(null),
    confirmDone: () => {
      target?.restoreFocus();
      toast.success(t('mobileReports.expenses.delete.success'));
    },
  };
}
