// The note of the draft: typed freely, stored when the seller turns to something else.
import { type RefObject, useEffect, useEffectEvent, useLayoutEffect, useRef, useState } from 'react';
import { updateSaleDraftDetails } from '../../accounting/drafts/draft-store';
import { normalizeOptionalText } from '../../domain/records/names';
import { focusWithoutScroll } from '../../ui/focus';
import { forgetUnsavedNote, keepUnsavedNote, readUnsavedNote } from './unsaved-note';
import type { DraftSelection } from './use-draft-selection';

interface NoteSave {
  value: string;
  /** Answers whether the note was stored; never fails. */
  completion: Promise<boolean>;
}

export interface DraftNote {
  text: string;
  isEditorOpen: boolean;
  isSaving: boolean;
  hasSaveFailed: boolean;
  inputRef: RefObject<HTMLInputElement | null>;
  summaryButtonRef: RefObject<HTMLButtonElement | null>;
  change: (text: string) => void;
  openEditor: () => void;
  finishNoteEditing: () => Promise<void>;
  /** Stores what is typed; answers false when it is not stored or the seller moved to another draft. */
  flushNoteAutosave: () => Promise<boolean>;
  hasUnsavedNote: () => boolean;
}

const noteValue = (text: string) => normalizeOptionalText(text) ?? '';

export function useDraftNote({
  draftId,
  storedNote,
  currentDraftId,
  isFocusHeld,
}: {
  /** The draft on screen. */
  draftId: string | null;
  storedNote: string;
  currentDraftId: DraftSelection['currentDraftId'];
  /** The field must wait for the focus. */
  isFocusHeld: boolean;
}): DraftNote {
  const [text, setShownText] = useState('');
  const [isEditorOpen, setEditorOpen] = useState(false);
  const [wantsFocus, setWantsFocus] = useState(false);
  const [savingDraftIds, setSavingDraftIds] = useState<ReadonlySet<string>>(new Set());
  const [failedDraftId, setFailedDraftId] = useState<string | null>(null);
  const textRef = useRef('');
  /** The draft whose note stands in the field, with the note as it is stored. */
  const loadedRef = useRef<{ draftId: string; value: string } | null>(null);
  const savesRef = useRef(new Map<string, NoteSave>());
  const inputRef = useRef<HTMLInputElement>(null);
  const summaryButtonRef = useRef<HTMLButtonElement>(null);

  function setText(next: string) {
    textRef.current = next;
    setShownText(next);
  }
  const clearFailure = (id: string) => setFailedDraftId((failed) => (failed === id ? null : failed));
  const openEditor = () => {
    setEditorOpen(true);
    setWantsFocus(true);
  };

  const loadNote = useEffectEvent((id: string, note: string) => {
    const loaded = loadedRef.current;
    loadedRef.current = { draftId: id, value: note };
    if (loaded?.draftId !== id) {
      const unsaved = readUnsavedNote(id);
      setText(unsaved ?? note);
      setEditorOpen(false);
      if (unsaved !== null) void flushNoteAutosave();
      return;
    }
    if (textRef.current === loaded.value) setText(note);
    if (textRef.current === note) clearFailure(id);
  });
  useLayoutEffect(() => {
    if (draftId !== null) loadNote(draftId, storedNote);
  }, [draftId, storedNote]);

  useEffect(() => {
    const input = inputRef.current;
    if (!wantsFocus || !isEditorOpen || isFocusHeld || input === null) return;
    focusWithoutScroll(input);
    input.scrollIntoView({ block: 'center' });
    setWantsFocus(false);
  }, [wantsFocus, isEditorOpen, isFocusHeld]);

  /** The saves of one draft run one after another; asking twice for the same note is one save. */
  function saveDraftNote(id: string, typed: string): Promise<boolean> {
    const value = noteValue(typed);
    const previous = savesRef.current.get(id);
    if (previous?.value === value) return previous.completion;

    clearFailure(id);
    setSavingDraftIds((ids) => new Set(ids).add(id));
    const isLatest = () => savesRef.current.get(id) === save;
    const save: NoteSave = { value, completion: storeAfter(previous?.completion) };
    savesRef.current.set(id, save);
    return save.completion;

    async function storeAfter(earlier: Promise<boolean> | undefined): Promise<boolean> {
      await earlier;
      const isStored = await store();
      if (isLatest()) {
        if (isStored) clearFailure(id);
        savesRef.current.delete(id);
        setSavingDraftIds((ids) => new Set([...ids].filter((saving) => saving !== id)));
      }
      return isStored;
    }

    async function store(): Promise<boolean> {
      const loaded = loadedRef.current;
      if (loaded?.draftId === id && loaded.value === value) return true;
      try {
        await updateSaleDraftDetails({ draftId: id, note: value });
      } catch {
        if (isLatest() && currentDraftId.current === id) {
          setFailedDraftId(id);
          setEditorOpen(true);
        }
        return false;
      }
      if (loadedRef.current?.draftId === id) {
        loadedRef.current = { draftId: id, value };
        if (textRef.current === typed) setText(value);
      }
      return true;
    }
  }

  async function flushNoteAutosave(): Promise<boolean> {
    const id = currentDraftId.current;
    if (id === null || loadedRef.current?.draftId !== id) return true;
    while (currentDraftId.current === id && loadedRef.current.draftId === id) {
      const typed = textRef.current;
      const value = noteValue(typed);
      if (value === loadedRef.current.value) {
        if (typed !== value) setText(value);
        clearFailure(id);
        forgetUnsavedNote(id);
        return true;
      }
      const isStored = await saveDraftNote(id, typed);
      if (!isStored && textRef.current === typed) return false;
    }
    return false;
  }

  function hasUnsavedNote(): boolean {
    const id = currentDraftId.current;
    const loaded = loadedRef.current;
    if (id === null || loaded?.draftId !== id) return false;
    return savesRef.current.has(id) || noteValue(textRef.current) !== loaded.value;
  }

  return {
    text,
    isEditorOpen,
    isSaving: draftId !== null && savingDraftIds.has(draftId),
    hasSaveFailed: draftId !== null && failedDraftId === draftId,
    inputRef,
    summaryButtonRef,
    flushNoteAutosave,
    hasUnsavedNote,
    openEditor,
    change(typed) {
      setText(typed);
      if (draftId === null) return;
      clearFailure(draftId);
      keepUnsavedNote(draftId, typed);
    },
    async finishNoteEditing() {
      if (draftId === null) return;
      const isStored = await flushNoteAutosave();
      if (currentDraftId.current !== draftId) return;
      if (!isStored || textRef.current !== loadedRef.current?.value) return openEditor();
      setEditorOpen(false);
      requestAnimationFrame(() => summaryButtonRef.current?.focus());
    },
  };
}
