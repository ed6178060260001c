export const purchaseLineMessagesRu = {
  'mobilePurchaseDetail.edit.line': 'Строка {number}',
  'mobilePurchaseDetail.edit.fromCatalog': 'Из каталога',
  'mobilePurchaseDetail.edit.findProduct': 'Найти существующий товар',
  'mobilePurchaseDetail.edit.select': 'Выбрать',
  'mobilePurchaseDetail.edit.name': 'Название *',
  'mobilePurchaseDetail.edit.category': 'Тип / бренд',
  'mobilePurchaseDetail.edit.color': 'Цвет',
  'mobilePurchaseDetail.edit.sizeRange': 'Размерный ряд',
  'mobilePurchaseDetail.edit.packSize': 'Штук в пачке *',
  'mobilePurchaseDetail.edit.ordered': 'Заказано, шт. *',
  'mobilePurchaseDetail.edit.price': 'Цена ({currency})',
} as const;
