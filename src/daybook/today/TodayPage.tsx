// The day's figures, and the records that make them up.
import { useRef, useState } from 'react';
import { Navigate, useNavigate } from 'react-router';
import { openCorrectionDraft } from '../../accounting/voids/corrections';
import { useSaleVoid } from '../../accounting/voids/use-sale-void';
import { VoidSaleSheet } from '../../accounting/voids/VoidSaleSheet';
import { formatCount } from '../../domain/format/numbers';
import { useCurrentCapabilities } from '../../session/use-current-capabilities';
import { Alert } from '../../ui/Alert';
import { Band } from '../../ui/Band';
import { focusWithoutScroll } from '../../ui/focus';
import { triggerErrorHaptic } from '../../ui/haptics';
import { useLocale } from '../../ui/LocaleProvider';
import { PageFrame } from '../../ui/PageFrame';
import { useToast } from '../../ui/toasts';
import { useSingleRun } from '../../ui/use-single-run';
import { useText } from '../../ui/use-text';
import { ExpenseDeleteSheet } from '../expenses/ExpenseDeleteSheet';
import {
  TodayExpenses,
  TodayReturns,
  TodaySales,
  TodaySettlements,
  TodaySoldItems,
  TodayVoidedSales,
} from './TodayLists';
import { TodayLoadingState } from './TodayLoadingState';
import { TodaySummary } from './TodaySummary';
import { saleUnitForms, translateTodayText } from './today-texts';
import type { TodaySaleRow, TodayViewModel } from './today-view-model-types';
import { useTodayViewModel } from './use-today-view-model';

/**
 * Both hooks run before the check because React needs the same hooks in the same order on every
 * render. The redirect replaces the history entry, so Back doesn't return to a page that would
 * redirect again.
 */
export function TodayPage() {
  const { canViewToday, defaultRoute } = useCurrentCapabilities();
  const day = useTodayViewModel();
  if (!canViewToday) return <Navigate replace to={defaultRoute} />;
  return (
    <PageFrame data={day} loading={<TodayLoadingState />}>
      {(loaded) => <TodayView day={loaded} />}
    </PageFrame>
  );
}

/**
 * Gets a day that is already loaded. State here holds ids, not rows, so what a sheet shows is
 * looked up again in the current day at each render.
 */
function TodayView({ day }: { day: TodayViewModel }) {
  const { locale } = useLocale();
  const t = useText(translateTodayText);
  const navigate = useNavigate();
  const { canDeleteExpenses } = useCurrentCapabilities();
  const summaryRef = useRef<HTMLElement>(null);
  // One void flow serves all three lists, so the id is searched for in each of them. It may be in
  // none, for instance once a new day has begun.
  const saleVoid = useSaleVoid(
    (saleId) => [...day.sales, ...day.returns, ...day.voidedSales].find(({ id }) => id === saleId),
    (sale, isShared) => {
      // Without a row the wording falls back to that of a sale. A shared void of a return, for
      // example, takes its success text from today.feedback.void.return.shared.
      const kind = sale?.isReturn ? 'return' : 'sale';
      return {
        failure: t(`today.feedback.void.${kind}.error`),
        success: t(`today.feedback.void.${kind}.${isShared ? 'shared' : 'local'}`),
      };
    },
  );
  const correction = useCorrection();
  const [doomedExpenseId, setDoomedExpenseId] = useState<string | null>(null);
  // Undefined when there are no owner figures, or once the expense has left the rows; the sheet
  // then isn't rendered, even if the id is still set.
  const doomedExpense = day.owner?.expenseRows.find(({ id }) => id === doomedExpenseId);
  const duplicates = day.possibleAnonymousDuplicateSalesCount;
  // Sales, returns and voided sales get the same pair of handlers. Whether a card offers them is
  // decided by the row's own canVoid and canCorrect.
  const actions = { onVoid: ({ id }: TodaySaleRow) => saleVoid.ask(id), onCorrect: correction.open };

  return (
    <>
      {correction.draftId && <Navigate to={`/sales/new?draft=${encodeURIComponent(correction.draftId)}`} />}
      <TodaySummary day={day} summaryRef={summaryRef} />
      {duplicates > 0 && (
        <Band padded>
          <Alert tone="warning">
            {t('today.duplicate.warning', { count: formatCount(duplicates, locale, saleUnitForms) })}
          </Alert>
        </Band>
      )}
      <div className="lg:grid lg:grid-cols-[3fr_2fr] lg:items-start lg:gap-x-2">
        <TodaySales sales={day.sales} onStartSale={() => navigate('/sales/new')} {...actions} />
        <div>
          {day.owner && <TodaySettlements {...day.owner} />}
          {day.owner && (
            <TodayExpenses {...day.owner} onDelete={canDeleteExpenses ? setDoomedExpenseId : undefined} />
          )}
          <TodayReturns sales={day.returns} {...actions} />
        </div>
      </div>
      <TodayVoidedSales sales={day.voidedSales} {...actions} />
      <TodaySoldItems day={day} />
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
          onClose={() => setDoomedExpenseId(null)}
          onDeleteSuccess={() => summaryRef.current && focusWithoutScroll(summaryRef.current)}
        />
      )}
    </>
  );
}

/** The sale goes back into a cart, as it was. Whoever has left the page meanwhile is not led there. */
function useCorrection() {
  // The draft's id is put into state and the page renders a Navigate from it, where calling
  // navigate after the await would work from anywhere. Once the page is unmounted, setting the
  // state renders nothing, so no one is moved.
  const t = useText(translateTodayText);
  const toast = useToast();
  const [draftId, setDraftId] = useState<string | null>(null);
  const opening = useSingleRun();
  async function open(saleId: string) {
    try {
      setDraftId(await openCorrectionDraft(saleId));
    } catch {
      // Not awaited, so the message doesn't have to wait for the vibration. The draft id stays as
      // it was, and so the user stays on the page.
      void triggerErrorHaptic();
      toast.error(t('today.feedback.correction.openError'));
    }
  }
  // The runner belongs to the page, not to a card, so taps on different cards go through the same
  // one.
  return { draftId, open: ({ id }: TodaySaleRow) => void opening.run(() => open(id)) };
}
