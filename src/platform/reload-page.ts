import { discardBody, fetchWithTimeout } from './http';
import { waitMs } from './idle';

const answerWithinMs = 5_000;

/** A browser keeps no copy of the app: without a connection a reload would take away what still works. */
export async function reloadWhenReachable(): Promise<void> {
  const request = { cache: 'no-store', redirect: 'follow' } as const;
  const page = await fetchWithTimeout(window.location.href, request, answerWithinMs).catch(() => null);
  if (page) discardBody(page);
  if (!page?.ok) return;
  window.location.reload();
  // The old page lives on for a moment, and must not take this for a refusal.
  await waitMs(answerWithinMs);
}

/**
 * For code that is fetched when it is needed. What broke off on the way the browser keeps as missing for as long as the
 * page lives, so once there is a connection only a new page gets it.
 */
export async function importOrReload<Module>(load: () => Promise<Module>): Promise<Module> {
  try {
    return await load();
  } catch (error) {
    await reloadWhenReachable();
    throw error;
  }
}
