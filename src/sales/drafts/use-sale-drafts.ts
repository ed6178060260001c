// Which draft is on screen, and that there always is one.

import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { createSaleDraft } from '../../accounting/drafts/draft-store';
import { readManualDayKey } from '../../accounting/drafts/manual-days';
import type { SaleType } from '../../domain/records/sales';
import { useLatest } from '../../ui/use-latest';
import { useText } from '../../ui/use-text';
import type { PageMessages } from '../screen/use-page-messages';
import { translateSalesText } from '../texts/sales-texts';
import type { SalePageData } from '../view-model/use-sale-page-data';
import type { DraftTab } from '../view-model/view-model-types';
import { readDraftMemory } from './draft-memory';
import type { DraftSelection } from './use-draft-selection';

export interface SaleDrafts {
  /** The screen shows the draft that was asked for. */
  isSelectionSettled: boolean;
  /** There is no draft to work on yet. */
  isBusy: boolean;
  /** One creation at a time: a second call joins the first. Answers the id of the draft. */
  createDraftAndSelect: (saleType: SaleType) => Promise<string>;
  /** For the next customer, once this draft is finalized. */
  openNextDraft: (finalizedDraftId: string) => Promise<void>;
  /** The draft that an edit goes to, created where there is none. Fails while another one is loading. */
  resolveActiveDraftId: (saleType?: SaleType) => Promise<string>;
}

export function useSaleDrafts({
  data,
  selection,
  messages,
  onDraftReplaced,
}: {
  data: SalePageData;
  selection: DraftSelection;
  messages: PageMessages;
  /** The draft was finalized or closed in another window, and the next one has come in its place. */
  onDraftReplaced: () => void;
}): SaleDrafts {
  const t = useText(translateSalesText);
  const { isReady, isDraftSelectionReady, latestDraftId, storeId, viewModel } = data;
  const { requestedDraftId, currentDraftId, select } = selection;
  const shownDraftId = viewModel.draft?.id ?? null;
  const pendingCreation = useRef<Promise<string> | null>(null);
  const [isCreating, setCreating] = useState(false);
  const [hasCreationFailed, setCreationFailed] = useState(false);

  const isSelectionSettled =
    isDraftSelectionReady || (requestedDraftId !== null && shownDraftId === requestedDraftId);
  const lacksDraft =
    isDraftSelectionReady && shownDraftId === null && latestDraftId === null && !hasCreationFailed;
  const latest = useLatest({ isSelectionSettled, shownDraftId, latestDraftId, viewModel });

  function createDraftAndSelect(saleType: SaleType): Promise<string> {
    pendingCreation.current ??= create(saleType).finally(() => {
      pendingCreation.current = null;
      setCreating(false);
    });
    return pendingCreation.current;
  }

  async function create(saleType: SaleType): Promise<string> {
    setCreating(true);
    try {
      const draftId = await createSaleDraft(saleType);
      setCreationFailed(false);
      select(draftId);
      return draftId;
    } catch (error) {
      setCreationFailed(true);
      throw error;
    }
  }

  async function openNextDraft(finalizedDraftId: string): Promise<void> {
    const blank = latest.current.viewModel.activeDrafts.find(
      ({ id, isBlank }) => id !== finalizedDraftId && isBlank && !hasChoicesOfItsOwn(id),
    );
    // An empty draft that stands open already is as good as a new one, which would only add a tab.
    if (blank) select(blank.id);
    else await createDraftAndSelect('wholesale');
  }

  async function resolveActiveDraftId(saleType?: SaleType): Promise<string> {
    const now = latest.current;
    if (pendingCreation.current || !now.isSelectionSettled) throw new Error(t('sales.new.draft.loading'));
    const draftId = now.shownDraftId ?? now.latestDraftId;
    if (draftId === null) return createDraftAndSelect(saleType ?? now.viewModel.saleType);
    if (draftId !== currentDraftId.current) select(draftId);
    return draftId;
  }

  const adoptShownDraft = useEffectEvent(() => {
    const draftId = shownDraftId ?? latestDraftId;
    // What he has just chosen is still on its way to the screen.
    const isOvertaken = requestedDraftId !== currentDraftId.current;
    if (pendingCreation.current !== null || isOvertaken || draftId === currentDraftId.current) return;
    if (currentDraftId.current !== null) onDraftReplaced();
    select(draftId);
  });
  // biome-ignore lint/correctness/useExhaustiveDependencies: another draft on screen is the reason to look
  useEffect(() => {
    if (isDraftSelectionReady) adoptShownDraft();
  }, [isDraftSelectionReady, shownDraftId, latestDraftId, isCreating]);

  const createMissingDraft = useEffectEvent(() => {
    if (pendingCreation.current !== null) return;
    createDraftAndSelect(viewModel.saleType).catch((error) =>
      messages.showError(error, t('sales.new.error.draftPrepare')),
    );
  });
  useEffect(() => {
    if (lacksDraft && !isCreating) createMissingDraft();
  }, [lacksDraft, isCreating]);

  const forgetMissingStore = useEffectEvent(() => {
    if (hasCreationFailed) messages.clearPageFeedback();
  });
  // While a seller is being moved he has no store for a moment. In the new one his draft is there again.
  useEffect(() => {
    if (storeId !== null) forgetMissingStore();
  }, [storeId]);

  return {
    isSelectionSettled,
    isBusy: !isReady || !isSelectionSettled || isCreating || lacksDraft,
    createDraftAndSelect,
    openNextDraft,
    resolveActiveDraftId,
  };
}

/** A day or a discount that was meant for somebody else must not wait for the next customer. */
function hasChoicesOfItsOwn(draftId: string): boolean {
  return readManualDayKey(draftId) !== null || readDraftMemory(draftId).checkout !== undefined;
}

/** The draft that was worked on last, but for the given one. */
export function latestDraftIdExcept(
  drafts: readonly Pick<DraftTab, 'id' | 'updatedAt'>[],
  draftId: string,
): string | null {
  let latest: Pick<DraftTab, 'id' | 'updatedAt'> | null = null;
  for (const draft of drafts) {
    if (draft.id !== draftId && (latest === null || draft.updatedAt > latest.updatedAt)) latest = draft;
  }
  return latest?.id ?? null;
}
