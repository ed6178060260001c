/**
 * Small texts that the device keeps beside the database. A browser may refuse its storage (private mode,
 * blocked cookies, no space left), and no choice remembered here is worth a crash: a refused read finds
 * nothing, a refused write answers false.
 */
export interface KeyValueStore {
  read(key: string): string | null;
  write(key: string, value: string): boolean;
  remove(key: string): boolean;
  removeAllUnder(prefix: string): boolean;
  readAllUnder(prefix: string): [key: string, value: string][];
}

/** What somebody has begun and not saved yet; it goes with his data, so that the next one does not find it. */
export const unfinishedWorkPrefix = 'quillet:unfinished:';
/** Among it what was chosen for open carts; all else are forms. */
export const cartChoicesKey = `${unfinishedWorkPrefix}sale-drafts:v1`;
/** What was typed into an open cart and is not in the database yet goes with it as well. */
export const openCartPrefix = 'quillet:sale-draft-';
/** What the chat about the goods was taught, and what was postponed there; each business finds its own again. */
export const tagChatPrefix = 'quillet:tag-chat-';
export const typedPrefixes = [unfinishedWorkPrefix, openCartPrefix, tagChatPrefix];

const typingListeners = new Set<(key: string) => void>();

/** Outlives the app; shared by all of its windows. The browser leaves it in memory for up to a minute. */
export const persistentStore = guardedStore(
  () => globalThis.localStorage,
  (key) => {
    if (!typedPrefixes.some((prefix) => key.startsWith(prefix))) return;
    for (const tell of typingListeners) tell(key);
  },
);

/** Lives as long as the window. */
export const sessionStore = guardedStore(() => globalThis.sessionStorage);

/** Where a browser blocks storage, already asking for it throws, so it is asked for inside the guard. */
function guardedStore(openStorage: () => Storage, onChange?: (key: string) => void): KeyValueStore {
  function attempt<Result>(work: (storage: Storage) => Result, refused: Result): Result {
    try {
      return work(openStorage());
    } catch {
      return refused;
    }
  }

  return {
    read: (key) => attempt((storage) => storage.getItem(key), null),
    write: (key, value) =>
      attempt((storage) => {
        storage.setItem(key, value);
        onChange?.(key);
        return true;
      }, false),
    remove: (key) =>
      attempt((storage) => {
        // Whoever closes an empty form has changed nothing.
        if (storage.getItem(key) === null) return true;
        storage.removeItem(key);
        onChange?.(key);
        return true;
      }, false),
    removeAllUnder: (prefix) =>
      attempt((storage) => {
        for (const key of keysUnder(storage, prefix)) storage.removeItem(key);
        onChange?.(prefix);
        return true;
      }, false),
    readAllUnder: (prefix) =>
      attempt((storage) => keysUnder(storage, prefix).map((key) => [key, storage.getItem(key) ?? '']), []),
  };
}

const keysUnder = (storage: Storage, prefix: string) =>
  Object.keys(storage).filter((key) => key.startsWith(prefix));

/** Tells what was changed under `typedPrefixes` in this window: a key, or a prefix of which all was removed. */
export function subscribeToTyping(listener: (key: string) => void): void {
  typingListeners.add(listener);
}

/** Tells of entries that another window changed; the key is null when it may be any of them. */
export function subscribeToOtherWindows(listener: (key: string | null) => void): () => void {
  const forward = (event: StorageEvent) => {
    if (event.storageArea === globalThis.localStorage) listener(event.key);
  };
  // A page that was put away has heard nothing.
  const catchUp = ({ persisted }: PageTransitionEvent) => persisted && listener(null);
  window.addEventListener('storage', forward);
  window.addEventListener('pageshow', catchUp);
  return () => {
    window.removeEventListener('storage', forward);
    window.removeEventListener('pageshow', catchUp);
  };
}

/** What stands open in this window follows as if another one had changed the entry. */
export function tellThisWindow(key: string): void {
  window.dispatchEvent(new StorageEvent('storage', { key, storageArea: globalThis.localStorage }));
}
