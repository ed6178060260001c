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
  expect(openPrintWindow('<p>Чек</p>', { closeAfterPrint: true })).toBe(true);
  expect([opened.opener, opened.print.mock.calls.length]).toEqual([null, 0]);
  vi.advanceTimersByTime(250);
  expect([opened.print.mock.calls.length, opened.close.mock.calls.length]).toEqual([1, 0]);
  vi.advanceTimersByTime(500);
  expect(opened.close).toHaveBeenCalledTimes(1);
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
