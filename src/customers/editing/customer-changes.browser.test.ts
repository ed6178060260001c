import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest';
import {
  closeShop,
  firstCustomerId as customerId,
  fillDraft,
  openShop,
  readBalance,
  readShop,
  sale,
} from '../../accounting/accounting-fixtures';
import { updateSaleDraftDetails } from '../../accounting/drafts/draft-store';
import { finalizeSale } from '../../accounting/finalize/finalize-sale';
import { recordCreditPayout } from '../../accounting/payments/credit-payouts';
import { recordSettlement } from '../../accounting/payments/settlements';
import { voidSale } from '../../accounting/voids/void-mutators';
import { toDayKey } from '../../domain/format/days';
import { posDatabase } from '../../store/database';
import { loadLocalCustomers } from '../../store/table-readers';
import { testNow, testStoreId } from '../../store/test-device';
import { addCustomerDebt } from './add-customer-debt';
import { customerFieldsOf } from './customer-input';
import { deleteCustomer, hideCustomerWithBalanceMessage } from './delete-customer';
import { updateCustomer } from './update-customer';

afterEach(closeShop);

const readCustomer = async () => (await loadLocalCustomers()).find(({ id }) => id === customerId);
const settle = (paymentAmount: number) =>
  recordSettlement({ customerId, paymentAmount, paymentMethod: 'cash' });
const sellAndCollect = async () =>
  finalizeSale({ draftId: await fillDraft(), paymentAmountNow: 100, paymentMethod: 'cash' });

describe.each(['demo', 'owner'] as const)('%s', (mode) => {
  beforeEach(() => openShop(mode));

  test('an edit keeps what another phone changed while the form was open', async () => {
    const opened = { name: 'Клиент 1', shopName: '', phone: '' };
    expect(await readCustomer().then((customer) => customer && customerFieldsOf(customer))).toEqual(opened);
    await posDatabase.customers.update(customerId, { phone: '90 123', photoId: testStoreId });
    await updateCustomer(customerId, { ...opened, name: ' Азиз   ака ', opened });
    expect(await readCustomer()).toMatchObject({
      name: 'Азиз ака',
      phone: '90 123',
      photoId: testStoreId,
      searchText: 'азиз ака 90 123',
      createdAt: 1,
    });
  });

  test('a customer without history goes, and his open carts stay without him', async () => {
    const [first, second, finalized] = [await fillDraft(), await fillDraft(), await fillDraft()];
    await posDatabase.saleDrafts.update(finalized, { status: 'finalized' });
    const removal = mode === 'demo' ? 'hard-delete' : 'soft-delete';
    expect(await deleteCustomer(customerId)).toEqual({ mode: removal, clearedDraftCount: 2 });
    const drafts = await posDatabase.saleDrafts.bulkGet([first, second, finalized]);
    expect(drafts.map((draft) => draft?.customerId)).toEqual([null, null, customerId]);
    await expect(deleteCustomer(customerId)).rejects.toThrow(
      mode === 'demo' ? 'Клиент не найден.' : 'Этот клиент уже скрыт.',
    );
  });

  test('a cart that loses its customer after a night or two is sold today', async () => {
    const draftId = await fillDraft();
    vi.setSystemTime(testNow + 86_400_000);
    await updateSaleDraftDetails({ draftId, note: 'Заберёт завтра' });
    vi.setSystemTime(testNow + 2 * 86_400_000);
    await deleteCustomer(customerId);
    await finalizeSale({ draftId, paymentAmountNow: 100, paymentMethod: 'cash' });
    expect((await readShop()).sales).toMatchObject([{ dayKey: toDayKey(Date.now()) }]);
  });

  test('whoever has bought is hidden, once he neither owes nor holds anything', async () => {
    const { saleId } = await sellAndCollect();
    await voidSale({ saleId, reason: 'entry-error' });
    await settle(1);
    await expect(deleteCustomer(customerId)).rejects.toThrow(hideCustomerWithBalanceMessage);
    await recordCreditPayout({ customerId, amount: 1, method: 'cash' });
    expect(await deleteCustomer(customerId)).toMatchObject({ mode: 'soft-delete' });
    expect((await readCustomer())?.deletedAt).toBeGreaterThan(0);

    await expect(deleteCustomer(customerId)).rejects.toThrow('Этот клиент уже скрыт.');
    await expect(updateCustomer(customerId, { name: 'А', shopName: '', phone: '' })).rejects.toThrow(
      'Скрытого клиента нельзя редактировать.',
    );
    await expect(addCustomerDebt({ customerId, amount: 1 })).rejects.toThrow(
      'Этот клиент уже скрыт и недоступен для новых операций.',
    );
    await expect(settle(1)).rejects.toThrow('Этот клиент уже скрыт и недоступен для новых операций.');
  });

  test('he pays what another phone sold him before it knew that he is hidden', async () => {
    await sellAndCollect();
    await finalizeSale({
      draftId: await fillDraft({ quantity: 4 }),
      paymentAmountNow: 0,
      paymentMethod: null,
    });
    await posDatabase.customers.update(customerId, { deletedAt: 5 });
    expect(await settle(400)).toMatchObject({ balanceAfter: 0 });
    await expect(settle(1)).rejects.toThrow('Этот клиент уже скрыт и недоступен для новых операций.');
  });

  test('an advance that a void gives back to him while he is hidden can be paid out', async () => {
    await settle(100);
    const { saleId } = await finalizeSale({
      draftId: await fillDraft(),
      paymentAmountNow: 0,
      paymentMethod: null,
    });
    await deleteCustomer(customerId);
    await voidSale({ saleId, reason: 'entry-error' });
    const payOut = () => recordCreditPayout({ customerId, amount: 100, method: 'cash' });
    expect(await payOut()).toMatchObject({ creditAfter: 0 });
    await expect(payOut()).rejects.toThrow('Этот клиент уже скрыт и недоступен для новых операций.');
  });

  test('a debt entry spends what the customer holds, the rest he owes from its day on', async () => {
    await settle(30);
    await addCustomerDebt({ customerId, amount: 100, dayKey: '2025-01-02', note: '  старый   долг ' });
    expect(await readBalance()).toEqual({ debt: 70, credit: 0 });
    const { sales, paymentAllocations } = await readShop();
    expect(sales).toMatchObject([
      { originType: 'opening-balance', dayKey: '2025-01-02', note: 'старый долг', total: 100, paidTotal: 0 },
    ]);
    expect(paymentAllocations).toMatchObject([{ saleId: sales[0]?.id, amount: 30 }]);
  });
});

test('a customer whom another phone sold to on debt, before it knew that he is removed, pays', async () => {
  await openShop('owner');
  await deleteCustomer(customerId);
  await posDatabase.sales.add(sale(90, 400, 1, { customerId }));
  await posDatabase.customerDebtProjections.where({ customerId }).modify({ outstandingBalance: 400 });
  expect(await settle(400)).toMatchObject({ balanceAfter: 0 });
});

test("without the server's balance a debt entry leaves the customer's credit to the server", async () => {
  await openShop('seller');
  await posDatabase.customerDebtProjections.clear();
  await settle(30);
  await addCustomerDebt({ customerId, amount: 100 });
  const mutations = await posDatabase.syncMutations.toArray();
  const payload = mutations.find(({ command }) => command.type === 'customer.add-debt')?.command.payload;
  expect(payload).toMatchObject({ sale: { storeId: testStoreId } });
  expect(payload).not.toHaveProperty('creditOffsetAllocations');
});
