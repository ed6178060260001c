// Moving between the open drafts: none is left with something unsaved, none is closed by accident.
import { useRef, useState } from 'react';
import { removeSaleDraft } from '../../accounting/drafts/draft-store';
import type { FinalizePreparation } from '../screen/use-finalize-preparation';
import type { PageMessages } from '../screen/use-page-messages';
import { useSalesText } from '../screen/use-sales-text';
import type { SalePageData } from '../view-model/use-sale-page-data';
import type { DraftTabFocus } from './DraftTabs';
import type { DraftNote } from './use-draft-note';
import type { DraftSelection } from './use-draft-selection';
import { latestDraftIdExcept, type SaleDrafts } from './use-sale-drafts';

export interface DraftTabsState {
  focusTarget: DraftTabFocus | null;
  isRemoving: boolean;
  /** The draft that waits for the answer to «close it?». */
  removalTarget: string | null;
  forgetFocusTarget: () => void;
  switchToDraft: (draftId: string) => Promise<void>;
  startNewDraft: () => Promise<void>;
  askDraftRemoval: (draftId: string) => void;
  requestDraftRemoval: (draftId: string) => void;
  cancelDraftRemoval: () => void;
  confirmDraftRemoval: () => void;
}

export function useDraftTabs({
  data: { latestDraftId, viewModel },
  selection,
  drafts,
  note,
  preparation,
  messages,
  isRestoringLine,
  onDraftLeft,
}: {
  data: SalePageData;
  selection: DraftSelection;
  drafts: SaleDrafts;
  note: DraftNote;
  preparation: FinalizePreparation;
  messages: PageMessages;
  isRestoringLine: boolean;
  /** Puts away what belonged to the draft that was on screen. */
  onDraftLeft: () => void;
}): DraftTabsState {
  const t = useSalesText();
  const [focusTarget, setFocusTarget] = useState<DraftTabFocus | null>(null);
  const [isRemoving, setRemoving] = useState(false);
  const [removalTarget, setRemovalTarget] = useState<string | null>(null);
  const isRemovingRef = useRef(false);
  const isOpeningRef = useRef(false);
  const shownDraftId = viewModel.draft?.id ?? null;
  const { currentDraftId, select, requestedDraftId } = selection;
  const focusTab = (draftId: string) => setFocusTarget({ kind: 'draft', draftId });

  /** Answers whether the seller may leave the draft that he is on. */
  async function storeNoteBeforeLeaving(): Promise<boolean> {
    const draftId = currentDraftId.current;
    preparation.end();
    messages.clearPageFeedback();
    const isStored = await note.flushNoteAutosave();
    if (currentDraftId.current !== draftId) return false;
    if (!isStored) note.openEditor();
    return isStored;
  }

  async function openNewDraft() {
    if (!(await storeNoteBeforeLeaving())) return;
    if (currentDraftId.current === null && latestDraftId === null && shownDraftId === null) {
      return focusTab(await drafts.resolveActiveDraftId());
    }
    const draftId = await drafts.createDraftAndSelect(viewModel.saleType);
    onDraftLeft();
    focusTab(draftId);
  }

  async function removeDraftTab(draftId: string) {
    if (isRestoringLine || isRemovingRef.current) return;
    isRemovingRef.current = true;
    setRemoving(true);
    preparation.end();
    messages.clearPageFeedback();
    const isShown = draftId === (shownDraftId ?? requestedDraftId);
    const next = isShown ? latestDraftIdExcept(viewModel.activeDrafts, draftId) : shownDraftId;
    try {
      await removeSaleDraft(draftId);
      if (isShown) select(next);
      onDraftLeft();
      if (next === null) setFocusTarget({ kind: 'create' });
      else focusTab(next);
    } catch {
      messages.show({ hasDraftRemovalFailed: true });
    } finally {
      isRemovingRef.current = false;
      setRemoving(false);
    }
  }

  return {
    focusTarget,
    isRemoving,
    removalTarget,
    forgetFocusTarget: () => setFocusTarget(null),

    async switchToDraft(draftId) {
      if (isRestoringLine || draftId === requestedDraftId) return;
      try {
        if (!(await storeNoteBeforeLeaving())) return;
        select(draftId);
        focusTab(draftId);
        onDraftLeft();
      } catch (error) {
        messages.showError(error, t('sales.new.error.draftSwitch'));
      }
    },

    async startNewDraft() {
      if (isRestoringLine || isOpeningRef.current) return;
      isOpeningRef.current = true;
      try {
        await openNewDraft();
      } catch (error) {
        messages.showError(error, t('sales.new.error.draftOpen'));
      } finally {
        isOpeningRef.current = false;
      }
    },

    askDraftRemoval: setRemovalTarget,
    requestDraftRemoval(draftId) {
      if (isRestoringLine) return;
      preparation.end();
      const tab = viewModel.activeDrafts.find(({ id }) => id === draftId);
      if (tab && tab.itemCount > 0) setRemovalTarget(draftId);
      else void removeDraftTab(draftId);
    },
    cancelDraftRemoval: () => setRemovalTarget(null),
    confirmDraftRemoval() {
      setRemovalTarget(null);
      if (removalTarget !== null) void removeDraftTab(removalTarget);
    },
  };
}
