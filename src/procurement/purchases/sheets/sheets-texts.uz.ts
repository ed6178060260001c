import type { sheetsMessagesRu } from './sheets-texts.ru';

export const sheetsMessagesUzLatn: Record<keyof typeof sheetsMessagesRu, string> = {
  'mobileProcurement.payment.title': 'Toʻlov: {supplier}',
  'mobileProcurement.payment.description':
    'Yetkazib beruvchiga toʻlangan summani yozing — joriy qarz shunchaga kamayadi.',
  'mobileProcurement.payment.fullDebt': 'Butun qarz',
  'mobileProcurement.payment.date': 'Toʻlov sanasi',
  'mobileProcurement.payment.amount': 'Summa ({currency})',
  'mobileProcurement.payment.record': 'Yozish',
  'mobileProcurement.error.savePayment': 'Toʻlovni yozib boʻlmadi.',

  'mobileProcurement.shortage.title': 'Kamomad: {product}',
  'mobileProcurement.shortage.description':
    'Yetishmayotgan donalarni kiriting. Qatorning shu qismi ombor harakatisiz yopiladi.',
  'mobileProcurement.shortage.available': 'Kargosiz mavjud: {pieces}',
  'mobileProcurement.shortage.date': 'Kamomad sanasi',
  'mobileProcurement.field.quantity': 'Miqdor',
  'mobileProcurement.shortage.record': 'Yozish',
  'mobileProcurement.error.saveShortage': 'Kamomadni saqlab boʻlmadi.',

  'mobileProcurement.arrival.description':
    'Tovar qachon kelishini kuzatish uchun. Sanani keyin oʻzgartirish yoki olib tashlash mumkin.',
};
