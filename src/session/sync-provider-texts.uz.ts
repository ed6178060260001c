import type { syncProviderMessagesRu } from './sync-provider-texts.ru';

export const syncProviderMessagesUzLatn: Record<keyof typeof syncProviderMessagesRu, string> = {
  'syncProvider.error.sessionExpired': 'Seans muddati tugadi. Ishni davom ettirish uchun qayta kiring.',
  'syncProvider.error.remoteConfigUnavailable':
    'Ilovani umumiy bazaga ulab boʻlmadi. APKning soʻnggi versiyasini oʻrnating yoki qoʻllab-quvvatlash xizmatiga murojaat qiling.',
  'syncProvider.error.syncFailed': 'Maʻlumotlarni sinxronlab boʻlmadi.',
  'syncProvider.error.localOwnershipFailed': 'Joriy biznes maʻlumotlarini xavfsiz yuklab boʻlmadi.',
  'syncProvider.error.bootstrapFailed': 'Ilovani tayyorlab boʻlmadi.',
  'syncProvider.error.refreshFailed': 'Maʻlumotlarni yangilab boʻlmadi.',
  'syncProvider.error.loginFailed': 'Tizimga kirib boʻlmadi.',
  'syncProvider.error.passwordChangedLoadFailed': 'Parol almashtirildi, ammo maʻlumotlarni yuklab boʻlmadi.',
  'syncProvider.error.passwordChangedLoadFailedWithDetail':
    'Parol almashtirildi, ammo maʻlumotlarni yuklab boʻlmadi: {detail}',
  'syncProvider.error.passwordChangeFailed': 'Parolni almashtirib boʻlmadi.',
  'syncProvider.error.logoutFailed':
    'Akkauntdan chiqib boʻlmadi. Internetni tekshirib, qayta urinib koʻring.',
  'syncProvider.error.phoneDemoUnsynced':
    'Telefonda hali yuborilmagan akkaunt oʻzgarishlari bor. Akkauntga kiring va sinxronlash tugashini kuting, keyin demoni oching.',
  'syncProvider.error.unsentOfColleague':
    'Bu telefonda yuborilmagan yozuvlar qolgan. Ularni yozgan xodim: {name}. Avval shu xodim yoki doʻkon egasi kirishi kerak.',
  'syncProvider.error.unsentOfSomeColleague':
    'Bu telefonda boshqa xodimning yuborilmagan yozuvlari qolgan. Avval shu xodim yoki doʻkon egasi kirishi kerak.',
  'syncProvider.error.unsentOfStranger':
    'Bu telefonda boshqa akkauntning yuborilmagan yozuvlari qolgan. Avval ularni yozgan odam kirishi kerak.',
  'syncProvider.error.storageFull':
    'Telefonda joy qolmadi. Keraksiz surat, video yoki ilovalarni oʻchirib, qayta urinib koʻring.',
  'syncProvider.error.phoneDemoFailed': 'Demoni ochib boʻlmadi.',
};
