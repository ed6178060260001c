import { HttpResponseBodyReadError } from '../../platform/http';

export type AuthOperation = 'login' | 'change-password' | 'logout';

export type AuthFailureKind =
  | 'login-failed'
  | 'password-change-failed'
  | 'logout-failed'
  | 'rate-limited'
  | 'service-unavailable'
  | 'session-expired'
  | 'invalid-credentials'
  | 'old-credentials'
  | 'current-password-invalid'
  | 'new-password-may-hold'
  | 'network'
  | 'logout-blocked-pending-changes';

/** The server refused a login or a password change. */
export class AuthResponseError extends Error {
  override readonly name = 'AuthResponseError';
  readonly statusCode: number;
  readonly code: string | null;

  constructor(message: string, statusCode: number, code: unknown) {
    super(message);
    this.statusCode = statusCode;
    this.code = typeof code === 'string' && code.trim() !== '' ? code : null;
  }
}

/** A password is refused after a change whose answer never came: it may be the old one. */
export class NewPasswordMayHoldError extends AuthResponseError {}

export class LogoutBlockedByPendingMutationsError extends Error {
  override readonly name = 'LogoutBlockedByPendingMutationsError';

  constructor() {
    super(
      'Нельзя выйти, пока есть неподтвержденные изменения. Сначала дождитесь синхронизации или разберите ошибки.',
    );
  }
}

const genericKinds = {
  login: 'login-failed',
  'change-password': 'password-change-failed',
  logout: 'logout-failed',
} as const satisfies Record<AuthOperation, AuthFailureKind>;

const unauthorizedKinds = {
  login: 'invalid-credentials',
  'change-password': 'current-password-invalid',
  logout: 'session-expired',
} as const satisfies Record<AuthOperation, AuthFailureKind>;

export function toGenericAuthFailureKind(operation: AuthOperation): AuthFailureKind {
  return genericKinds[operation];
}

export function classifyAuthResponseFailure(
  statusCode: number,
  code: string | null,
  operation: AuthOperation,
): AuthFailureKind {
  if (statusCode === 429) return 'rate-limited';
  if (statusCode >= 500) return 'service-unavailable';
  if (code === 'auth-session-invalid' && operation !== 'login') return 'session-expired';
  if (operation === 'change-password' && (statusCode === 404 || statusCode === 409)) return 'session-expired';
  if (statusCode === 401) return unauthorizedKinds[operation];
  return toGenericAuthFailureKind(operation);
}

/**
 * The platform reports a request without an answer, and a body that is no UTF-8, as a `TypeError`. Whoever gave up after
 * several tries names the last one as the cause.
 */
export function isNetworkError(error: unknown): boolean {
  if (!(error instanceof Error)) return false;
  if (error instanceof TypeError || error instanceof HttpResponseBodyReadError) return true;
  return error.name === 'AbortError' || error.name === 'TimeoutError' || isNetworkError(error.cause);
}

export function classifyAuthFailure(error: unknown, operation: AuthOperation): AuthFailureKind {
  if (error instanceof LogoutBlockedByPendingMutationsError) return 'logout-blocked-pending-changes';
  if (error instanceof NewPasswordMayHoldError) {
    return operation === 'login' ? 'old-credentials' : 'new-password-may-hold';
  }
  if (error instanceof AuthResponseError) {
    return classifyAuthResponseFailure(error.statusCode, error.code, operation);
  }
  return isNetworkError(error) ? 'network' : toGenericAuthFailureKind(operation);
}
