import { expect, test } from 'vitest';
import { HttpResponseBodyReadError, makeHttpTimeoutError } from '../../platform/http';
import {
  type AuthFailureKind,
  type AuthOperation,
  AuthResponseError,
  classifyAuthFailure,
  LogoutBlockedByPendingMutationsError,
} from './account-failures';

const invalidSession = 'auth-session-invalid';

test.each<[AuthOperation, number, string | null, AuthFailureKind]>([
  ['login', 401, null, 'invalid-credentials'],
  ['login', 401, invalidSession, 'invalid-credentials'],
  ['login', 404, null, 'login-failed'],
  ['login', 409, null, 'login-failed'],
  ['login', 429, invalidSession, 'rate-limited'],
  ['login', 503, null, 'service-unavailable'],
  ['change-password', 401, null, 'current-password-invalid'],
  ['change-password', 401, invalidSession, 'session-expired'],
  ['change-password', 401, ` ${invalidSession} `, 'current-password-invalid'],
  ['change-password', 404, null, 'session-expired'],
  ['change-password', 409, null, 'session-expired'],
  ['change-password', 400, null, 'password-change-failed'],
  ['change-password', 503, invalidSession, 'service-unavailable'],
  ['logout', 401, null, 'session-expired'],
  ['logout', 404, null, 'logout-failed'],
])('%s answered with %i and code %s: %s', (operation, statusCode, code, kind) => {
  expect(classifyAuthFailure(new AuthResponseError('refused', statusCode, code), operation)).toBe(kind);
});

test('a blank code counts as none', () => {
  expect(new AuthResponseError('refused', 401, '  ').code).toBeNull();
});

test('failures without an answer', () => {
  const network = [
    new TypeError('Failed to fetch'),
    new HttpResponseBodyReadError(new Error('reset')),
    makeHttpTimeoutError(10),
    new DOMException('left', 'AbortError'),
    new Error('Tried several times.', { cause: new TypeError('Failed to fetch') }),
  ];
  expect(network.map((error) => classifyAuthFailure(error, 'logout'))).toEqual(network.map(() => 'network'));
  expect(classifyAuthFailure(new SyntaxError('not JSON'), 'login')).toBe('login-failed');
  expect(classifyAuthFailure(new LogoutBlockedByPendingMutationsError(), 'login')).toBe(
    'logout-blocked-pending-changes',
  );
});
