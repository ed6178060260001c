import { expect, it } from 'vitest';
import { sampleId } from '../commands/sample-records';
import { localDataOwnerSchema, loginResponseSchema } from './session';

const user = { id: sampleId(90), username: 'aziz', role: 'seller' };
const reply = { id: 'session', token: 't', user, issuedAt: 1, expiresAt: 2 };

it('reads the shortest login reply', () => {
  expect(loginResponseSchema.parse(reply)).toEqual({
    ...reply,
    user: { ...user, passwordChangeRequired: false },
    discardLocalBusinessStateOnLogin: false,
  });
});

it.each([
  ['another id', { id: 'login' }],
  ['a blank token', { token: ' ' }],
  ['an e-mail that is no address', { user: { ...user, email: 'aziz' } }],
  ['a blank name to show', { user: { ...user, displayName: '  ' } }],
])('refuses a reply with %s', (_name, changes) => {
  expect(loginResponseSchema.safeParse({ ...reply, ...changes }).success).toBe(false);
});

it('wants to know whether the data belong to a business', () => {
  const owner = { id: 'owner', userId: sampleId(90), snapshotCursor: 0, updatedAt: 1 };
  expect(localDataOwnerSchema.safeParse({ ...owner, businessId: null }).success).toBe(true);
  expect(localDataOwnerSchema.safeParse(owner).success).toBe(false);
});
