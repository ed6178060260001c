// Taking a line out of the draft, and putting it back as it was.
import { type RefObject, useEffect, useId, useRef, useState } from 'react';
import { pickDraftLineFields } from '../../accounting/drafts/draft-rules';
import { appendSaleDraftLine, findSaleDraft, removeSaleDraftLine } from '../../accounting/drafts/draft-store';
import type { SaleDraftLine } from '../../domain/records/sale-drafts';
import { triggerErrorHaptic } from '../../ui/haptics';
import { useSingleRun } from '../../ui/use-single-run';
import type { PageMessages } from '../screen/use-page-messages';
import type { PendingUndo, SalePageSheetState } from '../screen/use-sale-page-sheet-state';
import type { SaleViewLine, SaleViewModel } from '../view-model/view-model-types';
import type { LineFocus } from './use-line-focus';

/** What became of the undo on offer; an offer that is being worked on does not run out. */
export interface UndoRestoreState {
  kind: 'idle' | 'restoring' | 'error';
  hasFocus: boolean;
}

export const idleUndoRestore: UndoRestoreState = { kind: 'idle', hasFocus: false };

export interface LineRemoval {
  target: SaleViewLine | null;
  isConfirming: boolean;
  undoButtonRef: RefObject<HTMLButtonElement | null>;
  restoreErrorId: string;
  askLineRemoval: (line: SaleViewLine) => void;
  cancelLineRemoval: () => void;
  confirmLineRemoval: () => Promise<void>;
  undoLineRemoval: () => Promise<void>;
}

export function useLineRemoval({
  viewModel,
  messages,
  sheets,
  lineFocus,
  whenLinesStored,
  restore,
  setRestore,
}: {
  viewModel: SaleViewModel;
  messages: PageMessages;
  sheets: SalePageSheetState;
  lineFocus: LineFocus;
  /** What was tapped on a line comes back with it. */
  whenLinesStored: (draftId: string) => Promise<unknown>;
  restore: UndoRestoreState;
  setRestore: (state: UndoRestoreState) => void;
}): LineRemoval {
  const [target, setTarget] = useState<{ draftId: string; line: SaleViewLine } | null>(null);
  const confirming = useSingleRun();
  const undoButtonRef = useRef<HTMLButtonElement>(null);
  const wantsUndoFocusRef = useRef(false);
  const offerRef = useRef<PendingUndo | null>(null);
  const restoreErrorId = useId();
  const { pendingUndo } = sheets;
  const draftId = viewModel.draft?.id ?? null;

  useEffect(() => {
    offerRef.current = pendingUndo;
  }, [pendingUndo]);

  // The button takes the focus once the line is gone, so that Enter right after a removal takes it back.
  useEffect(() => {
    if (!wantsUndoFocusRef.current || pendingUndo === null) return;
    if (viewModel.lines.some(({ id }) => id === pendingUndo.line.id)) return;
    wantsUndoFocusRef.current = false;
    const frame = requestAnimationFrame(() => undoButtonRef.current?.focus({ preventScroll: true }));
    return () => cancelAnimationFrame(frame);
  }, [pendingUndo, viewModel.lines]);

  async function removeTarget() {
    if (target === null) return;
    messages.clearPageFeedback();
    try {
      await whenLinesStored(target.draftId);
      const line = await readStoredLine(target.draftId, target.line);
      await removeSaleDraftLine(target.draftId, line.id);
      wantsUndoFocusRef.current = true;
      setRestore(idleUndoRestore);
      sheets.pushUndo({ draftId: target.draftId, line });
      setTarget(null);
    } catch {
      messages.show({ hasLineRemovalFailed: true });
      void triggerErrorHaptic();
    }
  }

  return {
    target: target?.line ?? null,
    isConfirming: confirming.isRunning,
    undoButtonRef,
    restoreErrorId,
    askLineRemoval(line) {
      if (draftId === null || confirming.isRunningNow()) return;
      messages.show({ hasLineRemovalFailed: false });
      setTarget({ draftId, line });
    },
    cancelLineRemoval() {
      if (confirming.isRunningNow()) return;
      messages.show({ hasLineRemovalFailed: false });
      setTarget(null);
    },
    confirmLineRemoval: () => confirming.run(removeTarget),
    async undoLineRemoval() {
      if (pendingUndo === null || restore.kind === 'restoring') return;
      const isStillOffered = () => offerRef.current === pendingUndo;
      setRestore({ ...restore, kind: 'restoring' });
      try {
        await appendSaleDraftLine(pendingUndo.draftId, pendingUndo.line);
        setRestore(idleUndoRestore);
        if (!isStillOffered()) return;
        sheets.clearUndo();
        lineFocus.focusLineOnceShown(({ id }) => id === pendingUndo.line.id);
      } catch {
        if (!isStillOffered()) return setRestore(idleUndoRestore);
        setRestore({ ...restore, kind: 'error' });
        void triggerErrorHaptic();
        requestAnimationFrame(() => undoButtonRef.current?.focus({ preventScroll: true }));
      }
    },
  };
}

/** What the draft holds counts; the line on screen may lag behind it. */
async function readStoredLine(draftId: string, shown: SaleViewLine): Promise<SaleDraftLine> {
  const draft = await findSaleDraft(draftId).catch(() => undefined);
  return draft?.lines.find(({ id }) => id === shown.id) ?? pickDraftLineFields(shown);
}
