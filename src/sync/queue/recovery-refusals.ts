// Why what the server has not taken can't be settled like this. He who taps has to do something else, or to wait: both
// languages say it.
import { TranslatedError } from '../../domain/text/validation-texts';

const recoveryRefusalTexts = {
  reconcileFirst: {
    ru: 'Эту команду нельзя сбрасывать как обычную ошибку. Сначала сверьте её с авторитетными данными и отметьте как сверенную.',
    'uz-Latn':
      'Bu oʻzgarishni oddiy xato kabi oʻchirib boʻlmaydi. Avval uni server maʻlumotlari bilan solishtirib, solishtirishni tasdiqlang.',
  },
  reconcileAfterRefresh: {
    ru: 'После обновления эта команда требует ручной сверки с серверными данными и не была удалена.',
    'uz-Latn':
      'Oʻzgarish oʻchirilmadi: maʻlumotlar yangilangach, uni server bilan qoʻlda solishtirish kerak boʻldi.',
  },
  notRefreshed: {
    ru: 'Не удалось восстановить данные сервера. Проверьте интернет и повторите.',
    'uz-Latn': 'Server maʻlumotlarini tiklab boʻlmadi. Internetni tekshirib, qayta urinib koʻring.',
  },
  noJournalCheck: {
    ru: 'Эта команда не ожидает сверки с серверным журналом.',
    'uz-Latn': 'Bu oʻzgarishni server jurnali bilan solishtirish shart emas.',
  },
  otherInJournal: {
    ru: 'Серверный журнал не подтвердил точное совпадение команды. Нужна ручная сверка владельцем.',
    'uz-Latn':
      'Server jurnalidagi yozuv bu oʻzgarishga toʻliq mos kelmadi. Uni doʻkon egasi qoʻlda solishtirishi kerak.',
  },
  stillProcessed: {
    ru: 'Сервер ещё обрабатывает эту команду. Подождите и повторите проверку.',
    'uz-Latn': 'Server bu oʻzgarishni hali qabul qilyapti. Biroz kutib, qayta tekshiring.',
  },
  changedMeanwhile: {
    ru: 'Состояние команды изменилось во время проверки. Повторите действие.',
    'uz-Latn': 'Tekshirish vaqtida holat oʻzgardi. Qayta urinib koʻring.',
  },
  noReconciliation: {
    ru: 'Эта команда не ожидает ручной сверки.',
    'uz-Latn': 'Bu oʻzgarishni qoʻlda solishtirish shart emas.',
  },
  notReplaceable: {
    ru: 'После восстановления эту команду нельзя заменять новой. Требуется ручная сверка.',
    'uz-Latn':
      'Server tiklangandan keyin bu oʻzgarishni qayta yuborib boʻlmaydi. Uni qoʻlda solishtirish kerak.',
  },
  notResendable: {
    ru: 'Эту ошибку сейчас нельзя переотправить вручную.',
    'uz-Latn': 'Buni hozir qayta yuborib boʻlmaydi.',
  },
  recordGone: {
    ru: 'Этой записи уже нет: её удалили, скрыли или объединили с другой. Нажмите «Отменить операцию».',
    'uz-Latn':
      'Bu yozuv endi yoʻq: u oʻchirilgan, yashirilgan yoki boshqasi bilan birlashtirilgan. «Amalni bekor qilish» tugmasini bosing.',
  },
  othersWait: {
    ru: 'Форма пока не откроется: вместе с этой ждут и другие записи. Нажмите «Обновить данные и повторить».',
    'uz-Latn':
      'Oyna hozircha ochilmaydi: bu bilan birga boshqa yozuvlar ham kutmoqda. «Yangilab, qayta yuborish» tugmasini bosing.',
  },
  otherFirst: {
    ru: 'Форма пока не откроется: сначала решите, что делать с другой записью в этом списке.',
    'uz-Latn': 'Oyna hozircha ochilmaydi: avval shu roʻyxatdagi boshqa yozuvni hal qiling.',
  },
  ownerSends: {
    ru: 'Отправить записи другого сотрудника может только владелец.',
    'uz-Latn': 'Boshqa xodimning yozuvlarini faqat doʻkon egasi yubora oladi.',
  },
} as const;

export const recoveryRefusal = (reason: keyof typeof recoveryRefusalTexts): TranslatedError =>
  new TranslatedError((locale) => recoveryRefusalTexts[reason][locale]);
