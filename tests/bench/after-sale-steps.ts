import type { Page } from 'playwright';
import {
  addLine,
  finalizeSale,
  goals,
  heldMegabytes,
  type Measured,
  mostMegabytes,
  newStep,
  openSaleScreen,
  type ScreenBench,
  slowDown,
  tapUntil,
} from './app-steps';

const lists = [
  ['/products', 'the products'],
  ['/customers', 'the customers'],
] as const;

/** A seller does not close the app between two customers, nor at night. */
const salesInOneGo = 20;

/** What is opened most often: the next customer's goods, and the lists, right after a sale that has changed them. */
export async function measureAfterSale({
  context,
  address,
  runs,
  slowdown,
}: ScreenBench): Promise<Measured[]> {
  const picker = newStep('the goods picker after a sale', goals.again);
  const opened = lists.map(([path, name]) => ({ path, step: newStep(`${name} after a sale`, goals.again) }));
  const memory = newStep(`memory after ${salesInOneGo} sales, MB`, mostMegabytes);
  const page = await context.newPage();
  const devtools = await slowDown(page, slowdown);
  await openSaleScreen(page, address);
  await sellOnce(page);
  // Every list has been open before.
  for (const { path } of opened) await openList(page, path);
  for (let run = 0; run < runs; run += 1) {
    picker.times.push(await sellOnce(page));
    await page.waitForTimeout(2_000);
    for (const { path, step } of opened) step.times.push(await openList(page, path));
  }
  await devtools.send('Emulation.setCPUThrottlingRate', { rate: 1 });
  for (let sale = runs + 1; sale < salesInOneGo; sale += 1) {
    await sellOnce(page);
    for (const { path } of opened) await openList(page, path);
  }
  memory.times.push(await heldMegabytes(devtools));
  await page.close();
  return [picker, ...opened.map(({ step }) => step), memory];
}

/** Answers with the time until the goods could be chosen. */
async function sellOnce(page: Page): Promise<number> {
  const next = page.getByRole('button', { name: /Создать новый черновик/ });
  if (await next.isVisible()) await next.click();
  await page.waitForTimeout(1_000);
  const add = page.getByRole('button', { name: 'Добавить товар', exact: true });
  const time = await tapUntil(add, '[role=dialog] article');
  await addLine(page);
  await finalizeSale(page);
  return time;
}

async function openList(page: Page, path: string): Promise<number> {
  const time = await tapUntil(page.locator(`nav a[href="${path}"]`), `main li a[href^="${path}/"]`);
  await page.waitForTimeout(1_000);
  await page.locator('nav a[href="/sales/new"]').click();
  await page.waitForTimeout(1_000);
  return time;
}
