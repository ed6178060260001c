/*
 * Pairs the Russian and Uzbek Latin message tables of the settings screens and builds one
 * translator from each pair. The keys of the Russian settings table double as the type for code
 * that passes such keys around.
 */
import { translatorOf } from '../../domain/text/translate';
import { preferencesMessagesRu, seasonSettingsMessagesRu, settingsMessagesRu } from './settings-texts.ru';
import {
  preferencesMessagesUzLatn,
  seasonSettingsMessagesUzLatn,
  settingsMessagesUzLatn,
} from './settings-texts.uz';

export type SettingsTextKey = keyof typeof settingsMessagesRu;

export const translateSettingsText = translatorOf({
  ru: settingsMessagesRu,
  'uz-Latn': settingsMessagesUzLatn,
});

export const translatePreferencesText = translatorOf({
  ru: preferencesMessagesRu,
  'uz-Latn': preferencesMessagesUzLatn,
});

export const translateSeasonSettingsText = translatorOf({
  ru: seasonSettingsMessagesRu,
  'uz-Latn': seasonSettingsMessagesUzLatn,
});
