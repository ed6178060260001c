// From the tap on the finalize button to the checkout, which opens over a draft that is stored as it is shown.

import { type RefObject, useEffect, useEffectEvent } from 'react';
import { findSaleDraft } from '../../accounting/drafts/draft-store';
import { useLatest } from '../../ui/use-latest';
import type { DraftNote } from '../drafts/use-draft-note';
import type { DraftSelection } from '../drafts/use-draft-selection';
import type { LineQuantities } from '../lines/use-line-quantities';
import type { LineSettings } from '../lines/use-line-settings';
import type { FinalizePreparation, PiecesByLine } from '../screen/use-finalize-preparation';
import type { PageMessages } from '../screen/use-page-messages';
import type { SaleViewModel } from '../view-model/view-model-types';
import { finalizeOpenDecision, lineQuantitiesOf, sameLineQuantities } from './finalize-open-decision';

export function useFinalizeRequest({
  viewModel,
  preparation,
  selection: { currentDraftId },
  note,
  quantities,
  whenDetailsStored,
  whenPricesStored,
  messages,
  quantityRecoveryRef,
  openFinalizeSheet,
}: {
  /** As stored, without the quantities that are still on their way. */
  viewModel: SaleViewModel;
  preparation: FinalizePreparation;
  selection: DraftSelection;
  note: DraftNote;
  quantities: LineQuantities;
  /** Of the kind of sale and the customer. */
  whenDetailsStored: () => Promise<unknown>;
  whenPricesStored: LineSettings['whenPricesStored'];
  messages: PageMessages;
  quantityRecoveryRef: RefObject<HTMLButtonElement | null>;
  openFinalizeSheet: () => void;
}): () => Promise<void> {
  const shownDraftId = viewModel.draft?.id ?? null;
  const shown = lineQuantitiesOf({ ...viewModel, customerId: viewModel.draft?.customerId ?? null });
  const latestShown = useLatest(shown);
  const focusQuantityRecovery = () => requestAnimationFrame(() => quantityRecoveryRef.current?.focus());

  function failVerification(draftId: string, attemptId: number) {
    const isOurs = preparation.end(draftId, attemptId);
    if (isOurs && currentDraftId.current === draftId) messages.show({ hasVerificationFailed: true });
  }

  /** Ends the attempt where the seller has moved on or a quantity of his is not stored. */
  function isObstructed(draftId: string, attemptId: number): boolean {
    const hasLeft = currentDraftId.current !== draftId;
    if (!hasLeft && !quantities.hasFailure(draftId)) return false;
    preparation.end(draftId, attemptId);
    if (!hasLeft) focusQuantityRecovery();
    return true;
  }

  function open(draftId: string, attemptId: number) {
    if (preparation.end(draftId, attemptId)) openFinalizeSheet();
  }

  async function requestFinalize() {
    if (preparation.current !== null || shownDraftId === null) return;
    const draftId = shownDraftId;
    messages.show({ hasSubmissionFailed: false, hasVerificationFailed: false });
    if (quantities.hasFailure(draftId)) {
      focusQuantityRecovery();
      return;
    }
    const attemptId = preparation.begin(draftId);
    const isNoteStored = await note.flushNoteAutosave();
    if (!preparation.isCurrent(draftId, attemptId)) return;
    if (!isNoteStored) {
      preparation.end(draftId, attemptId);
      note.openEditor();
      return;
    }
    if (!(await whenPricesStored())) {
      preparation.end(draftId, attemptId);
      return;
    }
    await whenDetailsStored();
    await quantities.whenIdle(draftId);
    if (!preparation.isCurrent(draftId, attemptId) || isObstructed(draftId, attemptId)) return;

    const stored = await readStoredQuantities(draftId);
    if (!preparation.isCurrent(draftId, attemptId)) return;
    if (stored === null) failVerification(draftId, attemptId);
    else if (sameLineQuantities(stored, latestShown.current)) open(draftId, attemptId);
    else preparation.awaitScreen(stored);
  }

  const compareWithScreen = useEffectEvent(async (isOutdated: () => boolean) => {
    const { current } = preparation;
    if (!current?.expected) return;
    const { draftId, attemptId, expected } = current;
    if (isObstructed(draftId, attemptId) || shownDraftId !== draftId) return;
    const stored = await readStoredQuantities(draftId);
    if (isOutdated() || !preparation.isCurrent(draftId, attemptId)) return;
    if (stored === null) return failVerification(draftId, attemptId);
    const decision = finalizeOpenDecision(expected, shown, stored);
    if (decision.kind === 'advance') preparation.awaitScreen(decision.lineQuantities);
    else if (decision.kind === 'open') open(draftId, attemptId);
  });
  // biome-ignore lint/correctness/useExhaustiveDependencies: whatever changes here may be what was awaited
  useEffect(() => {
    let isOutdated = false;
    void compareWithScreen(() => isOutdated);
    return () => {
      isOutdated = true;
    };
  }, [preparation.current, quantities.failure, shownDraftId, viewModel]);

  return requestFinalize;
}

/** Null when the draft can't be read or is no longer open. */
async function readStoredQuantities(draftId: string): Promise<PiecesByLine | null> {
  const draft = await findSaleDraft(draftId).catch(() => undefined);
  return draft?.status === 'draft' ? lineQuantitiesOf(draft) : null;
}
