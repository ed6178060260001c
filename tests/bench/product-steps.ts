import { goals, type Measured, newStep, type StepOptions, slowDown } from './app-steps';
import { bestProductId } from './year';

/** The page of a best seller with 3,000 sales, as it opens on the way from the list. */
export async function measureProduct({ context, address, runs, slowdown }: StepOptions): Promise<Measured[]> {
  const steps = (['first', 'again'] as const).map((time) => ({
    opening: newStep(`opening a best seller, ${time}`, goals[time]),
    profit: newStep(`until its profit is there, ${time}`),
  }));
  for (let run = 0; run < runs; run += 1) {
    const page = await context.newPage();
    await slowDown(page, slowdown);
    await page.goto(`${address}products`);
    await page.waitForTimeout(8_000);
    for (const { opening, profit } of steps) {
      const [opened, earned] = await page.evaluate(async (path) => {
        const start = performance.now();
        history.pushState({}, '', path);
        dispatchEvent(new PopStateEvent('popstate'));
        const isOpen = await untilPainted(() => document.querySelector('.hero h1') !== null);
        const hasProfit = () => document.querySelector('main')?.textContent?.includes('Прибыль') === true;
        return [isOpen - start, (await untilPainted(hasProfit)) - start] as const;
      }, `/products/${bestProductId}`);
      opening.times.push(opened);
      profit.times.push(earned);
      await page.waitForTimeout(2_000);
      await page.goBack();
      await page.waitForTimeout(1_000);
    }
    await page.close();
  }
  return steps.flatMap(({ opening, profit }) => [opening, profit]);
}
