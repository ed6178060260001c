// What the sale screen says of voice input before its code is there; all else comes with the code.
import { translatorOf } from '../domain/text/translate';

/**
 * The keys of this object are the list that the Uzbek texts are typed against, so a new message
 * starts here.
 */
export const voiceEntryMessagesRu = {
  'salesVoice.sheet.title': 'Голосовой ввод товара',
  'salesVoice.action.open': 'Открыть голосовой ввод товара',
  'salesVoice.action.chooseManually': 'Выбрать товар вручную',
  'salesVoice.code.loading': 'Открываю голосовой ввод…',
  'salesVoice.code.failed':
    'Голосовой ввод не загрузился. Проверьте интернет и попробуйте ещё раз или выберите товар вручную.',
  'salesVoice.action.retry': 'Повторить попытку',
};

/**
 * The `Record` type makes a missing or misspelt key a compile error, so neither language can fall
 * behind the other.
 */
export const voiceEntryMessagesUzLatn: Record<keyof typeof voiceEntryMessagesRu, string> = {
  'salesVoice.sheet.title': 'Tovarni ovoz bilan kiritish',
  'salesVoice.action.open': 'Tovarni ovoz bilan kiritishni ochish',
  'salesVoice.action.chooseManually': 'Tovarni qoʻlda tanlash',
  'salesVoice.code.loading': 'Ovoz bilan kiritish ochilmoqda…',
  'salesVoice.code.failed':
    'Ovoz bilan kiritishni yuklab boʻlmadi. Internetni tekshirib, qayta urinib koʻring yoki tovarni qoʻlda tanlang.',
  'salesVoice.action.retry': 'Qayta urinish',
};

/**
 * `VoiceSheet` reads its title, loading and failure texts through this, and so can speak before
 * the panel has loaded, or when it fails to.
 */
export const translateVoiceEntryText = translatorOf({
  ru: voiceEntryMessagesRu,
  'uz-Latn': voiceEntryMessagesUzLatn,
});
