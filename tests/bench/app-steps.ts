import type { BrowserContext, CDPSession, Locator, Page } from 'playwright';

export interface Measured {
  step: string;
  times: number[];
  floor: number[];
  /** What the floor does. */
  against: string;
  goal?: number | undefined;
}

/** What feels like at once on a phone that is four times slower than this machine, in ms. */
export const goals = { start: 700, first: 700, again: 300, finalize: 250, letter: 100 };
/** With more in memory, a cheap phone may close the app. */
export const mostMegabytes = 80;

export interface StepOptions {
  context: BrowserContext;
  address: string;
  runs: number;
  slowdown: number;
  /** So many thousand sales are on the phone. */
  thousandSales: number;
}

interface BenchOptions extends StepOptions {
  /** Reads these whole tables plainly. */
  readPlainly: (tables: readonly string[]) => Promise<number>;
  /** The address of a page that only draws one line with React. */
  emptyPage: string;
}

/** What the steps of a single screen need. */
export type ScreenBench = Pick<BenchOptions, 'context' | 'address' | 'runs' | 'slowdown'>;

declare global {
  /** Answers with the page's clock once the browser has painted what was waited for. */
  var untilPainted: (isThere: () => boolean) => Promise<number>;
}

const catalogue = ['products', 'productVariants'];
/** Each finds other goods than the one before, so that the whole list changes. */
const queries = ['ж', 'р', 'к', 'п', 'с'];

/** Every time ends when the result is painted. */
export async function measureApp(options: BenchOptions): Promise<Measured[]> {
  const { context, address, runs, slowdown, readPlainly, emptyPage } = options;
  const steps = {
    start: newStep('start to the usable sale screen', goals.start, 'an empty React page'),
    firstPicker: newStep('opening the goods picker, first time', goals.first, 'getAll of the catalogue'),
    picker: newStep('opening the goods picker again', goals.again, 'getAll of the catalogue'),
    letter: newStep('a letter typed there', goals.letter),
    line: newStep('adding a line', goals.letter),
    finalize: newStep('finalizing', goals.finalize),
    memory: newStep('what the page holds in memory, MB', mostMegabytes),
  };

  for (let run = 0; run < runs; run += 1) {
    const page = await context.newPage();
    const devtools = await slowDown(page, slowdown);
    await page.goto(emptyPage);
    steps.start.floor.push(await paintedAt(page, '#done'));
    steps.start.times.push(await openSaleScreen(page, address));

    await page.getByRole('button', { name: /Создать новый черновик/ }).click();
    await page.waitForTimeout(1_000);
    const add = page.getByRole('button', { name: 'Добавить товар', exact: true });
    const sheet = page.getByRole('dialog').last();
    const floor = await readPlainly(catalogue);
    for (const step of [steps.firstPicker, steps.picker]) {
      step.times.push(await tapUntil(add, '[role=dialog] article'));
      step.floor.push(floor);
      if (step === steps.firstPicker) await page.keyboard.press('Escape');
      await page.waitForTimeout(1_000);
    }

    const search = sheet.getByPlaceholder(/Поиск/);
    for (const query of queries) {
      steps.letter.times.push(await typeUntilFound(search, query));
      await page.waitForTimeout(300);
    }
    steps.line.times.push(await addLine(page));
    steps.finalize.times.push(await finalizeSale(page));
    steps.memory.times.push(await heldMegabytes(devtools));
    await page.close();
  }
  return Object.values(steps);
}

/** Every page of the context gets the clock by which all times are taken. */
export async function installClocks(context: BrowserContext): Promise<void> {
  await context.addInitScript(installClock);
}

export async function openSaleScreen(page: Page, address: string): Promise<number> {
  await page.goto(`${address}sales/new`);
  const time = await paintedAt(page, '[data-tour="mobile-sale-add-product"]');
  await page.waitForTimeout(3_000);
  return time;
}

/** Taps the first goods in the open picker. */
export async function addLine(page: Page): Promise<number> {
  const colour = page.getByRole('dialog').last().locator('article button:not([aria-disabled=true])').nth(1);
  // The card of a line; the sections around it are there before.
  const time = await tapUntil(colour, '[data-tour="mobile-sale-products"] section[tabindex="-1"]');
  await page.waitForTimeout(1_000);
  return time;
}

export async function finalizeSale(page: Page): Promise<number> {
  await page.getByRole('button', { name: 'Оформить продажу' }).click();
  const finish = page.getByRole('dialog').last().getByRole('button', { name: 'Оплатить', exact: true });
  await finish.waitFor();
  await page.waitForTimeout(1_000);
  // «Продажа оформлена», or with a server «Продажа сохранена».
  return tapUntil(finish, '[role=status]', 'Продажа ');
}

export async function heldMegabytes(devtools: CDPSession): Promise<number> {
  await devtools.send('HeapProfiler.collectGarbage');
  const { usedSize } = await devtools.send('Runtime.getHeapUsage');
  return usedSize / 1_000_000;
}

/** Makes the page's processor that many times slower. */
export async function slowDown(page: Page, rate: number): Promise<CDPSession> {
  const devtools = await page.context().newCDPSession(page);
  await devtools.send('Emulation.setCPUThrottlingRate', { rate });
  return devtools;
}

export const newStep = (step: string, goal?: number, against = ''): Measured => ({
  step,
  times: [],
  floor: [],
  against,
  goal,
});

function installClock(): void {
  globalThis.untilPainted = async (isThere) => {
    const nextFrame = () => new Promise(requestAnimationFrame);
    const start = performance.now();
    while (!isThere()) {
      if (performance.now() - start > 30_000) throw new Error(`Never painted: ${isThere}`);
      await nextFrame();
    }
    await nextFrame();
    return performance.now();
  };
}

/** Milliseconds since the page was asked for. */
function paintedAt(page: Page, selector: string): Promise<number> {
  return page.evaluate((wanted) => untilPainted(() => document.querySelector(wanted) !== null), selector);
}

export function tapUntil(target: Locator, selector: string, text = ''): Promise<number> {
  return target.evaluate(
    async (element: HTMLElement, [wanted = '', words = '']) => {
      const start = performance.now();
      element.click();
      const found = () => [...document.querySelectorAll(wanted)];
      return (await untilPainted(() => found().some((node) => node.textContent.includes(words)))) - start;
    },
    [selector, text],
  );
}

function typeUntilFound(field: Locator, query: string): Promise<number> {
  return field.evaluate(async (input: HTMLInputElement, typed) => {
    const start = performance.now();
    Object.getOwnPropertyDescriptor(HTMLInputElement.prototype, 'value')?.set?.call(input, typed);
    input.dispatchEvent(new Event('input', { bubbles: true }));
    const firstFound = () => document.querySelector('[role=dialog] article')?.textContent ?? '';
    return (await untilPainted(() => firstFound().toLowerCase().startsWith(typed))) - start;
  }, query);
}
