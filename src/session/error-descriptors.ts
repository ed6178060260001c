import { isSchemaValidationError } from '../domain/text/schema-issues';
import { type TranslationParameters, translateWithFallback, type UiLocale } from '../domain/text/translate';
import { validationErrorText } from '../domain/text/validation-texts';
import { syncProviderMessagesRu } from './sync-provider-texts.ru';
import { syncProviderMessagesUzLatn } from './sync-provider-texts.uz';

export type SyncProviderTextKey = keyof typeof syncProviderMessagesRu;

/** An error kept as data, so that its text follows the interface language. */
export type ErrorDescriptor =
  | { kind: 'localized'; key: SyncProviderTextKey; parameters?: TranslationParameters }
  | { kind: 'diagnostic'; message: string }
  | { kind: 'domain-schema'; error: unknown };

const dictionaries = { ru: syncProviderMessagesRu, 'uz-Latn': syncProviderMessagesUzLatn };

export function translateSyncProviderText(
  locale: UiLocale,
  key: SyncProviderTextKey,
  parameters?: TranslationParameters,
): string {
  return translateWithFallback(locale, key, dictionaries, syncProviderMessagesRu, parameters);
}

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
  if (isSchemaValidationError(error)) return { kind: 'domain-schema', error };
  return error instanceof Error
    ? diagnosticErrorDescriptor(error.message)
    : localizedErrorDescriptor(fallback);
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
