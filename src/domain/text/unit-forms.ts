// The words that counted things are followed by: one, few and many in Russian, a single form in Uzbek.

export const itemUnitForms = { ru: ['товар', 'товара', 'товаров'], 'uz-Latn': 'ta tovar' } as const;
export const pieceUnitForms = { ru: ['шт.', 'шт.', 'шт.'], 'uz-Latn': 'dona' } as const;
