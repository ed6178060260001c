import { goals, type Measured, newStep, type StepOptions, slowDown, tapUntil } from './app-steps';

/** Any sale of the day, or the word that there is none. */
const theDay = 'main [data-tour="mobile-today-summary"]';

/** The day's figures, as they open on the way from another screen. */
export async function measureToday({ context, address, runs, slowdown }: StepOptions): Promise<Measured[]> {
  const first = newStep("opening the day's figures, first time", goals.first);
  const again = newStep("opening the day's figures again", goals.again);
  for (let run = 0; run < runs; run += 1) {
    const page = await context.newPage();
    await slowDown(page, slowdown);
    await page.goto(`${address}sales/new`);
    await page.waitForTimeout(4_000);
    for (const step of [first, again]) {
      step.times.push(await tapUntil(page.locator('nav a[href="/"]'), theDay));
      await page.waitForTimeout(1_000);
      await page.locator('nav a[href="/sales/new"]').click();
      await page.waitForTimeout(1_000);
    }
    await page.close();
  }
  return [first, again];
}
