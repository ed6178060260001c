import { goals, type Measured, newStep, type StepOptions, slowDown } from './app-steps';
import { measureList } from './list-steps';
import { bestCustomerId } from './year';

/** The page of a customer with 300 sales, as it opens on the way from the list. */
export async function measureCustomer({
  context,
  address,
  runs,
  slowdown,
}: StepOptions): Promise<Measured[]> {
  const first = newStep('opening a customer with 300 sales, first time', goals.first);
  const again = newStep('opening him again', goals.again);
  for (let run = 0; run < runs; run += 1) {
    const page = await context.newPage();
    await slowDown(page, slowdown);
    await page.goto(`${address}customers`);
    await page.waitForTimeout(8_000);
    for (const step of [first, again]) {
      step.times.push(
        await page.evaluate(async (path) => {
          const start = performance.now();
          history.pushState({}, '', path);
          dispatchEvent(new PopStateEvent('popstate'));
          // The last of what is asked for at once: the operations.
          return (await untilPainted(() => document.querySelector('main article') !== null)) - start;
        }, `/customers/${bestCustomerId}`),
      );
      await page.waitForTimeout(2_000);
      await page.locator('nav a[href="/customers"]').click();
      await page.waitForTimeout(1_000);
    }
    await page.close();
  }
  return [first, again];
}

const customerList = {
  name: "the customers' list",
  path: '/customers',
  searchField: '#customer-search',
  queries: ['а', 'ал', '1', '12', ''],
} as const;

export const measureCustomerList = (options: StepOptions): Promise<Measured[]> =>
  measureList(customerList, options);
