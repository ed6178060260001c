import type { filtersMessagesRu } from './filters-texts.ru';

export const filtersMessagesUzLatn: Record<keyof typeof filtersMessagesRu, string> = {
  'mobileProcurement.period.all': 'barcha vaqt',
  'mobileProcurement.period.sevenDays': '7 kun',
  'mobileProcurement.period.thirtyDays': '30 kun',
  'mobileProcurement.period.custom': 'Boshqa davr',
  'mobileProcurement.purchases.filters.action': 'Filtrlar',
  'mobileProcurement.purchases.filters.changeLabel': 'Filtrlarni oʻzgartirish: {summary}',

  'mobileProcurement.filters.reportTitle': 'Hisobot filtrlari',
  'mobileProcurement.filters.purchasesTitle': 'Xaridlar filtrlari',
  'mobileProcurement.filters.description':
    'Yetkazib beruvchi va davr xaridlar hamda hisobotga buyurtma sanasi boʻyicha qoʻllanadi.',
  'mobileProcurement.filters.reset': 'Tozalash',
  'mobileProcurement.filters.done': 'Tayyor',
  'mobileProcurement.filters.supplier': 'Yetkazib beruvchi',
  'mobileProcurement.filters.select': 'Tanlash',
  'mobileProcurement.filters.period': 'Davr',

  'mobileProcurement.supplierPicker.title': 'Yetkazib beruvchini tanlash',
  'mobileProcurement.supplierPicker.description':
    'Faqat tanlangan yetkazib beruvchining maʻlumotlari koʻrinadi.',
  'mobileProcurement.supplierPicker.searchLabel': 'Yetkazib beruvchini qidirish',
  'mobileProcurement.supplierPicker.searchPlaceholder': 'Yetkazib beruvchi nomi',
  'mobileProcurement.supplierPicker.notFound': 'Yetkazib beruvchi topilmadi',
  'mobileProcurement.supplierPicker.notFoundDetail':
    'Yozilishini tekshiring yoki barcha yetkazib beruvchilarni tanlang.',

  'mobileProcurement.periodPicker.title': 'Davrni tanlash',
  'mobileProcurement.periodPicker.description': 'Davr xaridning buyurtma sanasi boʻyicha qoʻllanadi.',
  'mobileProcurement.periodPicker.from': 'Dan',
  'mobileProcurement.periodPicker.to': 'Gacha',
  'mobileProcurement.periodPicker.apply': 'Qoʻllash',
  'mobileProcurement.periodPicker.invalid': '«Dan» sanasi «Gacha» sanasidan keyin boʻlmasligi kerak.',
};
