import { afterEach, expect, it, vi } from 'vitest';
import { generateUuid } from './ids';

const version4 = /^[0-9a-f]{8}-[0-9a-f]{4}-4[0-9a-f]{3}-[89ab][0-9a-f]{3}-[0-9a-f]{12}$/;

afterEach(() => vi.unstubAllGlobals());

it('makes a UUID of version 4', () => {
  expect(generateUuid()).toMatch(version4);
});

it.each([
  [0x00, '00000000-0000-4000-8000-000000000000'],
  [0xff, 'ffffffff-ffff-4fff-bfff-ffffffffffff'],
])('makes one from random bytes where the platform has no generator', (byte, expected) => {
  vi.stubGlobal('crypto', { getRandomValues: (bytes: Uint8Array) => bytes.fill(byte) });
  expect(generateUuid()).toBe(expected);
});

it('never falls back to a weak source', () => {
  vi.stubGlobal('crypto', undefined);
  expect(generateUuid).toThrow('Secure random ID generation is unavailable in this runtime.');
});
