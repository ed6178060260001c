import type { balanceTextsRu } from './balance-texts.ru';

export const balanceTextsUz: Record<keyof typeof balanceTextsRu, string> = {
  'customers.balance.clear': 'Qarzi yoʻq',
  'customers.balance.debt': 'Qarz {amount}',
  'customers.balance.credit': 'Avans {amount}',

  'customers.selector.creditKept': 'Ortiqcha toʻlov {amount} mijoz avansida qoldi',
  'customers.selector.creditVoid': 'Mijoz avansi bekor qilindi: {amount}',
  'customers.selector.paymentVoid': 'Toʻlov bekor qilindi: {amount}, {count}',
  'customers.selector.returnCreditVoid': 'Mijoz avansi kamaydi: {credit}',
  'customers.selector.returnOffsetCreditVoid': 'Qarz tiklandi: {amount}, {count}; avans kamaydi: {credit}',
  'customers.selector.returnCashDetail': 'Qaytarilgan tovar puli mijozga berildi',
  'customers.selector.offsetDetail': 'Qarzdan ayirildi: {amount}, {count}',
  'customers.selector.offsetCreditDetail': 'Qarzdan ayirildi: {amount}, {count}; {credit} avansda qoldi',
  'customers.selector.returnCreditDetail': '{amount} mijoz avansida qoldi',
  'customers.selector.creditPayoutDetail': 'Pul mijoz avansidan berildi',
  'customers.selector.customerCredit': 'Mijoz avansi {amount}',
  'customers.selector.allocatedCredit': 'Taqsimlandi: {amount}, {count}; avans {credit}',
  'customers.selector.allocated': 'Taqsimlandi: {amount}, {count}',
  'customers.selector.debtPaidKeptDetail': 'Bekor qilingan qarz toʻlovidan {amount} mijoz avansida qoldi',
  'customers.selector.voidedSaleCreditKeptDetail': '{amount} yana mijoz avansida',
};
