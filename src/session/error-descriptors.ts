import { isSchemaValidationError } from '../domain/text/schema-issues';
import { type TranslationParameters, translatorOf, type UiLocale } from '../domain/text/translate';
import { validationErrorText } from '../domain/text/validation-texts';
import { isStorageFull } from '../platform/full-storage';
import { UnsentChangesOfOthersError } from '../sync/queue/mutation-accounts';
import { syncProviderMessagesRu } from './sync-provider-texts.ru';
import { syncProviderMessagesUzLatn } from './sync-provider-texts.uz';

export type SyncProviderTextKey = keyof typeof syncProviderMessagesRu;

/** An error kept as data, so that its text follows the interface language. */
export type ErrorDescriptor =
  | { kind: 'localized'; key: SyncProviderTextKey; parameters?: TranslationParameters }
  | { kind: 'diagnostic'; message: string }
  | { kind: 'domain-schema'; error: unknown };

const dictionaries = { ru: syncProviderMessagesRu, 'uz-Latn': syncProviderMessagesUzLatn };

export const translateSyncProviderText = translatorOf(dictionaries);

export function localizedErrorDescriptor(
  key: SyncProviderTextKey,
  parameters?: TranslationParameters,
): ErrorDescriptor {
  return parameters ? { kind: 'localized', key, parameters } : { kind: 'localized', key };
}

export function diagnosticErrorDescriptor(message: string): ErrorDescriptor {
  return { kind: 'diagnostic', message };
}

export function errorDescriptorFor(error: unknown, fallback: SyncProviderTextKey): ErrorDescriptor {
  const obstacle = obstacleOnPhone(error);
  if (obstacle) return obstacle;
  if (isSchemaValidationError(error)) return { kind: 'domain-schema', error };
  return error instanceof Error
    ? diagnosticErrorDescriptor(error.message)
    : localizedErrorDescriptor(fallback);
}

/** What is in the way on this very phone, and who or what removes it; null for every other failure. */
export function obstacleOnPhone(error: unknown): ErrorDescriptor | null {
  if (isStorageFull(error)) return localizedErrorDescriptor('syncProvider.error.storageFull');
  if (!(error instanceof UnsentChangesOfOthersError)) return null;
  if (error.colleagueIds.length === 0) return localizedErrorDescriptor('syncProvider.error.unsentOfStranger');
  const name = error.colleagueNames.join(', ');
  return name === ''
    ? localizedErrorDescriptor('syncProvider.error.unsentOfSomeColleague')
    : localizedErrorDescriptor('syncProvider.error.unsentOfColleague', { name });
}

export function errorDescriptorText(descriptor: ErrorDescriptor | null, locale: UiLocale): string | null {
  if (descriptor === null) return null;
  switch (descriptor.kind) {
    case 'diagnostic':
      return descriptor.message;
    case 'localized':
      return translateSyncProviderText(locale, descriptor.key, descriptor.parameters);
    case 'domain-schema':
      return (
        validationErrorText(descriptor.error, locale) ??
        translateSyncProviderText(locale, 'syncProvider.error.syncFailed')
      );
  }
}
