import { translatorOf, type UiLocale } from '../../domain/text/translate';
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

const takeBackGoods: readonly VoidTextKey[] = ['sales.voidSheet.wayOut.return'];

/** Where the customer's money can't be put back as it was, the goods still come back as a return. */
const waysOut: Partial<Record<VoidBlockingCode, readonly VoidTextKey[]>> = {
  'later-debt-settlement': takeBackGoods,
  'already-has-reversal': takeBackGoods,
  'voided-return-offset': takeBackGoods,
  'unsupported-unpaid-payment-history': takeBackGoods,
  'multiple-sale-time-payments': takeBackGoods,
  'payment-amount-mismatch': ['sales.voidSheet.wayOut.overpaid', ...takeBackGoods],
  'payment-shared-across-sales': takeBackGoods,
  'payment-allocation-mismatch': takeBackGoods,
  'later-accounting-actions': takeBackGoods,
};

export function withWayOut(reason: string, code: VoidBlockingCode, locale: UiLocale): string {
  return [reason, ...(waysOut[code] ?? []).map((key) => translateVoidText(locale, key))].join(' ');
}

/** A sale may be paid or voided elsewhere while its correction is typed: trying again would not help. */
export const voidRefusal = (code: VoidBlockingCode) =>
  new TranslatedError((locale) => {
    const reason =
      locale === 'ru'
        ? voidBlockingMessagesRu[code]
        : translateVoidText(locale, voidBlockingMessageKeys[code]);
    return withWayOut(reason, code, locale);
  });
