import type { updateMessagesRu } from './update-texts.ru';

export const updateMessagesUzLatn: Record<keyof typeof updateMessagesRu, string> = {
  'update.eyebrow': 'Yangilanish',
  'update.requiredTitle': 'Yangi versiya kerak',
  'update.requiredMessage':
    'Server bu versiya bilan endi ishlamaydi. Ishni va sinxronlashni davom ettirish uchun soʻnggi yangilanishni oʻrnating.',
  'update.unsentChanges':
    'Telefonda hisobingizning hali yuborilmagan oʻzgarishlari bor. Ilovani oʻchirib tashlamang.',
  'update.highlightsTitle': 'Nimalar yangi',
  'update.highlightsUnavailable': 'Bu versiya tafsilotlari tanlangan tilda hozircha yoʻq.',
  'update.moreHighlights.one': 'Yana {count} ta oʻzgarish',
  'update.moreHighlights.few': 'Yana {count} ta oʻzgarish',
  'update.moreHighlights.many': 'Yana {count} ta oʻzgarish',
  'update.downloadProgressLabel': 'Yangilanishni yuklash',
  'update.downloadProgressValue': 'Yuklandi: {progress}%',
  'update.downloadProgressIndeterminate': 'Yuklash boshlandi',
  'update.errorCode': 'Xato kodi: {code}',
  'update.linkUnavailable': 'Yangilanish havolasi hozircha yoʻq. Doʻkon egasiga xabar bering.',
  'update.manualHelp': 'Avtomatik yangilanish ishlamasa, faylni brauzer orqali yuklab oling.',
  'update.manualAction': 'Brauzer orqali qoʻlda yuklab olish',
  'update.action.webUpdating': 'Veb-versiya yangilanmoqda…',
  'update.action.webRetry': 'Qayta yangilash',
  'update.action.webStart': 'Veb-versiyani yangilash',
  'update.action.apkDownloadingWithProgress': 'Yangilanish yuklanyapti… {progress}%',
  'update.action.apkDownloading': 'Yangilanish yuklanyapti…',
  'update.action.apkPermission': 'Oʻrnatishga ruxsat bering…',
  'update.action.apkOpeningInstaller': 'Oʻrnatish oynasi ochilmoqda…',
  'update.action.apkRetry': 'Qayta yangilash',
  'update.action.apkStart': 'Yangilanishni yuklab olish',
  'update.optional.webAvailableTitle': 'Yangi veb-versiya bor',
  'update.optional.webAvailableDetail':
    'Soʻnggi tuzatishlarni olish uchun ilovani yangilang. Ochiq qoralamalar saqlanadi.',
  'update.optional.webProgressTitle': 'Veb-versiya yangilanmoqda',
  'update.optional.webProgressDetail': 'Yangilanish tayyor boʻlgach, sahifa oʻzi qayta ochiladi.',
  'update.optional.webErrorTitle': 'Veb-versiyani yangilab boʻlmadi',
  'update.optional.apkProgressTitle': 'Kuting — yangilanish yuklanyapti',
  'update.optional.apkProgressDetail':
    'Hech narsani bosish shart emas. Yuklab boʻlingach, oʻrnatish oynasi oʻzi ochiladi.',
  'update.optional.permissionTitle': 'Android ruxsati kerak',
  'update.optional.permissionDetail':
    'Android sozlamalarida shu ilovadan oʻrnatishga ruxsat bering. Qaytganingizdan keyin oʻrnatish davom etadi.',
  'update.optional.installerTitle': 'Oʻrnatish oynasi ochilmoqda',
  'update.optional.installerDetail': 'Android oynasida oʻrnatishni tasdiqlang.',
  'update.optional.retryHint': 'Qayta urinish uchun belgini yana bir marta bosing.',
  'update.optional.dismissError': 'Yangilanish xatosini yashirish',
  'update.releaseNotes.confirm': 'Tushunarli',
  'update.releaseNotes.close': 'Yopish',
  'update.error.web': 'Veb-versiyani yangilab boʻlmadi. Internetni tekshirib, qayta urinib koʻring.',
  'update.error.download':
    'Yangilanishni yuklab boʻlmadi. Internetni va qurilmadagi boʻsh joyni tekshirib, qayta urinib koʻring.',
  'update.error.downloadUnavailable':
    'Android yangilanishni yuklashga tayyorlay olmadi. Ilovani yopib oching va qayta urinib koʻring.',
  'update.error.interrupted': 'Yangilanish toʻxtab qoldi. Qayta urinib koʻring.',
  'update.error.preparation':
    'Yangilanishni tayyorlab boʻlmadi. Ilovani yopib oching va qayta urinib koʻring.',
  'update.error.permission':
    'Android yangilanishni oʻrnatishga ruxsat bermadi. Qayta urinib, ruxsatni yoqing.',
  'update.error.permissionSettings':
    'Android ruxsat sozlamalarini ochib boʻlmadi. Ularni qoʻlda ochib, oʻrnatishga ruxsat bering.',
  'update.error.package': 'Yangilanish fayli tekshiruvdan oʻtmadi va oʻrnatilmadi. Qayta urinib koʻring.',
  'update.error.installer': 'Android oʻrnatish oynasini ochib boʻlmadi.',
  'update.error.timeout':
    'Ilova yangilanish soʻroviga javob bermadi. Qayta urinib koʻring yoki faylni brauzer orqali yuklab oling.',
  'update.error.generic':
    'Yangilanishni yuklab yoki ochib boʻlmadi. Internetni tekshirib, qayta urinib koʻring.',
};
