import { isLockHeldHere } from './locks';

/**
 * A browser stops a page that nobody looks at, and keeps one that was left for the way back. What such a page reads or
 * writes stands still with it, and every other page of the app waits for that: nobody could sell there.
 */

/** Null while the page is awake. A stopped page still hears what others change, and would begin to read that. */
export let untilPageWakes: Promise<void> | null = null;

/** Some of what the page was reading may have been called off. */
type Sleeper = (isCalledOff: boolean) => void;
const sleepers = new Set<Sleeper>();

/** The answer ends it. */
export function whenPageSleeps(letGo: Sleeper): () => void {
  sleepers.add(letGo);
  return () => void sleepers.delete(letGo);
}

/** From the first moment of the page, before it asks any database for something. */
export function followPageSleep(): void {
  // A thread that counts has no page.
  if (!globalThis.document) return;
  const underWay = noteTransactions();
  let answerWaiting = () => {};
  function sleep(keepsWork: boolean) {
    untilPageWakes ??= new Promise((resolve) => {
      answerWaiting = resolve;
    });
    const calledOff = keepsWork ? [] : [...underWay];
    for (const transaction of calledOff) callOff(transaction);
    for (const letGo of sleepers) letGo(calledOff.length > 0);
  }
  function wake() {
    untilPageWakes = null;
    answerWaiting();
  }
  let isLeft = false;
  document.addEventListener('freeze', () => {
    // Work under a lock is kept: called off, a first load of many minutes would lead back to the login.
    if (!isLeft) sleep(isLockHeldHere());
  });
  document.addEventListener('resume', wake);
  window.addEventListener('pagehide', ({ persisted }) => {
    isLeft = persisted;
    // Chromium gives up a page that was left as soon as another one waits for it. Safari doesn't, and the app would not open.
    if (isLeft && !('onfreeze' in document)) sleep(false);
  });
  window.addEventListener('pageshow', () => {
    isLeft = false;
    wake();
  });
}

/** Whichever database they belong to, and whoever has begun them. */
function noteTransactions(): ReadonlySet<IDBTransaction> {
  const underWay = new Set<IDBTransaction>();
  const { transaction } = IDBDatabase.prototype;
  IDBDatabase.prototype.transaction = function (...request) {
    const begun = transaction.apply(this, request);
    underWay.add(begun);
    for (const end of ['complete', 'abort']) begun.addEventListener(end, () => underWay.delete(begun));
    return begun;
  };
  return underWay;
}

function callOff(transaction: IDBTransaction): void {
  try {
    transaction.abort();
  } catch {
    // It has just ended.
  }
}
