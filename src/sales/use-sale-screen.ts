// The sale screen put together: each concern has a file of its own, here they meet.
import { useRef, useState } from 'react';
import { expenseFormName } from '../daybook/expenses/use-expense-entry';
import { sumSafeIntegers } from '../domain/format/integers';
import { formatCount } from '../domain/format/numbers';
import { isCorrectionDraft } from '../domain/records/sale-drafts';
import type { SaleType } from '../domain/records/sales';
import { pieceUnitForms } from '../domain/text/unit-forms';
import { isRemoteSyncEnabled } from '../platform/run-mode';
import { useCurrentCapabilities } from '../session/use-current-capabilities';
import { useLocale } from '../ui/LocaleProvider';
import { useAskedForm } from '../ui/use-asked-form';
import { useLiveTodayDayKey } from '../ui/use-live-today-day-key';
import { useFinalize } from './checkout/use-finalize';
import { useFinalizeRequest } from './checkout/use-finalize-request';
import type { SaleOperation } from './drafts/OperationSwitch';
import { useDraftDetails } from './drafts/use-draft-details';
import { useDraftNote } from './drafts/use-draft-note';
import { useDraftSelection } from './drafts/use-draft-selection';
import { useDraftTabs } from './drafts/use-draft-tabs';
import { useHeldView } from './drafts/use-held-view';
import { useNoteLeaveGuard } from './drafts/use-note-leave-guard';
import { useSaleDrafts } from './drafts/use-sale-drafts';
import { useLineAdding } from './lines/use-line-adding';
import { useLineFocus } from './lines/use-line-focus';
import { useLineQuantities } from './lines/use-line-quantities';
import { idleUndoRestore, useLineRemoval } from './lines/use-line-removal';
import { useLineSettings } from './lines/use-line-settings';
import { useDraftCustomer } from './pickers/use-draft-customer';
import { useFinalizePreparation } from './screen/use-finalize-preparation';
import { usePageMessages } from './screen/use-page-messages';
import { useSalePageSheetState } from './screen/use-sale-page-sheet-state';
import { useSalePageData } from './view-model/use-sale-page-data';
import { useSaleSettings } from './view-model/use-sale-settings';

export type SaleScreen = ReturnType<typeof useSaleScreen>;

