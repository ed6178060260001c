/** Runs the work when the phone has nothing else to do, at the latest after the given time; the answer calls it off. */
export function whenIdle(work: () => void, latestMs: number): () => void {
  if ('requestIdleCallback' in globalThis) {
    const request = requestIdleCallback(work, { timeout: latestMs });
    return () => cancelIdleCallback(request);
  }
  const timer = setTimeout(work, 50);
  return () => clearTimeout(timer);
}
