import type { purchaseDetailMessagesRu } from './purchase-detail-texts.ru';

export const purchaseDetailMessagesUzLatn: Record<keyof typeof purchaseDetailMessagesRu, string> = {
  'mobilePurchaseDetail.loading.title': 'Xarid yuklanmoqda',
  'mobilePurchaseDetail.loading.detail':
    'Qatorlar, qabullar, kamomadlar va yetkazib beruvchi bilan hisob-kitob oʻqilmoqda.',
  'mobilePurchaseDetail.missing.title': 'Xarid topilmadi',
  'mobilePurchaseDetail.missing.detail': 'U oʻchirilgan yoki bu qurilmaga hali yuklanmagan boʻlishi mumkin.',

  'mobilePurchaseDetail.back': 'Xaridlarga',
  'mobilePurchaseDetail.edit': 'Oʻzgartirish',
  'mobilePurchaseDetail.supplierFallback': 'Yetkazib beruvchi',
  'mobilePurchaseDetail.title': '{date} dagi xarid',
  'mobilePurchaseDetail.archived': 'Arxiv',
  'mobilePurchaseDetail.archivedNotice': 'Xarid arxivlangan',
  'mobilePurchaseDetail.supplierAccount': 'Yetkazib beruvchi bilan hisob-kitob',

  'mobilePurchaseDetail.arrival.overdue': 'Muddati oʻtgan · {date}',
  'mobilePurchaseDetail.arrival.missing': 'Koʻrsatilmagan',
  'mobilePurchaseDetail.arrival.change': 'Oʻzgartirish',
  'mobilePurchaseDetail.arrival.set': 'Kiritish',

  'mobilePurchaseDetail.metric.ordered': 'Buyurtma',
  'mobilePurchaseDetail.metric.received': 'Qabul qilindi',
  'mobilePurchaseDetail.metric.shortage': 'Kamomad',
  'mobilePurchaseDetail.metric.corrections': 'Tuzatishlar',

  'mobilePurchaseDetail.sync.eyebrow': 'Sinxronlash kerak',
  'mobilePurchaseDetail.sync.title': 'Xariddagi oʻzgarish saqlanmadi',
  'mobilePurchaseDetail.sync.detail':
    'Avval xaridning serverda tasdiqlangan holatini tiklang. Shundan keyin uni pastda xavfsiz oʻchirish yoki arxivlash mumkin boʻladi.',
  'mobilePurchaseDetail.sync.rejected': 'Server bu qurilmadagi oʻzgarishni qabul qilmadi.',
  'mobilePurchaseDetail.sync.manual':
    'Bu oʻzgarishni doʻkon egasi sinxronlash holati oynasida oʻzi solishtirib chiqishi kerak.',
  'mobilePurchaseDetail.sync.restoring': 'Xarid tiklanmoqda…',
  'mobilePurchaseDetail.sync.restore': 'Xaridning serverdagi holatini tiklash',
  'mobilePurchaseDetail.sync.restoreTitle': 'Serverdagi holat tiklansinmi?',
  'mobilePurchaseDetail.sync.restoreDescription':
    'Saqlanmagan yozuvlar telefondan oʻchadi. Xarid yoki qabul oynasida kiritilganlar oʻsha oynada qoladi, boshqasini qaytadan kiritish kerak boʻladi.',
  'mobilePurchaseDetail.sync.restoreConfirm': 'Tiklash',

  'mobilePurchaseDetail.lines.searchLabel': 'Xarid qatorlaridan qidirish',
  'mobilePurchaseDetail.lines.searchPlaceholder': 'Qatorlardan qidirish…',
  'mobilePurchaseDetail.lines.emptyTitle': 'Qatorlar topilmadi',
  'mobilePurchaseDetail.lines.emptyDetail': 'Boshqacha yozib qidirib koʻring.',

  'mobilePurchaseDetail.delete.archived': 'Arxivdagi xarid hisob uchun saqlanadi va oʻchirilmaydi.',
  'mobilePurchaseDetail.delete.sync': 'Avval bu xaridning serverdagi holatini tiklang.',
  'mobilePurchaseDetail.delete.historical': 'Tarixdagi xarid hisob tarixining bir qismi, u oʻchirilmaydi.',
  'mobilePurchaseDetail.delete.cargo': 'Avval bu xaridning barcha qatorlarini kargodan oling.',
  'mobilePurchaseDetail.delete.accounting':
    'Qabul, kamomad yoki tuzatish yozilgan xaridni oʻchirib boʻlmaydi. Uni pastda ishdan olib tashlash mumkin, tarixi saqlanadi.',

  'mobilePurchaseDetail.archive.checking': 'Server xaridni xavfsiz arxivlashga tayyormi, tekshirilmoqda.',
  'mobilePurchaseDetail.archive.updateRequired':
    'Barcha qurilmalar {version}-versiyaga yangilangach, arxivlash ochiladi. Aks holda eski ilova xaridni yana qabul qilib yuborishi mumkin.',
  'mobilePurchaseDetail.archive.unavailable':
    'Server tayyorligini tekshirib boʻlmadi. Internetni tekshirib, xaridni qayta oching.',
  'mobilePurchaseDetail.archive.title': 'Xarid ishdan olib tashlansinmi?',
  'mobilePurchaseDetail.archive.description':
    'Qabul, uning bekor qilingani va tovar harakatlari tarixda qoladi. Xarid faqat ish roʻyxatlaridan yoʻqoladi.',
  'mobilePurchaseDetail.archive.submit': 'Xaridni olib tashlash',
  'mobilePurchaseDetail.archive.pending': 'Tuzatilmoqda…',
  'mobilePurchaseDetail.archive.treatment': 'Yetkazib beruvchi summasi nima boʻladi',
  'mobilePurchaseDetail.archive.offsetTitle': 'Xato takroriy yozuv — summani nolga tushirish',
  'mobilePurchaseDetail.archive.offsetBlocked':
    'Avval amaldagi qabullar va miqdor tuzatishlarini toʻgʻrilang: summani nolga tushirishdan oldin ombor dastlabki holatiga qaytishi kerak.',
  'mobilePurchaseDetail.archive.alreadyZero': 'Bu xarid summasi allaqachon nol, faqat arxiv yoziladi.',
  'mobilePurchaseDetail.archive.offsetAmount':
    'Qoplovchi yozuv qoʻshiladi: {amount}. Yetkazib beruvchiga toʻlovlar oʻzgarmaydi.',
  'mobilePurchaseDetail.archive.preserveTitle': 'Buyurtma haqiqiy edi — summani saqlash',
  'mobilePurchaseDetail.archive.preserveDetail':
    'Xarid ishdan olinadi, lekin yetkazib beruvchi bilan hisob-kitobda va umumiy summalarda qoladi.',
  'mobilePurchaseDetail.archive.reason': 'Sabab',
  'mobilePurchaseDetail.archive.reasonPlaceholder': 'Masalan: sinxronlash xatosidan keyingi takroriy yozuv',

  'mobilePurchaseDetail.lock.historical': 'Tarixdagi xarid',
  'mobilePurchaseDetail.lock.history': 'Tarixi bor',
  'mobilePurchaseDetail.lock.cargo': 'Kargoda',

  'mobilePurchaseDetail.line.hasNote': 'Izoh bor',
  'mobilePurchaseDetail.line.note': 'Izoh: {note}',
  'mobilePurchaseDetail.line.packPrice': 'Paketda {packSize} dona · {price}/dona',
  'mobilePurchaseDetail.line.remaining': 'qoldi',
  'mobilePurchaseDetail.line.inCargo': 'Kargoda',
  'mobilePurchaseDetail.line.mergedWarning':
    'Qator birlashtirilgan tovarga bogʻlangan. Qabul qilishdan oldin katalogdagi asosiy tovarni tanlang.',
  'mobilePurchaseDetail.line.fixCatalogLink': 'Tovar bogʻlanishini tuzatish',
  'mobilePurchaseDetail.line.removeFromCargoFirst':
    'Avval qatorni kargodan oling, keyin shu yerga qaytib, asosiy tovarni tanlang.',
  'mobilePurchaseDetail.line.accountingLocked':
    'Hisobga tushgan qatorni oʻzgartirib boʻlmaydi. Qabul qilinmagan qismi uchun asosiy tovar bilan yangi xarid yarating.',
  'mobilePurchaseDetail.line.goCargo': 'Kargoga oʻtish',
  'mobilePurchaseDetail.line.goReceiving': 'Qabulga oʻtish',

  'mobilePurchaseDetail.history.title': 'Qator tarixi',
  'mobilePurchaseDetail.history.receipts': 'Qabullar',
  'mobilePurchaseDetail.history.shortages': 'Kamomadlar',
  'mobilePurchaseDetail.history.corrections': 'Tuzatishlar',
  'mobilePurchaseDetail.history.receiptAria': '{date} dagi qabul tafsilotlari, {quantity}',
  'mobilePurchaseDetail.history.receiptRow': '{date} · {quantity} · {cost}/dona',
  'mobilePurchaseDetail.history.voided': 'Bekor qilingan',
  'mobilePurchaseDetail.history.allDetails': 'Batafsil',
  'mobilePurchaseDetail.history.void': 'Qabulni bekor qilish',
  'mobilePurchaseDetail.history.shortageRow': '{date} · Kamomad {quantity}',
  'mobilePurchaseDetail.history.correction': 'Tuzatish',

  'mobilePurchaseDetail.actions.title': 'Qator bilan amallar',
  'mobilePurchaseDetail.actions.syncBlocked': 'Sinxronlanguncha mavjud emas',
  'mobilePurchaseDetail.actions.correctOrDelete': 'Tuzatish yoki oʻchirish',
  'mobilePurchaseDetail.actions.correct': 'Tuzatish',
  'mobilePurchaseDetail.actions.deleteLine': 'Qatorni oʻchirish',
  'mobilePurchaseDetail.actions.deleteUnavailable':
    'Oʻchirib boʻlmaydi: qatorda qabul, kamomad, tuzatish yoki kargo bor.',

  'mobilePurchaseDetail.timeline.title': 'Voqealar tartibi ({count})',
  'mobilePurchaseDetail.timeline.detail':
    'Xarid voqealari va shu yetkazib beruvchiga barcha toʻlovlar, vaqt tartibida.',
  'mobilePurchaseDetail.timeline.purchaseCreated': 'Xarid yaratildi',
  'mobilePurchaseDetail.timeline.ordered': 'Buyurtma: {quantity}',
  'mobilePurchaseDetail.timeline.receipt': 'Qabul',
  'mobilePurchaseDetail.timeline.receiptVoided': 'Qabul (bekor qilingan)',
  'mobilePurchaseDetail.timeline.receiptDetail': '{quantity} · tannarx {cost}',
  'mobilePurchaseDetail.timeline.shortage': 'Kamomad',
  'mobilePurchaseDetail.timeline.shortageVoided': 'Kamomad (bekor qilingan)',
  'mobilePurchaseDetail.timeline.correction': 'Tuzatish',
  'mobilePurchaseDetail.timeline.payment': 'Yetkazib beruvchiga toʻlov',
  'mobilePurchaseDetail.timeline.paymentReversal': 'Toʻlov bekor qilindi',

  'mobilePurchaseDetail.cleanup.title': 'Xaridni tuzatish yoki olib tashlash',
  'mobilePurchaseDetail.cleanup.syncFirst': 'Avval serverdagi holatni tiklash',
  'mobilePurchaseDetail.cleanup.deleteNoHistory': 'Hisob tarixisiz oʻchirish',
  'mobilePurchaseDetail.cleanup.archived': 'Xarid ishdan olib tashlangan',
  'mobilePurchaseDetail.cleanup.archive': 'Tarixini saqlab, ish roʻyxatlaridan olish',
  'mobilePurchaseDetail.cleanup.deleteDetail':
    'Xarid xato kiritilgan va unda hali qabul, kamomad, tuzatish yoki kargo boʻlmasa, uni oʻchirish mumkin.',
  'mobilePurchaseDetail.cleanup.delete': 'Xato xaridni oʻchirish',
  'mobilePurchaseDetail.cleanup.archiveButton': 'Xaridni ishdan olib tashlash',
  'mobilePurchaseDetail.cleanup.cargoFirst':
    'Arxivlash uchun avval qabul qilinmagan pozitsiyalarni kargodan oling.',

  'mobilePurchaseDetail.receipt.void': 'Qabulni bekor qilish',

  'mobilePurchaseDetail.confirm.deletePurchaseTitle': 'Xarid oʻchirilsinmi?',
  'mobilePurchaseDetail.confirm.deletePurchaseDescription':
    'Xarid hisob tarixi boʻlmagan barcha qatorlari bilan oʻchiriladi.',
  'mobilePurchaseDetail.confirm.irreversible': 'Bu amalni bekor qilib boʻlmaydi.',
  'mobilePurchaseDetail.confirm.deletePurchase': 'Xaridni oʻchirish',
  'mobilePurchaseDetail.confirm.deleteLineTitle': 'Qator oʻchirilsinmi?',
  'mobilePurchaseDetail.confirm.thisLine': 'bu qator',
  'mobilePurchaseDetail.confirm.deleteLineDescription': '“{line}” bu xariddan oʻchiriladi.',
  'mobilePurchaseDetail.confirm.lineProtectedImpact':
    'Qabul qilingan qatorlar, kargo va xarid rejimi oʻzgarmaydi.',
  'mobilePurchaseDetail.confirm.lineImpact': 'Xaridning boshqa qatorlari oʻzgarmaydi.',
  'mobilePurchaseDetail.confirm.deleteLine': 'Qatorni oʻchirish',
  'mobilePurchaseDetail.confirm.deleteShortageTitle': 'Kamomad oʻchirilsinmi?',
  'mobilePurchaseDetail.confirm.deleteShortageDescription': 'Kamomad yozuvi qator tarixidan oʻchiriladi.',
  'mobilePurchaseDetail.confirm.deleteShortageImpact': 'Oʻchirgandan keyin kutilayotgan qoldiqni tekshiring.',
  'mobilePurchaseDetail.confirm.paidShortageImpact':
    'Oʻchirgandan keyin yetkazib beruvchi hisob-kitobini tekshiring: topilgan donalar ikki marta hisoblanishi mumkin.',
  'mobilePurchaseDetail.confirm.deleteShortage': 'Kamomadni oʻchirish',
  'mobilePurchaseDetail.confirm.voidReceiptTitle': 'Qabul bekor qilinsinmi?',
  'mobilePurchaseDetail.confirm.voidReceiptDescription': 'Qabul tarixda bekor qilingan belgisi bilan qoladi.',
  'mobilePurchaseDetail.confirm.voidReceiptImpact': 'Unga bogʻliq tovar harakati bekor qilinadi.',
  'mobilePurchaseDetail.confirm.voidReceipt': 'Qabulni bekor qilish',
  'mobilePurchaseDetail.confirm.impact': 'Nima boʻladi',
  'mobilePurchaseDetail.confirm.pending': 'Bajarilmoqda…',
  'mobilePurchaseDetail.confirm.cancel': 'Yopish',

  'mobilePurchaseDetail.correction.title': 'Tuzatish: {product}',
  'mobilePurchaseDetail.correction.description':
    'Faqat farqni kiriting: qoʻshish uchun plyus, kamaytirish uchun minus belgisi bilan.',
  'mobilePurchaseDetail.correction.quantity': 'Miqdor oʻzgarishi, dona',
  'mobilePurchaseDetail.correction.amount': 'Summa oʻzgarishi ({currency})',
  'mobilePurchaseDetail.correction.changeSign': 'Ishorani almashtirish',
  'mobilePurchaseDetail.correction.amountMissing':
    'Yana tovar topildimi? Summani ham kiriting: {amount}. Aks holda bu donalar yetkazib beruvchi hisob-kitobiga kirmaydi.',
  'mobilePurchaseDetail.correction.amountStays':
    'Xato qabul qilinganmi? Summani ham kiriting: {amount}. Aks holda bu donalar yetkazib beruvchi hisob-kitobida qoladi, qayta qabul qilinsa, ikki marta hisoblanadi.',

  'mobilePurchaseDetail.common.date': 'Sana',
  'mobilePurchaseDetail.common.location': 'Joy',
  'mobilePurchaseDetail.common.selectLocation': 'Joyni tanlang',

  'mobilePurchaseDetail.edit.title': 'Xaridni oʻzgartirish',
  'mobilePurchaseDetail.edit.description':
    'Qabul, kamomad, tuzatish yoki kargosi bor qatorlarning hisob maydonlari oʻzgartirilmaydi.',
  'mobilePurchaseDetail.edit.supplier': 'Yetkazib beruvchi',
  'mobilePurchaseDetail.edit.mode': 'Rejim',
  'mobilePurchaseDetail.edit.historicalLocked':
    'Tarixdagi xarid oʻzgarmaydi. Faqat izohlarni tahrirlash mumkin.',
  'mobilePurchaseDetail.edit.operationalLocked':
    'Yetkazib beruvchi, rejim va sana oʻzgarmaydi: xaridda qabul, kamomad, tuzatish yoki kargo bor. Tarixi yoʻq qatorlarni oʻchirish mumkin.',
  'mobilePurchaseDetail.edit.orderDate': 'Buyurtma sanasi',
  'mobilePurchaseDetail.edit.deleteLine': 'Faqat shu qatorni oʻchirish',
  'mobilePurchaseDetail.edit.refused': 'Oʻzgartirishingiz saqlanmadi: {changes}.',
  'mobilePurchaseDetail.edit.lineRemoval': 'qatorni oʻchirish',
  'mobilePurchaseDetail.edit.instead.history':
    'Buyurtmani endi oʻzgartirib boʻlmaydi: qatorning tarixi bor. Buyurtmadan ortiq kelganini qabul paytida kiriting, yetishmaganini «Kamomad» orqali, boshqa summani yoki qabul qilingandagi xatoni «Tuzatish» orqali yozing.',
  'mobilePurchaseDetail.edit.instead.cargo':
    'Qator allaqachon kargoda. Buyurtmani oʻzgartirish uchun avval uni kargodan oling.',
  'mobilePurchaseDetail.edit.instead.historical':
    'Xarid allaqachon tarixga oʻtgan. Boshqa summani «Tuzatish» orqali yozing.',
  'mobilePurchaseDetail.edit.lineGone': 'Bu qator boshqa telefonda oʻchirilgan. Xarid saqlansa, u qaytadi.',

  'mobilePurchaseDetail.error.saveEdit': 'Xaridni saqlab boʻlmadi.',
  'mobilePurchaseDetail.error.saveCorrection': 'Tuzatishni saqlab boʻlmadi.',
  'mobilePurchaseDetail.error.archive': 'Xaridni arxivlab boʻlmadi.',
  'mobilePurchaseDetail.error.restore':
    'Server maʻlumotlarini tiklab boʻlmadi. Internetni tekshirib, qayta urinib koʻring.',
  'mobilePurchaseDetail.error.lineChanged':
    'Qator oʻzgarib boʻlgan. Oynani yopib, xaridni yana bir bor tekshiring.',
  'mobilePurchaseDetail.error.deletePurchase': 'Xaridni oʻchirib boʻlmadi.',
  'mobilePurchaseDetail.error.deleteLine': 'Xarid qatorini oʻchirib boʻlmadi.',
  'mobilePurchaseDetail.error.deleteShortage': 'Kamomadni oʻchirib boʻlmadi.',
  'mobilePurchaseDetail.error.voidReceipt': 'Qabulni bekor qilib boʻlmadi.',
};
