import { goals, type Measured, newStep, type StepOptions, slowDown, tapUntil } from './app-steps';

const aWaitingLine = 'main li article';

/** The purchases of a year, as they open on the way from the products. */
export async function measurePurchases({
  context,
  address,
  runs,
  slowdown,
}: StepOptions): Promise<Measured[]> {
  const first = newStep('opening the purchases, first time', goals.first);
  const again = newStep('opening the purchases again', goals.again);
  const all = newStep('the list of all purchases', goals.again);
  for (let run = 0; run < runs; run += 1) {
    const page = await context.newPage();
    await slowDown(page, slowdown);
    await page.goto(`${address}products`);
    const purchases = page.locator('main a[href="/purchases"]');
    await purchases.waitFor();
    await page.waitForTimeout(8_000);
    for (const step of [first, again]) {
      step.times.push(await tapUntil(purchases, aWaitingLine));
      await page.waitForTimeout(2_000);
      if (step === again) break;
      await page.locator('nav a[href="/products"]').click();
      await purchases.waitFor();
      await page.waitForTimeout(2_000);
    }
    all.times.push(
      await tapUntil(page.locator('#procurement-tab-purchases'), 'main li a[href^="/purchases/"]'),
    );
    await page.close();
  }
  return [first, again, all];
}
