import { expect, test } from 'vitest';
import { defaultMoneyConfig } from '../../domain/format/money';
import { buildFinalizeOutcome, finalizeFeedbackText } from './finalize-outcome';

const offset = { saleType: 'return', returnResolution: 'debt-offset' } as const;

test.each<Partial<Parameters<typeof buildFinalizeOutcome>[0]> & { says: string }>([
  { isCorrection: true, outstandingAmount: 5, says: 'Исправление сохранено. Исходная продажа аннулирована' },
  { ...offset, customerCreditAmount: 30_000, says: 'Возврат оформлен. 30 000 сум осталось авансом' },
  { ...offset, says: 'Возврат оформлен. Сумма вычтена из долга' },
  { saleType: 'return', customerCreditAmount: 5, says: 'Возврат оформлен. Товар вернулся в магазин.' },
  { outstandingAmount: 30_000, says: 'Продажа оформлена. Создан долг 30 000 сум' },
  { outstandingAmount: 30_000, isShared: true, says: 'ждёт подтверждения сервера. Создан долг 30 000 сум' },
  { says: 'Продажа оформлена. Можно сразу начинать' },
])('$says', ({ says, ...result }) => {
  const outcome = buildFinalizeOutcome({
    isCorrection: false,
    isShared: false,
    saleType: 'wholesale',
    outstandingAmount: 0,
    ...result,
  });
  const text = (draftRecoveryFailed: boolean) =>
    finalizeFeedbackText({
      outcome: { ...outcome, draftRecoveryFailed },
      locale: 'ru',
      moneyConfig: defaultMoneyConfig,
    });
  expect(text(false)).toContain(says);
  expect(text(true)).toContain(`${text(false)} Новый черновик не открыт.`);
});
