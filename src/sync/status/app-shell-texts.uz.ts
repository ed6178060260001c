import type { appShellTextsRu } from './app-shell-texts.ru';

export const appShellTextsUz: Record<keyof typeof appShellTextsRu, string> = {
  'appShell.header.reports': 'Hisobotlar',
  'appShell.header.settings': 'Sozlamalar',
  'appShell.store.selectedFallback': 'Doʻkon tanlangan',
  'appShell.store.notConfigured': 'Doʻkon sozlanmagan',
  'appShell.store.notSelected': 'Doʻkon tanlanmagan',
  'appShell.store.notAssigned': 'Doʻkon biriktirilmagan',
  'appShell.store.currentAndSwitch': 'Joriy doʻkon: {store}. Doʻkonni almashtirish',
  'appShell.store.currentPrefix': 'Hozir:',
  'appShell.store.change': 'Almashtirish',
  'appShell.storeSwitcher.title': 'Doʻkon',
  'appShell.storeSwitcher.description':
    'Hozirgi doʻkon: {store}. Bu qurilmadagi POS, Bugun, hisobotlar va ombor amallari uchun boshqa doʻkonni tanlang.',
  'appShell.storeSwitcher.draftWarning':
    'Avval joriy doʻkondagi faol chekni yakunlang yoki oʻchirib tashlang.',
  'appShell.storeSwitcher.confirmTitle': '«{store}»ga oʻtilsinmi?',
  'appShell.storeSwitcher.confirmDescription':
    'Bu qurilmadagi POS, Bugun, hisobotlar va ombor amallari tanlangan doʻkon bilan ishlaydi.',
  'appShell.storeSwitcher.stay': 'Qolish',
  'appShell.storeSwitcher.confirm': 'Almashtirish',
  'appShell.storeSwitcher.switching': 'Almashtirilmoqda…',
  'appShell.storeSwitcher.selectedAria': '{store}, hozir tanlangan',
  'appShell.storeSwitcher.switchAria': '«{store}»ga oʻtish',
  'appShell.storeSwitcher.selectedLabel': 'Hozir tanlangan',
  'appShell.storeSwitcher.currentBadge': 'Hozir',
  'appShell.storeSwitcher.error.selectFailed': 'Doʻkonni tanlab boʻlmadi.',
  'appShell.storeSwitcher.error.draftBlocked':
    'Doʻkonni almashtirishdan oldin faol chekni yakunlang yoki oʻchirib tashlang.',
  'appShell.storeSwitcher.error.draftCheckFailed': 'Faol chekni tekshirib boʻlmadi. Doʻkon almashtirilmadi.',
  'appShell.storeSwitcher.error.switchFailed': 'Doʻkonni almashtirib boʻlmadi.',
  'appShell.exit.title': 'Ilova yopilsinmi?',
  'appShell.exit.description': 'Orqaga tugmasini yana bosing yoki ish tugagan boʻlsa chiqishni tasdiqlang.',
  'appShell.exit.cancel': 'Bekor qilish',
  'appShell.exit.confirm': 'Ha, chiqish',
  'appShell.exit.detail': 'Boʻlimning asosiy sahifasida orqaga tugmasi ilovani endi darhol yopmaydi.',
  'appShell.logout.title': 'Akkauntdan chiqilsinmi?',
  'appShell.logout.description': 'Kirish ekraniga qaytasiz. Chiqishdan oldin ilova sinxronlashni tekshiradi.',
  'appShell.logout.stay': 'Qolish',
  'appShell.logout.loggingOut': 'Chiqilmoqda…',
  'appShell.logout.confirm': 'Ha, chiqish',
  'appShell.logout.checking':
    'Maʻlumotlar tekshirilmoqda va seans yakunlanmoqda. Bu bir necha soniya olishi mumkin.',
  'appShell.logout.unsynced':
    'Yuborilmagan oʻzgarishlar boʻlsa, ilova ularni qurilmada saqlaydi va chiqishni toʻxtatadi.',
  'appShell.logout.openCart': 'Tugallanmagan qoralama oʻchib ketadi:',
  'appShell.logout.openCarts': 'Tugallanmagan qoralamalar oʻchib ketadi:',
  'appShell.logout.unsavedForms': 'Oynaga kiritilib, saqlanmagan maʻlumotlar oʻchib ketadi.',
  'appShell.logout.errorFallback': 'Akkauntdan chiqib boʻlmadi. Internetni tekshirib, qayta urinib koʻring.',
  'appShell.logout.errorPendingChanges':
    'Qurilmada yuborilmagan oʻzgarishlar bor, shuning uchun chiqib boʻlmaydi. Sinxronlash tugashini kuting yoki sinxronlash xatolarini hal qilib, chiqishni qayta urinib koʻring.',
  'appShell.logout.errorTitle': 'Chiqib boʻlmadi',
  'appShell.logout.checkSync': 'Sinxronlashni tekshirish',
  'appShell.logout.retrying': 'Qayta urinilmoqda…',
  'appShell.logout.retry': 'Chiqishni qayta urinish',
  'appShell.logout.errorDetail':
    'Seans va sinxronlanmagan maʻlumotlar saqlandi. Sababni bartaraf etib, chiqishni takrorlang.',
  'appShell.logout.demoTitle': 'Demodan chiqilsinmi?',
  'appShell.logout.demoDescription':
    'Namuna maʻlumotlar shu telefondan oʻchiriladi. Kirish ekraniga qaytasiz.',
  'appShell.logout.demoConfirm': 'Demodan chiqish',
  'appShell.demo.label': 'Demo',
  'appShell.demo.detail': 'maʻlumotlar faqat shu telefonda',
  'appShell.demo.exit': 'Chiqish',
  'appShell.demo.ariaLabel': 'Demo rejimi: maʻlumotlar faqat shu telefonda. Demodan chiqish',
};
