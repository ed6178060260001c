import {
  type VoidBlockingCode,
  type VoidBlockingMessageKey,
  voidBlockingMessageKeys,
  voidBlockingMessagesRu,
} from './void-blocking';

const blockingCodes = Object.keys(voidBlockingMessagesRu) as VoidBlockingCode[];

/** The sheet gives the reason in the words that the operation itself refuses with. */
const blockingTextsRu = Object.fromEntries(
  blockingCodes.map((code) => [voidBlockingMessageKeys[code], voidBlockingMessagesRu[code]]),
) as Record<VoidBlockingMessageKey, string>;

export const voidMessagesRu = {
  ...blockingTextsRu,
  'sales.voidSheet.title.sale': 'Аннулировать продажу',
  'sales.voidSheet.title.return': 'Аннулировать возврат',
  'sales.voidSheet.title.debt': 'Отменить долг',
  'sales.voidSheet.description.sale':
    'Аннулирование делается через записи отмены. Исходная продажа остается в истории.',
  'sales.voidSheet.description.return':
    'Аннулирование возврата делается через записи отмены. Исходный возврат остается в истории.',
  'sales.voidSheet.description.debt':
    'Ошибочный долг отменяется записью отмены. Исходная запись остается в истории клиента.',
  'sales.voidSheet.action.cancel': 'Отмена',
  'sales.voidSheet.action.confirm.sale': 'Аннулировать продажу',
  'sales.voidSheet.action.confirm.return': 'Аннулировать возврат',
  'sales.voidSheet.action.submitting.sale': 'Аннулируем продажу…',
  'sales.voidSheet.action.submitting.return': 'Аннулируем возврат…',
  'sales.voidSheet.action.confirm.debt': 'Отменить долг',
  'sales.voidSheet.action.submitting.debt': 'Отменяем долг…',
  'sales.voidSheet.loading': 'Загружаем данные продажи из локального хранилища.',
  'sales.voidSheet.review': 'Проверка перед аннулированием',
  'sales.voidSheet.field.date.sale': 'Дата продажи',
  'sales.voidSheet.field.date.return': 'Дата возврата',
  'sales.voidSheet.field.customer': 'Клиент',
  'sales.voidSheet.field.amount.sale': 'Сумма',
  'sales.voidSheet.field.amount.return': 'Сумма возврата',
  'sales.voidSheet.field.payment.sale': 'Оплачено при продаже',
  'sales.voidSheet.field.payment.return': 'Возвращено или зачтено',
  'sales.voidSheet.field.currentDebt': 'Текущий долг',
  'sales.voidSheet.returnedSince':
    'После продажи вернули {count} шт. такого товара. Если они отсюда, не аннулируйте.',
  'sales.voidSheet.deliveryStays':
    'Doziv на {amount} останется за клиентом: его отменяют отдельно, на странице клиента.',
  'sales.voidSheet.pastMoney.sale':
    '{amount} уйдут из денег за {date}. Отдаёте их сегодня? Лучше оформите возврат за столько, за сколько продали.',
  'sales.voidSheet.pastMoney.partOfSale':
    '{amount} уйдут из денег за {date}. Отдаёте их сегодня? Лучше оформите возврат в счёт долга и выдайте аванс на странице клиента.',
  'sales.voidSheet.pastMoney.return': '{amount} вернутся в деньги за {date}, а не за сегодня.',
  'sales.voidSheet.field.date.debt': 'Дата долга',
  'sales.voidSheet.field.amount.debt': 'Сумма долга',
  'sales.voidSheet.field.payment.debt': 'Уже оплачено',
  'sales.voidSheet.reason.legend': 'Причина аннулирования',
  'sales.voidSheet.reason.help': 'Выберите причину, чтобы разблокировать аннулирование.',
  'sales.voidSheet.reason.required': 'Выберите причину аннулирования.',
  'sales.voidSheet.reason.duplicateDebt': 'Дубль записи',
  'sales.voidSheet.note.label': 'Заметка',
  'sales.voidSheet.note.placeholder': 'Необязательно',
  'sales.voidSheet.effect.sale':
    'Будут созданы записи отмены и возврат товара в остаток. Исходные записи продажи не удаляются.',
  'sales.voidSheet.effect.return':
    'Будут созданы записи отмены, товар снова спишется из остатка, а деньги или зачет долга вернутся в исходное состояние. Исходные записи возврата не удаляются.',
  'sales.voidSheet.effect.debt':
    'Долг уйдет из баланса клиента. Исходная запись не удаляется, в истории будет видно, кто ее отменил.',
  'sales.voidSheet.effect.debtCredit': 'Уже оплаченные {amount} останутся у клиента авансом.',
  'sales.voidSheet.effect.saleCredit': 'Аванс {amount}, которым оплатили эту продажу, вернётся клиенту.',
  'sales.voidSheet.effect.returnDebt': 'Долг клиента снова вырастет на {amount}.',
  'sales.voidSheet.effect.returnCredit': 'Аванс клиента уменьшится на {amount}.',
  'sales.voidSheet.error.generic': 'Не удалось аннулировать запись.',
  'sales.voidSheet.error.details': 'Техническая информация',
  'sales.voidSheet.success.sale.local': 'Продажа аннулирована через записи отмены.',
  'sales.voidSheet.success.return.local': 'Возврат аннулирован через записи отмены.',
  'sales.voidSheet.success.sale.shared':
    'Аннулирование продажи сохранено локально и ждет подтверждения сервера.',
  'sales.voidSheet.success.return.shared':
    'Аннулирование возврата сохранено локально и ждет подтверждения сервера.',
  'sales.voidSheet.block.generic': 'Эту запись сейчас нельзя аннулировать.',
  'sales.voidSheet.wayOut.return':
    'Что ещё не вернули, можно вернуть: «Операции» → «Возврат», за столько, за сколько продали. «Налом» — только если отдаёте деньги.',
  'sales.voidSheet.wayOut.overpaid':
    'Если лишние деньги остались авансом, спишите их на странице клиента: «Выдать аванс».',
  // Unlike the operation's own message, the sheet writes this one without ё.
  'sales.voidSheet.block.debtEntryHasItems':
    'У этой записи долга есть товарные строки или движения, поэтому ее нельзя отменить как долг.',
} as const;
