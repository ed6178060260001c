import type { BrowserContext, Page } from 'playwright';
import { build, preview } from 'vite';
import { measureAfterSale } from './after-sale-steps';
import { installClocks, type Measured, measureApp, slowDown } from './app-steps';
import { measureCatalog } from './catalog-steps';
import { measureCustomer, measureCustomerList } from './customer-steps';
import { measureMap } from './map-steps';
import { measureProduct } from './product-steps';
import { measurePurchases } from './purchase-steps';
import { measureReports } from './report-steps';
import { openShop, shopAddress } from './shop-on-disk';
import { measureTags } from './tag-steps';
import { measureToday } from './today-steps';
import { measureUnsentSales, standInForServer } from './unsent-sales';
import { yearSize } from './year';

const runs = 5;
const years = numberAsked('years', 1);
const unsent = numberAsked('unsent', 0);
const slowdown = 4;
const cache = 'node_modules/.cache/bench';

declare const bench: typeof import('./in-page');

process.env.VITE_API_BASE_URL = 'https://server.example';
// Whoever started this may have meant a build for developers, which is much slower.
process.env.NODE_ENV = 'production';
await build({ logLevel: 'error', build: { outDir: cache } });
const server = await preview({ build: { outDir: cache }, preview: { port: 5190 } });
const address = shopAddress;
const shop = await openShop(years, { port: Number(new URL(server.resolvedUrls?.local[0] ?? '').port), fill });
const { context } = shop;

await installClocks(context);

const store = await openStorePage();
await openEverythingOnce();
await slowDown(store, slowdown);
if (unsent > 0) {
  await standInForServer(context);
  await store.evaluate(() => bench.signIn());
  await store.evaluate((count) => bench.fillQueue(count), unsent);
  await openEverythingOnce();
}

const thousandSales = Math.floor((yearSize.sales * years + unsent) / 1_000);
const queueLengths = unsent > 0 ? [unsent] : [0, 300, 1_000];
const options = { context, address, runs, slowdown, thousandSales };
const areas: Record<string, () => Promise<Measured[]>> = {
  sale: async () =>
    measureApp({
      ...options,
      emptyPage: await serveEmptyPage(),
      readPlainly: (tables) => store.evaluate((names) => bench.readPlainly(names), tables),
    }),
  afterSale: () => measureAfterSale(options),
  today: () => measureToday(options),
  reports: () => measureReports(options),
  catalog: () => measureCatalog(options),
  product: () => measureProduct(options),
  tags: () => measureTags(options),
  map: () => measureMap(options),
  customer: () => measureCustomer(options),
  customers: () => measureCustomerList(options),
  purchases: () => measurePurchases(options),
  unsent: () => measureUnsentSales({ ...options, queueLengths, store, openEverythingOnce }),
  snapshot: async () => [await measureSnapshot()],
};
const wanted = process.argv.slice(2).filter((name) => name in areas);
const titles = ['ms', 'goal', 'floor'].map((title) => title.padStart(7));
console.log(`\n${'step'.padEnd(50)}${titles.join('')}  floor is`);
for (const name of wanted.length > 0 ? wanted : Object.keys(areas)) printRows((await areas[name]?.()) ?? []);
await shop.close();
await server.close();
process.exit(0);

/** `years=3` */
function numberAsked(name: string, otherwise: number): number {
  const asked = process.argv.find((word) => word.startsWith(`${name}=`));
  return asked ? Number(asked.slice(name.length + 1)) : otherwise;
}

async function fill(emptyShop: BrowserContext): Promise<void> {
  const page = await openStorePage(emptyShop);
  await page.evaluate(() => bench.beginDemo());
  for (let yearsAgo = years - 1; yearsAgo >= 0; yearsAgo -= 1) {
    console.log(`Writing the sales of a year, ${yearsAgo} more to come …`);
    await page.evaluate((ago) => bench.fillYear(ago), yearsAgo);
  }
}

async function bundleScript(entry: string): Promise<string> {
  const bundle = await build({
    configFile: false,
    logLevel: 'error',
    define: { 'process.env.NODE_ENV': '"production"' },
    build: { write: false, lib: { entry, formats: ['iife'], name: 'bench' } },
  });
  const [output] = Array.isArray(bundle) ? bundle : [bundle];
  const chunk = output && 'output' in output ? output.output[0] : null;
  if (chunk?.type !== 'chunk') throw new Error(`${entry} could not be built.`);
  return chunk.code;
}

/** An empty page of the app's origin, with the store's modules in it. */
async function openStorePage(browser = context): Promise<Page> {
  const page = await browser.newPage();
  await page.route('**/bench', (route) =>
    route.fulfill({ contentType: 'text/html', body: '<!doctype html>' }),
  );
  await page.goto(`${address}bench`);
  await page.addScriptTag({ content: await bundleScript('tests/bench/in-page.ts') });
  return page;
}

async function serveEmptyPage(): Promise<string> {
  const script = await bundleScript('tests/bench/empty-page.tsx');
  const body = '<!doctype html><div id="root"></div><script src="/empty.js"></script>';
  await context.route('**/empty', (route) => route.fulfill({ contentType: 'text/html', body }));
  await context.route('**/empty.js', (route) =>
    route.fulfill({ contentType: 'text/javascript', body: script }),
  );
  return `${address}empty`;
}

/** As on every phone that is not new: what the app keeps for its lists is written while it has nothing else to do. */
async function openEverythingOnce(): Promise<void> {
  const page = await context.newPage();
  for (const path of ['sales/new', 'products', 'customers', 'purchases', 'settings']) {
    await page.goto(`${address}${path}`);
    while (!(await store.evaluate(() => bench.isEverythingCounted()))) await store.waitForTimeout(1_000);
    await page.waitForTimeout(10_000);
  }
  await page.close();
}

async function measureSnapshot(): Promise<Measured> {
  const times: number[] = [];
  const floor: number[] = [];
  for (let run = 0; run < runs; run += 1) {
    times.push(await store.evaluate(() => bench.writeSnapshot()));
    floor.push(await store.evaluate(() => bench.putPlainly()));
  }
  return { step: 'snapshot of 20,000 rows applied', times, floor, against: 'bulkPut' };
}

function printRows(measured: readonly Measured[]): void {
  const median = (times: readonly number[]) =>
    times.toSorted((a, b) => a - b)[Math.floor(times.length / 2)] ?? 0;
  for (const { step, times, goal, floor, against } of measured) {
    const [time, least] = [times, floor].map((values) =>
      values.length > 0 ? median(values).toFixed(0) : '',
    );
    const columns = [time, goal ?? '', least].map((value) => String(value).padStart(7));
    const isMissed = goal !== undefined && Number(time) > goal;
    console.log(`${step.padEnd(50)}${columns.join('')}  ${isMissed ? 'missed  ' : ''}${against}`);
  }
}
