// Moving between the open drafts: none is left with something unsaved, none is closed by accident.

import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { removeSaleDraft } from '../../accounting/drafts/draft-store';
import { useSingleRun } from '../../ui/use-single-run';
import { useText } from '../../ui/use-text';
import type { FinalizePreparation } from '../screen/use-finalize-preparation';
import type { PageMessages } from '../screen/use-page-messages';
import { translateSalesText } from '../texts/sales-texts';
import type { SalePageData } from '../view-model/use-sale-page-data';
import type { DraftTabFocus } from './DraftTabs';
import { forgetDraft } from './draft-memory';
import type { DraftNote } from './use-draft-note';
import type { DraftSelection } from './use-draft-selection';
import { latestDraftIdExcept, type SaleDrafts } from './use-sale-drafts';

/** Who taps «+» again and again in a hurry wants one new draft. */
const hurryMs = 400;

export interface DraftTabsState {
  focusTarget: DraftTabFocus | null;
  isRemoving: boolean;
  /** The draft that waits for the answer to «close it?». */
  removalTarget: string | null;
  forgetFocusTarget: () => void;
  switchToDraft: (draftId: string) => Promise<void>;
  /** Also before the drafts are loaded: what is tapped next must not go to the customer before. */
  startNewDraft: () => void;
  /** A new draft has to wait for a moment. */
  isNewDraftHeld: boolean;
  /** «+» was tapped, and its draft is not there yet. */
  isNewDraftComing: boolean;
  askDraftRemoval: (draftId: string) => void;
  requestDraftRemoval: (draftId: string) => void;
  cancelDraftRemoval: () => void;
  confirmDraftRemoval: () => void;
}

export function useDraftTabs({
  data: { isReady, latestDraftId, viewModel },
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
  const t = useText(translateSalesText);
  const [focusTarget, setFocusTarget] = useState<DraftTabFocus | null>(null);
  const [removalTarget, setRemovalTarget] = useState<string | null>(null);
  const removing = useSingleRun();
  const opening = useSingleRun();
  const lastWishRef = useRef(Number.NEGATIVE_INFINITY);
  const [isNewDraftWanted, setNewDraftWanted] = useState(false);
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
    try {
      if (!(await storeNoteBeforeLeaving())) return;
      if (currentDraftId.current === null && latestDraftId === null && shownDraftId === null) {
        return focusTab(await drafts.resolveActiveDraftId());
      }
      const draftId = await drafts.createDraftAndSelect(viewModel.saleType);
      onDraftLeft();
      focusTab(draftId);
    } catch (error) {
      messages.showError(error, t('sales.new.error.draftOpen'));
    } finally {
      lastWishRef.current = performance.now();
    }
  }
  const isNewDraftHeld =
    !isReady || !drafts.isSelectionSettled || drafts.isBusy || removing.isRunning || isRestoringLine;
  const openWantedDraft = useEffectEvent(() => {
    setNewDraftWanted(false);
    void opening.run(openNewDraft);
  });
  useEffect(() => {
    if (isNewDraftWanted && !isNewDraftHeld) openWantedDraft();
  }, [isNewDraftWanted, isNewDraftHeld]);

  async function removeDraft(draftId: string) {
    preparation.end();
    messages.clearPageFeedback();
    const isShown = draftId === (shownDraftId ?? requestedDraftId);
    const next = isShown ? latestDraftIdExcept(viewModel.activeDrafts, draftId) : shownDraftId;
    // What is opened from now on belongs to the draft that stays.
    if (!isShown) onDraftLeft();
    try {
      await removeSaleDraft(draftId);
      forgetDraft(draftId);
      if (isShown) {
        select(next);
        onDraftLeft();
      }
      if (next === null) setFocusTarget({ kind: 'create' });
      else focusTab(next);
    } catch {
      messages.show({ hasDraftRemovalFailed: true });
    }
  }
  function removeDraftTab(draftId: string) {
    if (!isRestoringLine) void removing.run(() => removeDraft(draftId));
  }

  return {
    focusTarget,
    isRemoving: removing.isRunning,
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

    isNewDraftHeld,
    isNewDraftComing: isNewDraftWanted || opening.isRunning,
    startNewDraft() {
      const isHurried = performance.now() - lastWishRef.current < hurryMs;
      lastWishRef.current = performance.now();
      if (!opening.isRunningNow() && !isHurried) setNewDraftWanted(true);
    },

    askDraftRemoval: setRemovalTarget,
    requestDraftRemoval(draftId) {
      if (isRestoringLine) return;
      preparation.end();
      const tab = viewModel.activeDrafts.find(({ id }) => id === draftId);
      if (tab && tab.itemCount > 0) setRemovalTarget(draftId);
      else removeDraftTab(draftId);
    },
    cancelDraftRemoval: () => setRemovalTarget(null),
    confirmDraftRemoval() {
      setRemovalTarget(null);
      if (removalTarget !== null) removeDraftTab(removalTarget);
    },
  };
}
