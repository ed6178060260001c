import type { Page } from 'playwright';
import { goals, type Measured, newStep, type StepOptions, slowDown, tapUntil } from './app-steps';

interface MeasuredList {
  /** "the products' list" */
  name: string;
  /** Its address; the tab and the links of the rows have it too. */
  path: '/products' | '/customers';
  searchField: string;
  /** Each finds another number of rows than the one before. */
  queries: readonly string[];
}

/** A list as it opens on the way from another screen. */
export async function measureList(
  { name, path, searchField, queries }: MeasuredList,
  { context, address, runs, slowdown }: StepOptions,
): Promise<Measured[]> {
  const steps = {
    first: newStep(`opening ${name}, first time`, goals.first),
    again: newStep(`opening ${name} again`, goals.again),
    letter: newStep('a letter typed there', goals.letter),
  };
  const aRow = `main li a[href^="${path}/"]`;
  for (let run = 0; run < runs; run += 1) {
    const page = await context.newPage();
    await slowDown(page, slowdown);
    await page.goto(`${address}sales/new`);
    // The phone prepares what it can while nobody taps.
    await page.waitForTimeout(8_000);
    const tab = page.locator(`nav a[href="${path}"]`);
    steps.first.times.push(await tapUntil(tab, aRow));
    await page.waitForTimeout(1_000);
    await page.locator('nav a[href="/sales/new"]').click();
    await page.waitForTimeout(1_000);
    steps.again.times.push(await tapUntil(tab, aRow));
    await page.waitForTimeout(1_000);
    for (const query of queries) {
      steps.letter.times.push(await typeUntilCounted(page, searchField, query));
      await page.waitForTimeout(300);
    }
    await page.close();
  }
  return Object.values(steps);
}

/** Until the header of a list counts another number than before. */
function typeUntilCounted(page: Page, field: string, query: string): Promise<number> {
  return page.locator(field).evaluate(async (input, typed) => {
    const shownCount = () => document.querySelector('main header')?.textContent;
    const before = shownCount();
    const start = performance.now();
    Object.getOwnPropertyDescriptor(HTMLInputElement.prototype, 'value')?.set?.call(input, typed);
    input.dispatchEvent(new Event('input', { bubbles: true }));
    return (await untilPainted(() => shownCount() !== before)) - start;
  }, query);
}
