import type { storageTextsRu } from './storage-texts.ru';

export const storageTextsUz: Record<keyof typeof storageTextsRu, string> = {
  'mobileStorage.error.actionFailed': 'Amalni bajarib boʻlmadi.',
  'mobileStorage.error.details': 'Tafsilotlar: {message}',
  'mobileStorage.delete.confirm': '«{label}» ombori oʻchirilsinmi? Bu amalni bekor qilib boʻlmaydi.',
  'mobileStorage.badge.system': 'tizimli',
  'mobileStorage.badge.store': 'doʻkon',
  'mobileStorage.badge.readOnly': 'faqat koʻrish',
  'mobileStorage.location.nameAria': 'Ombor nomi: {label}',
  'mobileStorage.action.moveUp': 'Yuqoriga',
  'mobileStorage.action.moveDown': 'Pastga',
  'mobileStorage.status.active': 'Faol',
  'mobileStorage.status.hidden': 'Yashirilgan',
  'mobileStorage.action.delete': 'Oʻchirish',
  'mobileStorage.hint.saveRename': 'Saqlash uchun Enter tugmasini bosing yoki fokusni olib tashlang',
  'mobileStorage.hint.delete.hasMovements':
    'Harakatlar tarixi bor: bu omborni faqat yashirish mumkin, oʻchirib boʻlmaydi.',
  'mobileStorage.hint.delete.hasPlacements':
    'Xaritada tovarlar belgilangan. Avval ombor xaritasini tozalang.',
  'mobileStorage.hint.delete.hasEmptyLevels':
    'Ombor boʻsh. Oʻchirilganda xaritaning boʻsh darajalari ham oʻchiriladi.',
  'mobileStorage.hint.delete.empty': 'Ombor boʻsh, uni oʻchirish mumkin.',
  'mobileStorage.create.failed': 'Omborni yaratib boʻlmadi.',
  'mobileStorage.title.owner.map': 'Tovarlarni joylashtirish',
  'mobileStorage.title.owner.warehouses': 'Omborlarni boshqarish',
  'mobileStorage.title.seller.map': 'Ombor xaritasi',
  'mobileStorage.title.seller.warehouses': 'Omborlar',
  'mobileStorage.tabs.aria': 'Ombor boshqaruvi boʻlimlari',
  'mobileStorage.tab.warehouses': 'Omborlar',
  'mobileStorage.tab.map': 'Ombor xaritasi',
  'mobileStorage.seller.empty': 'Bu doʻkonga hali ombor biriktirilmagan.',
  'mobileStorage.create.heading': 'Yangi ombor qoʻshish',
  'mobileStorage.create.nameAria': 'Yangi ombor nomi',
  'mobileStorage.create.placeholder': 'Nomi, masalan: C4 Blue',
  'mobileStorage.create.action': 'Yaratish',
  'mobileStorage.create.creating': 'Yaratilmoqda…',
  'mobileStorage.product.unnamed': 'Nomsiz',
};
