// What the screens of the reports count. As in the books, their Uzbek words go without "ta".

export const positionUnitForms = {
  ru: ['позиция', 'позиции', 'позиций'],
  'uz-Latn': 'pozitsiya',
} as const;
/**
 * The Russian forms stand in the order one, few, many: 1 оплата, 2 оплаты, 5 оплат. Uzbek needs a
 * single form for every number.
 */
export const paymentCountForms = { ru: ['оплата', 'оплаты', 'оплат'], 'uz-Latn': 'toʻlov' } as const;
export const customerUnitForms = { ru: ['клиент', 'клиента', 'клиентов'], 'uz-Latn': 'mijoz' } as const;
export const sellerCountForms = {
  ru: ['продавец', 'продавца', 'продавцов'],
  'uz-Latn': 'sotuvchi',
} as const;
export const returnCountForms = {
  ru: ['возврат', 'возврата', 'возвратов'],
  'uz-Latn': 'qaytarish',
} as const;
/**
 * Nominative forms, for a count that stands on its own.
 */
export const categoryCountForms = {
  ru: ['категория', 'категории', 'категорий'],
  'uz-Latn': 'kategoriya',
} as const;
export const operationUnitForms = {
  ru: ['операция', 'операции', 'операций'],
  'uz-Latn': 'operatsiya',
} as const;
export const storePointUnitForms = { ru: ['точка', 'точки', 'точек'], 'uz-Latn': 'nuqta' } as const;

/** «по 5 чекам» */
export const perReceiptForms = { ru: ['чеку', 'чекам', 'чекам'], 'uz-Latn': 'chek' } as const;
/** «2 оплаты от 1 клиента» */
export const payerForms = { ru: ['клиента', 'клиентов', 'клиентов'], 'uz-Latn': 'mijoz' } as const;
/** «Показать ещё 1 клиента» */
export const hiddenCustomerUnitForms = {
  ru: ['клиента', 'клиента', 'клиентов'],
  'uz-Latn': 'mijoz',
} as const;
/**
 * Accusative, for a phrase with a verb as in «Показать ещё 1 категорию». In Russian only the first
 * form differs from categoryCountForms; the Uzbek word is a different one too, so the two sets
 * can't replace each other.
 */
export const hiddenCategoryUnitForms = {
  ru: ['категорию', 'категории', 'категорий'],
  'uz-Latn': 'toifa',
} as const;
