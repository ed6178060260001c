/** Runs the work when the phone has nothing else to do, at the latest after the given time; the answer calls it off. */
export function whenIdle(work: () => void, latestMs: number): () => void {
  if ('requestIdleCallback' in globalThis) {
    const request = requestIdleCallback(work, { timeout: latestMs });
    return () => cancelIdleCallback(request);
  }
  const timer = setTimeout(work, 50);
  return () => clearTimeout(timer);
}

export function untilIdle(latestMs: number): Promise<void> {
  return new Promise((resume) => {
    whenIdle(resume, latestMs);
  });
}

/** For work that would hold up the next tap: whoever is selling goes on tapping. */
export function untilHandsRest(restMs = 3_000): Promise<void> {
  return new Promise((resume) => {
    const touches = new AbortController();
    const rest = () => {
      touches.abort();
      resume();
    };
    let timer = setTimeout(rest, restMs);
    const waitAnew = () => {
      clearTimeout(timer);
      timer = setTimeout(rest, restMs);
    };
    for (const touch of ['pointerdown', 'keydown', 'click']) {
      addEventListener(touch, waitAnew, { capture: true, passive: true, signal: touches.signal });
    }
  });
}

/** Lets the page draw and answer taps; unlike a timer it is not held back when it is used again and again. */
export function pause(): Promise<void> {
  return new Promise((done) => {
    const { port1, port2 } = new MessageChannel();
    port1.onmessage = () => {
      port1.close();
      done();
    };
    port2.postMessage(null);
  });
}

let freeUntil = 0;
const freeForMs = 1_000;

const others = new Set<() => void>();

/** For a second the phone belongs to whoever saves something or opens a screen: no long count takes turns with him. */
export function keepPhoneFree(): void {
  freeUntil = performance.now() + freeForMs;
  for (const tell of others) tell();
}

/** For a thread of its own, which hears nothing of it otherwise; the answer ends it. */
export function whenPhoneIsKeptFree(tell: () => void): () => void {
  others.add(tell);
  return () => void others.delete(tell);
}

/** Between two steps of long work that runs behind the screen. A list may wait for it, also while every tap saves. */
export async function pauseBehindScreen(): Promise<void> {
  await pause();
  const latest = performance.now() + freeForMs;
  while (performance.now() < Math.min(freeUntil, latest)) await waitMs(50);
}

const stepMs = 8;

/**
 * Long work on many items that nobody waits for yet, in steps so short that no tap has to. What it rests with between two
 * of them answers whether the others are still wanted.
 */
export async function workInSteps<Item>(
  items: readonly Item[],
  work: (item: Item) => void,
  rest: () => Promise<boolean>,
): Promise<void> {
  let stepEnd = 0;
  for (const item of items) {
    if (performance.now() >= stepEnd) {
      if (!(await rest())) return;
      stepEnd = performance.now() + stepMs;
    }
    work(item);
  }
}

export function waitMs(delayMs: number): Promise<void> {
  return new Promise((done) => setTimeout(done, delayMs));
}
