import type { procurementMessagesRu } from './procurement-texts.ru';

export const procurementMessagesUzLatn: Record<keyof typeof procurementMessagesRu, string> = {
  'mobileProcurement.status.pending': 'Kutilmoqda',
  'mobileProcurement.status.partial': 'Qisman',
  'mobileProcurement.status.received': 'Qabul qilindi',
  'mobileProcurement.status.closedShortage': 'Kamomad bilan',
  'mobileProcurement.status.inTransit': 'Yoʻlda',
  'mobileProcurement.status.partiallyReceived': 'Qisman qabul qilindi',
  'mobileProcurement.status.closed': 'Yopilgan',

  'mobileProcurement.field.note': 'Izoh',

  'mobileProcurement.purchases.allSuppliers': 'Barcha yetkazib beruvchilar',
  'mobileProcurement.fallback.unknownSupplier': 'Nomaʻlum yetkazib beruvchi',
  'mobileProcurement.mode.operational': 'Ishchi',
  'mobileProcurement.mode.historical': 'Tarix',
  'mobilePurchaseDetail.receipt.cargo': 'Kargo',
  'mobilePurchaseDetail.receipt.noCargo': 'Kargosiz',
  'mobileProcurement.suppliers.regionChina': 'Xitoy · CNY',
  'mobileProcurement.suppliers.regionBishkek': 'Bishkek · KGS',

  'mobileProcurement.balance.label': 'Balans',
  'mobileProcurement.balance.closed': 'Yopilgan',
  'mobileProcurement.balance.ours': 'Qarzimiz',
  'mobileProcurement.balance.theirs': 'Bizga qarz',
};
