import type { newPurchaseMessagesRu } from './new-purchase-texts.ru';

export const newPurchaseMessagesUzLatn: Record<keyof typeof newPurchaseMessagesRu, string> = {
  'mobileProcurement.purchase.newTitle': 'Yangi xarid',
  'mobileProcurement.purchase.newDescription':
    'Yetkazib beruvchini tanlab, tovarlarni qoʻshing. Xaridni qabulgacha oʻzgartirish mumkin.',
  'mobileProcurement.purchase.savedElsewhere': 'Bu xarid boshqa oynada saqlangan.',
  'mobileProcurement.purchase.supplier': 'Yetkazib beruvchi',
  'mobileProcurement.purchase.selectSupplier': 'Yetkazib beruvchini tanlang',
  'mobileProcurement.purchase.createSupplierHint':
    'Avval yetkazib beruvchini yarating, keyin uni xarid uchun tanlang.',
  'mobileProcurement.purchase.addSupplier': 'Yangi yetkazib beruvchi qoʻshish',
  'mobileProcurement.purchase.orderDate': 'Buyurtma sanasi',
  'mobileProcurement.purchase.lines': 'Xarid qatorlari',
  'mobileProcurement.action.delete': 'Oʻchirish',
  'mobileProcurement.purchase.extraCharacteristics': 'Qoʻshimcha maʻlumotlar',
  'mobileProcurement.purchase.extraSummary': 'Rang, oʻlcham va izoh',
  'mobileProcurement.purchase.addLine': 'Xarid qatori',
  'mobileProcurement.purchase.extra': 'Xarid haqida qoʻshimcha',
  'mobileProcurement.field.mode': 'Rejim',
  'mobileProcurement.field.optional': 'Ixtiyoriy',
  'mobileProcurement.error.savePurchase': 'Xaridni saqlab boʻlmadi.',
};
