import { afterEach, expect, test, vi } from 'vitest';
import { randomSource } from '../../../tests/random';
import {
  closeShop,
  fillDraft,
  firstCustomerId,
  openShop,
  readShop,
  secondCustomerId,
} from '../../accounting/accounting-fixtures';
import { finalizeSale } from '../../accounting/finalize/finalize-sale';
import { recordCreditPayout } from '../../accounting/payments/credit-payouts';
import { voidSettlement } from '../../accounting/payments/settlement-voids';
import { recordSettlement } from '../../accounting/payments/settlements';
import { voidSale } from '../../accounting/voids/void-mutators';
import { defaultMoneyConfig } from '../../domain/format/money';
import { testNow } from '../../store/test-device';
import { buildCustomerListRows } from '../balances/customer-list-rows';
import { indexCustomerPickerRows } from '../balances/customer-picker-rows';
import { loadCustomerPickerData } from '../balances/load-customer-ledger';
import { addCustomerDebt } from '../editing/add-customer-debt';
import { loadCustomerList } from '../list/load-customer-list';
import { openCustomerBooks } from './model/customer-books';
import { buildCustomerDetailModel } from './model/customer-detail-model';
import { loadCustomerDetailSource } from './model/load-customer-detail';

afterEach(closeShop);

const customerIds = [firstCustomerId, secondCustomerId];

async function operate(random: (below: number) => number): Promise<unknown> {
  const customerId = customerIds[random(2)] ?? '';
  const amount = 10 * (1 + random(30));
  const cash = { paymentMethod: 'cash' as const };
  switch (random(7)) {
    case 0:
    case 1: {
      const draftId = await fillDraft({ customerId, quantity: 1 + random(4) });
      return finalizeSale({ draftId, paymentAmountNow: 10 * random(10), ...cash });
    }
    case 2:
      return addCustomerDebt({ customerId, amount });
    case 3:
      return recordSettlement({ customerId, paymentAmount: amount, ...cash });
    case 4:
      return recordCreditPayout({ customerId, amount, method: 'cash' });
    case 5: {
      const { sales } = await readShop();
      return voidSale({ saleId: sales[random(sales.length)]?.id ?? '', reason: 'entry-error' });
    }
    default: {
      const settled = (await readShop()).payments.filter(({ kind }) => kind === 'settlement');
      return voidSettlement(settled[random(settled.length)]?.id ?? '');
    }
  }
}

async function shownBalances() {
  const list = buildCustomerListRows(await loadCustomerList(null), 'ru');
  const picker = indexCustomerPickerRows(await loadCustomerPickerData(), 'ru', defaultMoneyConfig);
  const balanceIn = (rows: typeof list | typeof picker, id: string) =>
    rows.find(({ row }) => row.id === id)?.row.outstandingBalance;
  return Promise.all(
    customerIds.map(async (id) => {
      const books = openCustomerBooks(await loadCustomerDetailSource(id), null, 'ru');
      const own = buildCustomerDetailModel(books)?.outstandingBalance;
      return { list: balanceIn(list, id), picker: balanceIn(picker, id), own };
    }),
  );
}

test.each(['demo', 'owner'] as const)(
  '%s: the list, the picker and his own page say the same of a customer, whatever has happened',
  async (mode) => {
    await openShop(mode);
    const random = randomSource(7).upTo;
    let done = 0;
    for (let step = 1; step <= 40; step += 1) {
      vi.setSystemTime(testNow + step * 1_000);
      // What the books refuse changes nothing.
      await operate(random).then(
        () => {
          done += 1;
        },
        () => undefined,
      );
      if (step % 4 > 0) continue;
      for (const { list, picker, own } of await shownBalances()) {
        expect(own).toBeTypeOf('number');
        expect([list, picker]).toEqual([own, own]);
      }
    }
    expect(done).toBeGreaterThan(15);
  },
  60_000,
);
