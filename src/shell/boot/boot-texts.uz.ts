import type { bootMessagesRu } from './boot-texts.ru';

export const bootMessagesUzLatn: Record<keyof typeof bootMessagesRu, string> = {
  'boot.brandDetail': 'Hisob va savdo',
  'boot.stageLabel': 'Ishga tushish holati',
  'boot.heading': 'Doʻkonni ishga tayyorlayapmiz',
  'boot.progressLabel': 'Ilova yuklanishi',
  'boot.footer': 'Ekran oʻzi ochiladi.',

  'boot.status.checkingUpdate': 'Ilova yangilanishini tekshiryapmiz.',
  'boot.status.preparingWorkspace': 'Mahalliy maʻlumotlarni tayyorlab, umumiy bazaga ulanyapmiz.',

  'boot.progress.openingLocalDatabase.label': 'Mahalliy bazani ochyapmiz',
  'boot.progress.openingLocalDatabase.detail': 'Saqlangan kirish va sinxronlash holatini tekshiryapmiz.',
  'boot.progress.upgradingLocalDatabase.label': 'Telefondagi bazani yangilayapmiz',
  'boot.progress.upgradingLocalDatabase.detail':
    'Bu bir necha daqiqa davom etadi. Ilovani yopmang va ekranni oʻchirmang.',
  'boot.progress.preparingFullSnapshot.label': 'Maʻlumotlar nusxasini tayyorlayapmiz',
  'boot.progress.preparingFullSnapshot.detail':
    'Bu qurilma hali sinxronlanmagan: serverdan barcha joriy maʻlumotlarni yuklaymiz.',
  'boot.progress.refreshingData.label': 'Maʻlumotlarni yangilayapmiz',
  'boot.progress.refreshingData.detail': 'Ilovani ochishdan oldin soʻnggi oʻzgarishlarni olyapmiz.',
  'boot.progress.startingFullSync.label': 'Maʻlumotlarni tayyorlayapmiz',
  'boot.progress.startingFullSync.detail':
    'Maʻlumotlarni qurilmaga yuklaymiz, keyin internetsiz ham ishlash mumkin.',
  'boot.progress.startingIncrementalSync.label': 'Maʻlumotlarni yangilayapmiz',
  'boot.progress.startingIncrementalSync.detail': 'Mahalliy bazani va server bilan aloqani tekshiryapmiz.',
  'boot.progress.connectingToServer.label': 'Serverga ulanyapmiz',
  'boot.progress.connectingToServer.detail': 'Aloqani tekshirib, yuklashni boshlayapmiz.',
  'boot.progress.connectingToServer.slow':
    'Server anchadan beri javob bermayapti. Internetni tekshiring: ilova oʻzi qayta urinyapti.',
  'boot.progress.pullingData.label': 'Maʻlumotlarni yuklayapmiz',
  'boot.progress.pullingData.detail': 'Olingan yozuvlar: {records}. Yuklangan sahifalar: {pages}.',
  'boot.progress.applyingData.label': 'Maʻlumotlarni qurilmaga saqlayapmiz',
  'boot.progress.applyingData.detail': 'Jami {total} ta yozuvdan {applied} tasi saqlandi.',
  'boot.progress.applyingEmpty.label': 'Maʻlumotlarni qurilmaga saqlayapmiz',
  'boot.progress.applyingEmpty.detail':
    'Serverda yangi yozuvlar yoʻq. Mahalliy bazani tayyorlashni tugatyapmiz.',
  'boot.progress.checkingPendingChanges.label': 'Oʻzgarishlarni tekshiryapmiz',
  'boot.progress.checkingPendingChanges.detail':
    'Bu qurilmadan hali yuborilmagan oʻzgarishlarni saqlayapmiz.',
  'boot.progress.complete.label': 'Deyarli tayyor',
  'boot.progress.complete.detail': 'Ilovani ochyapmiz.',
  'boot.progress.authenticating.label': 'Akkauntni tekshiryapmiz',
  'boot.progress.authenticating.detail':
    'Kirish maʻlumotlarini yuborib, himoyalangan seansni tayyorlayapmiz.',
  'boot.progress.changingPassword.label': 'Parolni yangilayapmiz',
  'boot.progress.changingPassword.detail':
    'Parol almashgach, biznesning joriy maʻlumotlarini qurilmaga qayta yuklayapmiz.',

  'boot.error.heading': 'Ilovani ochib boʻlmadi',
  'boot.error.noDiagnostic': 'Ilovani tayyorlab boʻlmadi. Qayta urinib koʻring.',
  'boot.error.generic': 'Ilovani tayyorlab boʻlmadi. Texnik tafsilotlarni quyida nusxalash mumkin.',
  'boot.error.localDataAfterUpdate':
    'Yangilanishdan keyin mahalliy maʻlumotlarni ochib boʻlmadi. Ilovaning tuzatilgan versiyasini oʻrnating; texnik tafsilotlarni quyida nusxalash mumkin.',
  'boot.error.silentDatabase':
    'Telefon saqlangan maʻlumotlarni ochmayapti. «Qayta urinish» tugmasini bosing, yordam bermasa, telefonni oʻchirib yoqing. Ilovani olib tashlamang: hali yuborilmagan yozuvlar uning ichida.',
  'boot.error.blockedStorage':
    'Brauzer ilova maʻlumotlarini saqlamayapti. Brauzer sozlamalarida shu saytga maʻlumot (cookie) saqlashga ruxsat berib, «Qayta urinish» tugmasini bosing.',
  'boot.error.details': 'Texnik tafsilotlar',
  'boot.error.retry': 'Qayta urinish',
  'boot.error.copy': 'Nusxalash',
  'boot.error.copied': 'Xato maʻlumoti nusxalandi',
  'boot.error.copyFailed': 'Nusxalab boʻlmadi',

  'boot.screenError.heading': 'Ekran ochilmadi',
  'boot.screenError.detail': 'Maʻlumotlaringiz joyida. Internetni tekshirib, qayta urinib koʻring.',
  'boot.screenError.retrying': 'Ochilmoqda…',

  'boot.flavor.openRegister': 'Kassani ochyapmiz…',
  'boot.flavor.priceTags': 'Tovarlarga narx yorligʻini taqyapmiz…',
  'boot.flavor.colors': 'Modellarni rangiga qarab ilyapmiz…',
  'boot.flavor.sizes': 'Oʻlchamlarni tartibga solyapmiz…',
  'boot.flavor.stock': 'Qoldiqlarni tokchalarga teryapmiz…',
  'boot.flavor.drafts': 'Savdo qoralamalarini yigʻyapmiz…',
  'boot.flavor.history': 'Xaridlar tarixini varaqlayapmiz…',
  'boot.flavor.customers': 'Mijozlarni xaridlari bilan tanishtiryapmiz…',
  'boot.flavor.payments': 'Toʻlovlarni savdolarga tikib qoʻyyapmiz…',
  'boot.flavor.devices': 'Boshqa qurilmalardagi oʻzgarishlarga yetib olyapmiz…',
  'boot.flavor.offline': 'Aloqa yoʻq paytga maʻlumot gʻamlayapmiz…',
  'boot.flavor.sign': '«Mabrel» peshlavhasini yoqyapmiz…',
};
