import type { BrowserContext, Locator, Page } from 'playwright';

export interface Measured {
  step: string;
  times: number[];
  floor: number[];
  /** What the floor does. */
  against: string;
}

interface BenchOptions {
  context: BrowserContext;
  address: string;
  runs: number;
  slowdown: number;
  /** Reads these whole tables plainly, on the same slowed processor. */
  readPlainly: (tables: readonly string[]) => Promise<number>;
  /** The address of a page that only draws one line with React. */
  emptyPage: string;
}

const catalogue = ['products', 'productVariants'];

/** Every time ends when the result is painted. */
export async function measureApp(options: BenchOptions): Promise<Measured[]> {
  const { context, address, runs, slowdown, readPlainly, emptyPage } = options;
  const times = {
    start: [],
    empty: [],
    picker: [],
    letter: [],
    line: [],
    finalize: [],
    memory: [],
  } as Record<string, number[]>;
  const floors = { picker: [] as number[], line: [] as number[] };

  for (let run = 0; run < runs; run += 1) {
    const page = await context.newPage();
    const devtools = await context.newCDPSession(page);
    await devtools.send('Emulation.setCPUThrottlingRate', { rate: slowdown });
    await page.goto(emptyPage);
    times.empty?.push(await painted(page, '#done'));
    await page.goto(`${address}sales/new`);
    times.start?.push(await painted(page, '[data-tour="mobile-sale-add-product"]'));
    await page.waitForTimeout(3_000);

    await page.getByRole('button', { name: /Создать новый черновик/ }).click();
    await page.waitForTimeout(1_000);
    const add = page.getByRole('button', { name: 'Добавить товар', exact: true });
    const sheet = page.getByRole('dialog').last();
    times.picker?.push(await tapUntil(add, '[role=dialog] article'));
    floors.picker.push(await readPlainly(catalogue));

    const search = sheet.getByPlaceholder(/Поиск/);
    for (const letter of 'жил') times.letter?.push(await typeUntil(search, letter, 'Жилет'));
    const colour = sheet.locator('article button:not([aria-disabled=true])').nth(1);
    times.line?.push(await tapUntil(colour, '[data-tour="mobile-sale-products"] section'));

    await page.getByRole('button', { name: 'Оформить продажу' }).click();
    const finish = sheet.getByRole('button', { name: 'Провести', exact: true });
    await finish.waitFor();
    times.finalize?.push(await tapUntil(finish, '[role=status]', 'Продажа оформлена'));
    const heap = await devtools.send('Runtime.getHeapUsage');
    times.memory?.push(heap.usedSize / 1_000_000);
    await page.close();
  }
  const row = (step: string, name: string, floor: number[] = [], against = '') => ({
    step,
    times: times[name] ?? [],
    floor,
    against,
  });
  return [
    row('start to the usable sale screen', 'start', times.empty, 'an empty React page'),
    row('opening the goods picker', 'picker', floors.picker, 'getAll of the catalogue'),
    row('a letter typed there', 'letter'),
    row('adding a line', 'line'),
    row('finalizing', 'finalize'),
    row('memory of the page, MB', 'memory'),
  ];
}

/** Milliseconds since the page was asked for. */
function painted(page: Page, selector: string): Promise<number> {
  return page.evaluate(async (wanted) => {
    while (!document.querySelector(wanted)) await new Promise(requestAnimationFrame);
    await new Promise(requestAnimationFrame);
    return performance.now();
  }, selector);
}

function tapUntil(target: Locator, selector: string, text = ''): Promise<number> {
  return target.evaluate(
    async (element: HTMLElement, [wanted = '', words = '']) => {
      const isThere = () =>
        [...document.querySelectorAll(wanted)].some((found) => found.textContent.includes(words));
      const start = performance.now();
      element.click();
      while (!isThere()) await new Promise(requestAnimationFrame);
      await new Promise(requestAnimationFrame);
      return performance.now() - start;
    },
    [selector, text],
  );
}

function typeUntil(field: Locator, letter: string, firstLabel: string): Promise<number> {
  return field.evaluate(
    async (input: HTMLInputElement, [typed, label]) => {
      const start = performance.now();
      const setValue = Object.getOwnPropertyDescriptor(HTMLInputElement.prototype, 'value')?.set;
      setValue?.call(input, input.value + typed);
      input.dispatchEvent(new Event('input', { bubbles: true }));
      const first = () => document.querySelector('[role=dialog] article')?.textContent ?? '';
      while (!first().startsWith(label ?? '')) await new Promise(requestAnimationFrame);
      await new Promise(requestAnimationFrame);
      return performance.now() - start;
    },
    [letter, firstLabel],
  );
}
