import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterAll, beforeAll, test } from 'vitest';
import { type ModelHub, startModelHub } from '../speech/model-hub';
import { writeSpokenFile } from '../speech/spoken-file';
import { heardPhrase } from '../speech/tiny-model';
import { type BuiltApp, serveBuiltApp } from './app';

let hub: ModelHub;
let app: BuiltApp;

beforeAll(async () => {
  const spoken = join(tmpdir(), `mabrel-spoken-${process.pid}.wav`);
  writeSpokenFile(spoken);
  hub = await startModelHub();
  app = await serveBuiltApp({ modelHub: hub.url, spoken });
});
afterAll(async () => {
  await app?.close();
  hub?.close();
});

test('goods are added by saying them, also after the network broke off in the middle of the model', async () => {
  const page = await app.openDemo();
  await page.getByRole('link', { name: 'Операции' }).click();
  await page.getByRole('button', { name: 'Изменить заметку' }).waitFor();
  hub.setReachable(false);
  await page.getByRole('button', { name: /голос/i }).first().click();
  await page.getByText(/Ошибка локального распознавания речи\. Для первого запуска нужен интернет/).waitFor();

  hub.setReachable(true);
  await page
    .getByRole('dialog')
    .getByRole('button', { name: /микрофон|голос|слуша/i })
    .first()
    .click();
  await page.getByRole('dialog').getByText(heardPhrase).waitFor();
  await page
    .getByRole('dialog')
    .getByText(/2512 Классик/)
    .first()
    .waitFor();
});
