// A seller does not close the app between two customers, nor at night.
import type { Page } from 'playwright';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { type BuiltApp, serveBuiltApp } from './app';

let app: BuiltApp;
beforeAll(async () => {
  app = await serveBuiltApp();
});
afterAll(() => app?.close());

/** A change right after a screen was opened calls off what that still reads. */
async function lookAround(page: Page, rounds: number): Promise<void> {
  for (let round = 0; round < rounds; round += 1) {
    for (const path of ['/products', '/customers', '/', '/sales/new']) {
      await page.locator(`nav a[href="${path}"]`).click();
      await page.waitForTimeout(120);
    }
    for (const name of [/^Увеличить количество/, /^Уменьшить количество/]) {
      await page.getByRole('button', { name }).first().click();
      await page.waitForTimeout(60);
    }
  }
}

test('the page lets go of what it has read, however long it stays open', async () => {
  const page = await app.openDemo();
  const devtools = await page.context().newCDPSession(page);
  await devtools.send('Performance.enable');
  /** Each read has one, by which it is called off. */
  async function countListeners(): Promise<number> {
    await devtools.send('HeapProfiler.collectGarbage');
    const { metrics } = await devtools.send('Performance.getMetrics');
    return metrics.find(({ name }) => name === 'JSEventListeners')?.value ?? Number.NaN;
  }

  await lookAround(page, 1);
  const before = await countListeners();
  // A slow phone still reads one screen when the next one is tapped.
  await devtools.send('Emulation.setCPUThrottlingRate', { rate: 4 });
  await lookAround(page, 15);
  await expect.poll(countListeners).toBeLessThan(before + 100);
});
