import type { UiLocale } from '../../domain/text/translate';
import { TranslatedError } from '../../domain/text/validation-texts';
import { useText } from '../../ui/use-text';
import { translateStorageText } from './storage-texts';

export interface StorageFailure {
  /** In the words of whatever refused. */
  diagnostic: string | null;
}

export function storageActionErrorState(error: unknown, locale: UiLocale): StorageFailure {
  if (error instanceof TranslatedError) return { diagnostic: error.wordsIn(locale) };
  const message = error instanceof Error ? error.message.trim() : '';
  return { diagnostic: message || null };
}

export function useFailureText() {
  const t = useText(translateStorageText);
  return (
    key: 'mobileStorage.error.actionFailed' | 'mobileStorage.create.failed',
    { diagnostic }: StorageFailure,
  ): string =>
    diagnostic === null ? t(key) : `${t(key)} ${t('mobileStorage.error.details', { message: diagnostic })}`;
}
