import { translatorOf } from '../../domain/text/translate';
import { TranslatedError } from '../../domain/text/validation-texts';
import { saleRecordMessagesRu } from '../ledger/sale-record-texts.ru';
import { saleRecordMessagesUzLatn } from '../ledger/sale-record-texts.uz';
import { type VoidBlockingCode, voidBlockingMessageKeys, voidBlockingMessagesRu } from './void-blocking';
import { voidMessagesRu } from './void-texts.ru';
import { voidMessagesUzLatn } from './void-texts.uz';

const messagesRu = { ...saleRecordMessagesRu, ...voidMessagesRu };

export type VoidTextKey = keyof typeof messagesRu;

/** The void sheet speaks of the record as the history does, and has words of its own. */
export const translateVoidText = translatorOf<VoidTextKey>({
  ru: messagesRu,
  'uz-Latn': { ...saleRecordMessagesUzLatn, ...voidMessagesUzLatn },
});

/** A sale may be paid or voided elsewhere while its correction is typed: trying again would not help. */
export const voidRefusal = (code: VoidBlockingCode) =>
  new TranslatedError((locale) =>
    locale === 'ru' ? voidBlockingMessagesRu[code] : translateVoidText(locale, voidBlockingMessageKeys[code]),
  );
