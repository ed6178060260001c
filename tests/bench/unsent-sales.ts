import type { BrowserContext, Page, Route } from 'playwright';
import type { ChangeRecord } from '../../src/domain/commands/change-records';
import type { PullResponse, PushRequest, PushResponse } from '../../src/domain/commands/wire';
import { projectCommandChanges } from '../../src/store/implied-changes';
import { addLine, finalizeSale, goals, type Measured, newStep, openSaleScreen, slowDown } from './app-steps';

interface QueueBenchOptions {
  queueLengths: readonly number[];
  context: BrowserContext;
  address: string;
  runs: number;
  slowdown: number;
  /** A page that can look into the queue. */
  store: Page;
  openEverythingOnce: () => Promise<void>;
}

declare const bench: typeof import('./in-page');

/** A signed-in seller whose server is silent, after a day without a connection; then the server is back. */
export async function measureUnsentSales(options: QueueBenchOptions): Promise<Measured[]> {
  const { queueLengths, context, address, runs, slowdown, store, openEverythingOnce } = options;
  const server = await standInForServer(context);
  await store.evaluate(() => bench.signIn());
  const measured: Measured[] = [];
  for (const count of queueLengths) {
    const label = `with ${count} unsent sales`;
    const steps = {
      start: newStep(`start ${label}`, goals.start),
      line: newStep(`adding a line ${label}`, goals.letter),
      finalize: newStep(`finalizing ${label}`, goals.finalize),
      sending: newStep(`until all are sent, ${label}`),
    };
    await store.evaluate((wanted) => bench.fillQueue(wanted), count);
    // They came one by one over the day, and the phone had its time for each.
    await openEverythingOnce();
    for (let run = 0; run < runs; run += 1) {
      const page = await context.newPage();
      await slowDown(page, slowdown);
      steps.start.times.push(await openSaleScreen(page, address));
      await page.getByRole('button', { name: 'Добавить товар', exact: true }).click();
      steps.line.times.push(await addLine(page));
      steps.finalize.times.push(await finalizeSale(page));
      await page.close();
    }
    steps.sending.times.push(await sendAll(options, server));
    measured.push(...Object.values(steps));
  }
  return measured;
}

async function sendAll(
  { context, address, slowdown, store }: QueueBenchOptions,
  server: StandIn,
): Promise<number> {
  const page = await context.newPage();
  await slowDown(page, slowdown);
  server.isSilent = false;
  const start = performance.now();
  await page.goto(`${address}sales/new`);
  while ((await store.evaluate(() => bench.countUnsent())) > 0) await store.waitForTimeout(500);
  const time = performance.now() - start;
  server.isSilent = true;
  await page.close();
  return time;
}

interface StandIn {
  isSilent: boolean;
}

/** Takes every command at once, and sends back the rows that it implies. */
export async function standInForServer(context: BrowserContext): Promise<StandIn> {
  const server: StandIn = { isSilent: true };
  const changes: ChangeRecord[] = [];
  const firstVersion = 10;
  const latestCursor = () => firstVersion + changes.length;
  const push = ({ commands }: PushRequest): PushResponse => {
    const rows = commands.flatMap((command) => projectCommandChanges(command));
    for (const row of rows) changes.push({ ...row, version: latestCursor() + 1 });
    const result = { status: 'applied', errorCode: null, errorMessage: null } as const;
    return {
      results: commands.map(({ commandId }) => ({ commandId, ...result })),
      latestCursor: latestCursor(),
    };
  };
  const pull = ({ cursor }: { cursor: number }): PullResponse => ({
    changes: changes.slice(Math.max(0, cursor - firstVersion)),
    latestCursor: latestCursor(),
    hasMore: false,
    cacheShapeVersion: 7,
  });
  const answer = (route: Route) => {
    // A request without an answer waits until its page is closed.
    if (server.isSilent) return;
    const { pathname } = new URL(route.request().url());
    const headers = { 'access-control-allow-origin': '*' };
    const body = route.request().postDataJSON();
    if (pathname === '/api/sync/push') return route.fulfill({ json: push(body), headers });
    if (pathname === '/api/sync/pull') return route.fulfill({ json: pull(body), headers });
    return route.fulfill({ status: 404, headers });
  };
  await context.route('https://server.example/**', answer);
  return server;
}
