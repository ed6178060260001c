import type { reportMessagesRu } from './report-texts.ru';

export const reportMessagesUzLatn: Record<keyof typeof reportMessagesRu, string> = {
  'mobileProcurement.report.summaryTitle': 'Xaridlar: umumiy',
  'mobileProcurement.report.summaryDetail': 'Joriy yetkazib beruvchi va buyurtma sanasi boʻyicha',
  'mobileProcurement.report.purchases': 'Xaridlar',
  'mobileProcurement.report.inTransit': 'Yoʻlda',
  'mobileProcurement.report.ordered': 'Buyurtma',
  'mobileProcurement.report.received': 'Qabul qilindi',
  'mobileProcurement.report.shortage': 'Kamomad',
  'mobileProcurement.report.corrections': 'Tuzatishlar',
  'mobileProcurement.report.currencyTitle': 'Valyutalar boʻyicha hisob-kitob',
  'mobileProcurement.report.currencyPeriodHint': 'Toʻlovlar — tanlangan davr uchun, qarzlar — bugungi holat.',
  'mobileProcurement.report.currencyPeriodHintAllSuppliers':
    'Toʻlovlar — tanlangan davr uchun. Qarzlar — shu davrda xaridi yoki toʻlovi boʻlgan yetkazib beruvchilar boʻyicha bugungi holat.',
  'mobileProcurement.report.paid': 'Toʻlangan',
  'mobileProcurement.report.shortages': 'Kamomadlar',
  'mobileProcurement.report.export': 'CSV yuklab olish',
  'mobileProcurement.report.emptyFiltered': 'Tanlangan filtrlar boʻyicha maʻlumot yoʻq',
  'mobileProcurement.report.emptyFilteredHint': 'Yetkazib beruvchi yoki davrni oʻzgartiring.',
  'mobileProcurement.report.changeFilters': 'Filtrlarni oʻzgartirish',
  'mobileProcurement.report.empty': 'Hozircha hisobot uchun maʻlumot yoʻq',
  'mobileProcurement.report.emptyHint': 'Xarid yarating — hisobot saqlangandan keyin paydo boʻladi.',
  'mobileProcurement.report.createPurchase': 'Xarid yaratish',
};
