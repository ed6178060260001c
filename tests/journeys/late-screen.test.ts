import { afterAll, beforeAll, expect, test } from 'vitest';
import { type BuiltApp, serveBuiltApp } from './app';

let app: BuiltApp;
beforeAll(async () => {
  app = await serveBuiltApp();
});
afterAll(() => app?.close());

test('a screen opens though the connection broke off when its code was fetched ahead', async () => {
  const page = await app.openDemo();
  const code = '**/CustomersPage*.js';
  await page.route(code, (route) => route.abort('internetdisconnected'));
  const brokenOff = page.waitForEvent('requestfailed', (request) => request.url().includes('CustomersPage'));
  await page.reload();
  await brokenOff;
  await page.unroute(code);
  await page.getByRole('link', { name: 'Клиенты' }).click();
  await page.getByRole('link', { name: /^Открыть клиента: Демо-клиент 2/ }).waitFor();
});

test('the voice sheet can be had again after it was asked for without a connection', async () => {
  const page = await app.openDemo();
  await page.getByRole('link', { name: 'Операции' }).click();
  const speak = page.getByRole('button', { name: /голос/i }).first();
  await speak.waitFor();
  await page.context().setOffline(true);
  await speak.click();
  const retry = page.getByRole('button', { name: 'Повторить попытку' });
  await retry.waitFor();
  await page.context().setOffline(false);
  // Only some browsers ask again for code that broke off on the way. For others the app loads itself anew, without the sheet.
  page.once('load', () => speak.click());
  await retry.click();
  await page.getByText('Говорите код или название товара').waitFor();
});

test('what a refused command needs is there before the connection goes', async () => {
  const page = await app.openDemo();
  const needed = ['command-renewals', 'returned-cart', 'returned-forms'];
  const loaded = () =>
    page.evaluate((needed) => {
      const files = performance.getEntriesByType('resource').map(({ name }) => name);
      return needed.filter((code) => files.some((file) => file.includes(code)));
    }, needed);
  await expect.poll(loaded).toEqual(needed);
});
