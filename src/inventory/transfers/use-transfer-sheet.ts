// The sheet of transfer lists: which list is open, what is under way, and what went wrong.
import { useMemo, useState } from 'react';
import type { TransferDraft } from '../../domain/records/transfer-drafts';
import { localizedValidationMessage } from '../../domain/text/validation-texts';
import { loadLocalWarehouseMapLevels } from '../../store/table-readers';
import { useLocale } from '../../ui/LocaleProvider';
import { useLiveQuery } from '../../ui/use-live-query';
import { useSingleRun } from '../../ui/use-single-run';
import { useText } from '../../ui/use-text';
import type { MapFocusRequest } from '../map/editor/map-editor-props';
import { deleteTransferDraft } from '../transfer-lists/delete-transfer-draft';
import { changedDraftRefusal, executeTransferDraft } from '../transfer-lists/execute-transfer-draft';
import { transferStockShortageMessage } from './stock-shortage';
import {
  blankTransferDraftForm,
  isSameTransferDraft,
  pickWholeTransferDraft,
  transferDraftSaveInput,
} from './transfer-form';
import { transferDraftPlannedTotal } from './transfer-quantities';
import type { TransferDraftSheetProps } from './transfer-sheet-props';
import { translateTransferText } from './transfer-texts';
import { useDraftEditor } from './use-draft-editor';

export type TransferTab = 'drafts' | 'draft' | 'add' | 'map';
type BusyAction = 'confirm-store' | 'save' | 'execute' | 'delete';
type LeaveTarget = 'drafts' | 'close';
export type TransferDialog = { kind: 'leave'; to: LeaveTarget } | { kind: 'delete' };
type TransferTextKey = Parameters<typeof translateTransferText>[1];

export type TransferSheet = ReturnType<typeof useTransferSheet>;

