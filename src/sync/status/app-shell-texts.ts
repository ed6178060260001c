import { type DictionaryFamily, translatorOf } from '../../domain/text/translate';
import { appShellTextsRu } from './app-shell-texts.ru';
import { appShellTextsUz } from './app-shell-texts.uz';
import { commandTextsRu } from './command-texts.ru';
import { commandTextsUz } from './command-texts.uz';
import { syncTextsRu } from './sync-texts.ru';
import { syncTextsUz } from './sync-texts.uz';

const appShellMessagesRu = { ...appShellTextsRu, ...syncTextsRu, ...commandTextsRu };
const appShellMessagesUzLatn = { ...appShellTextsUz, ...syncTextsUz, ...commandTextsUz };

export type AppShellTextKey = keyof typeof appShellMessagesRu;

const dictionaries: DictionaryFamily<AppShellTextKey> = {
  ru: appShellMessagesRu,
  'uz-Latn': appShellMessagesUzLatn,
};

/** The words of the frame around every page and of everything that tells about the synchronization. */
export const translateAppShellText = translatorOf(dictionaries);

export const storeSwitchErrorKeys = {
  'draft-blocked': 'appShell.storeSwitcher.error.draftBlocked',
  'draft-check-failed': 'appShell.storeSwitcher.error.draftCheckFailed',
  'select-failed': 'appShell.storeSwitcher.error.selectFailed',
  'switch-failed': 'appShell.storeSwitcher.error.switchFailed',
} as const satisfies Record<string, AppShellTextKey>;

export type StoreSwitchErrorCode = keyof typeof storeSwitchErrorKeys;
