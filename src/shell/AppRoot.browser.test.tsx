import { expect, onTestFinished, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { posDatabase } from '../store/database';
import { answerRequests } from '../sync/test-network';
import { renderInTest } from '../ui/render-in-test';
import { AppProviders } from './AppProviders';

test('whoever waits for the upgrade of an old database learns that it takes minutes', async () => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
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
  const warning = page.getByText('Это займёт несколько минут. Не закрывайте приложение');
  await vi.advanceTimersByTimeAsync(4_900);
  expect(warning.query()).toBeNull();
  await vi.advanceTimersByTimeAsync(200);
  await expect.element(warning).toBeVisible();
});
