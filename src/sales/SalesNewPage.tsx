// Where the business lives: sales and returns, several at a time, from the first product to the checkout.

import { useEffect, useId, useState } from 'react';
import type { StartData } from '../session/start-data';
import { PageContainer, PageEnter } from '../ui/PageContainer';
import { classNames } from '../ui/styles';
import { useToast } from '../ui/toasts';
import { useLatest } from '../ui/use-latest';
import { useText } from '../ui/use-text';
import { CorrectionBanner } from './drafts/CorrectionBanner';
import { type DraftTabItem, DraftTabs } from './drafts/DraftTabs';
import { draftAskedFor } from './drafts/use-draft-selection';
import { LineUndoToast } from './lines/LineUndoToast';
import { SaleFeedbackArea } from './SaleFeedbackArea';
import { SaleRouteErrorBoundary } from './SaleRouteErrorBoundary';
import { SaleScreenHeader } from './SaleScreenHeader';
import { SaleSheets } from './SaleSheets';
import { SaleSummaryBar } from './SaleSummaryBar';
import { SaleWorkbench } from './SaleWorkbench';
import { finalizeFeedbackText } from './screen/finalize-outcome';
import { type SalesText, translateSalesText } from './texts/sales-texts';
import { type SaleScreen, useSaleScreen } from './use-sale-screen';
import { readSalePageAhead } from './view-model/sale-page-at-start';

export const readAhead = (start: StartData) =>
  readSalePageAhead(draftAskedFor(new URLSearchParams(window.location.search)), start);

export function SalesNewPage() {
  return (
    <PageEnter className="flex flex-col">
      <SaleRouteErrorBoundary>
        <SalesNewPageBody />
      </SaleRouteErrorBoundary>
    </PageEnter>
  );
}

function SalesNewPageBody() {
  const screen = useSaleScreen();
  const correctionTitleId = useId();
  const { drafts, isCorrectionDraft, isExpenseOperation, isLocked, tabs, view } = screen;
  return (
    <PageContainer className="flex-1">
      <Feedback screen={screen} />
      <SaleScreenHeader
        showDateButton={!isExpenseOperation}
        dayKeyLabel={view.dayKeyLabel}
        isDayKeyToday={view.isDayKeyToday}
        isCorrectionDraft={isCorrectionDraft}
        dateButtonDisabled={drafts.isBusy || isCorrectionDraft || isLocked}
        onOpenDateSheet={() => screen.setDateSheetOpen(true)}
      />
      {isCorrectionDraft && !screen.isLoading && (
        <CorrectionBanner
          titleId={correctionTitleId}
          isSourceVoided={view.correction?.isSourceVoided ?? false}
          disabled={isLocked || drafts.isBusy}
          onCancel={() => view.draft && tabs.askDraftRemoval(view.draft.id)}
        />
      )}
      <div className={isExpenseOperation ? 'invisible' : undefined}>
        <Drafts screen={screen} />
      </div>
      <SaleWorkbench screen={screen} />
      <BottomDock screen={screen} />
      <SaleSheets screen={screen} />
    </PageContainer>
  );
}

function Feedback({ screen }: { screen: SaleScreen }) {
  const t = useText(translateSalesText);
  const { locale, messages, moneyConfig, quantities } = screen;
  const { outcome } = messages;
  const successMessage = outcome && finalizeFeedbackText({ outcome, locale, moneyConfig });
  useNoticeTakenAlong(successMessage);
  return (
    <SaleFeedbackArea
      successMessage={successMessage}
      errorMessage={pageErrorText(messages, t)}
      onDismissError={() =>
        messages.show({
          pageError: null,
          hasDraftRemovalFailed: false,
          hasVerificationFailed: false,
          ...(messages.customerFailure === 'remove' && { customerFailure: null }),
        })
      }
      quantityErrorItemLabel={quantities.failure?.itemLabel ?? null}
      quantityRecoveryActionRef={screen.quantityRecoveryRef}
      onKeepCurrentQuantity={screen.keepCurrentQuantity}
    />
  );
}

