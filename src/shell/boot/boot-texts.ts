import { formatNumber } from '../../domain/format/numbers';
import {
  type DictionaryFamily,
  type TranslationParameters,
  translatorOf,
  type UiLocale,
} from '../../domain/text/translate';
import type { BootProgress, BootStage } from '../../sync/queue/sync-progress';
import { bootMessagesRu } from './boot-texts.ru';
import { bootMessagesUzLatn } from './boot-texts.uz';

export const productWordmark = 'Mabrel';

export type BootTextKey = keyof typeof bootMessagesRu;

export const bootMessageDictionaries: DictionaryFamily<BootTextKey> = {
  ru: bootMessagesRu,
  'uz-Latn': bootMessagesUzLatn,
};

export const translateBootText = translatorOf(bootMessageDictionaries);

const bootStageMessageKeys = {
  'opening-local-database': 'openingLocalDatabase',
  'upgrading-local-database': 'upgradingLocalDatabase',
  'preparing-full-snapshot': 'preparingFullSnapshot',
  'refreshing-data': 'refreshingData',
  'starting-full-sync': 'startingFullSync',
  'starting-incremental-sync': 'startingIncrementalSync',
  'connecting-to-server': 'connectingToServer',
  'pulling-data': 'pullingData',
  'applying-data': 'applyingData',
  'applying-empty': 'applyingEmpty',
  'checking-pending-changes': 'checkingPendingChanges',
  complete: 'complete',
  authenticating: 'authenticating',
  'changing-password': 'changingPassword',
} as const satisfies Record<BootStage, string>;

export interface BootStageText {
  label: string;
  detail: string;
}

export function bootStageText(locale: UiLocale, progress: BootProgress): BootStageText {
  switch (progress.stage) {
    case 'pulling-data':
      return bootStageTextByKey(locale, progress.stage, {
        records: formatNumber(progress.changesReceived, locale),
        pages: formatNumber(progress.pagesReceived, locale),
      });
    case 'applying-data':
      return bootStageTextByKey(locale, progress.stage, {
        applied: formatNumber(progress.changesApplied, locale),
        total: formatNumber(progress.changesTotal, locale),
      });
    default:
      return bootStageTextByKey(locale, progress.stage);
  }
}

function bootStageTextByKey(
  locale: UiLocale,
  stage: BootStage,
  counts?: TranslationParameters,
): BootStageText {
  const stem = `boot.progress.${bootStageMessageKeys[stage]}` as const;
  return {
    label: translateBootText(locale, `${stem}.label`),
    detail: translateBootText(locale, `${stem}.detail`, counts),
  };
}

export function bootStatusText(locale: UiLocale, status: 'checking-update' | 'preparing-workspace'): string {
  return translateBootText(
    locale,
    status === 'checking-update' ? 'boot.status.checkingUpdate' : 'boot.status.preparingWorkspace',
  );
}

/** An index of the local records that an update broke is named by its field, `searchText`. */
const brokenLocalIndex = 'searchText';

/** Browsers' own words where a site may store nothing. */
const blockedStorage = /denied permission|SecurityError/;

export const silentDatabaseDiagnostic = 'IndexedDB does not answer.';

export function bootErrorText(locale: UiLocale, diagnostic: string | null): string {
  if (!diagnostic) return translateBootText(locale, 'boot.error.noDiagnostic');
  if (diagnostic.startsWith(silentDatabaseDiagnostic)) {
    return translateBootText(locale, 'boot.error.silentDatabase');
  }
  if (blockedStorage.test(diagnostic)) return translateBootText(locale, 'boot.error.blockedStorage');
  return translateBootText(
    locale,
    diagnostic.includes(brokenLocalIndex) ? 'boot.error.localDataAfterUpdate' : 'boot.error.generic',
  );
}
