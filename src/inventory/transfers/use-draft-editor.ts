import { useEffect, useEffectEvent, useState, useSyncExternalStore } from 'react';
import { useLiveQuery } from '../../ui/use-live-query';
import { saveTransferDraft } from '../transfer-lists/save-transfer-draft';
import { loadTransferDraft } from '../transfer-lists/stored-drafts';
import { createDraftEditor, type DraftEditor, type DraftEditorState, isUnsaved } from './draft-editor';
import type { TransferDraftForm } from './transfer-form';

const draftStore = { save: saveTransferDraft, load: (draftId: string) => loadTransferDraft(draftId) };

export interface OpenDraft extends DraftEditorState {
  editor: DraftEditor;
  isUnsaved: boolean;
}

export function useDraftEditor(blankForm: () => TransferDraftForm): OpenDraft {
  const [editor] = useState(() => createDraftEditor(draftStore, blankForm()));
  const state = useSyncExternalStore(editor.subscribe, editor.getState);
  const unsaved = isUnsaved(state);

  // biome-ignore lint/correctness/useExhaustiveDependencies: a save that is refused at once leaves the same list as before
  const stored = useLiveQuery(() => loadTransferDraft(state.form.id), [state.form.id, state.version]);
  // biome-ignore lint/correctness/useExhaustiveDependencies: the stored list has changed, here or elsewhere
  useEffect(() => void editor.follow(), [editor, stored]);

  // Whoever leaves the screen by another way loses nothing.
  useEffect(() => () => void editor.flush(), [editor]);
  const askBeforeLeaving = useEffectEvent((event: BeforeUnloadEvent) => {
    if (unsaved) event.preventDefault();
  });
  useEffect(() => {
    const ask = (event: BeforeUnloadEvent) => askBeforeLeaving(event);
    window.addEventListener('beforeunload', ask);
    return () => window.removeEventListener('beforeunload', ask);
  }, []);

  return { ...state, editor, isUnsaved: unsaved };
}
