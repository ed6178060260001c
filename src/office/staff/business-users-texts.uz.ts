import type { businessUsersMessagesRu } from './business-users-texts.ru';

export const businessUsersMessagesUzLatn: Record<keyof typeof businessUsersMessagesRu, string> = {
  'mobileBusinessUsers.header.add': 'Qoʻshish',
  'mobileBusinessUsers.header.title': 'Xodimlar',
  'mobileBusinessUsers.header.refreshing': 'Yangilanmoqda...',
  'mobileBusinessUsers.header.refresh': 'Roʻyxatni yangilash',

  'mobileBusinessUsers.access.remoteRequiredDescription':
    'Demo rejimida sotuvchi akkauntlarini yaratib yoki ularning kirishini boshqarib boʻlmaydi.',
  'mobileBusinessUsers.access.remoteRequiredHint':
    'Tizimga kirgandan keyin bu yerda xodimlar, biriktirilgan doʻkonlar va oʻzgarishlar tarixi koʻrinadi.',
  'mobileBusinessUsers.access.businessMissingDescription':
    'Xodimlar va kirish sozlamalarini koʻrish uchun ish biznesini tanlang.',
  'mobileBusinessUsers.access.currentBusiness': 'Joriy biznes',

  'mobileBusinessUsers.list.aria': 'Biznes xodimlari',
  'mobileBusinessUsers.list.emailMissing': 'emailsiz',
  'mobileBusinessUsers.list.storeUnassigned': 'doʻkon biriktirilmagan',
  'mobileBusinessUsers.list.role.owner': 'Ega',
  'mobileBusinessUsers.list.role.seller': 'Sotuvchi',
  'mobileBusinessUsers.list.status.active': 'Faol',
  'mobileBusinessUsers.list.status.disabled': 'Oʻchirilgan',
  'mobileBusinessUsers.list.emailUnlinked': 'hali biriktirilmagan',
  'mobileBusinessUsers.list.unassigned': 'Biriktirilmagan',
  'mobileBusinessUsers.list.ownerRestriction':
    'Egani bu yerdan oʻchirib boʻlmaydi. Buning uchun operator kirishi kerak.',
  'mobileBusinessUsers.list.changeName': 'Ismni oʻzgartirish',
  'mobileBusinessUsers.list.disabling': 'Oʻchirilmoqda...',
  'mobileBusinessUsers.list.disable': 'Kirishni oʻchirish',
  'mobileBusinessUsers.list.enabling': 'Yoqilmoqda...',
  'mobileBusinessUsers.list.enable': 'Kirishni yoqish',
  'mobileBusinessUsers.list.reset': 'Parolni tiklash',
  'mobileBusinessUsers.list.empty':
    'Hozircha faqat ega bor. Sotuvchiga alohida kirish berish uchun «Qoʻshish» tugmasini bosing.',

  'mobileBusinessUsers.member.loginEmail': 'Kirish uchun email',
  'mobileBusinessUsers.member.created': 'Yaratilgan',
  'mobileBusinessUsers.member.store': 'Ish doʻkoni',
  'mobileBusinessUsers.member.back': 'Orqaga',
  'mobileBusinessUsers.member.resetCaption': 'Kirish uchun vaqtinchalik parol berish',
  'mobileBusinessUsers.member.disableCaption': 'Kirish taqiqlanadi, savdo tarixi saqlanadi',
  'mobileBusinessUsers.member.enableCaption': 'Sotuvchi yana kira oladi',

  'mobileBusinessUsers.create.sheetTitle': 'Yangi sotuvchi',
  'mobileBusinessUsers.create.description': 'Alohida kirish yarating va ish doʻkonini darhol biriktiring.',
  'mobileBusinessUsers.create.name': 'Xodim ismi',
  'mobileBusinessUsers.create.namePlaceholder': 'Masalan, Aziz',
  'mobileBusinessUsers.create.email': 'Sotuvchi emaili',
  'mobileBusinessUsers.create.emailPlaceholder': 'aziz@example.com',
  'mobileBusinessUsers.create.store': 'Sotuvchi doʻkoni',
  'mobileBusinessUsers.create.chooseStore': 'Doʻkonni tanlang',
  'mobileBusinessUsers.create.noActiveStore': 'Avval faol doʻkonni sozlang.',
  'mobileBusinessUsers.create.password': 'Parol',
  'mobileBusinessUsers.create.passwordPlaceholder': 'Kamida 8 ta belgi',
  'mobileBusinessUsers.create.generate': 'Yaratish',
  'mobileBusinessUsers.create.creating': 'Yaratilmoqda...',
  'mobileBusinessUsers.create.submit': 'Sotuvchi qoʻshish',

  'mobileBusinessUsers.credentials.savedHeading': 'Yangi parol saqlandi',
  'mobileBusinessUsers.credentials.createdHeading': '{name} sotuvchisi yaratildi',
  'mobileBusinessUsers.credentials.password': 'Vaqtinchalik parol',
  'mobileBusinessUsers.credentials.hint':
    'Sotuvchiga email va shu parolni bering. Birinchi kirishda u oʻz doimiy parolini oʻrnatadi.',
  'mobileBusinessUsers.credentials.copy': 'Parolni nusxalash',
  'mobileBusinessUsers.credentials.done': 'Tayyor',

  'mobileBusinessUsers.reset.sheetTitle': 'Parol: {name}',
  'mobileBusinessUsers.reset.description':
    'Bu parol joriy parol oʻrniga oʻrnatiladi. Saqlangandan keyin u sotuvchiga berishingiz uchun ekranda qoladi.',
  'mobileBusinessUsers.reset.password': 'Yangi vaqtinchalik parol',
  'mobileBusinessUsers.reset.resetting': 'Saqlanmoqda...',
  'mobileBusinessUsers.reset.submit': 'Yangi parolni saqlash',

  'mobileBusinessUsers.rename.title': 'Xodim ismini oʻzgartirish',
  'mobileBusinessUsers.rename.contextTitle': 'Savdo va hisobotlardagi ism',
  'mobileBusinessUsers.rename.description':
    'Email orqali kirish oʻzgarmaydi. Yangi ism xodimning oldingi savdolarida ham koʻrsatiladi.',
  'mobileBusinessUsers.rename.name': 'Xodim ismi',
  'mobileBusinessUsers.rename.saving': 'Saqlanmoqda...',
  'mobileBusinessUsers.rename.submit': 'Ismni saqlash',

  'mobileBusinessUsers.reactivate.sheetTitle': 'Kirishni yoqish: {name}',
  'mobileBusinessUsers.reactivate.heading': 'Ish nuqtasini belgilang',
  'mobileBusinessUsers.reactivate.description':
    'Kirish yoqilgach, sotuvchi tanlangan doʻkonning savdolari va qoldiqlarini koʻradi.',

  'mobileBusinessUsers.stores.sheetTitle': 'Doʻkon',
  'mobileBusinessUsers.stores.listAria': 'Biznes doʻkonlari',
  'mobileBusinessUsers.stores.name': 'Nomi',
  'mobileBusinessUsers.stores.colorLabel': 'Hisobot va roʻyxatlardagi rang',
  'mobileBusinessUsers.stores.presetColorsAria': 'Tayyor ranglar',
  'mobileBusinessUsers.stores.colorOptionAria': '{color} rangi',
  'mobileBusinessUsers.stores.operatorNote': 'Doʻkonlarni yaratish va oʻchirish operatorda qoladi.',
  'mobileBusinessUsers.stores.title': 'Doʻkonlar',
  'mobileBusinessUsers.stores.description':
    'Ega nom va rangni oʻzgartira oladi. Yaratish va oʻchirish control orqali bajariladi.',
  'mobileBusinessUsers.stores.nameAria': '{name} doʻkoni nomi',
  'mobileBusinessUsers.stores.colorAria': '{name} doʻkoni rangi',
  'mobileBusinessUsers.stores.colorPlaceholder': '#2563eb',
  'mobileBusinessUsers.stores.save': 'Saqlash',
  'mobileBusinessUsers.stores.status.active': 'Faol',
  'mobileBusinessUsers.stores.status.disabled': 'Oʻchirilgan',

  'mobileBusinessUsers.history.title': 'Kirish tarixi',
  'mobileBusinessUsers.history.employeeFallback': 'Xodim',
  'mobileBusinessUsers.history.action.storeMoved': 'boshqa doʻkonga oʻtkazildi',
  'mobileBusinessUsers.history.action.sellerCreated': 'sotuvchi yaratildi',
  'mobileBusinessUsers.history.action.sellerDeactivated': 'kirish oʻchirildi',
  'mobileBusinessUsers.history.action.sellerReactivated': 'kirish yoqildi',
  'mobileBusinessUsers.history.action.passwordReset': 'parol tiklandi',
  'mobileBusinessUsers.history.action.nameUpdated': 'ism oʻzgartirildi',

  'mobileBusinessUsers.feedback.unanswered':
    'Server javob bermadi. Bu amal bajarilgan boʻlishi mumkin: internetni tekshirib, qayta urinib koʻring.',
  'mobileBusinessUsers.feedback.loadError': 'Biznes xodimlarini yuklab boʻlmadi.',
  'mobileBusinessUsers.feedback.createError': 'Sotuvchini yaratib boʻlmadi.',
  'mobileBusinessUsers.feedback.emailTaken': 'Bu email band. Boshqasini kiriting.',
  'mobileBusinessUsers.feedback.passwordCopied': 'Vaqtinchalik parol nusxalandi.',
  'mobileBusinessUsers.feedback.copyError': 'Nusxalab boʻlmadi. Parolni qoʻlda nusxalang.',
  'mobileBusinessUsers.feedback.deactivateSuccess': '{name} sotuvchisining kirishi oʻchirildi.',
  'mobileBusinessUsers.feedback.deactivateError': 'Sotuvchi kirishini oʻchirib boʻlmadi.',
  'mobileBusinessUsers.feedback.reactivateSuccess': '{name} sotuvchisining kirishi yoqildi.',
  'mobileBusinessUsers.feedback.reactivateError': 'Sotuvchi kirishini yoqib boʻlmadi.',
  'mobileBusinessUsers.feedback.resetSuccessInactive':
    '{name} sotuvchisining paroli tiklandi. Kirish oʻchirilganicha qoladi: sotuvchi kira olishi uchun «Kirishni yoqish» tugmasini bosing.',
  'mobileBusinessUsers.feedback.resetError': 'Sotuvchi parolini tiklab boʻlmadi.',
  'mobileBusinessUsers.feedback.storeUpdated': 'Doʻkon yangilandi.',
  'mobileBusinessUsers.feedback.storeUpdateError': 'Doʻkonni yangilab boʻlmadi.',
  'mobileBusinessUsers.feedback.storeMoveSuccess': '{name} sotuvchisi boshqa doʻkonga oʻtkazildi.',
  'mobileBusinessUsers.feedback.storeMoveError': 'Sotuvchini boshqa doʻkonga oʻtkazib boʻlmadi.',
  'mobileBusinessUsers.feedback.renameSuccess': 'Xodim ismi barcha savdolar tarixida yangilandi.',
  'mobileBusinessUsers.feedback.renameError': 'Xodim ismini oʻzgartirib boʻlmadi.',
};
