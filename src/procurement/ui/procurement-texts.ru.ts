export const procurementMessagesRu = {
  'mobileProcurement.status.pending': 'Ожидается',
  'mobileProcurement.status.partial': 'Частично',
  'mobileProcurement.status.received': 'Получено',
  'mobileProcurement.status.closedShortage': 'С недостачей',
  'mobileProcurement.status.inTransit': 'В пути',
  'mobileProcurement.status.partiallyReceived': 'Частично получено',
  'mobileProcurement.status.closed': 'Закрыто',

  'mobileProcurement.field.note': 'Заметка',

  'mobileProcurement.purchases.allSuppliers': 'Все поставщики',
  'mobileProcurement.fallback.unknownSupplier': 'Неизвестный поставщик',
  'mobileProcurement.mode.operational': 'Рабочая',
  'mobileProcurement.mode.historical': 'История',
  'mobilePurchaseDetail.receipt.cargo': 'Карго',
  'mobilePurchaseDetail.receipt.noCargo': 'Без карго',
  'mobileProcurement.suppliers.regionChina': 'Китай · CNY',
  'mobileProcurement.suppliers.regionBishkek': 'Бишкек · KGS',

  'mobileProcurement.balance.label': 'Баланс',
  'mobileProcurement.balance.closed': 'Закрыт',
  'mobileProcurement.balance.ours': 'Мы должны',
  'mobileProcurement.balance.theirs': 'Нам должны',
} as const;
