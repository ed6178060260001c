/*
 * Checks that unsaved work outlives a sudden death of the browser. A half-typed expense, changed
 * quantities and a note are entered, all browser processes are killed, and the app is opened again
 * from the same profile folder. That folder is the only thing that links the two runs, so both
 * have to open it. The helpers read the shared page variable when they are called, and so work on
 * the new page after the restart.
 */
import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import type { Page } from 'playwright';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { type BuiltApp, serveBuiltApp } from './app';

let app: BuiltApp;
let folder: string;
let page: Page;

beforeAll(async () => {
  app = await serveBuiltApp();
  folder = await mkdtemp(join(tmpdir(), 'mabrel-phone-'));
});
afterAll(async () => {
  // The browser has to let go of the folder before it is removed; the retries cover files that are
  // released late.
  await page.context().close();
  await app.close();
  await rm(folder, { recursive: true, force: true, maxRetries: 10 });
});

const button = (name: string | RegExp) => page.getByRole('button', { name });
const choose = (name: string) => page.getByText(name, { exact: true }).first().click();
const expenseName = () => page.getByLabel('Название расхода');

async function openOperations() {
  page = await app.openDemo(folder);
  await page.getByRole('link', { name: 'Операции' }).click();
  await button(/^Изменить заметку/).waitFor();
}

async function typeExpense(name: string, amount: string) {
  await expenseName().fill(name);
  await page.getByLabel(/^Сумма расхода/).fill(amount);
}

/** None of the browser's processes has time to put anything away. */
async function dieAtOnce() {
  const devtools = await page.context().browser()?.newBrowserCDPSession();
  if (!devtools) throw new Error('The browser is gone already.');
  const { processInfo } = await devtools.send('SystemInfo.getProcessInfo');
  // Listening starts before the first kill, or the close event could pass unheard and the wait
  // would never end.
  const isDead = new Promise((resolve) => page.context().once('close', resolve));
  // SIGKILL cannot be caught, so no process gets to tidy up. The list is gone through from its
  // end.
  for (const { id } of processInfo.reverse()) process.kill(id, 'SIGKILL');
  await isDead;
}

test('after a dead battery everything stands as it was typed and tapped last', async () => {
  await openOperations();
  await choose('Расходы');
  await typeExpense('Такси', '30000');
  // By then the browser has put its small storage on the disk, and does so again only after a minute.
  await page.waitForTimeout(6_000);
  await button('Сохранить расход').click();
  await page.getByText(/^Расход .* сохранен/).waitFor();
  // This second expense is typed but never saved, so only a kept draft can bring it back.
  await typeExpense('Аренда', '250000');
  await choose('Продажа');
  await button(/^Увеличить количество/)
    .first()
    .click({ clickCount: 6 });
  await button(/^Изменить заметку/).click();
  await page.getByPlaceholder('Заметка к операции').fill('Заберёт завтра');
  // The last changes get one second to be stored, far less than the minute named above.
  await page.waitForTimeout(1_000);
  await dieAtOnce();

  await openOperations();
  await page.getByText('Итого · 8 шт.').waitFor();
  expect(await button(/^Изменить заметку/).innerText()).toContain('Заберёт завтра');
  await choose('Расходы');
  expect(await expenseName().inputValue()).toBe('Аренда');
});
