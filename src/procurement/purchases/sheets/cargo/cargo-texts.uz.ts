import type { cargoMessagesRu } from './cargo-texts.ru';

export const cargoMessagesUzLatn: Record<keyof typeof cargoMessagesRu, string> = {
  'mobileProcurement.cargo.editTitle': 'Kargoni oʻzgartirish',
  'mobileProcurement.cargo.newTitle': 'Yangi kargo',
  'mobileProcurement.cargo.savedElsewhere': 'Bu kargo boshqa oynada saqlangan.',
  'mobileProcurement.cargo.formDescription': 'Bitta qop yoki pressda kelayotgan tovarlarni birlashtiring.',
  'mobileProcurement.cargo.addProduct': 'Tovar qoʻshish',
  'mobileProcurement.cargo.parameters': 'Kargo maʻlumotlari',
  'mobileProcurement.field.type': 'Turi',
  'mobileProcurement.cargo.name': 'Nomi / raqami',
  'mobileProcurement.cargo.arrival': 'Taxminiy kelish sanasi',
  'mobileProcurement.cargo.costUsd': 'Kargo narxi (USD)',

  'mobileProcurement.cargo.formEmpty': 'Kargo hozircha boʻsh',
  'mobileProcurement.cargo.formEmptyHint': 'Bitta qop yoki pressda keladigan tovarlarni tanlang.',
  'mobileProcurement.cargo.alreadyReceived': 'Qabul qilingan',
  'mobileProcurement.cargo.reserved': 'Kargoda: {pieces}',
  'mobileProcurement.action.remove': 'Olib tashlash',
  'mobileProcurement.cargo.available': 'Yana qoʻshish mumkin: {pieces}',
  'mobileProcurement.cargo.remainingField': 'Kargodagi qoldiq',
  'mobileProcurement.cargo.quantityField': 'Kargodagi miqdor',
  'mobileProcurement.cargo.lockedHint': 'Bu tovar toʻliq qabul qilingan, bu yerda faqat tarix uchun turibdi.',
  'mobileProcurement.cargo.summaryAllocated': '{pieces} kargoda',

  'mobileProcurement.cargo.pickerTitle': 'Kargoga tovar qoʻshish',
  'mobileProcurement.cargo.pickerDescription': 'Faqat hali kargoga solinmagan qoldiq koʻrinadi.',
  'mobileProcurement.cargo.pickerSearchLabel': 'Kargo uchun tovar qidirish',
  'mobileProcurement.cargo.pickerSearchPlaceholder': 'Tovar yoki yetkazib beruvchi',
  'mobileProcurement.cargo.none': 'Kargosiz',
  'mobileProcurement.cargo.add': 'qoʻshish',
  'mobileProcurement.cargo.pickerEmpty': 'Kargoga solinmagan bunday tovar topilmadi',
  'mobileProcurement.error.saveCargo': 'Kargoni saqlab boʻlmadi.',
};
