import type { authMessagesRu } from './auth-texts.ru';

export const authMessagesUzLatn: Record<keyof typeof authMessagesRu, string> = {
  'auth.brandTagline': 'Hisob · Savdo · Ombor',

  'auth.login.title': 'Doʻkonga kirish',
  'auth.login.description': 'Ishchi akkaunt maʻlumotlarini kiriting.',
  'auth.login.mobileEmailLabel': 'Email',
  'auth.login.desktopEmailLabel': 'Ishchi email',
  'auth.login.passwordLabel': 'Parol',
  'auth.login.passwordPlaceholder': 'Parolni kiriting',
  'auth.login.showPassword': 'Parolni koʻrsatish',
  'auth.login.hidePassword': 'Parolni yashirish',
  'auth.login.submit': 'Kirish',
  'auth.login.submitting': 'Kirilmoqda…',
  'auth.login.offlineHint': 'Kirgandan keyin oflayn ishlash mumkin',
  'auth.login.heldRecords':
    'Yuborilmagan yozuvlar telefonda saqlangan: {count}. Ularni kiritgan xodim yoki doʻkon egasi kirib yuboradi.',
  'auth.login.heldCart': 'Tugallanmagan savdo saqlangan. Boshqa xodim kirsa, u oʻchib ketadi.',
  'auth.login.heldForms':
    'Saqlanmagan maʻlumotlar telefonda turibdi. Boshqa xodim kirsa, ular oʻchib ketadi.',
  'auth.login.demoDivider': 'yoki',
  'auth.login.demoAction': 'Demoni sinab koʻrish',
  'auth.login.demoStarting': 'Demo ochilmoqda…',
  'auth.login.demoHint': 'Kirishsiz va internetsiz. Namuna maʻlumotlar faqat shu telefonda saqlanadi.',

  'auth.passwordChange.title': 'Vaqtinchalik parolni almashtirish',
  'auth.passwordChange.description':
    'Doimiy parol belgilang. Saqlangandan keyin darhol ishga qaytasiz, vaqtinchalik parol esa ishlamaydi.',
  'auth.passwordChange.account': 'Akkaunt: {email}',
  'auth.passwordChange.accountFallback': 'Avval bu akkaunt uchun yangi parol belgilang.',
  'auth.passwordChange.currentLabel': 'Joriy parol',
  'auth.passwordChange.currentDesktopLabel': 'Vaqtinchalik yoki joriy parol',
  'auth.passwordChange.currentPlaceholder': 'Vaqtinchalik parolni kiriting',
  'auth.passwordChange.newLabel': 'Yangi parol',
  'auth.passwordChange.newPlaceholder': 'Kamida 8 ta belgi',
  'auth.passwordChange.spaceAtEnd': 'Oxirida probel bor',
  'auth.passwordChange.confirmLabel': 'Yangi parolni takrorlang',
  'auth.passwordChange.confirmPlaceholder': 'Yangi parolni takrorlang',
  'auth.passwordChange.mismatch': 'Yangi parol va takroriy kiritish mos kelmadi.',
  'auth.passwordChange.sameAsCurrent': 'Yangi parol joriy paroldan farq qilishi kerak.',
  'auth.passwordChange.tooLong': 'Parol juda uzun. Uni qisqartiring.',
  'auth.passwordChange.submit': 'Parolni almashtirish',
  'auth.passwordChange.submitting': 'Saqlanmoqda...',
  'auth.passwordChange.logout': 'Akkauntdan chiqish',
  'auth.passwordChange.loggingOut': 'Seans yakunlanmoqda...',

  'auth.command.loggingIn': 'Akkauntga kirilmoqda.',
  'auth.command.loginSuccess': 'Akkauntga kirildi.',
  'auth.command.loginFailure': 'Tizimga kirib boʻlmadi.',
  'auth.command.loggingOut': 'Akkauntdan chiqilmoqda.',
  'auth.command.logoutFailure': 'Akkauntdan chiqib boʻlmadi. Internetni tekshirib, qayta urinib koʻring.',
  'auth.command.logoutBlockedTransferDraft':
    'Tovar koʻchirish tugallanmaguncha chiqib boʻlmaydi. Uni yakunlang yoki qoralamani oʻchiring.',
  'auth.command.changingPassword': 'Parol almashtirilmoqda.',
  'auth.command.passwordSuccess': 'Parol almashtirildi.',
  'auth.command.passwordFailure': 'Parolni almashtirib boʻlmadi.',
  'auth.command.passwordChangeBlockedTransferDraft':
    'Tovar koʻchirish tugallanmaguncha parolni almashtirib boʻlmaydi. Uni yakunlang yoki qoralamani oʻchiring.',

  'auth.error.invalidCredentials':
    'Email yoki parol notoʻgʻri. Maʻlumotlarni tekshirib, qayta urinib koʻring.',
  'auth.error.oldCredentials':
    'Email yoki parol notoʻgʻri. Parolni yaqinda oʻzgartirgan boʻlsangiz, yangisini kiritib koʻring: server javobi kelmagan boʻlsa ham, u saqlangan boʻlishi mumkin.',
  'auth.error.currentPasswordInvalid': 'Joriy parol notoʻgʻri.',
  'auth.error.newPasswordMayHold':
    'Joriy parol mos kelmadi. Yangi parol saqlangan boʻlishi mumkin: oʻtgan safar server javobi yetib kelmadi. «Joriy parol» maydoniga ham yangi parolni kiriting.',
  'auth.error.rateLimited': 'Urinishlar juda koʻp. Bir necha daqiqa kutib, qayta urinib koʻring.',
  'auth.error.network': 'Server bilan bogʻlanib boʻlmadi. Internetni tekshirib, qayta urinib koʻring.',
  'auth.error.sessionExpired': 'Seans muddati tugadi. Qayta kiring.',
  'auth.error.serviceUnavailable': 'Xizmat vaqtincha ishlamayapti. Keyinroq urinib koʻring.',
  'auth.error.logoutBlockedPendingChanges':
    'Sinxronlanmagan oʻzgarishlar borligi sababli chiqib boʻlmaydi. Avval vaqtinchalik parolni almashtiring. Keyin sinxronlashuv tugashini kuting yoki xatolarni hal qiling va akkauntdan chiqishga qayta urinib koʻring.',
};
