import type { refusalsRu } from './refusal-texts.ru';

export const refusalsUzLatn: Record<keyof typeof refusalsRu, string> = {
  ownerOnly: 'Xaridlar va yetkazib beruvchilar bilan faqat doʻkon egasi ishlay oladi.',
  placeGone: 'Tanlangan joy mavjud emas.',

  'receipt.noQuantity': 'Qabul miqdori noldan katta boʻlishi kerak.',
  'receipt.negativePacks': 'Pachkalar soni noldan kichik boʻlmasligi kerak.',
  'receipt.negativeLoose': 'Alohida donalar soni noldan kichik boʻlmasligi kerak.',
  'receipt.noCost':
    'Tannarxi nol boʻlgan tovarni qabul qilib boʻlmaydi. Xarid narxi, kargo yoki qoʻlda tannarxni noldan katta kiriting.',
  'receipt.lineClosed': 'Bu qatordagi tovarning hammasi allaqachon yopilgan.',
  'receipt.receivedMeanwhile':
    'Bu qatordan {count} dona allaqachon qabul qilingan. Tovarni ikki marta qabul qilmaslik uchun «Ochib tuzatish» tugmasini bosib, miqdorni tekshiring.',
  'receipt.beforeLater':
    'Bundan keyingi sanaga qabul yozilgan, shuning uchun oldingi sanaga qabul qoʻshib boʻlmaydi. Maʻlumotlarni yangilab, qayta urinib koʻring.',
  'receipt.notInCargo': 'Tanlangan kargoda hozir qolganidan koʻp qabul qilib boʻlmaydi.',
  'receipt.inCargo': 'Kargosiz faqat qatorning kargoga qoʻyilmagan qoldigʻini qabul qilish mumkin.',
  'receipt.severalProducts':
    '«{product}» nomli bir nechta faol tovar bor. Qabul qilishdan oldin katalogdan keraklisini tanlang.',
  'receipt.mergedProduct':
    'Xarid qatori birlashtirilgan tovarga bogʻlangan. Qoldiq yashirin pozitsiyaga yozilmasligi uchun yangi xarid qatorida asosiy tovarni tanlang.',
  'receipt.mergedVariant':
    'Xarid qatori birlashtirilgan variantga bogʻlangan. Qabul qilishdan oldin tovarning asosiy variantini tanlang.',
  'receipt.noActiveVariant': 'Tanlangan tovarning faol varianti yoʻq.',
  'receipt.colorGone': 'Tovarning tanlangan rangi mavjud emas.',
  'receipt.chooseColor': 'Qabul qilinadigan tovar rangini tanlang.',
  'receipt.archived': 'Arxivdagi xarid boʻyicha tovar qabul qilib boʻlmaydi.',
  'receipt.packsDiffer': 'Miqdor pachkalar va alohida donalar yigʻindisiga teng boʻlishi kerak.',
  'receipt.cargoGone': 'Bogʻlangan kargo qatori topilmadi.',
  'receipt.choosePlace': 'Ishchi xaridni qabul qilish uchun joyni tanlang.',
  'receipt.otherProduct': 'Xarid qatori katalogdagi boshqa tovarga bogʻlangan.',
  'receipt.otherColor': 'Xarid qatori tovarning boshqa rangiga bogʻlangan.',
  'receipt.productGone': 'Katalogdan tanlangan tovar topilmadi.',

  'void.laterFirst':
    'Bundan keyin yana qabul yozilgan, shuning uchun bu qabulni bekor qilib boʻlmaydi. Avval keyingi qabullarni bekor qiling.',
  'void.goodsGone':
    'Qabulni bekor qilib boʻlmaydi: qabul qilingan tovarning bir qismi ombordan chiqib ketgan yoki sotilgan.',
  'void.gone': 'Qabul topilmadi.',
  'void.repeated': 'Bu qabul allaqachon bekor qilingan.',
  'void.cargoGone': 'Qabulga bogʻlangan kargo qatori topilmadi.',
  'void.brokenLinks': 'Qabulni bekor qilib boʻlmaydi: uning ombordagi yozuvlari buzilgan.',
  'void.movementGone': 'Qabulni bekor qilib boʻlmaydi: uning ombordagi harakati topilmadi.',

  'shortage.noQuantity': 'Kamomad miqdori noldan katta boʻlishi kerak.',
  'shortage.aboveRest': 'Kamomad xarid qatorining qoldigʻidan oshmasligi kerak.',
  'shortage.cargoFirst': 'Avval yetishmayotgan qismini kargodan oling, keyin kamomadni yozing.',
  'shortage.archived': 'Arxivdagi xaridga yangi kamomad yozib boʻlmaydi.',
  'shortage.gone': 'Kamomad yozuvi topilmadi.',
  'shortage.repeated': 'Bu kamomad allaqachon bekor qilingan.',

  'correction.nothing': 'Tuzatish miqdorni yoki summani oʻzgartirishi kerak.',
  'correction.aboveReceived': 'Miqdorni shu qatorda qabul qilinganidan koʻproq kamaytirib boʻlmaydi.',
  'correction.receiveFirst': 'Xarid qatori hali tovarga bogʻlanmagan.',
  'correction.choosePlace': 'Miqdorni tuzatish uchun joyni tanlang.',
  'correction.noCost': 'Tovarni tuzatish bilan qoʻshib boʻlmaydi: uning tannarxi nol.',
  'correction.historical': 'Miqdorni faqat ishchi xaridda tuzatish mumkin.',
  'correction.variantGone': 'Tovar varianti topilmadi yoki endi faol emas.',

  'cargo.noQuantity': 'Kargodagi miqdor noldan katta boʻlishi kerak.',
  'cargo.limit': '«{line}» qatoridan kargoga koʻpi bilan {count} dona qoʻyish mumkin.',
  'cargo.itemReceived': 'Qabul yozilgan qatorni kargodan olib tashlab boʻlmaydi.',

  'purchase.noPackSize': 'Pachkadagi dona soni noldan katta boʻlishi kerak.',
  'purchase.noQuantity': 'Buyurtma miqdori noldan katta boʻlishi kerak.',
  'purchase.headLocked':
    'Xaridning hisob tarixi bor, shuning uchun yetkazib beruvchi, rejim va sanani oʻzgartirib boʻlmaydi.',
  'purchase.lineLocked':
    'Qabul qilingan yoki kargoga qoʻyilgan qatorning buyurtmasini oʻzgartirib boʻlmaydi.',
  'purchase.lineKept': 'Qabul qilingan yoki kargoga qoʻyilgan xarid qatorini oʻchirib boʻlmaydi.',
  'purchase.newCurrency':
    'Yetkazib beruvchiga endi boshqa valyutada toʻlanadi: {currency}. «Ochib tuzatish» tugmasini bosib, yangi narxlarni kiriting.',
  'purchase.bookedMeanwhile':
    'Bu qator boʻyicha boshqa yozuv bor. Xaridni ochib, bu ikki marta yozilmaganini tekshiring. Keyin «Amalni bekor qilish» tugmasini bosing, yetishmaganini qaytadan yozing.',
  'purchase.inDoubt':
    'Server bu qatordagi oldingi yozuvni bekor qilmadi. Avval yuqoridagi sinxronlash holatini bosib, uni hal qiling. Keyin bu yerdagi miqdorni tekshiring.',
  'purchase.otherCurrency':
    'Bu xaridning yetkazib beruvchisi boshqa qurilmada almashtirildi, valyutasi ham boshqa. Xaridni qaytadan ochib, narxlarni tekshiring.',
  'purchase.gone': 'Xarid topilmadi.',
  'purchase.lineGone': 'Xarid qatori topilmadi.',
  'purchase.supplierGone': 'Xaridning yetkazib beruvchisi topilmadi.',
  'purchase.supplierInactive': 'Yangi xarid uchun faol yetkazib beruvchi kerak.',
  'purchase.archivedArrival': 'Arxivdagi xaridning kutilayotgan sanasini oʻzgartirib boʻlmaydi.',
  'purchase.historicalLines': 'Tarixdagi xaridga qator qoʻshib yoki undan qatorni oʻchirib boʻlmaydi.',

  'delete.archived': 'Arxivdagi xaridni oʻchirib boʻlmaydi.',
  'delete.historical': 'Tarixdagi xaridni oʻchirib boʻlmaydi. U hisob tarixining bir qismi.',
  'delete.cargo': 'Avval bu xarid qatorlarini kargodan oling, keyin xaridni oʻchiring.',
  'delete.accounting':
    'Qabul, kamomad yoki tuzatish yozilgan xaridni oʻchirib boʻlmaydi. Hisob tarixi saqlanishi kerak.',

  'archive.cargoFirst': 'Avval xaridning qabul qilinmagan barcha pozitsiyalarini kargodan oling.',
  'archive.stockFirst': 'Avval bu xaridning amaldagi qabullari va miqdor tuzatishlarini toʻgʻrilang.',
  'archive.updateFirst': 'Xaridlar arxivi barcha telefonlardagi ilova yangilangandan keyin ochiladi.',

  'supplier.regionLocked':
    'Xarid yoki toʻlovdan keyin yetkazib beruvchining hududi va valyutasini oʻzgartirib boʻlmaydi.',

  'reversal.updateFirst': 'Toʻlovni bekor qilish barcha telefonlardagi ilova yangilangandan keyin ochiladi.',
  'reversal.repeated': 'Bu toʻlov allaqachon bekor qilingan.',
  'reversal.beforePayment': 'Bekor qilish sanasi toʻlov sanasidan oldin boʻlmasligi kerak.',
  'reversal.laterDay':
    'Bekor qilish uchun keyinroq sanani tanlang: tanlangan kunda toʻlovdan keyingi vaqt qolmagan.',
};
