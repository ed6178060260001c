import { expect, test, vi } from 'vitest';
import { startFakeNativeShell } from './fake-native-shell';
import { subscribeToBackButton } from './native-shell';

const shell = startFakeNativeShell({ App: {} });

test('a listener removed before the shell has registered it does not stay behind', async () => {
  const stop = subscribeToBackButton(() => undefined);
  stop();
  const press = vi.fn();
  const stopListening = subscribeToBackButton(press);
  await vi.waitFor(() => {
    shell.emit('App', 'backButton', { canGoBack: false });
    expect(press).toHaveBeenCalled();
  }, 10_000);
  await vi.waitFor(() => expect(shell.listenerCount('App', 'backButton')).toBe(1), 10_000);

  stopListening();
  await vi.waitFor(() => expect(shell.listenerCount('App', 'backButton')).toBe(0), 10_000);
});
