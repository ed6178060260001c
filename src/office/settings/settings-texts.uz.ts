/*
 * Holds the Uzbek Latin wording for settings, appearance and season months as three flat tables
 * from message key to string. Each table takes its key set from the Russian table of the same
 * subject, so a key that is missing here, or that the Russian side doesn't have, fails the type
 * check. The import is type-only and disappears at runtime, which leaves the translators as the
 * place where both languages meet.
 */
import type {
  preferencesMessagesRu,
  seasonSettingsMessagesRu,
  settingsMessagesRu,
} from './settings-texts.ru';

/**
 * The type checks keys, not wording: a string that lost its placeholder would still compile. Keep
 * {field} spelled exactly so in the show and hide labels, because it takes the name of the
 * password field, as in the Russian button «Показать поле «Новый пароль»». The 8 in the password
 * hint is plain text, tied to no constant, so a change of the minimum length has to be repeated
 * here by hand. Each notification status needs two entries, a label and a description, under the
 * same status name.
 */
export const settingsMessagesUzLatn: Record<keyof typeof settingsMessagesRu, string> = {
  'mobileSettings.title': 'Sozlamalar',
  'mobileSettings.owner.kicker': 'Ega kabineti',
  'mobileSettings.owner.subtitle': 'Akkaunt, koʻrinish, xodimlar va doʻkonlar.',
  'mobileSettings.owner.openSettings': 'Sozlamalar',
  'mobileSettings.owner.restartOnboarding': 'Qoʻllanmani qayta boshlash',
  'mobileSettings.seller.kicker': 'Sotuvchi akkaunti',
  'mobileSettings.seller.subtitle': 'Akkaunt va ilova koʻrinishi.',
  'mobileSettings.reports.title': 'Hisobotlar',
  'mobileSettings.account.title': 'Akkaunt',
  'mobileSettings.account.role.owner': 'Ega',
  'mobileSettings.account.role.seller': 'Sotuvchi',
  'mobileSettings.account.demoTitle': 'Demo rejimi',
  'mobileSettings.account.demoCaption': 'Namuna maʻlumotlar faqat shu telefonda',
  'mobileSettings.account.logout': 'Akkauntdan chiqish',
  'mobileSettings.account.logoutHint': 'Chiqishdan oldin ilova sinxronizatsiyani tekshiradi',
  'mobileSettings.account.demoLogout': 'Demodan chiqish',
  'mobileSettings.account.demoLogoutHint': 'Namuna maʻlumotlar shu telefondan oʻchiriladi',
  'mobileSettings.password.changeAction': 'Parolni almashtirish',
  'mobileSettings.password.description': 'Keyingi kirishda egaga yangi parol kerak boʻladi.',
  'mobileSettings.password.demoHint': 'Demo rejimida mavjud emas',
  'mobileSettings.password.title': 'Parolni almashtirish',
  'mobileSettings.password.sheetDescription':
    'Eski parol saqlangan zahoti ishlamay qoladi. Keyingi kirishda yangisi kerak boʻladi.',
  'mobileSettings.password.currentPlaceholder': 'Joriy parolni kiriting',
  'mobileSettings.password.newHint': 'Kamida 8 ta belgi ishlating.',
  'mobileSettings.password.confirmPlaceholder': 'Yangi parolni yana kiriting',
  'mobileSettings.password.showField': '«{field}» maydonini koʻrsatish',
  'mobileSettings.password.hideField': '«{field}» maydonini yashirish',
  'mobileSettings.password.submit': 'Yangi parolni saqlash',
  'mobileSettings.password.toastTitle': 'Parol yangilandi',
  'mobileSettings.password.toastDescription': 'Keyingi kirishda yangi paroldan foydalaning.',
  'mobileSettings.section.notifications.title': 'Bildirishnomalar',
  'mobileSettings.notifications.deviceKicker': 'Bu qurilma',
  'mobileSettings.notifications.title': 'Sotuvchilar savdosi',
  'mobileSettings.notifications.description':
    'Ega bildirishnomani faqat server sotuvchi rasmiylashtirgan savdoni qabul qilgandan keyin oladi. Oflayn savdo sinxronlangandan keyin koʻrinadi.',
  'mobileSettings.notifications.status.checking.label': 'Qurilma tekshirilmoqda',
  'mobileSettings.notifications.status.checking.description':
    'Android ruxsati va qurilma roʻyxatdan oʻtganini tekshiryapmiz.',
  'mobileSettings.notifications.status.registering.label': 'Ulanmoqda',
  'mobileSettings.notifications.status.registering.description':
    'Android himoyalangan tokenni olyapti va uni ega akkauntiga bogʻlayapti.',
  'mobileSettings.notifications.status.enabled.label': 'Bildirishnomalar yoqilgan',
  'mobileSettings.notifications.status.enabled.description':
    'Bu qurilma savdolar serverda tasdiqlangandan keyin bildirishnoma oladi.',
  'mobileSettings.notifications.status.serverUnconfigured.label': 'Qurilma ulangan',
  'mobileSettings.notifications.status.serverUnconfigured.description':
    'Birinchi bildirishnoma kelishidan oldin serverda Firebase sozlamasini yakunlash kerak.',
  'mobileSettings.notifications.status.denied.label': 'Android ruxsati berilmagan',
  'mobileSettings.notifications.status.denied.description':
    'Android tizim sozlamalarida Mabrel uchun bildirishnomalarga ruxsat bering, keyin bu yerga qayting.',
  'mobileSettings.notifications.status.error.label': 'Ulab boʻlmadi',
  'mobileSettings.notifications.status.error.description':
    'Savdo sozlamalari oʻzgarmadi. Qurilmani qayta roʻyxatdan oʻtkazish mumkin.',
  'mobileSettings.notifications.status.prompt.label': 'Yoqilmagan',
  'mobileSettings.notifications.status.prompt.description':
    'Android avval tizim ruxsatini soʻraydi. Ruxsatni istalgan payt bekor qilish mumkin.',
  'mobileSettings.notifications.enable': 'Bildirishnomalarni yoqish',
  'mobileSettings.notifications.retry': 'Qayta tekshirish',
};

