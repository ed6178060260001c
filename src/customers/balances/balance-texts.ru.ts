export const balanceTextsRu = {
  'customers.balance.clear': 'Без долга',
  'customers.balance.debt': 'Долг {amount}',
  'customers.balance.credit': 'Кредит {amount}',

  'customers.selector.creditKept': 'Переплата {amount} оставлена авансом клиента',
  'customers.selector.creditVoid': 'Отмена кредита клиента {amount}',
  'customers.selector.paymentVoid': 'Отмена оплаты {amount} по {count}',
  'customers.selector.returnCreditVoid': 'Аванс клиента уменьшен на {credit}',
  'customers.selector.returnOffsetCreditVoid':
    'Долг {amount} по {count} восстановлен, аванс уменьшен на {credit}',
  'customers.selector.returnCashDetail': 'Деньги за возврат выданы клиенту',
  'customers.selector.offsetDetail': 'Вычтено {amount} из {count}',
  'customers.selector.offsetCreditDetail': 'Вычтено {amount} из {count}, {credit} осталось авансом',
  'customers.selector.returnCreditDetail': '{amount} осталось авансом клиента',
  'customers.selector.creditPayoutDetail': 'Деньги выданы из аванса клиента',
  'customers.selector.customerCredit': 'Кредит клиента {amount}',
  'customers.selector.allocatedCredit': 'Распределено {amount} на {count}, кредит {credit}',
  'customers.selector.allocated': 'Распределено {amount} на {count}',
  'customers.selector.debtPaidKeptDetail': '{amount} оплаты по отмененному долгу осталось авансом клиента',
  'customers.selector.voidedSaleCreditKeptDetail': '{amount} снова в авансе клиента',
} as const;
