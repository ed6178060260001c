export const purchaseUnitForms = { ru: ['закуп', 'закупа', 'закупов'], 'uz-Latn': 'ta xarid' } as const;
export const purchasePositionUnitForms = {
  ru: ['позиция', 'позиции', 'позиций'],
  'uz-Latn': 'ta pozitsiya',
} as const;
