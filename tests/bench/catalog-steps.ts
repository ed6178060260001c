import type { BrowserContext } from 'playwright';
import { type Measured, newStep, slowDown, tapUntil } from './app-steps';

const aProduct = 'main li a[href^="/products/"]';
/** Each finds another number of goods than the one before. */
const queries = ['п', 'паль', 'ру', 'жил', ''];

/** The list of all products, as it opens on the way from another screen. */
export async function measureCatalog({
  context,
  address,
  runs,
  slowdown,
}: {
  context: BrowserContext;
  address: string;
  runs: number;
  slowdown: number;
}): Promise<Measured[]> {
  const steps = {
    first: newStep("opening the products' list, first time"),
    again: newStep("opening the products' list again"),
    letter: newStep('a letter typed there'),
  };
  for (let run = 0; run < runs; run += 1) {
    const page = await context.newPage();
    await slowDown(page, slowdown);
    await page.goto(`${address}sales/new`);
    // The phone prepares the list while nobody taps.
    await page.waitForTimeout(8_000);
    const productsTab = page.locator('nav a[href="/products"]');
    steps.first.times.push(await tapUntil(productsTab, aProduct));
    await page.waitForTimeout(1_000);
    await page.locator('nav a[href="/customers"]').click();
    await page.waitForTimeout(1_000);
    steps.again.times.push(await tapUntil(productsTab, aProduct));
    await page.waitForTimeout(1_000);
    for (const query of queries) {
      steps.letter.times.push(
        await page.locator('#product-catalog-search').evaluate(async (input, typed) => {
          const shownCount = () => document.querySelector('main header')?.textContent;
          const before = shownCount();
          const start = performance.now();
          Object.getOwnPropertyDescriptor(HTMLInputElement.prototype, 'value')?.set?.call(input, typed);
          input.dispatchEvent(new Event('input', { bubbles: true }));
          return (await untilPainted(() => shownCount() !== before)) - start;
        }, query),
      );
      await page.waitForTimeout(300);
    }
    await page.close();
  }
  return Object.values(steps);
}
