// Why an advance can't be paid out, or that be taken back, for now. Whoever reads it has to do something else first: both
// languages say it.
import type { UiLocale } from '../../domain/text/translate';
import { TranslatedError } from '../../domain/text/validation-texts';
import type { ClientCapabilityAnswer } from '../../update/client-capabilities';
import { askCustomerCreditReturn } from './customer-credit-gate';

type PayoutObstacle = Exclude<ClientCapabilityAnswer['status'], 'ready'>;

const payoutRefusalTexts = {
  payOut: {
    unavailable: {
      ru: 'Нет связи с сервером. Чтобы выдать аванс, подключите телефон к интернету один раз.',
      'uz-Latn':
        'Server bilan aloqa yoʻq. Avansni qaytarib berish uchun telefonni bir marta internetga ulang.',
    },
    'update-required': {
      ru: 'Выдача аванса станет доступна после обязательного обновления всех телефонов.',
      'uz-Latn': 'Avansni qaytarib berish barcha telefonlardagi ilova yangilangandan keyin ochiladi.',
    },
  },
  void: {
    unavailable: {
      ru: 'Нет связи с сервером. Чтобы аннулировать выдачу аванса, подключите телефон к интернету один раз.',
      'uz-Latn':
        'Server bilan aloqa yoʻq. Avans berilishini bekor qilish uchun telefonni bir marta internetga ulang.',
    },
    'update-required': {
      ru: 'Аннулировать выдачу аванса можно после обязательного обновления всех телефонов.',
      'uz-Latn': 'Avans berilishini barcha telefonlardagi ilova yangilangandan keyin bekor qilish mumkin.',
    },
  },
} as const;

const unfitPayoutTexts = {
  balanceMissing: {
    ru: 'Баланс клиента ещё не загружен. Обновите данные и повторите.',
    'uz-Latn': 'Mijoz balansi hali yuklanmagan. Maʻlumotlarni yangilab, qayta urinib koʻring.',
  },
  aboveCredit: {
    ru: 'Сумма выдачи больше аванса клиента. Обновите данные и повторите.',
    'uz-Latn': 'Mijozning avansi bu summadan kam. Maʻlumotlarni yangilab, qayta urinib koʻring.',
  },
  voidedBefore: {
    ru: 'Эта выдача аванса уже аннулирована.',
    'uz-Latn': 'Bu avans berilishi allaqachon bekor qilingan.',
  },
} as const;

export const payoutRefusal = (reason: keyof typeof unfitPayoutTexts): TranslatedError =>
  new TranslatedError((locale) => unfitPayoutTexts[reason][locale]);

export const payoutObstacleText = (obstacle: PayoutObstacle, locale: UiLocale): string =>
  payoutRefusalTexts.payOut[obstacle][locale];

export async function requireCreditPayouts(deed: keyof typeof payoutRefusalTexts): Promise<void> {
  const status = await askCustomerCreditReturn();
  if (status !== 'ready') throw new TranslatedError((locale) => payoutRefusalTexts[deed][status][locale]);
}
