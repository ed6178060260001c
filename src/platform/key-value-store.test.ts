import { afterEach, expect, test, vi } from 'vitest';
import { persistentStore } from './key-value-store';

afterEach(() => {
  vi.unstubAllGlobals();
  Reflect.deleteProperty(globalThis, 'localStorage');
});

test('a full store refuses new texts and still gives the old ones', () => {
  vi.stubGlobal('localStorage', {
    getItem: () => 'dark',
    setItem: () => {
      throw new DOMException('full', 'QuotaExceededError');
    },
  });
  expect(persistentStore.write('theme', 'light')).toBe(false);
  expect(persistentStore.read('theme')).toBe('dark');
});

test('a browser that throws when asked for its storage has nothing stored', () => {
  Object.defineProperty(globalThis, 'localStorage', {
    configurable: true,
    get: () => {
      throw new DOMException('blocked', 'SecurityError');
    },
  });
  expect(persistentStore.read('theme')).toBeNull();
  expect(persistentStore.write('theme', 'light')).toBe(false);
  expect(persistentStore.remove('theme')).toBe(false);
});
