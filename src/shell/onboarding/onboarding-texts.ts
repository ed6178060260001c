import { translatorOf } from '../../domain/text/translate';
import { onboardingMessagesRu } from './onboarding-texts.ru';
import { onboardingMessagesUzLatn } from './onboarding-texts.uz';

export type OnboardingTextKey = keyof typeof onboardingMessagesRu;

export const onboardingDictionaries = { ru: onboardingMessagesRu, 'uz-Latn': onboardingMessagesUzLatn };

export const translateOnboardingText = translatorOf(onboardingDictionaries);
