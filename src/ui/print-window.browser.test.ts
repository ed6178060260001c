import { afterEach, beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { startFakeNativeShell } from '../platform/fake-native-shell';
import { escapeHtml, openPrintWindow } from './print-window';

beforeEach(() => {
  vi.useFakeTimers();
});
afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
});

function fakeWindow() {
  const opened = {
    opener: window as unknown,
    closed: false,
    document: document.implementation.createHTMLDocument(),
    focus: vi.fn(),
    print: vi.fn(),
    close: vi.fn(),
  };
  vi.spyOn(window, 'open').mockReturnValue(opened as unknown as Window);
  return opened;
}

test('prints a window that can not reach the app, then closes it', () => {
  const opened = fakeWindow();
  opened.print.mockImplementation(() => vi.advanceTimersByTime(3_000));
  expect(openPrintWindow('<p>Чек</p>', { closeAfterPrint: true })).toBe(true);
  expect([opened.opener, opened.print.mock.calls.length]).toEqual([null, 0]);
  vi.advanceTimersByTime(250);
  expect([opened.print.mock.calls.length, opened.close.mock.calls.length]).toEqual([1, 0]);
  vi.advanceTimersByTime(500);
  expect(opened.close).toHaveBeenCalledTimes(1);
});

test.each([
  { device: 'a computer', isPhone: false, busyMs: 200 },
  { device: 'a busy phone', isPhone: true, busyMs: 3_000 },
])('leaves the window to the preview where print did not wait for the user: $device', (given) => {
  const opened = fakeWindow();
  vi.spyOn(window, 'matchMedia').mockImplementation(
    (query) => ({ matches: given.isPhone && query === '(pointer: coarse)' }) as MediaQueryList,
  );
  opened.print.mockImplementation(() => vi.advanceTimersByTime(given.busyMs));
  openPrintWindow('<p>Чек</p>', { closeAfterPrint: true });
  vi.advanceTimersByTime(60_000);
  expect([opened.print.mock.calls.length, opened.close.mock.calls.length]).toEqual([1, 0]);
});

test('leaves a window alone that the user closed, and tells of a blocked one', () => {
  const opened = fakeWindow();
  openPrintWindow('');
  opened.closed = true;
  vi.advanceTimersByTime(250);
  expect(opened.print).not.toHaveBeenCalled();
  vi.spyOn(window, 'open').mockReturnValue(null);
  expect([openPrintWindow(''), vi.getTimerCount()]).toEqual([false, 0]);
});

test('asks the web view of the Android app for no window: it would leave the page', () => {
  const open = vi.spyOn(window, 'open').mockReturnValue(null);
  const shell = startFakeNativeShell({});
  onTestFinished(shell.leave);
  expect([openPrintWindow(''), open.mock.calls.length]).toEqual([false, 0]);
});

test('escapes each sign once', () => {
  expect(escapeHtml(`&<>"' &amp;`)).toBe('&amp;&lt;&gt;&quot;&#39; &amp;amp;');
});
