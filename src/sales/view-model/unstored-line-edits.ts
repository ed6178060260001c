import { persistentStore } from '../../platform/key-value-store';

const storageKey = 'quillet:sale-draft-unstored-line-edits:v1';

export interface LineEdit {
  quantity?: number;
  unitPrice?: number;
}

export interface UnstoredLineEdit extends LineEdit {
  draftId: string;
  lineId: string;
}

type EditedField = keyof LineEdit;

/**
 * What was tapped and stands on screen, but is not in the database yet. It is kept where a write is done at
 * once: a page that is reloaded or killed right after a tap has no time left for the database.
 */
export function keepLineEdit(draftId: string, lineId: string, edit: LineEdit): void {
  const kept = readUnstoredLineEdits();
  const earlier = kept.find((each) => each.draftId === draftId && each.lineId === lineId);
  writeKept([...kept.filter((each) => each !== earlier), { ...earlier, draftId, lineId, ...edit }]);
}

export function forgetLineEdit(draftId: string, lineId: string, field: EditedField): void {
  const kept = readUnstoredLineEdits().map((each) =>
    each.draftId === draftId && each.lineId === lineId ? { ...each, [field]: undefined } : each,
  );
  writeKept(kept.filter(({ quantity, unitPrice }) => quantity !== undefined || unitPrice !== undefined));
}

export function readUnstoredLineEdits(): UnstoredLineEdit[] {
  try {
    const kept: unknown = JSON.parse(persistentStore.read(storageKey) ?? '[]');
    return Array.isArray(kept) ? kept.filter(isLineEdit) : [];
  } catch {
    return [];
  }
}

function writeKept(edits: readonly UnstoredLineEdit[]): void {
  if (edits.length === 0) persistentStore.remove(storageKey);
  else persistentStore.write(storageKey, JSON.stringify(edits));
}

function isLineEdit(kept: unknown): kept is UnstoredLineEdit {
  if (typeof kept !== 'object' || kept === null) return false;
  const { draftId, lineId, quantity, unitPrice } = kept as Partial<Record<keyof UnstoredLineEdit, unknown>>;
  const isAmount = (value: unknown) => value === undefined || Number.isSafeInteger(value);
  return (
    typeof draftId === 'string' && typeof lineId === 'string' && isAmount(quantity) && isAmount(unitPrice)
  );
}
