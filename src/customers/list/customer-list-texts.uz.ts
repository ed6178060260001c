import type { customerListTextsRu } from './customer-list-texts.ru';

export const customerListTextsUz: Record<keyof typeof customerListTextsRu, string> = {
  'customers.title': 'Mijozlar',
  'customers.add': 'Mijoz qoʻshish',
  'customers.addShort': 'Mijoz',
  'customers.retry': 'Qayta yuklash',
  'customers.toolbar.aria': 'Mijozlarni qidirish va roʻyxatni sozlash',
  'customers.search.label': 'Mijozlarni qidirish',
  'customers.search.placeholder': 'Ism, doʻkon, tel.',

  'customers.filter.prefix': 'Filtr:',
  'customers.filter.all': 'Barcha mijozlar',
  'customers.filter.debt': 'Qarzi bor',
  'customers.filter.otherStoreDebt': 'Boshqa doʻkonda qarzi bor',
  'customers.filter.missingPhone': 'Telefonsiz',
  'customers.filter.clear': 'Qarzi yoʻq',

  'customers.sort.prefix': 'Saralash:',
  'customers.sort.name': 'Ism boʻyicha',
  'customers.sort.highestOutstanding': 'Qarzi kattasi avval',
  'customers.sort.recentActivity': 'Soʻnggi faollik',
  'customers.sort.staleRepayment': 'Anchadan beri toʻlamagan',

  'customers.result.shown': '{total} tadan {visible} tasi',
  'customers.result.total': 'Jami mijozlar: {count}',

  'customers.empty.notFound': 'Hech narsa topilmadi',
  'customers.empty.queryFilter': '«{query}» soʻrovi va «{filter}» filtri boʻyicha mijoz topilmadi.',
  'customers.empty.query': '«{query}» soʻrovi boʻyicha mijoz topilmadi.',
  'customers.empty.filter': '«{filter}» filtri boʻyicha mijoz topilmadi.',
  'customers.empty.reset': 'Qidiruv va filtrni tozalash',
  'customers.empty.title': 'Hozircha mijozlar yoʻq',
  'customers.empty.detail': 'Qarzlar tarixini yuritish uchun birinchi mijozni qoʻshing.',

  'customers.loading.title': 'Mijozlar yuklanmoqda',
  'customers.loading.detail': 'Kartalar, qarzlar va soʻnggi amallar qurilmadan oʻqilmoqda.',
  'customers.loadError.title': 'Roʻyxatni ochib boʻlmadi',
  'customers.loadError.summary': 'Mijozlarni mahalliy xotiradan yuklab boʻlmadi.',
  'customers.list.heading': 'Mijozlar roʻyxati',

  'customers.create.description':
    'Ism kiritilishi shart. Qarz va tarix savdo va toʻlovlardan oʻzi hisoblanadi.',
  'customers.create.addAsNew': 'Yangi mijoz sifatida qoʻshish',
  'customers.create.save': 'Mijozni saqlash',
  'customers.create.error': 'Mijozni qoʻshib boʻlmadi.',
  'customers.field.name': 'Ism',
  'customers.field.shopName': 'Doʻkon nomi',
  'customers.field.phone': 'Telefon',
  'customers.duplicate.title': 'Oʻxshash mijoz bor',
  'customers.duplicate.detail':
    'Maʻlumotlarni tekshiring. Boshqa odam boʻlsa, uni yangi mijoz sifatida qoʻshing.',

  'customers.card.missingPhone': 'Telefonsiz',
  'customers.card.noSales': 'Savdo yoʻq',
  'customers.card.hasDebt': 'Qarzi bor',
  'customers.card.hasCredit': 'Avansi bor',
  'customers.card.call': 'Mijozga qoʻngʻiroq qilish, {name}: {phone}',
  'customers.card.open': 'Mijozni ochish: {detail}',
  'customers.card.pendingSync': 'Qurilmada saqlandi · sinxronlashni kutmoqda',
  'customers.activity.addedCompact': 'Qoʻshilgan {date}',
};
