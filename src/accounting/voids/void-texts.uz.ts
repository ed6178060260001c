import type { voidMessagesRu } from './void-texts.ru';

export const voidMessagesUzLatn: Record<keyof typeof voidMessagesRu, string> = {
  'sales.voidSheet.title.sale': 'Savdoni bekor qilish',
  'sales.voidSheet.title.return': 'Qaytarishni bekor qilish',
  'sales.voidSheet.title.debt': 'Qarzni bekor qilish',
  'sales.voidSheet.description.sale':
    'Savdo oʻchirilmaydi: bekor qilish yozuvlari qoʻshiladi, dastlabki savdo tarixda qoladi.',
  'sales.voidSheet.description.return':
    'Qaytarish oʻchirilmaydi: bekor qilish yozuvlari qoʻshiladi, dastlabki qaytarish tarixda qoladi.',
  'sales.voidSheet.description.debt':
    'Xato yozilgan qarzga bekor qilish yozuvi qoʻshiladi. Dastlabki yozuv mijoz tarixida qoladi.',
  'sales.voidSheet.action.cancel': 'Yopish',
  'sales.voidSheet.action.confirm.sale': 'Savdoni bekor qilish',
  'sales.voidSheet.action.confirm.return': 'Qaytarishni bekor qilish',
  'sales.voidSheet.action.submitting.sale': 'Savdo bekor qilinmoqda…',
  'sales.voidSheet.action.submitting.return': 'Qaytarish bekor qilinmoqda…',
  'sales.voidSheet.action.confirm.debt': 'Qarzni bekor qilish',
  'sales.voidSheet.action.submitting.debt': 'Qarz bekor qilinmoqda…',
  'sales.voidSheet.loading': 'Savdo maʻlumotlari qurilmadan yuklanmoqda.',
  'sales.voidSheet.review': 'Bekor qilishdan oldin tekshirish',
  'sales.voidSheet.field.date.sale': 'Savdo sanasi',
  'sales.voidSheet.field.date.return': 'Qaytarish sanasi',
  'sales.voidSheet.field.customer': 'Mijoz',
  'sales.voidSheet.field.amount.sale': 'Summa',
  'sales.voidSheet.field.amount.return': 'Qaytarish summasi',
  'sales.voidSheet.field.payment.sale': 'Savdoda toʻlangan',
  'sales.voidSheet.field.payment.return': 'Berilgan yoki qarzdan ayrilgan',
  'sales.voidSheet.field.currentDebt': 'Joriy qarz',
  'sales.voidSheet.returnedSince':
    'Bu savdodan keyin shunday tovardan {count} dona qaytarilgan. Ular shu savdodan boʻlsa, savdoni bekor qilmang.',
  'sales.voidSheet.deliveryStays':
    'Doziv ({amount}) mijoz hisobida qoladi: uni mijoz sahifasida alohida bekor qiling.',
  'sales.voidSheet.pastMoney.sale':
    '{amount} {date} dagi puldan ayriladi. Bugun bersangiz, yaxshisi tovarni qanchaga sotilgan boʻlsa, shunchaga qaytarib oling.',
  'sales.voidSheet.pastMoney.partOfSale':
    '{amount} {date} dagi puldan ayriladi. Bugun bersangiz, yaxshisi tovarni qarz hisobiga qaytarib oling, avansni mijoz sahifasida bering.',
  'sales.voidSheet.pastMoney.return': '{amount} bugungi pulga emas, {date} dagi pulga qoʻshiladi.',
  'sales.voidSheet.field.date.debt': 'Qarz sanasi',
  'sales.voidSheet.field.amount.debt': 'Qarz summasi',
  'sales.voidSheet.field.payment.debt': 'Toʻlangan qismi',
  'sales.voidSheet.reason.legend': 'Bekor qilish sababi',
  'sales.voidSheet.reason.help': 'Sababni tanlang, shunda bekor qilish tugmasi ochiladi.',
  'sales.voidSheet.reason.required': 'Bekor qilish sababini tanlang.',
  'sales.voidSheet.reason.duplicateDebt': 'Takroriy yozuv',
  'sales.voidSheet.note.label': 'Izoh',
  'sales.voidSheet.note.placeholder': 'Ixtiyoriy',
  'sales.voidSheet.effect.sale':
    'Bekor qilish yozuvlari yaratiladi va tovar qoldiqqa qaytadi. Savdoning dastlabki yozuvlari oʻchirilmaydi.',
  'sales.voidSheet.effect.return':
    'Bekor qilish yozuvlari yaratiladi, tovar yana qoldiqdan ayriladi, pul yoki qarz avvalgi holiga qaytadi. Qaytarishning dastlabki yozuvlari oʻchirilmaydi.',
  'sales.voidSheet.effect.debt':
    'Qarz mijoz balansidan chiqadi. Dastlabki yozuv oʻchirilmaydi, uni kim bekor qilgani tarixda koʻrinadi.',
  'sales.voidSheet.effect.debtCredit': 'Toʻlab boʻlingan {amount} mijozning avansi boʻlib qoladi.',
  'sales.voidSheet.effect.saleCredit': 'Shu savdoga ketgan avans ({amount}) mijozga qaytadi.',
  'sales.voidSheet.effect.returnDebt': 'Mijozning qarziga yana {amount} qoʻshiladi.',
  'sales.voidSheet.effect.returnCredit': 'Mijozning avansidan {amount} ayriladi.',
  'sales.voidSheet.error.generic': 'Yozuvni bekor qilib boʻlmadi.',
  'sales.voidSheet.error.details': 'Texnik maʻlumot',
  'sales.voidSheet.success.sale.local': 'Savdo bekor qilindi, bekor qilish yozuvlari qoʻshildi.',
  'sales.voidSheet.success.return.local': 'Qaytarish bekor qilindi, bekor qilish yozuvlari qoʻshildi.',
  'sales.voidSheet.success.sale.shared':
    'Savdoni bekor qilish qurilmada saqlandi va server tasdigʻini kutmoqda.',
  'sales.voidSheet.success.return.shared':
    'Qaytarishni bekor qilish qurilmada saqlandi va server tasdigʻini kutmoqda.',
  'sales.voidSheet.block.generic': 'Bu yozuvni hozir bekor qilib boʻlmaydi.',
  'sales.voidSheet.wayOut.return':
    'Hali qaytarilmagan tovarni qaytarish mumkin: «Amallar» → «Qaytarish», qanchaga sotilgan boʻlsa, shunchaga. «Pulini berish»ni faqat pul berayotganda tanlang.',
  'sales.voidSheet.wayOut.overpaid':
    'Ortiqcha pul avans boʻlib qolgan boʻlsa, uni mijoz sahifasida hisobdan chiqaring: «Avansni qaytarib berish».',
  'sales.voidSheet.block.saleLinesMissing': 'Bu savdoda bekor qilinadigan qatorlar yoʻq.',
  'sales.voidSheet.block.stockMovementsMissing': 'Bu savdoning tovar harakatlari topilmadi.',
  'sales.voidSheet.block.stockMovementTypeChanged':
    'Faqat dastlabki tovar harakatlari oʻzgarmagan savdoni bekor qilish mumkin.',
  'sales.voidSheet.block.stockMovementDirectionInvalid':
    'Savdoning dastlabki harakatlari tovarni qoldiqdan ayirishi kerak.',
  'sales.voidSheet.block.stockMovementMismatch': 'Tovar harakatlari bu savdo qatorlariga mos kelmaydi.',
  'sales.voidSheet.block.laterDebtSettlement':
    'Keyin qarz toʻlovi yozilgan savdoni hozircha bekor qilib boʻlmaydi.',
  'sales.voidSheet.block.paidFromCustomerCredit':
    'Mijozning avansidan toʻlangan savdoni hozircha bekor qilib boʻlmaydi.',
  'sales.voidSheet.block.alreadyHasReversal': 'Bu savdoning bekor qilish yozuvi allaqachon bor.',
  'sales.voidSheet.block.voidedReturnOffset':
    'Bu savdo qarzidan qaytarish summasi ayrilgan, keyin oʻsha qaytarish bekor qilingan. Bunday savdoni hozircha bekor qilib boʻlmaydi.',
  'sales.voidSheet.block.unsupportedUnpaidPaymentHistory':
    'Hozircha faqat toʻlanmagan yoki rasmiylashtirishda bitta toʻlov olingan savdoni bekor qilish mumkin.',
  'sales.voidSheet.block.multipleSaleTimePayments':
    'Hozircha faqat rasmiylashtirishda bitta toʻlov olingan savdoni bekor qilish mumkin.',
  'sales.voidSheet.block.paymentNotOriginal':
    'Hozircha bu savdoning faqat dastlabki toʻlovini bekor qilish mumkin.',
  'sales.voidSheet.block.paymentAmountMismatch':
    'Dastlabki toʻlov summasi bu savdoda toʻlangan summaga mos kelmaydi.',
  'sales.voidSheet.block.paymentSharedAcrossSales':
    'Bitta toʻlov bir nechta savdoga taqsimlangan boʻlsa, savdoni bekor qilib boʻlmaydi.',
  'sales.voidSheet.block.paymentAllocationMismatch':
    'Dastlabki toʻlov taqsimoti toʻlov summasiga mos kelmaydi.',
  'sales.voidSheet.block.laterAccountingActions':
    'Bu savdoga bogʻliq keyingi amallar bor, shuning uchun uni hozircha bekor qilib boʻlmaydi.',
  'sales.voidSheet.block.paymentHistoryUnavailable':
    'Bu savdo toʻlovlarining bir qismi boshqa doʻkonda yozilgan va bu qurilmada koʻrinmaydi. Doʻkon egasiga murojaat qiling.',
  'sales.voidSheet.block.returnAlreadyHasReversal': 'Bu qaytarishning bekor qilish yozuvi allaqachon bor.',
  'sales.voidSheet.block.returnPaymentCountUnsupported':
    'Hozircha faqat puli bitta yozuv bilan berilgan yoki qarzdan ayrilgan qaytarishni bekor qilish mumkin.',
  'sales.voidSheet.block.returnLaterAccountingActions':
    'Bu qaytarishga bogʻliq keyingi amallar bor, shuning uchun uni hozircha bekor qilib boʻlmaydi.',
  'sales.voidSheet.block.returnPaymentAmountMismatch':
    'Dastlabki qaytarish summasi bu yozuv summasiga mos kelmaydi.',
  'sales.voidSheet.block.returnCashAllocationShared':
    'Puli berilgan qaytarish boshqa savdolarga taqsimlangan boʻlsa, uni bekor qilib boʻlmaydi.',
  'sales.voidSheet.block.returnDebtAllocationsMissing':
    'Qarzdan ayrilgan qaytarishning dastlabki taqsimoti topilmadi.',
  'sales.voidSheet.block.returnDebtAllocationPointsToReturn':
    'Qarzdan ayrilgan summa qaytarishning oʻziga emas, mijozning dastlabki savdolariga bogʻlangan boʻlishi kerak.',
  'sales.voidSheet.block.returnDebtAllocationMismatch':
    'Qaytarish taqsimoti qarzdan ayrilgan summaga mos kelmaydi.',
  'sales.voidSheet.block.returnCreditPaidOut':
    'Bu qaytarishdan qolgan avansning bir qismi mijozga pul qilib berilgan. Qaytarishni bekor qilish uchun avval mijoz sahifasida shu avans berilishini bekor qiling.',
  'sales.voidSheet.block.returnStockUnavailable':
    'Qaytarishni bekor qilib boʻlmaydi: qaytarilgan tovarning bir qismi sotilgan yoki koʻchirilgan.',
  'sales.voidSheet.block.alreadyVoided': 'Bu savdo allaqachon bekor qilingan.',
  'sales.voidSheet.block.reversalCannotBeVoided': 'Bekor qilish yozuvining oʻzini bekor qilib boʻlmaydi.',
  'sales.voidSheet.block.openingBalance':
    'Boshlangʻich qarzni faqat maʻlumotlarni qaytadan import qilib tuzatish mumkin.',
  'sales.voidSheet.block.mergedProduct':
    'Birlashtirilgan tovar bor amalni bekor qilib boʻlmaydi: qoldiq yashirin pozitsiyada oʻzgaradi. Asosiy tovar boʻyicha qaytarish yoki yangi savdoni rasmiylashtiring.',
  'sales.voidSheet.block.debtEntryHasItems':
    'Bu qarz yozuvida tovar qatorlari yoki harakatlari bor, shuning uchun uni qarz sifatida bekor qilib boʻlmaydi.',
  'sales.voidSheet.block.debtEntryReturnOffset':
    'Bu qarzning bir qismi tovar qaytarish bilan yopilgan. Avval shu qaytarishni, keyin qarzni bekor qiling.',
  'sales.voidSheet.block.debtEntryPaymentHistoryUnsupported':
    'Bu qarzga toʻlangan pulni avtomatik avansga oʻtkazib boʻlmaydi. Maʻlumotlarni yangilang yoki doʻkon egasiga murojaat qiling.',
};
