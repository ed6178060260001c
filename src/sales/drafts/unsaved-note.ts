import { persistentStore } from '../../platform/key-value-store';

const storageKey = 'quillet:sale-draft-unsaved-note:v1';

/**
 * The note that is being typed, kept where a write is done at once: a page that is reloaded or killed in the
 * middle of a word has no time left for the database. There is one at most, for a draft is only left with its
 * note stored.
 */
export function keepUnsavedNote(draftId: string, text: string): void {
  persistentStore.write(storageKey, JSON.stringify([draftId, text]));
}

export function readUnsavedNote(draftId: string): string | null {
  const kept = readKept();
  return kept?.[0] === draftId ? kept[1] : null;
}

export function forgetUnsavedNote(draftId: string): void {
  if (readKept()?.[0] === draftId) persistentStore.remove(storageKey);
}

function readKept(): [draftId: string, text: string] | null {
  try {
    const kept: unknown = JSON.parse(persistentStore.read(storageKey) ?? 'null');
    if (!Array.isArray(kept)) return null;
    const [draftId, text] = kept;
    return typeof draftId === 'string' && typeof text === 'string' ? [draftId, text] : null;
  } catch {
    return null;
  }
}
