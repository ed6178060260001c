export const sheetsMessagesRu = {
  'mobileProcurement.payment.title': 'Оплата: {supplier}',
  'mobileProcurement.payment.description':
    'Запишите фактическую оплату поставщику — она уменьшит текущий долг.',
  'mobileProcurement.payment.fullDebt': 'Весь долг',
  'mobileProcurement.payment.date': 'Дата оплаты',
  'mobileProcurement.payment.amount': 'Сумма ({currency})',
  'mobileProcurement.payment.record': 'Записать',
  'mobileProcurement.error.savePayment': 'Не удалось записать оплату.',

  'mobileProcurement.shortage.title': 'Недостача: {product}',
  'mobileProcurement.shortage.description':
    'Укажите фактически недостающие штуки. Они закроют эту часть строки без движения по складу.',
  'mobileProcurement.shortage.available': 'Доступно без карго: {pieces}',
  'mobileProcurement.shortage.date': 'Дата недостачи',
  'mobileProcurement.field.quantity': 'Количество',
  'mobileProcurement.shortage.record': 'Зафиксировать',
  'mobileProcurement.error.saveShortage': 'Не удалось сохранить недостачу.',

  'mobileProcurement.arrival.description':
    'Ориентир для контроля поставки. Дату можно изменить или убрать позже.',
} as const;
