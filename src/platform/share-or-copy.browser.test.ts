import { expect, test, vi } from 'vitest';
import { startFakeNativeShell } from './fake-native-shell';

const shareText = vi.fn();
const shell = startFakeNativeShell({ NativeShare: { shareText } });
const { shareOrCopyText } = await import('./share-or-copy');

test('a text leaves through the share sheet of the phone or the browser, else over the clipboard', async () => {
  const copy = vi.spyOn(navigator.clipboard, 'writeText').mockResolvedValue();
  expect(await shareOrCopyText('Отчёт', 'Две продажи')).toBe('shared');
  expect(shareText).toHaveBeenCalledWith({ title: 'Отчёт', text: 'Две продажи' });
  expect(copy).not.toHaveBeenCalled();

  shareText.mockRejectedValueOnce(new Error('no app takes texts'));
  expect(await shareOrCopyText('Отчёт', 'Две продажи')).toBe('copied');
  expect(copy).toHaveBeenCalledExactlyOnceWith('Две продажи');

  shell.leave();
  const closedByUser = new DOMException('closed', 'AbortError');
  Object.assign(navigator, { share: vi.fn().mockRejectedValue(closedByUser) });
  expect(await shareOrCopyText('Отчёт', 'Две продажи')).toBe('cancelled');
  expect(copy).toHaveBeenCalledOnce();
});
