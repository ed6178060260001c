import type { procurementReceiptMessagesRu } from './procurement-receipt-texts.ru';

export const procurementReceiptMessagesUzLatn: Record<keyof typeof procurementReceiptMessagesRu, string> = {
  'mobileProcurementReceipt.title': 'Qabul: {product}',
  'mobileProcurementReceipt.status.voided': 'Bekor qilingan',
  'mobileProcurementReceipt.status.received': 'Tovar qabul qilindi',

  'mobileProcurementReceipt.quantity.fullPacks': '{count} toʻliq pachka',
  'mobileProcurementReceipt.quantity.loose': '{count} dona alohida',
  'mobileProcurementReceipt.quantity.packSize': '{count} dona/pachka',
  'mobileProcurementReceipt.value.perPiece': '{amount}/dona',
  'mobileProcurementReceipt.value.exchangeRate': '1 USD = {rate} {currency}',

  'mobileProcurementReceipt.label.received': 'Qabul qilindi',
  'mobileProcurementReceipt.label.finalUnitCost': 'Yakuniy tannarx',
  'mobileProcurementReceipt.label.quantityBreakdown': 'Pachka va dona',
  'mobileProcurementReceipt.label.finalCostTotal': 'Tannarx boʻyicha jami',

  'mobileProcurementReceipt.section.cost.title': 'Tannarx hisobi',
  'mobileProcurementReceipt.section.cost.description':
    'Tovar va kargo narxi shu qabul paytidagidek saqlangan.',
  'mobileProcurementReceipt.label.productUnitPrice': 'Tovar narxi',
  'mobileProcurementReceipt.label.productTotal': 'Tovar, jami',
  'mobileProcurementReceipt.label.cargoUnitPrice': 'Bir donaga kargo',
  'mobileProcurementReceipt.label.cargoTotal': 'Kargo, jami',
  'mobileProcurementReceipt.label.supplierCurrencyRate': 'USD / yetkazib beruvchi valyutasi kursi',
  'mobileProcurementReceipt.label.uzsRate': 'USD / {currency} kursi',
  'mobileProcurementReceipt.label.calculatedUnitCost': 'Hisoblangan tannarx',
  'mobileProcurementReceipt.label.manualFinalUnitCost': 'Qoʻlda tuzatilgan tannarx',

  'mobileProcurementReceipt.section.placement.title': 'Joyi va sotuv narxi',
  'mobileProcurementReceipt.label.storage': 'Ombor',
  'mobileProcurementReceipt.location.notFound': 'Joy topilmadi',
  'mobileProcurementReceipt.location.historical': 'Tarixiy qabul — qoldiq oʻzgarmagan',
  'mobileProcurementReceipt.label.wholesalePrice': 'Ulgurji narx',
  'mobileProcurementReceipt.label.retailPrice': 'Chakana narx',
  'mobileProcurementReceipt.label.cargoType': 'Kargo turi',
  'mobileProcurementReceipt.label.weight': 'Vazn',
  'mobileProcurementReceipt.label.volume': 'Hajm',
  'mobileProcurementReceipt.label.note': 'Izoh',
};
