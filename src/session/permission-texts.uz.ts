import type { permissionMessagesRu } from './permission-texts.ru';

export const permissionMessagesUzLatn: Record<keyof typeof permissionMessagesRu, string> = {
  'permissions.canManageProducts': 'Tovarlar va hisob pozitsiyalarini faqat egasi oʻzgartira oladi.',
  'permissions.canCreateCustomers': 'Mijoz yaratish uchun huquq yetarli emas.',
  'permissions.canEditCustomers': 'Mijozni faqat egasi tahrirlay oladi.',
  'permissions.canRecordPayments': 'Qarz toʻlovini qayd etish uchun huquq yetarli emas.',
  'permissions.canVoidPayments': 'Qarz toʻlovini faqat egasi bekor qila oladi.',
  'permissions.canReceiveInventory': 'Tovar kirimini faqat egasi rasmiylashtira oladi.',
  'permissions.canAdjustInventory': 'Qoldiqni faqat egasi tuzata oladi.',
  'permissions.canTransferInventory': 'Tovarni koʻchirish uchun huquq yetarli emas.',
  'permissions.canDirectTransferInventory': 'Tovarni koʻchirish uchun huquq yetarli emas.',
  'permissions.canCreateInventoryLocations': 'Ombor konteynerlarini faqat egasi yarata oladi.',
  'permissions.canVoidSales': 'Savdolarni faqat egasi bekor qila oladi.',
  'permissions.canCreateExpenses': 'Xarajatlarni faqat egasi qayd eta oladi.',
  'permissions.canManageExpenseCategories': 'Xarajat toifalarini faqat egasi oʻzgartira oladi.',
  'permissions.canDeleteExpenses': 'Xarajatlarni faqat egasi oʻchira oladi.',
};
