// What a map does not allow. Whoever does not read why taps again: both languages say it.
import { TranslatedError } from '../../domain/text/validation-texts';

const refusalTexts = {
  tooManyRows: {
    ru: 'На одном уровне карты может быть максимум 80 рядов.',
    'uz-Latn': 'Xaritaning bitta darajasida koʻpi bilan 80 qator boʻlishi mumkin.',
  },
  tooManyCells: {
    ru: 'В одном ряду карты может быть максимум 80 ячеек.',
    'uz-Latn': 'Xaritaning bitta qatorida koʻpi bilan 80 katak boʻlishi mumkin.',
  },
  lastRow: {
    ru: 'Нельзя удалить последний ряд карты.',
    'uz-Latn': 'Xaritaning oxirgi qolgan qatorini oʻchirib boʻlmaydi.',
  },
  rowHoldsGoods: {
    ru: 'Нельзя удалить ряд с товарами. Сначала очистите ряд.',
    'uz-Latn': 'Qatorni oʻchirib boʻlmaydi: unda tovar bor. Avval qatorni tozalang.',
  },
  lastColumn: {
    ru: 'Нельзя удалить последнюю колонку карты.',
    'uz-Latn': 'Xaritaning oxirgi qolgan ustunini oʻchirib boʻlmaydi.',
  },
  columnHoldsGoods: {
    ru: 'Нельзя удалить крайнюю колонку: в одной из ячеек есть товары.',
    'uz-Latn': 'Chetki ustunni oʻchirib boʻlmaydi: kataklaridan birida tovar bor.',
  },
  lastCell: {
    ru: 'Нельзя удалить последнюю ячейку в ряду.',
    'uz-Latn': 'Qatorning oxirgi qolgan katagini oʻchirib boʻlmaydi.',
  },
  cellHoldsGoods: {
    ru: 'Нельзя удалить ячейку с товарами. Сначала уберите товары.',
    'uz-Latn': 'Katakni oʻchirib boʻlmaydi: unda tovar bor. Avval tovarni olib tashlang.',
  },
  cellsHoldGoods: {
    ru: 'Нельзя удалить выбранные ячейки с товарами. Сначала уберите товары.',
    'uz-Latn': 'Tanlangan kataklarni oʻchirib boʻlmaydi: ularda tovar bor. Avval tovarni olib tashlang.',
  },
  wholeRow: {
    ru: 'Нельзя удалить все ячейки в одном ряду.',
    'uz-Latn': 'Bitta qatorning hamma katagini oʻchirib boʻlmaydi.',
  },
  narrowest: {
    ru: 'Ячейка уже минимальной ширины.',
    'uz-Latn': 'Katak eng tor holatda.',
  },
  widest: {
    ru: 'Ячейка уже максимальной ширины.',
    'uz-Latn': 'Katak eng keng holatda.',
  },
  intoAisle: {
    ru: 'Нельзя перенести товар в проход или пустое место.',
    'uz-Latn': 'Tovarni yoʻlak yoki boʻsh joyga koʻchirib boʻlmaydi.',
  },
  outsideMap: {
    ru: 'Место назначения выходит за границы карты.',
    'uz-Latn': 'Tanlangan kataklar bu yerga sigʻmaydi: xarita tugab qoladi.',
  },
} as const;

export const mapRefusal = (reason: keyof typeof refusalTexts): TranslatedError =>
  new TranslatedError((locale) => refusalTexts[reason][locale]);