/** Whoever leaves the screen at once still reads that the sale is booked. */
function useNoticeTakenAlong(notice: string | null) {
  const toast = useToast();
  const latestNotice = useLatest(notice);
  useEffect(
    () => () => {
      if (latestNotice.current !== null) toast.success(latestNotice.current, { haptic: false });
    },
    [toast, latestNotice],
  );
}

function pageErrorText(messages: SaleScreen['messages'], t: SalesText): string | null {
  if (messages.hasDraftRemovalFailed) return t('sales.draftRemoval.error');
  if (messages.hasVerificationFailed) return t('sales.new.error.quantityVerificationFailed');
  if (messages.customerFailure === 'remove') return t('sales.customerPicker.error.removeFailed');
  return messages.pageError;
}

function Drafts({ screen }: { screen: SaleScreen }) {
  const t = useText(translateSalesText);
  const { activeDrafts, activeTabDraftId, drafts, isRestoringLine, tabs } = screen;
  const isHeld = drafts.isBusy || tabs.isRemoving || isRestoringLine;
  const placeholder: DraftTabItem[] =
    activeTabDraftId === null
      ? []
      : [{ id: activeTabDraftId, title: t('sales.new.operation.sale'), customerName: null, itemCount: 0 }];
  return (
    <DraftTabs
      drafts={activeDrafts.length > 0 ? activeDrafts : placeholder}
      activeDraftId={activeTabDraftId}
      isCreationHeld={tabs.isNewDraftHeld}
      interactionDisabled={isHeld}
      focusTarget={tabs.focusTarget}
      onDraftFocusComplete={tabs.forgetFocusTarget}
      onSelectDraft={tabs.switchToDraft}
      onRemoveDraft={tabs.requestDraftRemoval}
      onCreateDraft={tabs.startNewDraft}
    />
  );
}

/** The total over the navigation, and over it the line that can still be had back. */
function BottomDock({ screen }: { screen: SaleScreen }) {
  const t = useText(translateSalesText);
  const { drafts, isExpenseOperation, removal, restore, setRestore, sheets, view } = screen;
  // The room that an offer took is kept when it goes: the page must not drop under the finger.
  const [hasOffered, setHasOffered] = useState(false);
  if (sheets.pendingUndo && !hasOffered) setHasOffered(true);
  const hasShortage = view.lines.some(({ stockWarningLabel }) => stockWarningLabel !== null);
  const hasSummary = !screen.isLoading && !isExpenseOperation && view.lines.length > 0;
  return (
    <div
      inert={drafts.isBusy}
      className="pointer-events-none sticky bottom-(--nav-height) z-20 mt-auto *:pointer-events-auto"
    >
      {hasOffered && (
        <div
          className={classNames(
            'box-content min-h-[calc(2.75rem+16px)] px-3',
            hasShortage ? 'pb-[calc(8px+1.125rem)]' : 'pb-2',
            !sheets.pendingUndo && 'invisible',
          )}
        >
          {sheets.pendingUndo && (
            <LineUndoToast
              key={sheets.pendingUndo.line.id}
              line={sheets.pendingUndo.line}
              hasRestoreError={restore.kind === 'error'}
              restoreErrorId={removal.restoreErrorId}
              isRestoring={restore.kind === 'restoring'}
              undoButtonRef={removal.undoButtonRef}
              onFocusWithinChange={(hasFocus) => setRestore((current) => ({ ...current, hasFocus }))}
              onUndo={removal.undoLineRemoval}
            />
          )}
        </div>
      )}
      {hasSummary && (
        <SaleSummaryBar
          saleType={view.saleType}
          itemCountLabel={screen.itemCountLabel}
          totalLabel={view.totalLabel}
          isCorrectionDraft={screen.isCorrectionDraft}
          isPreparingFinalize={screen.isPreparingFinalize}
          isRestoringRemovedLine={screen.isRestoringLine}
          hasBlockingPriceEdits={screen.lineSettings.hasBlockingPriceEdits}
          hasStockShortage={hasShortage}
          finalizePreparationMessage={t(
            screen.note.isSaving ? 'sales.new.note.action.saving' : 'sales.new.feedback.quantitySaving',
          )}
          onOpenFinalize={screen.requestFinalize}
        />
      )}
    </div>
  );
}
