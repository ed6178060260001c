import type { onboardingMessagesRu } from './onboarding-texts.ru';

export const onboardingMessagesUzLatn: Record<keyof typeof onboardingMessagesRu, string> = {
  'mobileOnboarding.welcome.title': 'Tezkor qoʻllanma',
  'mobileOnboarding.welcome.heroTitle': 'Qayerda nimani bosishni koʻrsatamiz',
  'mobileOnboarding.welcome.owner.description':
    'Bir-ikki daqiqada savdo, tovar, ombor, xarid va mijozlarning haqiqiy ekranlari koʻrsatiladi. Qoʻllanma faqat tugmalarni ajratib koʻrsatadi: oʻrningizga hech narsani rasmiylashtirmaydi va yozmaydi.',
  'mobileOnboarding.welcome.seller.description':
    'Bir-ikki daqiqada savdo va mijozlarning haqiqiy ekranlari koʻrsatiladi. Qoʻllanma faqat tugmalarni ajratib koʻrsatadi: oʻrningizga hech narsani rasmiylashtirmaydi va yozmaydi.',
  'mobileOnboarding.welcome.owner.repeat':
    'Qoʻllanma ish ekraningiz ustida ishlaydi: sinxronlash, savdo, tovarlar, omborlar, xarid, mijozlar va hisobotlar koʻrsatiladi.',
  'mobileOnboarding.welcome.seller.repeat':
    'Qoʻllanma ish ekraningiz ustida ishlaydi: sinxronlash, savdo, smena va mijozlar koʻrsatiladi.',
  'mobileOnboarding.welcome.noActions':
    'Hech qanday savdo, toʻlov, xarid yoki ombor amali avtomatik yaratilmaydi.',
  'mobileOnboarding.welcome.canSkip': 'Darhol ishlash kerak boʻlsa, qoʻllanmani oʻtkazib yuborish mumkin.',
  'mobileOnboarding.targetMissing':
    'Bu element hozir ekranda koʻrinmayapti, ammo qadamni davom ettirish mumkin. Boʻlim hali yuklanayotgan yoki rol uchun yopiq boʻlishi mumkin.',
  'mobileOnboarding.action.skip': 'Oʻtkazib yuborish',
  'mobileOnboarding.action.start': 'Qoʻllanmani boshlash',
  'mobileOnboarding.action.back': 'Orqaga',
  'mobileOnboarding.action.next': 'Keyingi',
  'mobileOnboarding.action.done': 'Tayyor',

  'mobileOnboarding.step.syncStatus.eyebrow': '1. Maʻlumotlar xavfsizligi',
  'mobileOnboarding.step.syncStatus.title': 'Avval sinxronlashuvni tekshiring',
  'mobileOnboarding.step.syncStatus.body':
    'Yashil nuqta: hammasi yuborilgan. Sariq: oʻzgarishlar navbatda. Qizil: internet yoʻq yoki xato bor, nuqtani bosing, nima qilish kerakligi yozilgan.',
  'mobileOnboarding.step.syncStatus.hint':
    'Internet boʻlmasa ham hech narsa yoʻqolmaydi: telefon hammasini saqlab, keyin yuboradi.',

  'mobileOnboarding.step.todaySummary.eyebrow': '2. Ish kuni',
  'mobileOnboarding.step.todaySummary.title': 'Bosh sahifa kun holatini koʻrsatadi',
  'mobileOnboarding.step.todaySummary.body':
    'Bu yerda bugungi pul, savdolar, qaytarishlar, xarajatlar va soʻnggi amallar koʻrinadi.',

  'mobileOnboarding.step.operationsNav.eyebrow': '3. Kassa',
  'mobileOnboarding.step.operationsNav.title': 'Amallar — tez savdolar uchun ish joyi',
  'mobileOnboarding.step.operationsNav.body': 'Kun boʻyi savdolar shu boʻlimda rasmiylashtiriladi.',

  'mobileOnboarding.step.saleWorkbench.eyebrow': '4. Savdo qoralamasi',
  'mobileOnboarding.step.saleWorkbench.title': 'Savdo avval faqat qoralama',
  'mobileOnboarding.step.saleWorkbench.body':
    'Savdo rasmiylashtirilmaguncha uni bemalol oʻzgartirish mumkin. Qoldiq va qarz faqat rasmiylashtirilgandan keyin oʻzgaradi.',

  'mobileOnboarding.step.saleCustomer.eyebrow': '5. Mijoz',
  'mobileOnboarding.step.saleCustomer.title': 'Kimga sotayotganingizni tanlang',
  'mobileOnboarding.step.saleCustomer.body':
    'Mijoz tanlansa, savdo uning tarixiga tushadi va uni qarzga rasmiylashtirish mumkin.',
  'mobileOnboarding.step.saleCustomer.hint': 'Tez, bir martalik savdoda mijozni koʻrsatmasa ham boʻladi.',

  'mobileOnboarding.step.saleProducts.eyebrow': '6. Tovarlar',
  'mobileOnboarding.step.saleProducts.title': 'Tovarni qidirib yoki ovoz bilan qoʻshing',
  'mobileOnboarding.step.saleProducts.body':
    'Keyin miqdor, narx va pachkani tovar qatorining oʻzida toʻgʻrilang.',

  'mobileOnboarding.step.saleFinalize.eyebrow': '7. Yakunlash',
  'mobileOnboarding.step.saleFinalize.title': 'Rasmiylashtirishdan oldin summani tekshiring',
  'mobileOnboarding.step.saleFinalize.body':
    'Jami summa va toʻlov usulini mijoz bilan tekshirib, keyin savdoni rasmiylashtiring.',
  'mobileOnboarding.step.saleFinalize.hint':
    'Qoʻllanma hech narsani rasmiylashtirmaydi va sinov savdolarini yaratmaydi.',

  'mobileOnboarding.step.productsNav.eyebrow': '8. Katalog',
  'mobileOnboarding.step.productsNav.title': 'Hamma tovarlar shu boʻlimda',
  'mobileOnboarding.step.productsNav.body':
    'Bu yerda modellar, ranglar, oʻlchamlar, narxlar, tannarx va qoldiqlar bor.',

  'mobileOnboarding.step.productsToolbar.eyebrow': '9. Tovarni boshqarish',
  'mobileOnboarding.step.productsToolbar.title': 'Qidiruv va asosiy amallar',
  'mobileOnboarding.step.productsToolbar.body':
    'Nomi, rangi va oʻlchami boʻyicha qidiring. Tovar qoʻshish, kirim qilish, omborlar va xarid ham shu yerdan ochiladi.',

  'mobileOnboarding.step.productsStorage.eyebrow': '10. Omborlar',
  'mobileOnboarding.step.productsStorage.title': 'Tovar qayerda turibdi',
  'mobileOnboarding.step.productsStorage.body':
    'Saqlash joylari va ombor xaritasi shu yerdan ochiladi. Qoldiqni faqat kirim, koʻchirish, savdo, qaytarish va tuzatish oʻzgartiradi.',

  'mobileOnboarding.step.productsPurchases.eyebrow': '11. Xarid',
  'mobileOnboarding.step.productsPurchases.title': 'Xaridning oʻz ekrani bor',
  'mobileOnboarding.step.productsPurchases.body':
    'U yerda xaridlar, yetkazib beruvchilar, kargo va tovar qabuli bor.',

  'mobileOnboarding.step.purchasesWorkflow.eyebrow': '12. Xarid bilan ishlash',
  'mobileOnboarding.step.purchasesWorkflow.title': 'Buyurtmadan qabulgacha — shu boʻlimlarda',
  'mobileOnboarding.step.purchasesWorkflow.body':
    'Yangi xarid qoldiqni oʻzgartirmaydi. Tovar qabul qilingandan keyin qoldiqqa qoʻshiladi.',
  'mobileOnboarding.step.purchasesWorkflow.hint': 'Qoʻllanma xarid va qabul yaratmaydi.',

  'mobileOnboarding.step.customers.eyebrow': '13. Mijozlar',
  'mobileOnboarding.step.customers.title': 'Xaridlar, toʻlovlar va qarzlar bir joyda',
  'mobileOnboarding.step.customers.body':
    'Mijozni toping: nima olgani, qancha toʻlagani va qancha qarzi borligi koʻrinadi.',

  'mobileOnboarding.step.ownerCabinet.eyebrow': '14. Ega kabineti',
  'mobileOnboarding.step.ownerCabinet.title': 'Hisobotlar, foyda va xodimlar',
  'mobileOnboarding.step.ownerCabinet.body':
    'Bu yerda hisobotlar, foyda, xarajatlar va xodimlar bor. Qoʻllanmani ham shu yerdan takrorlash mumkin.',

  'mobileOnboarding.step.finish.eyebrow': 'Tayyor',
  'mobileOnboarding.step.finish.title': 'Ishni boshlash mumkin',
  'mobileOnboarding.step.finish.body':
    'Qoralamalarni bemalol oʻzgartiring. Rasmiylashtirilgan savdolar, toʻlovlar va tovar harakati — bu hisob: ular tarixda qoladi.',
  'mobileOnboarding.step.finish.hint': 'Qoʻllanmani ega kabinetidan takrorlash mumkin.',

  'mobileOnboarding.step.sellerTodaySummary.eyebrow': '7. Smena',
  'mobileOnboarding.step.sellerTodaySummary.title': 'Soʻnggi savdolar va kun holati',
  'mobileOnboarding.step.sellerTodaySummary.body':
    'Bosh sahifada soʻnggi savdolar va kun qanday oʻtayotgani koʻrinadi. Sinxronlash xatosi boʻlsa, avval yuqoridagi nuqtani bosing.',

  'mobileOnboarding.step.sellerCustomers.eyebrow': '8. Mijozlar',
  'mobileOnboarding.step.sellerCustomers.title': 'Doimiy xaridorlarni qoʻshing',
  'mobileOnboarding.step.sellerCustomers.body':
    'Buni savdodan oldin qilgan yaxshi: shunda doʻkon egasi mijozning tarixi va qarzini koʻradi.',

  'mobileOnboarding.step.sellerFinish.eyebrow': 'Tayyor',
  'mobileOnboarding.step.sellerFinish.title': 'Savdoni boshlash mumkin',
  'mobileOnboarding.step.sellerFinish.body':
    'Qoralamani toʻldirib, mijoz va summani tekshiring, keyin rasmiylashtiring. Internet boʻlmasa, savdo keyinroq yuboriladi.',
};
