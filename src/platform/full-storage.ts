import { translateShellText } from '../domain/text/shell-texts';
import { TranslatedError } from '../domain/text/validation-texts';

const fullStorageErrorName = 'QuotaExceededError';

export class StorageFullError extends TranslatedError {
  // With the browser's name for it the database would wrap it once more, and say everything twice.
  override readonly name = 'StorageFullError';

  constructor() {
    super(
      (locale) =>
        `${translateShellText(locale, 'storage.full.title')}. ${translateShellText(locale, 'storage.full.help')}`,
    );
  }
}

/** Fails with what the user can do about it, instead of the database's own words. */
export function rethrowInPlainWords(error: unknown): never {
  throw isStorageFull(error) ? new StorageFullError() : error;
}

/** Whether a write failed because the phone has no space left. The database's errors hold the browser's own inside. */
export function isStorageFull(error: unknown): boolean {
  if (typeof error !== 'object' || error === null) return false;
  if (error instanceof StorageFullError || ('name' in error && error.name === fullStorageErrorName))
    return true;
  const inside = [
    'inner' in error ? error.inner : null,
    'cause' in error ? error.cause : null,
    ...('failures' in error && Array.isArray(error.failures) ? error.failures : []),
  ];
  return inside.some(isStorageFull);
}

/** Tells of every write that finds no space, whoever made it and whatever he does about it. */
export function watchForFullStorage(database: IDBDatabase, onFull: () => void, signal?: AbortSignal): void {
  const listen = ({ target }: Event) => {
    if (target instanceof IDBTransaction || target instanceof IDBRequest) {
      if (isStorageFull(target.error)) onFull();
    }
  };
  // On their way down to the writer, who stops them there.
  database.addEventListener('error', listen, { capture: true, signal });
  database.addEventListener('abort', listen, { capture: true, signal });
}
