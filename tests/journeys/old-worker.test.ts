import { readFile } from 'node:fs/promises';
import { createServer, type Server } from 'node:http';
import type { AddressInfo } from 'node:net';
import { extname, join } from 'node:path';
import { type Browser, chromium } from 'playwright';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { findChromium } from '../../scripts/chromium.mjs';

const types: Record<string, string> = {
  '.js': 'text/javascript',
  '.css': 'text/css',
  '.svg': 'image/svg+xml',
};

/** As a build of some years ago did it: every page comes from its own cache. */
const olderWorker = `
  self.addEventListener('install', (event) => event.waitUntil(
    caches.open('old-files').then((cache) => cache.put('/', new Response('<title>old</title>', { headers: { 'Content-Type': 'text/html' } })))));
  self.addEventListener('activate', (event) => event.waitUntil(self.clients.claim()));
  self.addEventListener('fetch', (event) => {
    if (event.request.mode === 'navigate') event.respondWith(caches.match('/'));
  });`;

let server: Server;
let browser: Browser;
let address: string;
let isOldBuild = false;
let documentLoads = 0;

beforeAll(async () => {
  server = createServer(async (request, response) => {
    const path = new URL(request.url ?? '/', 'http://localhost').pathname;
    const isDocument = extname(path) === '';
    if (isDocument) documentLoads += 1;
    const answer = (type: string, body: string | Buffer) =>
      response.writeHead(200, { 'Content-Type': type, 'Cache-Control': 'no-cache' }).end(body);
    if (isOldBuild && isDocument) return answer('text/html', '<title>old</title>');
    if (isOldBuild && path === '/sw.js') return answer('text/javascript', olderWorker);
    const file = await readFile(join('dist', isDocument ? 'index.html' : path)).catch(() => null);
    if (file === null) return response.writeHead(404).end();
    answer(isDocument ? 'text/html' : (types[extname(path)] ?? 'application/octet-stream'), file);
  });
  await new Promise<void>((resolve) => server.listen(0, resolve));
  address = `http://localhost:${(server.address() as AddressInfo).port}/`;
  browser = await chromium.launch({ executablePath: findChromium() ?? undefined });
});

afterAll(async () => {
  await browser.close();
  server.close();
});

test('a new phone loads the page once and keeps what is typed', async () => {
  documentLoads = 0;
  const page = await browser.newPage();
  await page.goto(address);
  await page.evaluate(() =>
    document.body.append(Object.assign(document.createElement('input'), { id: 'typed' })),
  );
  await page.locator('#typed').fill('100000');
  await page.waitForTimeout(10_000);
  expect(await page.locator('#typed').inputValue()).toBe('100000');
  expect(documentLoads).toBe(1);
  expect(
    await page.evaluate(() => navigator.serviceWorker.getRegistrations().then(({ length }) => length)),
  ).toBe(0);
});

test('a phone that an older build left with a worker ends without it and with the new page', async () => {
  isOldBuild = true;
  const page = await browser.newPage();
  await page.goto(address);
  await page.evaluate(async () => {
    await caches.open('transformers-cache');
    await navigator.serviceWorker.register('/sw.js');
    await navigator.serviceWorker.ready;
  });
  isOldBuild = false;

  await page.reload();
  expect(await page.title()).toBe('old');
  await expect.poll(() => page.title()).toBe('Mabrel');
  const left = () =>
    page.evaluate(async () => [
      (await navigator.serviceWorker.getRegistrations()).length,
      ...(await caches.keys()),
    ]);
  await expect.poll(left).toEqual([0, 'transformers-cache']);
});
