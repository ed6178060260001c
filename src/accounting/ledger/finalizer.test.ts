import { expect, test } from 'vitest';
import { testId } from '../../store/test-device';
import {
  type FinalizerFields,
  finalizerFieldsOf,
  formatFinalizedBy,
  isPlaceholderUsername,
  localOwnerFinalizerFields,
  staffFallbackName,
} from './finalizer';

test.each([
  { username: ' SELLER ', isPlaceholder: true },
  { username: 'bazar-seller-0a1b2c', isPlaceholder: true },
  { username: 'owner-0A1B2C3D', isPlaceholder: true },
  { username: null, isPlaceholder: true },
  { username: 'seller1', isPlaceholder: false },
  { username: 'bestseller-0a1b2c', isPlaceholder: false },
  { username: 'seller-0a1b2', isPlaceholder: false },
])('"$username" is made up: $isPlaceholder', ({ username, isPlaceholder }) => {
  expect(isPlaceholderUsername(username)).toBe(isPlaceholder);
});

const seller = finalizerFieldsOf({
  id: testId(1),
  membershipId: testId(2),
  username: 'seller-0a1b2c3d',
  role: 'seller',
});

test.each<{ name: string; by: FinalizerFields | null; staffName?: string; text: string }>([
  { name: 'nobody known', by: { ...seller, finalizedByUsername: null }, text: 'Автор не зафиксирован' },
  { name: 'the demo', by: localOwnerFinalizerFields(), text: 'Владелец (локально)' },
  { name: 'a made-up name', by: seller, text: 'Продавец' },
  { name: 'a made-up name with a profile', by: seller, staffName: ' Дилноза ', text: 'Дилноза · продавец' },
  { name: 'an empty profile', by: seller, staffName: '  ', text: 'Продавец' },
  { name: 'a profile that only repeats the role', by: seller, staffName: 'Продавец', text: 'Продавец' },
  { name: 'a real name', by: { ...seller, finalizedByUsername: 'aziz' }, text: 'aziz · продавец' },
  {
    name: 'a name without a role',
    by: { ...seller, finalizedByUsername: 'aziz', finalizedByRole: null },
    text: 'aziz',
  },
  { name: 'a made-up name without a role', by: { ...seller, finalizedByRole: null }, text: 'Сотрудник' },
])('$name is shown as "$text"', ({ by, staffName, text }) => {
  const names = new Map(staffName === undefined ? [] : [[testId(1), staffName]]);
  expect(formatFinalizedBy(by, { byMembershipId: new Map(), byUserId: names }, 'ru')).toBe(text);
});

test('a long account name is cut only where it stands in for a profile', () => {
  expect(staffFallbackName({ username: 'a'.repeat(90), role: 'owner' })).toHaveLength(80);
});
