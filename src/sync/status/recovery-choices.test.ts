import { expect, test } from 'vitest';
import { testNow } from '../../store/test-device';
import { historicalCostMessage, refused, salePayload } from '../test-refusals';
import { recoveryGuide, recoveryHeadline } from './recovery-choices';
import type { RecoveryViewer } from './situation-help';

const sale = refused();
const costRefusal = refused({ lastErrorMessage: historicalCostMessage });
const returned = refused({}, { type: 'sale.finalize', payload: salePayload({ saleType: 'return' }) });
const correction = refused({}, { type: 'sale.replace', payload: { replacementRecords: salePayload() } });
const duplicate = refused({ lastErrorCode: 'duplicate-sale' });
const otherChange = refused({}, {});
const typed = { type: 'expense.create' };
const newWarehouse = refused({}, { type: 'location.createContainer' });
const unknown = refused({ lastErrorCode: 'command-unknown' }, {});
const leftByColleague = refused({ status: 'conflict', lastErrorCode: 'recorded-by-colleague' });
const awaitingGround = refused({ lastErrorCode: 'ground-missing' });
const halfAnHour = { firstFailedAt: testNow, lastAttemptAt: testNow + 1_800_000 };
const unanswered = refused({ status: 'retryable', attemptCount: 5, ...halfAnHour });
const restored = refused({ lastErrorCode: 'sync-generation-changed' });
const edit = (status: 'conflict' | 'rejected') => {
  const { command, ...mutation } = refused({ status, basis: [] }, { type: 'customer.upsert' });
  return { ...mutation, command: { ...command, baseUpdatedAt: 1 } };
};

test.each<[string, typeof sale, RecoveryViewer, string | undefined, string | undefined]>([
  ['a sale without a cost', costRefusal, 'seller', 'Отправить снова', 'Отменить продажу'],
  ['a sale', sale, 'seller', 'Обновить данные и повторить', 'Отменить продажу'],
  ['a return', returned, 'seller', 'Обновить данные и повторить', 'Отменить возврат'],
  ['a correction', correction, 'owner', 'Обновить данные и повторить', 'Отменить исправление'],
  ['a sale that the server has', duplicate, 'seller', 'Вернуть данные сервера', undefined],
  ['a new warehouse', newWarehouse, 'owner', 'Обновить данные и повторить', 'Отменить операцию'],
  [
    'a purchase of his time as owner',
    refused({}, { type: 'purchase.save' }),
    'seller',
    undefined,
    'Отменить операцию',
  ],
  ['an expense of his time as owner', refused({}, typed), 'seller', undefined, 'Отменить операцию'],
  ['any other change', otherChange, 'owner', undefined, 'Вернуть данные сервера'],
  ['an edit over older data', edit('conflict'), 'owner', 'Обновить данные и повторить', 'Отменить операцию'],
  ['an edit refused for itself', edit('rejected'), 'owner', undefined, 'Вернуть данные сервера'],
  ['an edit of his time as owner', edit('rejected'), 'seller', undefined, 'Отменить операцию'],
  [
    'a change that the server does not know',
    unknown,
    'seller',
    'Обновить данные и повторить',
    'Отменить операцию',
  ],
  ['a sale that a colleague left unsent', leftByColleague, 'owner', 'Отправить', 'Отменить продажу'],
  ['a sale that the server never answers for', unanswered, 'seller', 'Проверить', undefined],
  ['a lost history', restored, 'seller', 'Проверить и вернуть данные сервера', undefined],
  ['a lost history', restored, 'owner', 'Проверить и вернуть данные сервера', 'Я сверил данные вручную'],
])('the ways out of %s', (_, mutation, viewer, label, confirmedLabel) => {
  const rights = { viewer, canAcknowledgeManualReconciliation: viewer === 'owner' };
  const guide = recoveryGuide(mutation, 'ru', rights);
  expect([guide.choice?.label, guide.confirmedChoice?.openLabel]).toEqual([label, confirmedLabel]);
});

test.each([
  ['a sale', sale, 'Открыть и исправить'],
  ['a return', returned, 'Открыть и исправить'],
  ['a correction', correction, 'Открыть и исправить'],
  ['a sale that only waits for a cost', costRefusal, undefined],
  ['a sale that the server has', duplicate, undefined],
  ['a sale of a colleague', leftByColleague, undefined],
  ['a sale that waits for its customer', awaitingGround, 'Открыть и исправить'],
  ['a payment that waits for him', { ...awaitingGround, command: otherChange.command }, undefined],
])('whether the cart of %s can be opened again', (_, mutation, label) => {
  const rights = { viewer: 'seller', canAcknowledgeManualReconciliation: false } as const;
  expect(recoveryGuide(mutation, 'ru', rights).cartChoice?.label).toBe(label);
});

