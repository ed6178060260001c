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

/** So long after a tap or a letter the phone belongs to whoever made it. */
const restMs = 1_000;
let touchedAt = Number.NEGATIVE_INFINITY;

function noteTouch() {
  touchedAt = performance.now();
}

for (const type of ['click', 'input']) {
  globalThis.addEventListener?.(type, noteTouch, { capture: true, passive: true });
}

/** For long work behind the screen: it rests while somebody taps or types, so that his sale does not take turns with it. */
export async function pauseForTaps(): Promise<void> {
  await pause();
  while (performance.now() < touchedAt + restMs) await waitMs(100);
}

export function waitMs(delayMs: number): Promise<void> {
  return new Promise((done) => setTimeout(done, delayMs));
}
