// Keeps the list on the screen and the stored one together: what is typed is saved by itself, one save at a time, and
// what another phone changes comes in between.
import { generateUuid } from '../../domain/records/ids';
import type { TransferDraft } from '../../domain/records/transfer-drafts';
import { linesMissingIn } from '../transfer-lists/draft-records';
import type { TransferDraftSave } from '../transfer-lists/save-transfer-draft';
import {
  followStoredDraft,
  isSameTransferDraft,
  type TransferDraftForm,
  transferDraftFormFromRecord,
  transferDraftSaveInput,
} from './transfer-form';

/** While somebody types a title or a note. */
export const transferDraftAutoSaveDelayMs = 450;

export interface DraftEditorState {
  form: TransferDraftForm;
  /** The list as it was last stored; what differs was typed here. */
  saved: TransferDraftForm;
  /** `updatedAt` of the stored list, null before there is one. */
  version: number | null;
  /** A list is kept from its first line on. */
  isKept: boolean;
  /** The refused list whose lines these are. */
  insteadOfListId: string | null;
  /** Another phone deleted the last list or carried it over, and nothing has been changed here since. */
  hasLostList: boolean;
  status: 'idle' | 'saving' | 'saved' | 'error';
  failure: { error: unknown } | null;
}

export interface DraftEditor {
  getState: () => DraftEditorState;
  subscribe: (listener: () => void) => () => void;
  /** Begins with another list. */
  start: (form: TransferDraftForm) => void;
  /** A list without lines goes to the place given. */
  open: (draft: TransferDraft, toLocationId: string) => void;
  /** Its lines are a new list's, once it is saved. */
  openRefused: (form: TransferDraftForm, refusedListId: string) => void;
  change: (update: (form: TransferDraftForm) => TransferDraftForm, delayMs?: number) => void;
  /** Takes over what is stored by now. */
  follow: () => Promise<void>;
  /** Whether all of it is stored now. */
  flush: () => Promise<boolean>;
  /** Goes back to the stored list. */
  discard: (blank: TransferDraftForm) => void;
}

export function isUnsaved({ form, saved }: DraftEditorState): boolean {
  return !isSameTransferDraft(form, saved);
}

export interface DraftStore {
  save: (input: TransferDraftSave) => Promise<TransferDraft>;
  load: (draftId: string) => Promise<TransferDraft | null>;
}

export function createDraftEditor({ save, load }: DraftStore, firstForm: TransferDraftForm): DraftEditor {
  let state = startingState(firstForm);
  let timer: ReturnType<typeof setTimeout> | undefined;
  let running: Promise<void> | null = null;
  const listeners = new Set<() => void>();

  function update(changes: Partial<DraftEditorState>) {
    state = { ...state, ...changes };
    for (const listener of listeners) listener();
  }

  function begin(next: DraftEditorState) {
    clearTimeout(timer);
    update(next);
  }

  function adopt(draft: TransferDraft, opened: TransferDraftForm) {
    if (draft.id !== state.form.id) return;
    const stored = transferDraftFormFromRecord(draft, state.form.toLocationId);
    update({
      form: followStoredDraft({ typed: state.form, opened, stored }),
      saved: stored,
      version: draft.updatedAt,
      insteadOfListId: null,
    });
  }

  function takeOver(draft: TransferDraft | null) {
    if (draft?.status === 'draft') {
      if (draft.updatedAt !== state.version) adopt(draft, state.saved);
      return;
    }
    // Deleted or carried over elsewhere: what was not saved here yet becomes a list of its own.
    const { form, saved } = state;
    begin(startingState({ ...form, id: generateUuid(), lines: [] }));
    const lines = linesMissingIn(saved, form);
    if (lines.length > 0) change((blank) => ({ ...blank, lines }));
    update({ hasLostList: true });
  }

  function change(edit: (form: TransferDraftForm) => TransferDraftForm, delayMs = 0) {
    const form = edit(state.form);
    update({ form, isKept: state.isKept || form.lines.length > 0, hasLostList: false });
    if (!state.isKept) return;
    update({ status: 'saving', failure: null });
    clearTimeout(timer);
    if (delayMs === 0) void run();
    else timer = setTimeout(run, delayMs);
  }

  async function saveAll() {
    while (state.isKept && isUnsaved(state)) {
      const { form, saved, version, insteadOfListId } = state;
      try {
        const input = transferDraftSaveInput(form, version === null ? null : saved);
        adopt(await save(insteadOfListId ? { ...input, insteadOfListId } : input), form);
      } catch (error) {
        if (state.form.id === form.id) update({ status: 'error', failure: { error } });
        return;
      }
    }
    if (state.status === 'saving') update({ status: 'saved' });
  }

  function run(): Promise<void> {
    clearTimeout(timer);
    running ??= saveAll().finally(() => {
      running = null;
    });
    return running;
  }

  return {
    getState: () => state,
    subscribe(listener) {
      listeners.add(listener);
      return () => listeners.delete(listener);
    },
    start: (form) => begin(startingState(form)),
    open(draft, toLocationId) {
      const form = transferDraftFormFromRecord(draft, toLocationId);
      begin({ ...startingState(form), version: draft.updatedAt, isKept: true });
    },
    openRefused(form, refusedListId) {
      const saved = { ...form, lines: [] };
      begin({ ...startingState(form), saved, isKept: true, insteadOfListId: refusedListId });
    },
    change,
    async follow() {
      for (;;) {
        await running;
        const { form, version } = state;
        if (version === null) return;
        const draft = await load(form.id);
        // What was read before a save is older than what the save left.
        const isOutdated = running || state.form.id !== form.id || state.version !== version;
        if (!isOutdated) return takeOver(draft);
      }
    },
    async flush() {
      if (state.isKept && isUnsaved(state)) update({ status: 'saving', failure: null });
      await run();
      return !isUnsaved(state);
    },
    discard(blank) {
      const { saved, version } = state;
      begin(version === null ? startingState(blank) : { ...startingState(saved), version, isKept: true });
    },
  };
}

function startingState(form: TransferDraftForm): DraftEditorState {
  return {
    form,
    saved: form,
    version: null,
    isKept: false,
    insteadOfListId: null,
    hasLostList: false,
    status: 'idle',
    failure: null,
  };
}
