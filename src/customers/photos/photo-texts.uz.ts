import type { photoTextsRu } from './photo-texts.ru';

export const photoTextsUz: Record<keyof typeof photoTextsRu, string> = {
  'customers.photo.field': 'Mijoz surati',
  'customers.photo.hint': 'Ixtiyoriy. Surat faqat internet bor paytda saqlanadi.',
  'customers.photo.take': 'Suratga olish',
  'customers.photo.choose': 'Galereyadan',
  'customers.photo.clear': 'Suratni olib tashlash',
  'customers.photo.remove': 'Suratni oʻchirish',
  'customers.photo.saving': 'Surat saqlanmoqda…',
  'customers.photo.saved': 'Mijoz surati saqlandi',
  'customers.photo.removed': 'Mijoz surati oʻchirildi',
  'customers.photo.needsInternet': 'Surat uchun internet kerak',
  'customers.photo.loadFailed': 'Suratni yuklab boʻlmadi.',
  'customers.photo.open': 'Mijoz surati: {name}',
  'customers.photo.add': 'Mijoz suratini qoʻshish: {name}',
  'customers.photo.sheet.title': 'Mijoz surati',
  'customers.photo.sheet.empty': 'Hali surat yoʻq.',
  'customers.photo.sheet.ownerOnly': 'Suratni faqat egasi almashtira yoki oʻchira oladi.',
  'customers.photo.error.offline': 'Surat saqlanmadi: buning uchun internet kerak.',
  'customers.photo.error.notSynced':
    'Surat saqlanmadi: mijoz hali serverga yetib bormadi. Suratni keyinroq mijoz kartasida qoʻshing.',
  'customers.photo.error.forbidden': 'Suratni faqat egasi almashtira yoki oʻchira oladi.',
  'customers.photo.error.invalid': 'Suratni oʻqib boʻlmadi. Uni qaytadan oling.',
  'customers.photo.error.failed': 'Suratni saqlab boʻlmadi. Qayta urinib koʻring.',
  'customers.photo.afterCreate.title': 'Mijoz suratsiz saqlandi',
  'customers.photo.afterCreate.offline': 'Surat uchun internet kerak. Uni keyinroq mijoz kartasida qoʻshing.',
  'customers.photo.afterCreate.failed': 'Suratni keyinroq mijoz kartasida qoʻshing.',
};
