export const procurementReceiptMessagesRu = {
  'mobileProcurementReceipt.title': 'Приём: {product}',
  'mobileProcurementReceipt.status.voided': 'Аннулировано',
  'mobileProcurementReceipt.status.received': 'Товар получен',

  'mobileProcurementReceipt.quantity.fullPacks': '{count} полн. пач.',
  'mobileProcurementReceipt.quantity.loose': '{count} отдельно',
  'mobileProcurementReceipt.quantity.packSize': '{count} шт./пачка',
  'mobileProcurementReceipt.value.perPiece': '{amount}/шт.',
  'mobileProcurementReceipt.value.exchangeRate': '1 USD = {rate} {currency}',

  'mobileProcurementReceipt.label.received': 'Получено',
  'mobileProcurementReceipt.label.finalUnitCost': 'Итоговая себестоимость',
  'mobileProcurementReceipt.label.quantityBreakdown': 'Пачки и штуки',
  'mobileProcurementReceipt.label.finalCostTotal': 'Итого по себестоимости',

  'mobileProcurementReceipt.section.cost.title': 'Расчёт себестоимости',
  'mobileProcurementReceipt.section.cost.description':
    'Цена товара и карго сохранены на момент этого приёма.',
  'mobileProcurementReceipt.label.productUnitPrice': 'Цена товара',
  'mobileProcurementReceipt.label.productTotal': 'Товар, всего',
  'mobileProcurementReceipt.label.cargoUnitPrice': 'Карго за единицу',
  'mobileProcurementReceipt.label.cargoTotal': 'Стоимость карго',
  'mobileProcurementReceipt.label.supplierCurrencyRate': 'Курс USD / валюта поставщика',
  'mobileProcurementReceipt.label.uzsRate': 'Курс USD / {currency}',
  'mobileProcurementReceipt.label.calculatedUnitCost': 'Расчётная себестоимость',
  'mobileProcurementReceipt.label.manualFinalUnitCost': 'Итог после ручной корректировки',

  'mobileProcurementReceipt.section.placement.title': 'Размещение и продажа',
  'mobileProcurementReceipt.label.storage': 'Склад',
  'mobileProcurementReceipt.location.notFound': 'Локация не найдена',
  'mobileProcurementReceipt.location.historical': 'Исторический приём — остаток не изменялся',
  'mobileProcurementReceipt.label.wholesalePrice': 'Оптовая цена',
  'mobileProcurementReceipt.label.retailPrice': 'Розничная цена',
  'mobileProcurementReceipt.label.cargoType': 'Тип карго',
  'mobileProcurementReceipt.label.weight': 'Вес',
  'mobileProcurementReceipt.label.volume': 'Объём',
  'mobileProcurementReceipt.label.note': 'Примечание',
} as const;
