import { persistentStore } from '../../platform/key-value-store';

const storageKey = 'quillet:sale-draft-manual-day-keys:v1';
const maxManualDayKeys = 50;

/** The day that a seller chose by hand for a draft; it keeps the draft from moving to today. */
export function readManualDayKey(draftId: string): string | null {
  return readManualDays().get(draftId) ?? null;
}

export function writeManualDayKey(draftId: string, dayKey: string | null): void {
  const days = readManualDays();
  days.delete(draftId);
  if (dayKey !== null) days.set(draftId, dayKey);
  persistentStore.write(storageKey, JSON.stringify(Object.fromEntries([...days].slice(-maxManualDayKeys))));
}

function readManualDays(): Map<string, string> {
  try {
    const stored: unknown = JSON.parse(persistentStore.read(storageKey) ?? '{}');
    if (typeof stored !== 'object' || stored === null || Array.isArray(stored)) return new Map();
    return new Map(
      Object.entries(stored).filter((entry): entry is [string, string] => typeof entry[1] === 'string'),
    );
  } catch {
    return new Map();
  }
}
