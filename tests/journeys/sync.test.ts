import { afterAll, beforeAll, expect, test } from 'vitest';
import { startTestServer, type TestServer } from '../server/server';
import { type BuiltApp, serveBuiltApp } from './app';

let server: TestServer;
let app: BuiltApp;

beforeAll(async () => {
  server = await startTestServer();
  app = await serveBuiltApp(server.url);
});
afterAll(async () => {
  await app.close();
  await server.close();
});

test('x', async () => {
  const page = await app.openPhone();
  page.on('console', (m) => console.log(m.text()));
  await page.waitForTimeout(1500);
  await page.screenshot({ path: '/tmp/a.png' });
  console.log(await page.locator('body').innerText());
  const [, , seller] = server.business.members;
  await page.getByLabel('Email').fill(seller?.email ?? '');
  await page
    .getByLabel('Пароль')
    .first()
    .fill(seller?.password ?? '');
  await page.keyboard.press('Enter');
  await page.waitForTimeout(5000);
  await page.screenshot({ path: '/tmp/b.png' });
  console.log(await page.locator('body').innerText());
  await page.getByRole('link', { name: 'Операции' }).click();
  await page.waitForTimeout(1500);
  console.log(await page.locator('body').innerText());
  await page.screenshot({ path: '/tmp/c.png' });
});
