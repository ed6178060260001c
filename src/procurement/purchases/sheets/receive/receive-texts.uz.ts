import type { receiveMessagesRu } from './receive-texts.ru';

export const receiveMessagesUzLatn: Record<keyof typeof receiveMessagesRu, string> = {
  'mobileProcurement.receive.title': 'Qabul: {product}',
  'mobileProcurement.receive.description': 'Kelgan miqdor, tannarx va tovar turadigan joyni kiriting.',
  'mobileProcurement.receive.productHeading': 'Tovar qabuli',
  'mobileProcurement.receive.available': 'mavjud',
  'mobileProcurement.receive.source': 'Manba',
  'mobileProcurement.receive.withoutCargo': 'Kargosiz',
  'mobileProcurement.receive.pack': 'Pachka',
  'mobileProcurement.receive.historicalShort': 'Tarixiy qabul: ombor qoldigʻi oʻzgarmaydi.',
  'mobileProcurement.receive.savedElsewhere': 'Bu qabul boshqa oynada saqlangan.',
  'mobileProcurement.action.receive': 'Qabul qilish',

  'mobileProcurement.receive.quantitySection': 'Miqdor',
  'mobileProcurement.receive.date': 'Qabul sanasi',
  'mobileProcurement.receive.fullPacks': 'Toʻliq pachkalar',
  'mobileProcurement.receive.loosePieces': 'Alohida dona',
  'mobileProcurement.receive.total': 'Jami qabulga: {pieces}',
  'mobileProcurement.receive.overage':
    'Buyurtmadan ortiq: {pieces}. Qabul ortiqcha kelgan tovar sifatida yoziladi.',
  'mobileProcurement.receive.limitUnassigned':
    'Kargosiz koʻpi bilan {pieces} qabul qilish mumkin: qatorning qolgani kargoda — uni kargodan qabul qiling.',
  'mobileProcurement.receive.limitCargo':
    'Bu kargodan koʻpi bilan {pieces} qabul qilish mumkin: qatorning qolgani alohida qabul qilinadi.',

  'mobileProcurement.receive.cost.section': 'Tannarx',
  'mobileProcurement.receive.cost.title': 'Tannarx hisobi',
  'mobileProcurement.receive.cost.missing': 'Narx, kargo va kurslarni kiriting',
  'mobileProcurement.receive.cost.autoSummary': 'Avto: {amount}',
  'mobileProcurement.receive.cost.manualSummary': 'Qoʻlda: {amount}',
  'mobileProcurement.receive.cost.manualInvalid': 'Qoʻlda kiritilgan tannarxni tekshiring',
  'mobileProcurement.receive.cost.productPrice': 'Tovar narxi (yetkazib beruvchi valyutasi)',
  'mobileProcurement.receive.cost.amountToCorrect':
    'Hisob-kitobda buyurtma narxi qoladi. {amount} farqni qabuldan keyin kiriting: xarid → «Tuzatish».',
  'mobileProcurement.receive.cost.cargoPerPiece': 'Kargo, USD/dona',
  'mobileProcurement.receive.cost.localRate': 'USD / yetkazib beruvchi valyutasi kursi',
  'mobileProcurement.receive.cost.uzsRate': 'USD / {currency} kursi',
  'mobileProcurement.receive.cost.rounded': 'tannarx ({step} gacha yaxlitlangan)',
  'mobileProcurement.receive.cost.manualField':
    'Tannarx qoʻlda ({currency}) — avtomatik hisob uchun boʻsh qoldiring',
  'mobileProcurement.receive.cost.autoPlaceholder': 'Avto',

  'mobileProcurement.receive.pricesSection': 'Sotuv narxlari',
  'mobileProcurement.receive.catalogLoading': 'Katalog narxlari va joylar yuklanmoqda…',
  'mobileProcurement.receive.wholesalePrice': 'Ulgurji narx ({currency})',
  'mobileProcurement.receive.retailPrice': 'Chakana narx ({currency})',

  'mobileProcurement.receive.locationSection': 'Joylashtirish',
  'mobileProcurement.receive.location': 'Qayerga qabul qilinadi',
  'mobileProcurement.receive.selectLocation': 'Joyni tanlang',
  'mobileProcurement.receive.catalogProduct': 'Katalogdagi tovar',
  'mobileProcurement.receive.linkedInPurchase': 'Xaridda bogʻlangan',
  'mobileProcurement.receive.reset': 'Olib tashlash',
  'mobileProcurement.receive.createProduct': 'Yangi tovar yaratish',
  'mobileProcurement.receive.variant': 'Rang / variant',
  'mobileProcurement.receive.noVariants': 'Faol variantlar yoʻq',
  'mobileProcurement.receive.selectColor': 'Rangni tanlang',
  'mobileProcurement.receive.selectSize': 'Oʻlchamni tanlang',
  'mobileProcurement.receive.baseVariant': 'Asosiy',
  'mobileProcurement.receive.archivedVariant': ' (arxiv)',
  'mobileProcurement.receive.newColor': ' (yangi rang)',
  'mobileProcurement.receive.newSize': ' (yangi oʻlcham)',
  'mobileProcurement.receive.variantRequired': 'Qabul qilinayotgan tovarning aniq rangini tanlang.',
  'mobileProcurement.receive.sizeRequired': 'Qabul qilinayotgan tovarning aniq oʻlchamini tanlang.',
  'mobileProcurement.receive.historicalDetail':
    'Tarixiy qabul — ombor harakati yozilmaydi. Faqat xaridlar tarixi va yetkazib beruvchi bilan hisob-kitob oʻzgaradi.',

  'mobileProcurement.receive.beforeSave': 'Saqlashdan oldin',
  'mobileProcurement.receive.toReceive': 'Qabulga',
  'mobileProcurement.receive.mode': 'Rejim',
  'mobileProcurement.receive.store': 'Ombor',
  'mobileProcurement.receive.selectStore': 'Omborni tanlang',
  'mobileProcurement.error.saveReceipt': 'Qabulni saqlab boʻlmadi.',
};
