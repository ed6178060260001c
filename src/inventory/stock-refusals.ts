// Why goods can't be received, counted or moved, or a warehouse named, like this. Whoever reads it has to do something
// else first: both languages say it.
import { TranslatedError } from '../domain/text/validation-texts';

export const stockRefusalTexts = {
  receiptWithoutCost: {
    ru: 'Сначала укажите текущую себестоимость товара. Приход нельзя оформить с себестоимостью 0.',
    'uz-Latn':
      'Avval tovarning joriy tannarxini kiriting. Tannarxi 0 boʻlgan kirimni rasmiylashtirib boʻlmaydi.',
  },
  surplusWithoutCost: {
    ru: 'Сначала укажите текущую себестоимость товара. Пополнение остатка нельзя оформить с себестоимостью 0.',
    'uz-Latn':
      'Avval tovarning joriy tannarxini kiriting. Tannarxi 0 boʻlsa, qoldiqni koʻpaytirib boʻlmaydi.',
  },
  costTooLarge: {
    ru: 'Себестоимость слишком большая. Проверьте, не попал ли в поле штрихкод.',
    'uz-Latn': 'Tannarx juda katta. Maydonga shtrixkod tushib qolmaganini tekshiring.',
  },
  countedTheSame: {
    ru: 'Корректировка не нужна: фактический остаток уже совпадает с текущим.',
    'uz-Latn': 'Tuzatish shart emas: amaldagi qoldiq hisobdagi bilan bir xil.',
  },
  changedDuringCount: {
    ru: 'Остаток изменился во время пересчёта. Проверьте фактический остаток и повторите корректировку.',
    'uz-Latn': 'Sanash vaqtida qoldiq oʻzgardi. Amaldagi qoldiqni tekshirib, tuzatishni takrorlang.',
  },
  storeChangedDuringCount: {
    ru: 'Магазин или склад изменился во время пересчёта. Проверьте остаток и повторите корректировку.',
    'uz-Latn': 'Sanash vaqtida doʻkon yoki ombor oʻzgardi. Qoldiqni tekshirib, tuzatishni takrorlang.',
  },
  storeNotChosen: {
    ru: 'Сначала выберите текущий магазин для складской операции.',
    'uz-Latn': 'Ombor amali uchun avval joriy doʻkonni tanlang.',
  },
  storeNotConfirmed: {
    ru: 'Подтвердите текущий магазин для складской операции.',
    'uz-Latn': 'Ombor amali uchun joriy doʻkonni tasdiqlang.',
  },
  placeClosed: {
    ru: 'Одна из выбранных локаций недоступна.',
    'uz-Latn': 'Tanlangan joylardan biri yashirilgan yoki oʻchirilgan.',
  },
  warehouseNameTaken: {
    ru: 'Контейнер с таким именем уже существует.',
    'uz-Latn': 'Bunday nomli ombor allaqachon bor.',
  },
} as const;

export const stockRefusal = (reason: keyof typeof stockRefusalTexts): TranslatedError =>
  new TranslatedError((locale) => stockRefusalTexts[reason][locale]);
