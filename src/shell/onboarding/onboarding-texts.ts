import {
  type TranslationParameters,
  translateWithFallback,
  type UiLocale,
} from '../../domain/text/translate';
import { onboardingMessagesRu } from './onboarding-texts.ru';
import { onboardingMessagesUzLatn } from './onboarding-texts.uz';

export type OnboardingTextKey = keyof typeof onboardingMessagesRu;

export const onboardingDictionaries = { ru: onboardingMessagesRu, 'uz-Latn': onboardingMessagesUzLatn };

export function translateOnboardingText(
  locale: UiLocale,
  key: OnboardingTextKey,
  parameters?: TranslationParameters,
): string {
  return translateWithFallback(locale, key, onboardingDictionaries, onboardingMessagesRu, parameters);
}
