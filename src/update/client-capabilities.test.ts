/*
 * Pins the version gate at its edges: the newest and the oldest served build must both reach the
 * needed number, and a needed number that is no positive whole number keeps it closed.
 */
import { expect, test } from 'vitest';
import { isClientCapabilityReleased } from './client-capabilities';

test.each([
  [149, 149, 149, true],
  [200, 148, 149, false],
  [148, 148, 149, false],
  [200, 200, 0, false],
  [200, 200, 1.5, false],
])('newest build %i, oldest served %i, needed %d: %s', (released, minSupported, required, isOpen) => {
  const versionInfo = { releasedAppVersionCode: released, minSupportedAppVersionCode: minSupported };
  expect(isClientCapabilityReleased(versionInfo, required)).toBe(isOpen);
});

test('without an answer from the server the gate stays closed', () => {
  expect(isClientCapabilityReleased(null, 149)).toBe(false);
});
