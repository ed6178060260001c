// The checkout's way into the books, and on to the next customer.
import { finalizeSale } from '../../accounting/finalize/finalize-sale';
import type { FinalizeRequest } from '../../accounting/finalize/prepare-finalize';
import { saveCorrection } from '../../accounting/voids/corrections';
import { isCorrectionDraft } from '../../domain/records/sale-drafts';
import { localizedValidationMessage } from '../../domain/text/validation-texts';
import { isRemoteSyncEnabled } from '../../platform/run-mode';
import { triggerErrorHaptic, triggerSuccessHaptic } from '../../ui/haptics';
import { useLocale } from '../../ui/LocaleProvider';
import { openPrintWindow } from '../../ui/print-window';
import { shortPatienceMs } from '../../ui/use-is-long';
import { useSingleRun } from '../../ui/use-single-run';
import { forgetDraft } from '../drafts/draft-memory';
import type { DraftNote } from '../drafts/use-draft-note';
import type { DraftSelection } from '../drafts/use-draft-selection';
import { latestDraftIdExcept, type SaleDrafts } from '../drafts/use-sale-drafts';
import { buildFinalizeOutcome } from '../screen/finalize-outcome';
import type { PageMessages } from '../screen/use-page-messages';
import type { SalePageSheetState } from '../screen/use-sale-page-sheet-state';
import { translateSalesText } from '../texts/sales-texts';
import type { SaleViewModel } from '../view-model/view-model-types';
import { costFixLineFromError } from './cost-fix-line';
import { buildDraftReceiptHtml } from './draft-receipt';
import type { DraftReceiptLabels, WaitingCheckout } from './finalize-sheet-types';
import { prepareLists } from './prepare-lists';
import { type CostFixState, useCostFix } from './use-cost-fix';

interface FinalizedAmounts {
  outstandingAmount: number;
  customerCreditAmount?: number;
}

export interface Finalize extends CostFixState {
  /** The user may repair a missing unit cost. */
  canFixCost: boolean;
  isSubmitting: boolean;
  /** The same before it shows. */
  isSubmittingNow: () => boolean;
  hasSubmissionError: boolean;
  /** The words of what failed, where it has some. */
  errorMessage: string | null;
  clearSubmissionError: () => void;
  closeFinalizeSheet: () => void;
  submitFinalize: (checkout: WaitingCheckout) => Promise<void>;
  /** Answers whether a print window opened. */
  printDraftReceipt: (labels: DraftReceiptLabels) => boolean;
}

export function useFinalize({
  viewModel,
  itemCountLabel,
  drafts,
  selection,
  note,
  messages,
  sheets,
  canManageProducts,
  onFinalized,
}: {
  viewModel: SaleViewModel;
  itemCountLabel: string;
  drafts: SaleDrafts;
  selection: DraftSelection;
  note: DraftNote;
  messages: PageMessages;
  sheets: SalePageSheetState;
  canManageProducts: boolean;
  /** Puts away what belonged to the finalized draft. */
  onFinalized: () => void;
}): Finalize {
  const { locale } = useLocale();
  const { isRunning: isSubmitting, isRunningNow: isSubmittingNow, run } = useSingleRun(shortPatienceMs);
  const submitFinalize = (checkout: WaitingCheckout) => run(() => submit(checkout));
  const clearSubmissionError = () => messages.show({ hasSubmissionFailed: false });
  const costFix = useCostFix({ submitFinalize, clearSubmissionError });
  const { draft, saleType } = viewModel;

  async function submit(checkout: WaitingCheckout): Promise<void> {
    if (draft === null) return reportFailure();
    messages.clearPageFeedback();
    // The sheet itself says that the note was not saved.
    if (await note.flushNoteAutosave()) await finalize(draft.id, checkout);
    else void triggerErrorHaptic();
  }

  async function finalize(draftId: string, checkout: WaitingCheckout): Promise<void> {
    const { request } = checkout;
    const isCorrection = draft !== null && isCorrectionDraft(draft);
    let outcome: ReturnType<typeof buildFinalizeOutcome>;
    try {
      const save: (request: FinalizeRequest) => Promise<FinalizedAmounts> = isCorrection
        ? saveCorrection
        : finalizeSale;
      const result = await save({ ...request, draftId });
      outcome = buildFinalizeOutcome({
        isCorrection,
        isShared: isRemoteSyncEnabled(),
        saleType,
        returnResolution: request.returnResolution,
        outstandingAmount: result.outstandingAmount,
        customerCreditAmount: result.customerCreditAmount,
      });
    } catch (error) {
      const line = canManageProducts ? costFixLineFromError(error, viewModel.lines, locale) : null;
      return line ? costFix.openCostFix(line, checkout) : reportFailure(error);
    }

    void triggerSuccessHaptic();
    forgetDraft(draftId);
    onFinalized();
    messages.show({ outcome });
    try {
      await drafts.openNextDraft(draftId);
    } catch {
      const next = latestDraftIdExcept(viewModel.activeDrafts, draftId);
      if (next !== null) selection.select(next);
      messages.show({ outcome: { ...outcome, draftRecoveryFailed: true } });
    }
    // What is wrong with them the lists show themselves.
    prepareLists().catch(() => undefined);
  }

  function reportFailure(error?: unknown) {
    void triggerErrorHaptic();
    messages.show({
      hasSubmissionFailed: true,
      submissionRefusal: localizedValidationMessage(error, locale, '') || null,
    });
  }

  return {
    ...costFix,
    canFixCost: canManageProducts,
    isSubmitting,
    isSubmittingNow,
    hasSubmissionError: messages.hasSubmissionFailed,
    errorMessage: note.hasSaveFailed
      ? translateSalesText(locale, 'sales.new.note.error.saveFailed')
      : messages.hasSubmissionFailed
        ? messages.submissionRefusal
        : null,
    clearSubmissionError,
    closeFinalizeSheet() {
      clearSubmissionError();
      sheets.closeFinalizeSheet();
    },
    submitFinalize,
    printDraftReceipt(labels) {
      messages.clearPageFeedback();
      const { selectedCustomer: customer, dayKey, lines } = viewModel;
      const html = buildDraftReceiptHtml({
        ...labels,
        locale,
        saleType,
        dayKey,
        customerLabel:
          customer && (customer.subtitle ? `${customer.name} (${customer.subtitle})` : customer.name),
        note: note.text,
        itemCountLabel,
        lines,
      });
      return openPrintWindow(html, { closeAfterPrint: true });
    },
  };
}
