import { type DictionaryFamily, translatorOf, type UiLocale } from '../../domain/text/translate';
import type { AuthFailureKind } from '../../sync/server/account-failures';
import { authMessagesRu } from './auth-texts.ru';
import { authMessagesUzLatn } from './auth-texts.uz';

export type AuthTextKey = keyof typeof authMessagesRu;

const authMessageDictionaries: DictionaryFamily<AuthTextKey> = {
  ru: authMessagesRu,
  'uz-Latn': authMessagesUzLatn,
};

export const translateAuthText = translatorOf(authMessageDictionaries);

const authFailureMessageKeys: Readonly<Record<AuthFailureKind, AuthTextKey>> = {
  'invalid-credentials': 'auth.error.invalidCredentials',
  'old-credentials': 'auth.error.oldCredentials',
  'current-password-invalid': 'auth.error.currentPasswordInvalid',
  'new-password-may-hold': 'auth.error.newPasswordMayHold',
  'rate-limited': 'auth.error.rateLimited',
  'session-expired': 'auth.error.sessionExpired',
  network: 'auth.error.network',
  'service-unavailable': 'auth.error.serviceUnavailable',
  'login-failed': 'auth.command.loginFailure',
  'password-change-failed': 'auth.command.passwordFailure',
  'logout-failed': 'auth.command.logoutFailure',
  'logout-blocked-pending-changes': 'auth.error.logoutBlockedPendingChanges',
};

export function authFailureMessageKey(failure: AuthFailureKind): AuthTextKey {
  return authFailureMessageKeys[failure];
}

/** What an account screen says went wrong: a known kind speaks the reader's language, so it comes first. */
export function authErrorText(
  locale: UiLocale,
  authFailure: AuthFailureKind | null,
  errorMessage: string | null,
): string | null {
  return authFailure ? translateAuthText(locale, authFailureMessageKey(authFailure)) : errorMessage;
}

/** A keyboard adds a space to the word that it proposes. Nobody sees it, and each sign-in needs it. */
export function lastSpaceNote(locale: UiLocale, password: string): string | false {
  return password !== password.trimEnd() && translateAuthText(locale, 'auth.passwordChange.spaceAtEnd');
}

/** The field of the current password is where a change of the password went wrong. */
export function isCurrentPasswordRefused(authFailure: AuthFailureKind | null): boolean {
  return authFailure === 'current-password-invalid' || authFailure === 'new-password-may-hold';
}
