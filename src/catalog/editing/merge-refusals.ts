// Why two cards can't be made one. Mostly another card has to be chosen, or the stock put right first: both languages say it.
import { type TranslationParameters, translatorOf } from '../../domain/text/translate';
import { TranslatedError } from '../../domain/text/validation-texts';

const mergeRefusalsRu = {
  hasAliases:
    'Этот товар уже объединяет другие позиции. Сначала выберите его основным товаром, чтобы не создавать цепочку объединений.',
  severalVariants: 'Товар «{name}» нельзя слить автоматически: у него несколько позиций.',
  noVariant: 'У товара «{name}» нет активной учетной позиции.',
  mergedAlready: 'Товар «{name}» уже объединён с другой учётной позицией.',
  otherColor:
    'Нельзя объединить разные цвета: «{name}» — {color}, «{otherName}» — {otherColor}. Все штуки стали бы одного цвета. Оставьте две карточки, а чтобы не путать, добавьте цвет в названия.',
  mainArchived: 'Основная учётная позиция должна быть активной.',
  lotBelowZero:
    'Нельзя объединить карточки: у дубля отрицательный остаток партии. Сначала исправьте остаток корректировкой.',
  stockBelowZero:
    'Нельзя объединить карточки: у дубля отрицательный остаток. Сначала исправьте остаток корректировкой.',
  stockWithoutLot:
    'У дубля есть остаток без партии — его нельзя перенести автоматически. Сделайте корректировку остатка по этому товару и повторите объединение.',
  lotMissing: 'Не найдена партия остатка дубля. Обновите данные и повторите объединение.',
  tooManyLots:
    'Слишком много партий остатка для одного объединения. Сведите остаток корректировкой и повторите.',
};

type MergeRefusalKey = keyof typeof mergeRefusalsRu;

const mergeRefusalsUzLatn: Record<MergeRefusalKey, string> = {
  hasAliases:
    'Bu tovarga boshqa kartochkalar birlashtirilgan. Avval uni asosiy tovar qilib tanlang: birlashtirilgan tovarni yana boshqasiga qoʻshib boʻlmaydi.',
  severalVariants: '«{name}» tovarini birlashtirib boʻlmaydi: uning bir nechta varianti bor.',
  noVariant: '«{name}» tovarining faol varianti yoʻq.',
  mergedAlready: '«{name}» tovari allaqachon boshqasi bilan birlashtirilgan.',
  otherColor:
    'Har xil ranglarni birlashtirib boʻlmaydi: «{name}» — {color}, «{otherName}» — {otherColor}. Birlashtirilsa, hammasi bitta rangda hisoblanadi. Ikkala kartochkani qoldirib, adashmaslik uchun nomlariga rangini qoʻshing.',
  mainArchived: 'Asosiy tovarning varianti faol boʻlishi kerak.',
  lotBelowZero:
    'Kartochkalarni birlashtirib boʻlmaydi: dublikat partiyasining qoldigʻi manfiy. Avval qoldiqni tuzating.',
  stockBelowZero:
    'Kartochkalarni birlashtirib boʻlmaydi: dublikatning qoldigʻi manfiy. Avval qoldiqni tuzating.',
  stockWithoutLot:
    'Dublikat qoldigʻining bir qismi partiyasiz, uni avtomatik oʻtkazib boʻlmaydi. Shu tovar qoldigʻini tuzatib, birlashtirishni takrorlang.',
  lotMissing:
    'Dublikat qoldigʻining partiyasi topilmadi. Maʻlumotlarni yangilab, birlashtirishni takrorlang.',
  tooManyLots:
    'Bitta birlashtirish uchun partiyalar juda koʻp. Qoldiqni tuzatib kamaytiring va qayta urinib koʻring.',
};

const translateMergeRefusal = translatorOf({ ru: mergeRefusalsRu, 'uz-Latn': mergeRefusalsUzLatn });

export const mergeRefusal = (key: MergeRefusalKey, parameters?: TranslationParameters): TranslatedError =>
  new TranslatedError((locale) => translateMergeRefusal(locale, key, parameters));
