import type { UiLocale } from '../../domain/text/translate';
import { readPlainErrorMessage } from '../../platform/http';
import { translateAuthText } from '../../session/account/auth-texts';
import { type AuthFailureKind, classifyAuthFailure } from '../../sync/server/account-failures';
import { RequiredAppUpdateError } from '../../sync/server/required-update';
import { translateAppShellText } from '../../sync/status/app-shell-texts';
import { translateUpdateText } from '../../update/update-texts';

export interface LogoutFailure {
  kind: AuthFailureKind | 'app-update-required';
  /** The failure's own words, which exist in Russian only. */
  russianDetail: string | null;
}

export function logoutFailureOf(error: unknown): LogoutFailure {
  if (error instanceof RequiredAppUpdateError) {
    return { kind: 'app-update-required', russianDetail: error.payload.message ?? null };
  }
  return { kind: classifyAuthFailure(error, 'logout'), russianDetail: readPlainErrorMessage(error) };
}

export function logoutFailureText({ kind, russianDetail }: LogoutFailure, locale: UiLocale): string {
  if (kind === 'logout-blocked-pending-changes') {
    return translateAppShellText(locale, 'appShell.logout.errorPendingChanges');
  }
  if (kind === 'session-expired') return translateAuthText(locale, 'auth.error.sessionExpired');
  if (locale === 'ru' && russianDetail) return russianDetail;
  if (kind === 'app-update-required') return translateUpdateText(locale, 'update.requiredMessage');
  return translateAppShellText(locale, 'appShell.logout.errorFallback');
}
