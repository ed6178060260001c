import type { catalogPickerMessagesRu } from './catalog-picker-texts.ru';

export const catalogPickerMessagesUzLatn: Record<keyof typeof catalogPickerMessagesRu, string> = {
  'mobileProcurementProductPicker.title': 'Katalogdan tanlash',
  'mobileProcurementProductPicker.description':
    'Tovar nomi va turi qoʻyiladi. Miqdor, rang va narxni xarid qatorida koʻrsatasiz.',
  'mobileProcurementProductPicker.search.label': 'Katalogdan qidirish',
  'mobileProcurementProductPicker.search.placeholder': 'Nom yoki brendning bir qismini kiriting',
  'mobileProcurementProductPicker.found.one': '1 ta tovar topildi',
  'mobileProcurementProductPicker.found.many': '{count} ta tovar topildi',
  'mobileProcurementProductPicker.visibleLimit': 'Birinchi {limit} tasi koʻrsatildi',
  'mobileProcurementProductPicker.empty.title': 'Hech narsa topilmadi',
  'mobileProcurementProductPicker.empty.description':
    'Soʻrovni tekshiring yoki yangi tovarni qoʻlda kiriting.',
  'mobileProcurementProductPicker.categoryFallback': 'Tur / brend koʻrsatilmagan',
  'mobileProcurementProductPicker.footer.manualEntry': 'Tovarni qoʻlda kiritish',
};
