import { expect, test } from 'vitest';
import { historicalCostMessage, refused, salePayload } from '../test-refusals';
import type { RecoveryViewer } from './failure-help';
import { recoveryGuide, recoveryHeadline } from './recovery-choices';

const sale = refused();
const costRefusal = refused({ lastErrorMessage: historicalCostMessage });
const returned = refused({}, { type: 'sale.finalize', payload: salePayload({ saleType: 'return' }) });
const correction = refused({}, { type: 'sale.replace', payload: { replacementRecords: salePayload() } });
const duplicate = refused({ lastErrorCode: 'duplicate-sale' });
const otherChange = refused({}, {});
const restored = refused({ lastErrorCode: 'sync-generation-changed' });

test.each<[string, typeof sale, RecoveryViewer, string, string | undefined]>([
  ['a sale without a cost', costRefusal, 'seller', 'Отправить снова', 'Отменить продажу'],
  ['a sale', sale, 'seller', 'Обновить данные и повторить', 'Отменить продажу'],
  ['a return', returned, 'seller', 'Обновить данные и повторить', 'Отменить возврат'],
  ['a correction', correction, 'owner', 'Обновить данные и повторить', 'Отменить исправление'],
  ['a sale that the server has', duplicate, 'seller', 'Вернуть данные сервера', undefined],
  ['any other change', otherChange, 'owner', 'Вернуть данные сервера', undefined],
  ['a lost history', restored, 'seller', 'Проверить и вернуть данные сервера', undefined],
  ['a lost history', restored, 'owner', 'Проверить и вернуть данные сервера', 'Я сверил данные вручную'],
])('the ways out of %s', (_, mutation, viewer, label, confirmedLabel) => {
  const rights = { viewer, canAcknowledgeManualReconciliation: viewer === 'owner' };
  const guide = recoveryGuide(mutation, 'ru', rights);
  expect([guide.choice.label, guide.confirmedChoice?.openLabel]).toEqual([label, confirmedLabel]);
});

test('says that refused sales are kept, and who can help', () => {
  expect(recoveryHeadline([costRefusal], 'ru', 'seller')).toMatchObject({
    eyebrow: 'Нужна помощь владельца',
    description: expect.stringContaining('Она не потерялась'),
  });
  expect(recoveryHeadline([costRefusal, sale], 'ru', 'owner')).toMatchObject({
    eyebrow: 'Нужно действие',
    description: expect.stringContaining('Они не потерялись'),
  });
  const mixed = recoveryHeadline([sale, duplicate], 'ru', 'seller');
  expect(mixed.description).toBe('Посмотрите причину и выполните указанный шаг.');
});
