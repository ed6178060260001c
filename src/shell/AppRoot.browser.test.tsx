import { expect, onTestFinished, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { defaultMoneyConfig, getActiveMoneyConfig } from '../domain/format/money';
import { appSettingsSchema } from '../domain/records/app-settings';
import { readStartData, type StartData } from '../session/start-data';
import { posDatabase } from '../store/database';
import { clearDevice, signInOnDevice } from '../store/test-device';
import { withSessionLocks } from '../sync/account/data-ownership';
import { answerRequests } from '../sync/test-network';
import { renderInTest } from '../ui/render-in-test';
import { AppProviders } from './AppProviders';

function openApp(start?: StartData) {
  answerRequests(() => Response.json({}, { status: 503 }));
  const view = renderInTest(<AppProviders start={start} />);
  onTestFinished(async () => {
    view.unmount();
    await withSessionLocks(async () => undefined);
    vi.restoreAllMocks();
    localStorage.clear();
    await clearDevice();
  });
}

test('the first drawing already speaks the money of the business', async () => {
  await signInOnDevice();
  const moneyConfig = { ...defaultMoneyConfig, currency: 'KGS', label: 'сом' };
  const settings = { id: 'app', seedVersion: 1, roleProfiles: [], createdAt: 1, updatedAt: 1, moneyConfig };
  await posDatabase.appSettings.put(appSettingsSchema.parse(settings));
  openApp(await readStartData());
  expect(getActiveMoneyConfig()).toEqual(moneyConfig);
});

test('a required update waits until the sheet is closed in which somebody may be typing', async () => {
  await signInOnDevice();
  const refusal = () => Response.json({ versionCode: 9, minSupportedAppVersionCode: 8 }, { status: 426 });
  openApp();
  const sheet = page.getByRole('dialog', { name: 'Быстрое обучение' });
  await expect.element(sheet).toBeVisible();
  const sent = answerRequests(refusal);
  window.dispatchEvent(new Event('online'));
  await expect.poll(() => sent).not.toHaveLength(0);
  await new Promise((resolve) => setTimeout(resolve, 300));
  await expect.element(sheet).toBeVisible();
  await userEvent.keyboard('{Escape}');
  await expect.element(page.getByRole('dialog', { name: 'Нужна новая версия' })).toBeVisible();

  // Without a connection a reload would only take the page away.
  answerRequests(() => Promise.reject(new TypeError('Failed to fetch')));
  await page.getByRole('button', { name: 'Обновить web-версию' }).click();
  await expect.element(page.getByRole('alert')).toHaveTextContent(/Не удалось обновить web-версию/);
});

// The database does not get over these.
test.each([
  ['its upgrade learns that it takes minutes', true, 5_000, 'Это займёт несколько минут. Не закрывайте'],
  [
    'nothing learns what helps',
    false,
    10_300,
    'Телефон не открывает сохранённые данные. Нажмите «Повторить»',
  ],
] as const)('whoever waits for the database and %s', async (_, isUpgrading, patienceMs, words) => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'setInterval', 'clearInterval'] });
  answerRequests(() => Response.error());
  posDatabase.close({ disableAutoOpen: false });
  vi.spyOn(IDBFactory.prototype, 'open').mockReturnValue(new EventTarget() as IDBOpenDBRequest);
  const view = renderInTest(<AppProviders />);
  onTestFinished(() => {
    view.unmount();
    vi.useRealTimers();
    vi.restoreAllMocks();
    posDatabase.close({ disableAutoOpen: false });
  });
  await vi.advanceTimersByTimeAsync(patienceMs - 100);
  expect(page.getByText(words).query()).toBeNull();
  vi.spyOn(posDatabase, 'isOpen').mockReturnValue(isUpgrading);
  await vi.advanceTimersByTimeAsync(200);
  await expect.element(page.getByText(words)).toBeVisible();
  await vi.advanceTimersByTimeAsync(60_000);
  await expect.element(page.getByText(words)).toBeVisible();
});
