import { afterEach, expect, test, vi } from 'vitest';
import {
  getThemeMode,
  readStoredThemeMode,
  setThemeMode,
  subscribeThemeMode,
  themeModeStorageKey,
} from './theme-mode';

afterEach(() => localStorage.clear());

test.each([
  ['dark', 'dark'],
  ['light', 'light'],
  ['Dark', null],
  ['system', null],
])('a stored «%s» counts as %s', (stored, mode) => {
  localStorage.setItem(themeModeStorageKey, stored);
  expect(readStoredThemeMode()).toBe(mode);
});

test('only a real change is applied, stored and told', () => {
  const listener = vi.fn();
  const unsubscribe = subscribeThemeMode(listener);
  const before = getThemeMode();
  const other = before === 'dark' ? 'light' : 'dark';
  setThemeMode(before);
  expect([listener.mock.calls.length, localStorage.getItem(themeModeStorageKey)]).toEqual([0, null]);
  setThemeMode(other);
  expect([listener.mock.calls.length, localStorage.getItem(themeModeStorageKey)]).toEqual([1, other]);
  expect(document.documentElement.dataset.theme).toBe(other);
  unsubscribe();
});
