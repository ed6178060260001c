// The words that the reports count with. Their Uzbek ones go without "ta".

export const settlementCountForms = {
  ru: ['погашение', 'погашения', 'погашений'],
  'uz-Latn': 'qarz toʻlovi',
} as const;
export const receiptCountForms = { ru: ['чек', 'чека', 'чеков'], 'uz-Latn': 'chek' } as const;
export const recordCountForms = { ru: ['запись', 'записи', 'записей'], 'uz-Latn': 'yozuv' } as const;