export function useSaleScreen() {
  const { locale } = useLocale();
  const capabilities = useCurrentCapabilities();
  const { canManageProducts, isSeller } = capabilities;
  const { moneyConfig, usesDirectPriceInput } = useSaleSettings();
  const today = useLiveTodayDayKey();
  const messages = usePageMessages();
  const [isExpenseOperation, setExpenseOperation] = useState(false);
  const [isDateSheetOpen, setDateSheetOpen] = useState(false);
  const [restore, setRestore] = useState(idleUndoRestore);
  const sheets = useSalePageSheetState(restore.kind !== 'idle' || restore.hasFocus);
  const quantityRecoveryRef = useRef<HTMLButtonElement>(null);

  const preparation = useFinalizePreparation();
  const selection = useDraftSelection(preparation);
  const data = useSalePageData({
    draftId: selection.requestedDraftId,
    customerQuery: sheets.customerQuery,
    variantQuery: sheets.variantQuery,
    includeCustomerPickerRows: sheets.isCustomerSheetOpen,
    includeVariantPickerRows: sheets.isVariantSheetOpen || sheets.isVoiceSheetOpen,
    deferCostResolutionToServer: isSeller && isRemoteSyncEnabled(),
    locale,
    moneyConfig,
    today,
  });
  const { viewModel } = data;
  const { draft } = viewModel;
  const drafts = useSaleDrafts({ data, selection, messages, onDraftReplaced: putAwayDraft });

  const note = useDraftNote({
    draftId: drafts.isBusy ? null : (draft?.id ?? null),
    storedNote: viewModel.note,
    currentDraftId: selection.currentDraftId,
    isFocusHeld: preparation.current !== null,
  });
  useNoteLeaveGuard(note, selection.currentDraftId);
  const customer = useDraftCustomer({ drafts, messages, sheets });
  const details = useDraftDetails({
    draft,
    storedSaleType: viewModel.saleType,
    today,
    drafts,
    messages,
    closeCustomerPicker: customer.closeCustomerPicker,
    whenCustomerStored: customer.whenCustomerStored,
  });

  const quantities = useLineQuantities({ viewModel, locale, moneyConfig });
  const heldView = useHeldView(quantities.view, drafts.isBusy);
  const view = heldView ?? quantities.view;
  const lineFocus = useLineFocus(view.lines);
  const lineSettings = useLineSettings(messages);
  const adding = useLineAdding({
    viewModel,
    drafts,
    messages,
    sheets,
    lineFocus,
    whenQuantitiesStored: quantities.whenIdle,
    canManageProducts,
  });
  const removal = useLineRemoval({
    viewModel,
    messages,
    sheets,
    lineFocus,
    whenLinesStored: (draftId) =>
      Promise.all([lineSettings.whenPricesStored(), quantities.whenIdle(draftId)]),
    restore,
    setRestore,
  });

  const itemCountLabel = formatCount(
    sumSafeIntegers(
      view.lines.map(({ quantity }) => quantity),
      'Draft sale item count',
    ),
    locale,
    pieceUnitForms,
  );
  const requestFinalize = useFinalizeRequest({
    viewModel,
    preparation,
    selection,
    note,
    quantities,
    whenDetailsStored: () => Promise.all([details.whenSaleTypeStored(), customer.whenCustomerStored()]),
    whenPricesStored: lineSettings.whenPricesStored,
    messages,
    quantityRecoveryRef,
    openFinalizeSheet: sheets.openFinalizeSheet,
  });
  const finalize = useFinalize({
    viewModel,
    itemCountLabel,
    drafts,
    selection,
    note,
    messages,
    sheets,
    canManageProducts,
    onFinalized: putAwayDraft,
  });
  const isRestoringLine = restore.kind === 'restoring';
  const tabs = useDraftTabs({
    data,
    selection,
    drafts,
    note,
    preparation,
    messages,
    isRestoringLine,
    onDraftLeft: putAwayDraft,
  });

  useAskedForm((name) => {
    const isDraft = viewModel.activeDrafts.some(({ id }) => id === name);
    if (!isDraft && name !== expenseFormName) return false;
    setExpenseOperation(!isDraft);
    if (isDraft) void tabs.switchToDraft(name);
    return true;
  });

  /** Closes what was open over one draft, before another one can be taken for it. */
  function putAwayDraft() {
    setDateSheetOpen(false);
    finalize.closeCostFix();
    sheets.closeFinalizeSheet();
    customer.closeCustomerPicker();
    adding.closeVariantPicker();
    sheets.closeVoiceSheet();
    sheets.clearUndo();
    lineFocus.forgetWantedLine();
  }

  const saleTypeOf = (operation: SaleOperation): SaleType => {
    if (operation === 'return') return 'return';
    return viewModel.saleType === 'retail' ? 'retail' : 'wholesale';
  };

  return {
    locale,
    capabilities,
    moneyConfig,
    usesDirectPriceInput,
    today,
    messages,
    data,
    view,
    activeDrafts: quantities.view.activeDrafts,
    /** Nothing can be shown of the draft yet. */
    isLoading: heldView === null,
    sheets,
    restore,
    setRestore,
    drafts,
    tabs,
    details,
    customer,
    note,
    quantities,
    quantityRecoveryRef,
    lineFocus,
    lineSettings,
    adding,
    removal,
    finalize,
    requestFinalize,
    itemCountLabel,
    isPreparingFinalize: preparation.current !== null,
    isRestoringLine,
    /** For a moment nothing may change under what is being done. */
    isLocked: preparation.current !== null || isRestoringLine,
    isCorrectionDraft: view.draft !== null && isCorrectionDraft(view.draft),
    activeTabDraftId: (drafts.isSelectionSettled && draft?.id) || selection.requestedDraftId,
    isDateSheetOpen,
    setDateSheetOpen,
    isExpenseOperation,
    changeOperation(operation: SaleOperation) {
      setExpenseOperation(operation === 'expense');
      if (operation === 'expense') sheets.closeVoiceSheet();
      if (operation !== 'expense') void details.changeSaleType(saleTypeOf(operation));
    },
    keepCurrentQuantity() {
      const { failure } = quantities;
      if (failure === null) return;
      quantities.forgetFailure(failure);
      lineFocus.focusLine(failure.lineId);
    },
    changeLineQuantity(...[line, change]: Parameters<typeof quantities.changeLineQuantity>) {
      if (preparation.current !== null) return;
      messages.clearPageFeedback();
      quantities.changeLineQuantity(line, change);
    },
  };
}
