// Windows that have one form open save it once: whichever is first, the others close it and say so.
import { useEffect, useEffectEvent, useState } from 'react';
import { generateUuid } from '../domain/records/ids';
import { persistentStore, subscribeToOtherWindows } from '../platform/key-value-store';
import { useToast } from './toasts';
import type { SingleRun } from './use-single-run';

export interface SharedForm {
  /** The same in all of them, also while nothing is typed. A form that proposes what it saves gives it to its record. */
  id: string;
  /** Once it is saved. If another window was faster, what is typed by now is for the next record, and stays. */
  end: (giveUp: () => void) => void;
}

export interface SharedFormOptions {
  /** As for `useUnsavedForm`. */
  name: string | null;
  /** Among which the saved one is, where it has the id of its form. */
  records?: readonly { id: string }[];
  guard: SingleRun;
  savedElsewhereText: string;
  onClose: () => void;
}

/** What lies there goes when the form is saved, and with nothing else: a window that still shows it would take it for saved. */
const openFormPrefix = 'quillet:open-form:';
const noRecords: readonly { id: string }[] = [];

export function useSharedForm({
  name,
  records = noRecords,
  guard,
  savedElsewhereText,
  onClose,
}: SharedFormOptions): SharedForm {
  const toast = useToast();
  const isInBooks = (formId: string) => records.some((record) => record.id === formId);
  const storageKey = `${openFormPrefix}${name}`;
  const [{ id, isShared }] = useState(() => {
    const open = name && persistentStore.read(storageKey);
    // A window that died as it had saved leaves its id behind.
    const id = open && !isInBooks(open) ? open : generateUuid();
    return { id, isShared: name !== null && persistentStore.write(storageKey, id) };
  });
  const isOpen = () => !isShared || persistentStore.read(storageKey) === id;

  const closeIfSaved = useEffectEvent(() => {
    // Where nobody looks the notice would be gone before it is read.
    if (guard.isRunningNow() || document.visibilityState === 'hidden') return;
    if (isOpen() && !isInBooks(id)) return;
    toast.info(savedElsewhereText, { id: storageKey });
    onClose();
  });
  useEffect(() => {
    const look = () => closeIfSaved();
    document.addEventListener('visibilitychange', look);
    const stopListening = subscribeToOtherWindows(look);
    return () => {
      document.removeEventListener('visibilitychange', look);
      stopListening();
    };
  }, []);
  // biome-ignore lint/correctness/useExhaustiveDependencies: after a save of its own that failed, and when the books change
  useEffect(() => closeIfSaved(), [guard.isRunning, records]);

  return {
    id,
    end(giveUp) {
      if (!isOpen()) return onClose();
      persistentStore.remove(storageKey);
      giveUp();
    },
  };
}