test('a correction whose sale is gone can only be cancelled', () => {
  const rights = { viewer: 'owner', canAcknowledgeManualReconciliation: true } as const;
  expect(recoveryGuide({ ...correction, isSourceGone: true }, 'ru', rights)).toMatchObject({
    instructions: [expect.stringContaining('уже исправили или отменили')],
    choice: null,
    cartChoice: null,
    confirmedChoice: { openLabel: 'Отменить исправление' },
  });
});

test.each([
  ['a sale', sale, 'Отправить снова', 3],
  ['a sale that waits for its customer', awaitingGround, undefined, 1],
])('a seller who has been moved can only send %s as it was', (_, mutation, label, stepCount) => {
  const rights = { viewer: 'seller', canAcknowledgeManualReconciliation: false } as const;
  const guide = recoveryGuide({ ...mutation, isOfFormerStore: true }, 'ru', rights);
  expect(guide).toMatchObject({ cartChoice: null, confirmedChoice: { openLabel: 'Отменить продажу' } });
  expect([guide.choice?.label, guide.instructions.length]).toEqual([label, stepCount]);
});

test.each([
  ['leads there', refused({}, typed), ['Открыть и исправить'], []],
  [
    'leads there after a question',
    refused({ lastErrorCode: 'command-unknown' }, typed),
    ['Обновить данные и повторить', 'Открыть и исправить'],
    ['Обновить данные и повторить', 'Открыть и исправить'],
  ],
])('giving up what was typed in a long form %s', (_, mutation, buttons, namedButtons) => {
  const rights = { viewer: 'owner', canAcknowledgeManualReconciliation: true } as const;
  const guide = recoveryGuide(mutation, 'ru', rights);
  expect([guide.choice?.label, guide.confirmedChoice?.openLabel].filter(Boolean)).toEqual(buttons);
  const named = [...guide.instructions.join().matchAll(/«(.+?)»/g)].map(([, name]) => name);
  expect(named).toEqual(namedButtons);
});

test.each([
  ['a payment is made again before the refused one goes, and not after it', 'payment.settle', /если уже/],
  ['a purchase takes no change before', 'purchase.archive', /сделайте это заново/],
])('%s', (_, type, question) => {
  const rights = { viewer: 'owner', canAcknowledgeManualReconciliation: true } as const;
  expect(recoveryGuide(refused({}, { type }), 'ru', rights).confirmedChoice?.question).toMatch(question);
});

const voidOf = (originalSale: object) => refused({}, { type: 'sale.void', payload: { originalSale } });
const takeBackInstead = expect.stringMatching(/кто-то другой.*оформите возврат/);
const orDoAgain = expect.stringMatching(/кто-то другой.*сделайте это заново/);

test.each([
  ['a sale', voidOf({ originType: 'sale', saleType: 'wholesale' }), takeBackInstead],
  ['a return', voidOf({ originType: 'sale', saleType: 'return' }), orDoAgain],
  ['a debt', voidOf({ originType: 'opening-balance', saleType: 'wholesale' }), orDoAgain],
  ['a list of goods to carry', refused({}, { type: 'transferDraft.execute' }), orDoAgain],
])('two may have settled %s at once, so nobody is told to do it again unseen', (_, mutation, advice) => {
  const rights = { viewer: 'seller', canAcknowledgeManualReconciliation: false } as const;
  expect(recoveryGuide(mutation, 'ru', rights).instructions).toEqual([advice]);
});

test('money given out of an advance that was gone is a debt, and not to be paid out again', () => {
  const rights = { viewer: 'seller', canAcknowledgeManualReconciliation: false } as const;
  const payout = refused({ status: 'conflict' }, { type: 'payment.credit-payout' });
  expect(recoveryGuide(payout, 'ru', rights)).toMatchObject({
    instructions: [expect.stringMatching(/ещё раз нельзя.*запишите клиенту в долг/)],
    choice: null,
    confirmedChoice: { question: expect.stringContaining('уже записаны в долг') },
  });
});

test('does not call refused what nobody has sent yet', () => {
  expect(recoveryHeadline([leftByColleague], 'ru', 'owner')).toMatchObject({
    title: 'Не отправлены чужие записи: 1',
    description: expect.stringContaining('не отправили'),
  });
});

test('does not count as unsaved what may have arrived', () => {
  expect(recoveryHeadline([unanswered], 'ru', 'owner').title).toBe('Нет ответа по операциям: 1');
  expect(recoveryHeadline([unanswered, sale], 'ru', 'owner').title).toBe('Продажа не сохранилась');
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
