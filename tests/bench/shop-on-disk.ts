import { existsSync } from 'node:fs';
import { cp, mkdir, mkdtemp, rename, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { type BrowserContext, chromium } from 'playwright';
import { findChromium } from '../../scripts/chromium.mjs';
import { toDayKey } from '../../src/domain/format/days';

/** The browser keeps a shop by the address that it was filled under, whichever port is free today. */
export const shopAddress = 'http://localhost:4195/';

const shops = 'node_modules/.cache/bench-shops';

/**
 * A browser with so many years of sales in it. They are written once a day, because years that end yesterday leave Today
 * empty; each run works on a copy, so that none finds what another has sold.
 */
export async function openShop(
  years: number,
  { port, fill }: { port: number; fill: (emptyShop: BrowserContext) => Promise<void> },
): Promise<{ context: BrowserContext; close: () => Promise<void> }> {
  const filled = join(shops, `${toDayKey(Date.now())}-${years}`);
  if (!existsSync(filled)) {
    await mkdir(shops, { recursive: true });
    const folder = await mkdtemp(join(shops, 'new-'));
    const emptyShop = await openBrowser(folder, port);
    await fill(emptyShop);
    await emptyShop.close();
    await rename(folder, filled);
  }
  const copy = await mkdtemp(join(tmpdir(), 'mabrel-bench-'));
  await cp(filled, copy, { recursive: true });
  const context = await openBrowser(copy, port);
  return {
    context,
    async close() {
      await context.close();
      // The browser still tidies up there for a moment.
      await rm(copy, { recursive: true, force: true, maxRetries: 10 });
    },
  };
}

function openBrowser(folder: string, port: number): Promise<BrowserContext> {
  return chromium.launchPersistentContext(folder, {
    executablePath: findChromium() ?? undefined,
    // With a debugger attached, and only then, the first error that a page creates makes the browser read its whole code
    // again, for the lines. React creates one at its start.
    args: [
      '--js-flags=--no-enable-lazy-source-positions',
      `--host-resolver-rules=MAP ${new URL(shopAddress).host} 127.0.0.1:${port}`,
    ],
    viewport: { width: 390, height: 844 },
    hasTouch: true,
    locale: 'ru',
  });
}