export function useTransferSheet(props: TransferDraftSheetProps) {
  const { defaultToLocationId, historyLocations, rows, lineLabels, onClose } = props;
  const { locale } = useLocale();
  const t = useText(translateTransferText);
  const blankForm = () =>
    blankTransferDraftForm({
      title: t('mobileProducts.transferDraft.defaultTitle'),
      toLocationId: defaultToLocationId,
    });
  const draft = useDraftEditor(blankForm);
  // Read with the sheet: a line that waited for them would first say that its goods are not on the map.
  const mapLevels = useLiveQuery(() => loadLocalWarehouseMapLevels(), [], []);
  const { editor, form } = draft;

  const [tab, setTab] = useState<TransferTab>('drafts');
  const [dialog, setDialog] = useState<TransferDialog | null>(null);
  const [error, setError] = useState<string | null>(null);
  const [executed, setExecuted] = useState<{ listId: string; quantity: number | null } | null>(null);
  const [isStoreConfirmed, setStoreConfirmed] = useState(false);
  const [busyAction, setBusyAction] = useState<BusyAction | null>(null);
  const [mapFocus, setMapFocus] = useState<MapFocusRequest | null>(null);
  const { run, isRunning } = useSingleRun();

  const isStoreUnconfirmed = props.storeSelectionRequired && !isStoreConfirmed;
  const plannedQuantity = transferDraftPlannedTotal(form);
  // Refused by the server meanwhile, it stands in the list again.
  const isOpenAgain = [...props.drafts, ...props.refusedDrafts].some(({ id }) => id === executed?.listId);
  const tooLarge = t('mobileProducts.batchTransfer.error.tooLarge');
  const locationLabels = useMemo(
    () => new Map(historyLocations.map(({ id, label }) => [id, label])),
    [historyLocations],
  );

  /** Answers whether it was done; what went wrong then stands in the sheet. */
  async function attempt(action: BusyAction, fallback: TransferTextKey, work: () => Promise<void>) {
    let isDone = false;
    await run(async () => {
      setBusyAction(action);
      setError(null);
      setExecuted(null);
      try {
        await work();
        isDone = true;
      } catch (failure) {
        setError(localizedValidationMessage(failure, locale, t(fallback)));
      }
      setBusyAction(null);
    });
    return isDone;
  }

  async function confirmStore(): Promise<boolean> {
    if (!isStoreUnconfirmed) return true;
    return attempt('confirm-store', 'mobileProducts.transferDraft.error.confirmStore', async () => {
      await props.onConfirmCurrentStore();
      setStoreConfirmed(true);
    });
  }

  async function openInTab(open: () => void) {
    if (!(await confirmStore())) return;
    open();
    setError(null);
    setExecuted(null);
    setTab('draft');
  }

  async function storeWhole() {
    if (!(await editor.flush())) throw editor.getState().failure?.error;
  }

  async function save(): Promise<boolean> {
    if (!(await confirmStore())) return false;
    const refusal =
      form.lines.length === 0 && !draft.isKept
        ? t('mobileProducts.transferDraft.error.addProduct')
        : plannedQuantity === null && tooLarge;
    if (refusal) {
      setError(refusal);
      return false;
    }
    return attempt('save', 'mobileProducts.transferDraft.error.save', storeWhole);
  }

  async function execute() {
    if (!(await confirmStore())) return;
    // What a refused transfer took still counts as carried until this list is stored in its place.
    const isRefused = draft.insteadOfListId !== null;
    const shortage = isRefused
      ? null
      : transferStockShortageMessage(form.lines, { rows, lineLabels, locationLabels, locale });
    const refusal = plannedQuantity === null ? tooLarge : shortage;
    if (refusal) return setError(refusal);
    const isDone = await attempt('execute', 'mobileProducts.transferDraft.error.execute', async () => {
      await storeWhole();
      const { form: stored, saved, version } = editor.getState();
      // The save has brought in what another phone added, and he has not seen it yet.
      if (!isSameTransferDraft(form, stored)) throw changedDraftRefusal();
      const picked = transferDraftSaveInput(pickWholeTransferDraft(stored), saved);
      try {
        await executeTransferDraft({ ...picked, shownUpdatedAt: version });
      } catch (failure) {
        // Another phone may have added something: he sees it beside the message.
        await editor.follow();
        throw failure;
      }
      editor.start(blankForm());
    });
    if (!isDone) return;
    setExecuted({ listId: form.id, quantity: plannedQuantity });
    setTab('drafts');
  }

  async function remove() {
    const isDone = await attempt('delete', 'mobileProducts.transferDraft.error.delete', async () => {
      await editor.flush();
      await deleteTransferDraft(form.id);
      editor.start(blankForm());
    });
    setDialog(null);
    if (isDone) setTab('drafts');
  }

  function leave(to: LeaveTarget) {
    setDialog(null);
    if (to === 'close') onClose();
    else setTab('drafts');
  }

  return {
    ...draft,
    tab,
    dialog,
    mapFocus,
    busyAction,
    isBusy: isRunning,
    isStoreUnconfirmed,
    plannedQuantity,
    locationLabels,
    mapLevels,
    executedQuantity: isOpenAgain ? null : (executed?.quantity ?? null),
    errorText:
      error ??
      (draft.failure &&
        localizedValidationMessage(
          draft.failure.error,
          locale,
          t('mobileProducts.transferDraft.error.autoSave'),
        )) ??
      (plannedQuantity === null ? tooLarge : null) ??
      // His own transfer ends the list too, a moment before the next one begins.
      (draft.hasLostList && !isRunning && tab !== 'drafts'
        ? t('mobileProducts.transferDraft.error.listGone')
        : null),
    save,
    execute,
    remove,
    startNew: () => openInTab(() => editor.start(blankForm())),
    open: (stored: TransferDraft) => openInTab(() => editor.open(stored, defaultToLocationId)),
    openRefused: (refused: TransferDraft) =>
      openInTab(() => {
        const { toLocationId = defaultToLocationId } = refused.lines[0] ?? {};
        const { title, note, lines } = refused;
        editor.openRefused(
          { ...blankTransferDraftForm({ title, toLocationId }), note: note ?? '', lines },
          refused.id,
        );
      }),
    async switchTab(next: TransferTab) {
      if (next === 'drafts' && draft.isUnsaved) return setDialog({ kind: 'leave', to: 'drafts' });
      if (tab === 'drafts' && next !== 'drafts' && !(await confirmStore())) return;
      setTab(next);
    },
    showOnMap({ variantId, fromLocationId }: { variantId: string; fromLocationId: string }) {
      setMapFocus({ variantId, locationId: fromLocationId, requestKey: Date.now() });
      setTab('map');
    },
    /** From the goods to add and from the map, back to the list that they were opened for. */
    stepBack(): boolean {
      const isInsideList = tab === 'add' || tab === 'map';
      if (isInsideList) setTab('draft');
      return isInsideList;
    },
    mayClose(): boolean {
      if (isRunning || dialog) return false;
      if (draft.isUnsaved) setDialog({ kind: 'leave', to: 'close' });
      return !draft.isUnsaved;
    },
    askToDelete: () => setDialog({ kind: 'delete' }),
    closeDialog: () => setDialog(null),
    async saveAndLeave(to: LeaveTarget) {
      if (await save()) return leave(to);
      setDialog(null);
      setTab('draft');
    },
    discardAndLeave(to: LeaveTarget) {
      editor.discard(blankForm());
      setError(null);
      leave(to);
    },
    fail: setError,
  };
}
