// No way out of the screen, not even the phone's back button, leaves a typed note behind.
import { useEffect, useEffectEvent } from 'react';
import { useBlocker } from 'react-router';
import { subscribeToAppState } from '../../platform/native-shell';
import type { DraftNote } from './use-draft-note';
import type { DraftSelection } from './use-draft-selection';

export function useNoteLeaveGuard(note: DraftNote, currentDraftId: DraftSelection['currentDraftId']): void {
  const blocker = useBlocker(
    ({ currentLocation: here, nextLocation: next }) =>
      (here.pathname !== next.pathname || here.search !== next.search || here.hash !== next.hash) &&
      note.hasUnsavedNote(),
  );
  const storeNote = useEffectEvent(() => note.flushNoteAutosave());
  const hasUnsavedNote = useEffectEvent(() => note.hasUnsavedNote());
  const openEditor = useEffectEvent(() => note.openEditor());

  useEffect(() => {
    if (blocker.state !== 'blocked') return;
    const draftId = currentDraftId.current;
    let isHeld = true;
    void storeNote().then((isStored) => {
      if (!isHeld) return;
      const isSameDraft = currentDraftId.current === draftId;
      if (isStored && isSameDraft && !hasUnsavedNote()) return blocker.proceed();
      blocker.reset();
      if (isSameDraft) openEditor();
    });
    return () => {
      isHeld = false;
    };
  }, [blocker, currentDraftId]);

  useEffect(() => {
    const askBeforeLeaving = (event: BeforeUnloadEvent) => {
      if (hasUnsavedNote()) event.preventDefault();
    };
    const storeWhenHidden = () => {
      if (document.visibilityState === 'hidden') void storeNote();
    };
    window.addEventListener('beforeunload', askBeforeLeaving);
    document.addEventListener('visibilitychange', storeWhenHidden);
    const stopListening = subscribeToAppState((isActive) => {
      if (!isActive) void storeNote();
    });
    return () => {
      window.removeEventListener('beforeunload', askBeforeLeaving);
      document.removeEventListener('visibilitychange', storeWhenHidden);
      stopListening();
      void storeNote();
    };
  }, []);
}
