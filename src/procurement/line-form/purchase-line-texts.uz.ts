import type { purchaseLineMessagesRu } from './purchase-line-texts.ru';

export const purchaseLineMessagesUzLatn: Record<keyof typeof purchaseLineMessagesRu, string> = {
  'mobilePurchaseDetail.edit.line': '{number}-qator',
  'mobilePurchaseDetail.edit.fromCatalog': 'Katalogdan',
  'mobilePurchaseDetail.edit.findProduct': 'Mavjud tovarni topish',
  'mobilePurchaseDetail.edit.select': 'Tanlash',
  'mobilePurchaseDetail.edit.name': 'Nomi *',
  'mobilePurchaseDetail.edit.category': 'Turi / brendi',
  'mobilePurchaseDetail.edit.color': 'Rangi',
  'mobilePurchaseDetail.edit.sizeRange': 'Oʻlchamlar qatori',
  'mobilePurchaseDetail.edit.packSize': 'Pachkada, dona *',
  'mobilePurchaseDetail.edit.ordered': 'Buyurtma, dona *',
  'mobilePurchaseDetail.edit.price': 'Narxi ({currency})',
};
