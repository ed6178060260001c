import { expect, onTestFinished, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { startFakeNativeShell } from '../platform/fake-native-shell';
import { clearDevice } from '../store/test-device';
import { answerRequests } from '../sync/test-network';
import { renderInTest } from '../ui/render-in-test';

const exitApp = vi.fn();
const shell = startFakeNativeShell({ App: { exitApp, getInfo: () => ({ build: '200' }) } });
const { AppProviders } = await import('./AppProviders');

test("Android's back button leaves the app from the login", async () => {
  await clearDevice();
  answerRequests(() => Response.json({}, { status: 503 }));
  vi.spyOn(console, 'warn').mockImplementation(() => undefined);
  const view = renderInTest(<AppProviders />);
  onTestFinished(() => {
    view.unmount();
    vi.restoreAllMocks();
  });
  await expect.element(page.getByLabelText('Email')).toBeVisible();
  await expect.poll(() => shell.listenerCount('App', 'backButton')).toBe(1);
  shell.emit('App', 'backButton', { canGoBack: true });
  await expect.poll(() => exitApp).toHaveBeenCalledOnce();
});
