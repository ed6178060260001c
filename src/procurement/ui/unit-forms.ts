export const purchaseUnitForms = { ru: ['закуп', 'закупа', 'закупов'], 'uz-Latn': 'ta xarid' } as const;
export const purchasePositionUnitForms = {
  ru: ['позиция', 'позиции', 'позиций'],
  'uz-Latn': 'ta pozitsiya',
} as const;
export const rowUnitForms = { ru: ['строка', 'строки', 'строк'], 'uz-Latn': 'ta qator' } as const;
export const supplierUnitForms = {
  ru: ['поставщик', 'поставщика', 'поставщиков'],
  'uz-Latn': 'ta yetkazib beruvchi',
} as const;
export const openPurchaseUnitForms = {
  ru: ['открытый закуп', 'открытых закупа', 'открытых закупов'],
  'uz-Latn': 'ta ochiq xarid',
} as const;
export const receivingPositionUnitForms = {
  ru: ['позиция к приёмке', 'позиции к приёмке', 'позиций к приёмке'],
  'uz-Latn': 'ta qabul pozitsiyasi',
} as const;
export const receiptOperationUnitForms = {
  ru: ['операция приёмки', 'операции приёмки', 'операций приёмки'],
  'uz-Latn': 'ta qabul amali',
} as const;
export const cargoInTransitUnitForms = {
  ru: ['карго в пути', 'карго в пути', 'карго в пути'],
  'uz-Latn': 'ta yoʻldagi kargo',
} as const;
