/** Why a sale, a return or a debt entry can't be voided, in the words that the operations refuse with. */
export const voidBlockingMessagesRu = {
  'sale-lines-missing': 'У этой продажи нет строк, которые можно аннулировать.',
  'stock-movements-missing': 'Для этой продажи не найдены движения по остаткам.',
  'stock-movement-type-changed': 'Аннулировать можно только продажу с исходными движениями без изменений.',
  'stock-movement-direction-invalid': 'Исходные движения продажи должны списывать товар в минус.',
  'stock-movement-mismatch': 'Движения по остатку не совпадают со строками этой продажи.',
  'later-debt-settlement': 'Продажу с последующими погашениями долга нельзя аннулировать на этом этапе.',
  'paid-from-customer-credit': 'Продажу, оплаченную из аванса клиента, нельзя аннулировать на этом этапе.',
  'already-has-reversal': 'У этой продажи уже есть запись отмены.',
  'voided-return-offset':
    'Долг по этой продаже уменьшал возврат, который потом аннулировали. Такую продажу нельзя аннулировать на этом этапе.',
  'unsupported-unpaid-payment-history':
    'Сейчас можно аннулировать только неоплаченную продажу или продажу с одной оплатой при оформлении.',
  'multiple-sale-time-payments': 'Сейчас можно аннулировать только продажу с одной оплатой при оформлении.',
  'payment-not-original': 'Сейчас можно сторнировать только исходную оплату этой продажи.',
  'payment-amount-mismatch': 'Сумма исходной оплаты не совпадает с оплаченной суммой этой продажи.',
  'payment-shared-across-sales':
    'Нельзя аннулировать продажу, если одна оплата распределена на несколько продаж.',
  'payment-allocation-mismatch': 'Распределение исходной оплаты не совпадает с суммой оплаты.',
  'later-accounting-actions': 'Сейчас можно аннулировать только продажу без последующих учетных действий.',
  'payment-history-unavailable':
    'Часть оплат по этой продаже записана в другом магазине и не видна на этом устройстве. Обратитесь к владельцу.',
  'return-already-has-reversal': 'У этого возврата уже есть запись отмены.',
  'return-payment-count-unsupported':
    'Сейчас можно аннулировать только возврат с одной исходной записью выдачи денег или зачета в долг.',
  'return-later-accounting-actions':
    'Сейчас можно аннулировать только возврат без последующих учетных действий по этой записи.',
  'return-payment-amount-mismatch': 'Сумма исходного возврата не совпадает с суммой этой записи.',
  'return-cash-allocation-shared':
    'Возврат с выдачей денег нельзя аннулировать, если эта запись уже распределена на другие продажи.',
  'return-debt-allocations-missing': 'Для возврата в счет долга не найдены исходные распределения.',
  'return-debt-allocation-points-to-return':
    'Зачет возврата должен быть привязан к исходным продажам клиента, а не к самому возврату.',
  'return-debt-allocation-mismatch': 'Распределение возврата в счет долга не совпадает с суммой зачета.',
  'return-credit-paid-out':
    'Часть аванса от этого возврата уже выдали клиенту деньгами. Чтобы аннулировать возврат, сначала аннулируйте эту выдачу аванса на странице клиента.',
  'return-stock-unavailable':
    'Нельзя аннулировать возврат: часть возвращенного товара уже продана или перемещена.',
  'already-voided': 'Эта продажа уже аннулирована.',
  'reversal-cannot-be-voided': 'Запись отмены нельзя аннулировать повторно.',
  'opening-balance': 'Стартовый долг можно исправить только повторным reset/import.',
  'debt-entry-has-items':
    'У этой записи долга есть товарные строки или движения, поэтому её нельзя отменить как долг.',
  'debt-entry-return-offset':
    'Часть этого долга закрыта возвратом товара. Сначала аннулируйте этот возврат, потом отмените долг.',
  'debt-entry-payment-history-unsupported':
    'Оплаты по этому долгу нельзя автоматически вернуть клиенту авансом. Обновите данные или обратитесь к владельцу.',
  'merged-product':
    'Операцию с объединённым товаром нельзя аннулировать: остаток изменится в скрытой позиции. Оформите возврат или новую продажу по основному товару.',
} as const;

export type VoidBlockingCode = keyof typeof voidBlockingMessagesRu;

type CamelCase<Code extends string> = Code extends `${infer Head}-${infer Tail}`
  ? `${Head}${Capitalize<CamelCase<Tail>>}`
  : Code;

export type VoidBlockingMessageKey = `sales.voidSheet.block.${CamelCase<VoidBlockingCode>}`;

/** The text of each code in the interface language, among the sales texts. */
export const voidBlockingMessageKeys = Object.fromEntries(
  Object.keys(voidBlockingMessagesRu).map((code) => [
    code,
    `sales.voidSheet.block.${code.replace(/-(.)/g, (_match, letter: string) => letter.toUpperCase())}`,
  ]),
) as Record<VoidBlockingCode, VoidBlockingMessageKey>;
