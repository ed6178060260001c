import { voiceEntryMessagesUzLatn } from './voice-entry-texts';
import type { salesVoiceMessagesRu } from './voice-texts.ru';

export const salesVoiceMessagesUzLatn: Record<keyof typeof salesVoiceMessagesRu, string> = {
  ...voiceEntryMessagesUzLatn,
  'salesVoice.capability.russianOnly':
    'Nutqni aniqlash hozircha faqat ruscha nutq bilan ishlaydi. Tovarni qoʻlda ham tanlashingiz mumkin.',
  'salesVoice.prompt.title': 'Tovar kodi yoki nomini ruscha ayting',
  'salesVoice.prompt.examples': 'Masalan, rus tilida: “2085 5” yoki “kod 2085 5”.',
  'salesVoice.products.preparing': 'Tovarlar ovozli qidiruvga tayyorlanmoqda…',
  'salesVoice.empty': 'Hozir ovoz bilan tanlash uchun mavjud tovar yoʻq.',

  'salesVoice.state.productsLoading': 'Tovarlar yuklanmoqda',
  'salesVoice.state.modelLoading': 'Model yuklanmoqda',
  'salesVoice.state.recognitionPreparing': 'Nutqni aniqlash tayyorlanmoqda',
  'salesVoice.state.processing': 'Aniqlanmoqda',
  'salesVoice.state.listening': 'Eshitilmoqda',
  'salesVoice.state.stopped': 'Toʻxtatilgan',

  'salesVoice.microphone.start': 'Ovoz bilan kiritishni boshlash',
  'salesVoice.microphone.stop': 'Ovoz bilan kiritishni toʻxtatish',
  'salesVoice.microphone.busy': 'Aytilgan soʻz aniqlanmoqda',

  'salesVoice.model.needsInternet':
    'Birinchi marta ishga tushirish uchun internet kerak: nutqni aniqlash modeli bir marta yuklanadi.',
  'salesVoice.model.loading': 'Qurilmadagi model yuklanmoqda…',
  'salesVoice.model.progressAria': 'Model fayli yuklanmoqda: {file}',
  'salesVoice.model.progressIndeterminate': 'Yuklanmoqda…',

  'salesVoice.transcript.last': 'Soʻnggi aytilgan gap',
  'salesVoice.command.query': 'Soʻrov: {query}',
  'salesVoice.command.queryUnknown': 'aniqlanmadi',
  'salesVoice.command.quantity': 'Miqdor: {quantity}',
  'salesVoice.command.code': 'Kod: {code}',
  'salesVoice.command.size': 'Oʻlcham: {size}',

  'salesVoice.match.section.recognized': 'Aniqlangan tovar',
  'salesVoice.match.section.closest': 'Eng yaqin natija',
  'salesVoice.match.section.requested': 'Soʻralgan variant',
  'salesVoice.match.section.similar': 'Oʻxshash variantlar',
  'salesVoice.match.quantity': 'Miqdor: {quantity}',
  'salesVoice.match.quantityLabel': 'Miqdor:',
  'salesVoice.match.packEquivalent': '{packs} = {pieces}',
  'salesVoice.match.packMissing': '{packs} (tovarda pachka koʻrsatilmagan)',
  'salesVoice.match.code': 'Kod {code}',
  'salesVoice.match.stockStore': 'Doʻkonda {count}',
  'salesVoice.match.stockStoreLabel': 'Doʻkonda',
  'salesVoice.match.stockWarehouse': 'Omborda {count}',
  'salesVoice.match.stockWarehouseLabel': 'Omborda',
  'salesVoice.match.noColor': 'Rangsiz',
  'salesVoice.match.action.adding': 'Qoʻshilmoqda…',
  'salesVoice.match.action.select': 'Tanlash',
  'salesVoice.match.selectAria':
    'Variant {position}/{count}. «{product}» tovarini tanlash. Tovar varianti: {variant}. Miqdor: {quantity}. Moslik: {confidence}. Doʻkonda: {store}; omborda: {warehouse}.',

  'salesVoice.selection.title': 'Qaysi tovarni aytganingizni tanlang',
  'salesVoice.selection.retry': 'Qayta aytish',
  'salesVoice.unavailable.title': 'Soʻralgan variant qolmagan',
  'salesVoice.unavailable.description':
    'Boshqa mavjud variantni qoʻlda tanlang yoki uning rangi va oʻlchamini ayting.',
  'salesVoice.notFound.title': 'Tovar aniq topilmadi',
  'salesVoice.notFound.description':
    'Kodni sekinroq ayting yoki model nomining bir qismi va miqdorni qayta ayting.',
  'salesVoice.quantityRejected.title': 'Miqdor aniqlanmadi',
  'salesVoice.quantityRejected.description':
    'Miqdorni butun son bilan ayting: koʻpi bilan {max} dona yoki pachka. Kasr yoki undan katta miqdorni qoʻlda kiriting.',

  'salesVoice.added.label': 'Qoralamaga qoʻshildi',
  'salesVoice.added.summary': '{quantity} • Moslik {confidence}',

  'salesVoice.error.packMissing':
    'Bu tovarda pachkadagi dona soni koʻrsatilmagan. Miqdorni donada ayting yoki tovar kartochkasida pachkani toʻldiring.',
  'salesVoice.error.addFailed': 'Tovarni ovoz bilan qoʻshib boʻlmadi. Qayta urinib koʻring.',

  'salesVoice.runtime.android': 'Androidning oʻz nutq aniqlagichi',
  'salesVoice.runtime.whisper': 'Whisper base · qurilmada · {size}',
  'salesVoice.runtime.approxMegabytes': '≈{count} MB',

  'salesVoice.runtime.preparingModel': '{model} modeli tayyorlanmoqda…',
  'salesVoice.runtime.warmingModel': 'Qurilmadagi model ishga tushmoqda…',
  'salesVoice.runtime.checkingRussian': 'Rus tilini aniqlash imkoni tekshirilmoqda…',
  'salesVoice.runtime.startingAndroidRussian': 'Androidda rus tilini aniqlash ishga tushmoqda…',
  'salesVoice.runtime.androidModelDownload': 'Rus tili paketi tayyorlanmoqda…',

  'salesVoice.error.microphonePermission':
    'Ilovaga mikrofondan foydalanishga ruxsat berib, qayta urinib koʻring.',
  'salesVoice.error.microphoneNotFound':
    'Qurilmada mikrofon topilmadi. Tizimning ovoz sozlamalarini tekshiring.',
  'salesVoice.error.browserUnsupported': 'Bu brauzerda mikrofondan foydalanib boʻlmaydi.',
  'salesVoice.error.recordingUnsupported': 'Bu qurilmada ilova orqali ovoz yozib boʻlmaydi.',
  'salesVoice.error.audioUnavailable': 'Bu qurilmada mikrofon ovozini qayta ishlab boʻlmaydi.',
  'salesVoice.error.microphoneStart': 'Mikrofonni yoqib boʻlmadi. Mikrofon tugmasini yana bosing.',
  'salesVoice.error.audioProcessing': 'Mikrofon ovozini qayta ishlab boʻlmadi.',
  'salesVoice.error.whisper': 'Qurilmada nutqni aniqlab boʻlmadi.',
  'salesVoice.error.nativeAudio': 'Tizim mikrofondan ovoz yoza olmadi.',
  'salesVoice.error.nativeNetwork': 'Ruscha nutqni aniqlab boʻlmadi. Internetni va til paketini tekshiring.',
  'salesVoice.error.nativeServer': 'Tizimning nutq aniqlagichi vaqtincha ishlamayapti.',
  'salesVoice.error.nativeRateLimited':
    'Tizim nutqni aniqlashni vaqtincha chekladi. Birozdan keyin urinib koʻring.',
  'salesVoice.error.nativeRecognizerUnavailable': 'Bu qurilmada tizimning nutq aniqlagichi yoʻq.',
  'salesVoice.error.nativeRussianNotSupported': 'Bu qurilma ruscha nutqni aniqlay olmaydi.',
  'salesVoice.error.nativeRussianUnavailable':
    'Ruscha til paketi mavjud emas. Tizimdagi nutqni aniqlash sozlamalarida rus tilini oʻrnating.',
  'salesVoice.error.nativeCannotCheck': 'Android ruscha nutqni aniqlash imkonini tekshira olmadi.',
  'salesVoice.error.nativeCannotMonitorDownload': 'Android til paketi yuklanishini kuzata olmadi.',
  'salesVoice.error.nativeGeneric':
    'Tizim nutqni aniqlay olmadi. Rus tilini tekshirib, qayta urinib koʻring.',
};
