export const newPurchaseMessagesRu = {
  'mobileProcurement.purchase.newTitle': 'Новый закуп',
  'mobileProcurement.purchase.newDescription':
    'Выберите поставщика и добавьте товары. Закуп останется редактируемым до приёмки.',
  'mobileProcurement.purchase.savedElsewhere': 'Этот закуп уже сохранён в другом окне.',
  'mobileProcurement.purchase.supplier': 'Поставщик',
  'mobileProcurement.purchase.selectSupplier': 'Выберите поставщика',
  'mobileProcurement.purchase.createSupplierHint':
    'Сначала создайте поставщика, затем выберите его для закупа.',
  'mobileProcurement.purchase.addSupplier': 'Добавить нового поставщика',
  'mobileProcurement.purchase.orderDate': 'Дата заказа',
  'mobileProcurement.purchase.lines': 'Строки закупа',
  'mobileProcurement.action.delete': 'Удалить',
  'mobileProcurement.purchase.extraCharacteristics': 'Дополнительные характеристики',
  'mobileProcurement.purchase.extraSummary': 'Цвет, размер и заметка',
  'mobileProcurement.purchase.addLine': 'Строка закупа',
  'mobileProcurement.purchase.extra': 'Дополнительно по закупу',
  'mobileProcurement.field.mode': 'Режим',
  'mobileProcurement.field.optional': 'Необязательно',
  'mobileProcurement.error.savePurchase': 'Не удалось сохранить закупку.',
} as const;
