// The words that counted things are followed by: one, few and many in Russian, a single form in Uzbek.

export const itemUnitForms = { ru: ['товар', 'товара', 'товаров'], 'uz-Latn': 'ta tovar' } as const;
export const pieceUnitForms = { ru: ['шт.', 'шт.', 'шт.'], 'uz-Latn': 'dona' } as const;
/** The word alone, as it stands in a field for pieces. */
export const pieceUnits = { ru: pieceUnitForms.ru[0], 'uz-Latn': pieceUnitForms['uz-Latn'] } as const;
export const locationPointUnitForms = { ru: ['точка', 'точки', 'точек'], 'uz-Latn': 'ta joy' } as const;