/**
 * A further theme has to get its key in the Russian table first: an extra key in this literal is
 * rejected, and once the Russian key exists this table fails to compile until it has the
 * translation too.
 */
export const preferencesMessagesUzLatn: Record<keyof typeof preferencesMessagesRu, string> = {
  'preferences.appearanceLabel': 'Koʻrinish',
  'preferences.themeSelectorLabel': 'Interfeys mavzusi',
  'preferences.theme.light': 'Yorugʻ',
  'preferences.theme.dark': 'Qorongʻi',
};

/**
 * Months are numbered from 1 to 12, like the numbers stored for a season, where 12 is December; a
 * zero-based month from a JavaScript Date would need one added before it is used in a key. The
 * short month name and the season name fill {month} and {season}, which gives a month button its
 * accessible name, such as «янв, лето» in Russian. Both placeholders matter, since the same month
 * appears once under every season.
 */
export const seasonSettingsMessagesUzLatn: Record<keyof typeof seasonSettingsMessagesRu, string> = {
  'seasonSettings.title': 'Mavsumlar',
  'seasonSettings.description':
    'Har bir mavsum tovarlari qaysi oylarda taklif qilinsin. Har mavsumgi tovarlar doim taklif qilinadi.',
  'seasonSettings.monthAria': '{month}, {season}',
  'seasonSettings.empty': 'Birorta oy tanlanmagan: bu mavsum taklif qilinmaydi.',
  'seasonSettings.error': 'Saqlanmadi. Yana urinib koʻring.',
  'seasonSettings.month.1': 'yan',
  'seasonSettings.month.2': 'fev',
  'seasonSettings.month.3': 'mar',
  'seasonSettings.month.4': 'apr',
  'seasonSettings.month.5': 'may',
  'seasonSettings.month.6': 'iyn',
  'seasonSettings.month.7': 'iyl',
  'seasonSettings.month.8': 'avg',
  'seasonSettings.month.9': 'sen',
  'seasonSettings.month.10': 'okt',
  'seasonSettings.month.11': 'noy',
  'seasonSettings.month.12': 'dek',
};
