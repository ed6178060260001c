import type { UiLocale } from '../../domain/text/translate';
import { readPlainErrorMessage } from '../../platform/http';
import { type BusinessUsersTextKey, translateBusinessUsersText } from './business-users-texts';

export type FeedbackKey = Extract<BusinessUsersTextKey, `mobileBusinessUsers.feedback.${string}`>;

/** What went wrong, kept so that it can be said in whatever language is chosen later. */
export interface StaffFeedbackError {
  translationKey: FeedbackKey;
  /** The server's own words, which are Russian. */
  russianDetail: string | null;
}

export function toStaffFeedbackError(error: unknown, translationKey: FeedbackKey): StaffFeedbackError {
  return { translationKey, russianDetail: readPlainErrorMessage(error) };
}

export function staffFeedbackText(error: StaffFeedbackError | null, locale: UiLocale): string | null {
  if (error === null) return null;
  const detail = locale === 'ru' ? error.russianDetail : null;
  return detail || translateBusinessUsersText(locale, error.translationKey);
}
