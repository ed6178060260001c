import { expect, test } from 'vitest';
import type { VisibilityIdentity } from '../../domain/records/sync';
import { hasLostVisibility } from './visibility-losses';

const access = { locationId: 'hall', canViewStock: true, canTransferFrom: true, canReceiveInto: false };
const member = { userId: 'u', businessId: 'b', membershipId: 'm' };
const visible = { primaryStockLocationId: 'hall', activeStoreIds: ['a', 'b'], locationAccess: [access] };
const seller: VisibilityIdentity = { role: 'seller', ...member, assignedStoreId: 'a', ...visible };

test.each<[string, Partial<Extract<VisibilityIdentity, { role: 'seller' }>>, boolean]>([
  ['the same', {}, false],
  ['one more store', { activeStoreIds: ['a', 'b', 'c'] }, false],
  ['one more right', { locationAccess: [{ ...access, canReceiveInto: true }] }, false],
  ['one store less', { activeStoreIds: ['a'] }, true],
  ['one right less', { locationAccess: [{ ...access, canTransferFrom: false }] }, true],
  ['no location', { locationAccess: [] }, true],
  ['another store to work in', { assignedStoreId: 'b' }, true],
  ['another membership', { membershipId: 'n' }, true],
])('a member who sees %s', (_, change, hasLost) => {
  expect(hasLostVisibility(seller, { ...seller, ...change })).toBe(hasLost);
});
