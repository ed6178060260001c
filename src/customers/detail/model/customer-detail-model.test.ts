import { describe, expect, test } from 'vitest';
import { allocation, payment, sale } from '../../../accounting/accounting-fixtures';
import type { Customer } from '../../../domain/records/customers';
import {
  creditPayoutVoidNote,
  saleCorrectionCreditNote,
  settlementVoidNote,
} from '../../../domain/records/payment-links';
import type { Payment, PaymentAllocation } from '../../../domain/records/payments';
import type { Sale } from '../../../domain/records/sales';
import { testId } from '../../../store/test-device';
import { buildCustomerRecord } from '../../editing/create-customer';
import { balanceDirection, groupTimelineByDay } from '../timeline/timeline-days';
import { openCustomerBooks } from './customer-books';
import { buildCustomerDetailModel } from './customer-detail-model';
import type { CustomerDetailSource } from './load-customer-detail';
import { paymentTimelineDetails } from './payment-details';
import { saleTimelineDetails } from './sale-details';

const customerId = testId(31);
const customer = buildCustomerRecord({ input: { name: 'Азиз ака' }, customerId, now: 1 });
const own = { customerId };
const debt = { ...own, originType: 'opening-balance' as const };

interface Records {
  sales?: Sale[];
  payments?: Payment[];
  paymentAllocations?: PaymentAllocation[];
}

function openPage(records: Records, source: Partial<CustomerDetailSource> = {}) {
  const books = openCustomerBooks(
    {
      customer,
      customerDebtProjection: null,
      drafts: [],
      sales: [],
      payments: [],
      paymentAllocations: [],
      stores: [],
      paymentMethodLabels: { cash: 'Касса' },
      pendingSaleIds: new Set(),
      pendingPaymentIds: new Set(),
      ...records,
      ...source,
    },
    null,
    'ru',
  );
  const model = buildCustomerDetailModel(books);
  const items = model?.timelineItems ?? [];
  return { books, model, items, wordings: items.map(({ title, subtitle }) => `${title} | ${subtitle}`) };
}

const plain = (text: string) => text.replaceAll('\u00a0', ' ');
const opened = { lines: [], productIdOfVariant: new Map<string, string>(), preview: null };

test('a voided sale stands there twice: as it was made, and as it was taken back', () => {
  const { items, wordings, model, books } = openPage({
    sales: [
      sale(1, 100, 10, { ...own, status: 'voided', voidedBySaleId: testId(2), dayKey: '2026-01-05' }),
      sale(2, 100, 20, { ...own, status: 'void-reversal', voidsSaleId: testId(1), dayKey: '2026-01-05' }),
    ],
  });
  expect(wordings).toEqual([
    'Аннулировали продажу | Отмена продажи от 05.01.2026',
    'Купил товар | Опт • позже аннулирована',
  ]);
  expect(items.map(({ balanceSnapshot }) => balanceSnapshot)).toEqual([
    { balanceBefore: 100, balanceAfter: 0 },
    { balanceBefore: 0, balanceAfter: 100 },
  ]);
  expect(model).toMatchObject({ outstandingBalance: 0, outstandingLabel: 'Без долга', hasHistory: true });
  const refund = payment(5, 'void-reversal', 100, 20, { ...own, saleId: testId(1) });
  const entries = books.sales.map((entry) => saleTimelineDetails(entry, opened, books));
  for (const { facts } of [...entries, paymentTimelineDetails(refund, books)]) {
    expect(facts).toContainEqual({ label: 'Аннулировано', value: '01.01.1970 | 05:00' });
  }
});

test('a return stands above what it has paid, with the balance that is left; only one of the two lowers it', () => {
  const { items, model } = openPage({
    sales: [sale(1, 100, 10, own), sale(2, 40, 20, { ...own, saleType: 'return', debtRemaining: 0 })],
    payments: [payment(5, 'return-debt-offset', 40, 20, { ...own, saleId: testId(2) })],
    paymentAllocations: [allocation(5, 1, 40, 20)],
  });
  expect(
    items.map((item) => [item.title, item.balanceSnapshot?.balanceAfter, balanceDirection(item)]),
  ).toEqual([
    ['Вернул товар', 60, 'flat'],
    ['Возврат зачтён в долг', 60, 'decrease'],
    ['Купил товар', 100, 'increase'],
  ]);
  expect(model?.outstandingBalance).toBe(60);
});

test('a corrected debt tells what it was, what it is, and who changed it', () => {
  const seller = {
    finalizedByRole: 'seller' as const,
    finalizedByUsername: 'Дилшод',
    finalizedByUserId: testId(9),
  };
  const { wordings, books } = openPage({
    sales: [
      sale(1, 100, 10, { ...debt, status: 'voided', voidedBySaleId: testId(2) }),
      sale(2, 100, 20, { ...debt, ...seller, status: 'void-reversal', voidsSaleId: testId(1) }),
      sale(3, 150, 21, { ...debt, ...seller, correctsSaleId: testId(1) }),
      sale(4, 30, 30, { ...debt, note: ' DOZIV ' }),
    ],
  });
  expect(wordings.map(plain)).toEqual([
    'Doziv | Долг за доставку',
    'Создан долг | Исправлено, было 100 сум · Исправил: Дилшод · продавец',
    'Долг исправлен | 100 сум → 150 сум · Исправил: Дилшод · продавец',
    'Создан долг | Позже исправлен',
  ]);
  const record = books.salesById.get(testId(2));
  expect(record && saleTimelineDetails(record, opened, books).facts.map(({ label }) => label)).toContain(
    'Новая сумма',
  );
});

describe('payments', () => {
  const settled: Records = {
    sales: [sale(1, 100, 10, own), sale(2, 50, 11, own)],
    payments: [payment(5, 'settlement', 160, 20, own)],
    paymentAllocations: [allocation(5, 1, 100, 20), allocation(5, 2, 50, 20)],
  };

  test('a settlement shows where it went and what it left; its receipt says the same', () => {
    const { items, books } = openPage(settled);
    expect(items[0]).toMatchObject({
      title: 'Вернул долг',
      balanceSnapshot: { balanceBefore: 150, balanceAfter: -10 },
    });
    const [settlement] = books.payments;
    const details = settlement && paymentTimelineDetails(settlement, books);
    expect(details?.lines.map(({ outcome }) => outcome?.label)).toEqual([
      'Погашено полностью',
      'Погашено полностью',
    ]);
    expect(details?.facts).toContainEqual({ label: 'Способ', value: 'Касса' });
    expect(details?.voidActionLabel).toBe('Аннулировать погашение');
    expect(details?.paymentShareReceipt).toMatchObject({
      creditAmount: 10,
      allocations: [{ amount: 100, remainingAfter: 0 }, { amount: 50 }],
    });
  });

  test('while it waits for the server, its receipt does not say which sales it paid', () => {
    const { items, books } = openPage(settled, { pendingPaymentIds: new Set([testId(5)]) });
    const [settlement] = books.payments;
    expect(items[0]?.isPendingSync).toBe(true);
    expect(
      settlement && paymentTimelineDetails(settlement, books).paymentShareReceipt?.allocations,
    ).toBeNull();
  });

  test('a voided settlement is one item that has changed nothing and counts nowhere', () => {
    const reversal = { ...own, note: settlementVoidNote(testId(5)) };
    const { items, books, model } = openPage({
      sales: [sale(1, 100, 10, own)],
      payments: [
        payment(5, 'settlement', 100, 20, own),
        payment(6, 'void-reversal', 100, 30, { ...reversal, saleId: testId(1) }),
      ],
      paymentAllocations: [allocation(5, 1, 100, 20), allocation(6, 1, 100, 30)],
    });
    expect(items).toHaveLength(2);
    expect(items[0]).toMatchObject({
      title: 'Погашение аннулировано',
      balanceSnapshot: { balanceBefore: 100, balanceAfter: 100 },
    });
    const [settlement] = books.payments;
    expect(settlement && paymentTimelineDetails(settlement, books)).toMatchObject({
      lines: [{ outcome: null }],
      voidActionLabel: null,
      voidBlockedReason: 'Это погашение уже аннулировано.',
      paymentShareReceipt: null,
    });
    expect(model?.collectedAmount('all', '2026-01-05')).toBe(0);
  });

  test('a return tells what it took off the debt and what stayed with the customer', () => {
    const { wordings, books } = openPage({
      sales: [sale(1, 60, 10, own), sale(2, 100, 20, { ...own, saleType: 'return', originType: 'return' })],
      payments: [payment(5, 'return-debt-offset', 100, 20, { ...own, saleId: testId(2) })],
      paymentAllocations: [allocation(5, 1, 60, 20)],
    });
    expect(wordings).toContainEqual(expect.stringContaining('Возврат: долг закрыт, остаток в аванс'));
    const goodsBack = books.salesById.get(testId(2));
    const facts = goodsBack && saleTimelineDetails(goodsBack, opened, books).facts;
    expect(facts?.map(({ value }) => plain(value))).toContain('Вычтено из долга 60 сум, в аванс 40 сум');
  });

  test.each([
    ['Дилшод', 'Записал: Дилшод'],
    ['seller-3fa85f64', 'Записал: Продавец'],
  ])('%s, who took the money, reads "%s"', (recordedByUsername, text) => {
    const recorder = { recordedByRole: 'seller' as const, recordedByUsername, recordedByUserId: testId(9) };
    const { wordings } = openPage({ payments: [payment(5, 'settlement', 10, 20, { ...own, ...recorder })] });
    expect(wordings[0]).toMatch(new RegExp(`${text}$`));
  });

  test('a payout that was taken back leaves the advance with the customer', () => {
    const { wordings, model } = openPage({
      payments: [
        payment(5, 'settlement', 100, 10, own),
        payment(6, 'credit-payout', 100, 20, own),
        payment(7, 'void-reversal', 100, 30, { ...own, note: creditPayoutVoidNote(testId(6)) }),
      ],
    });
    expect(wordings[0]).toBe(
      'Выдача аванса аннулирована | Аванс остался у клиента, в кассе выдача не учитывается',
    );
    expect(model).toMatchObject({ outstandingBalance: -100, availableCreditBalance: 100 });
  });

  test('what a corrected debt gave back and the new one took, the payment has paid only once', () => {
    const { books, wordings } = openPage({
      sales: [
        sale(1, 150, 10, { ...debt, status: 'voided', voidedBySaleId: testId(2) }),
        sale(2, 150, 30, { ...debt, status: 'void-reversal', voidsSaleId: testId(1) }),
        sale(3, 120, 31, { ...debt, correctsSaleId: testId(1) }),
      ],
      payments: [
        payment(5, 'settlement', 50, 20, own),
        payment(6, 'void-reversal', 50, 30, {
          ...own,
          saleId: testId(1),
          note: saleCorrectionCreditNote(testId(5)),
        }),
      ],
      paymentAllocations: [allocation(5, 1, 50, 20), allocation(6, 1, 50, 30), allocation(5, 3, 50, 31)],
    });
    const [settlement] = books.payments;
    const receipt = settlement && paymentTimelineDetails(settlement, books).paymentShareReceipt;
    expect(receipt?.allocations).toMatchObject([{ amount: 50, remainingAfter: 70 }]);
    expect(wordings.map(plain)).toContain('Вернул долг | Распределено 50 сум на 1 продажу');
  });

  test('money of a corrected sale that the customer keeps has no note to read', () => {
    const { books } = openPage({
      sales: [sale(1, 100, 10, { ...own, status: 'voided' })],
      payments: [
        payment(6, 'void-reversal', 100, 30, {
          ...own,
          saleId: testId(1),
          note: saleCorrectionCreditNote(testId(5)),
        }),
      ],
    });
    const [kept] = books.payments;
    expect(kept && paymentTimelineDetails(kept, books).note).toBeNull();
  });
});

test.each([
  ['7d', 30],
  ['30d', 130],
  ['all', 1_130],
] as const)('over %s %i were collected', (period, amount) => {
  const { model } = openPage({
    payments: [
      payment(1, 'settlement', 30, 10, { ...own, dayKey: '2026-01-04' }),
      payment(2, 'settlement', 100, 9, { ...own, dayKey: '2026-01-03' }),
      payment(3, 'settlement', 1_000, 8, { ...own, dayKey: '2025-12-01' }),
    ],
  });
  expect(model?.collectedAmount(period, '2026-01-10')).toBe(amount);
});

test('the day closes with what he owes, also when a payment was voided after the last operation', () => {
  const { items, books } = openPage({
    sales: [sale(1, 100, 10, own), sale(2, 30, 25, own)],
    payments: [
      payment(5, 'settlement', 100, 20, own),
      payment(6, 'void-reversal', 100, 30, {
        ...own,
        saleId: testId(1),
        note: settlementVoidNote(testId(5)),
      }),
    ],
    paymentAllocations: [allocation(5, 1, 100, 20), allocation(6, 1, 100, 30)],
  });
  expect(groupTimelineByDay(items, books)).toMatchObject([{ closingBalance: 130 }]);
});

describe('a hidden customer', () => {
  const hidden: Customer = { ...customer, deletedAt: 5 };
  test.each([
    { balance: 400, status: 'finalized', canRecordPayment: true },
    { balance: 0, status: 'voided', canRecordPayment: false },
  ] as const)('can be read, and pays what is open: $balance', ({ balance, status, canRecordPayment }) => {
    const { model } = openPage({ sales: [sale(1, 400, 10, { ...own, status })] }, { customer: hidden });
    expect(model).toMatchObject({ isHidden: true, outstandingBalance: balance, canRecordPayment });
  });
});

test("the server's balance counts before what follows from the device's records", () => {
  const projection = {
    id: testId(51),
    businessId: null,
    customerId,
    outstandingBalance: 100,
    creditBalance: 150,
    updatedAt: 1,
  };
  const { model } = openPage(
    { sales: [sale(1, 900, 10, own)] },
    { customerDebtProjection: { ...projection, businessId: testId(2) } },
  );
  expect(model).toMatchObject({ outstandingBalance: -50, openDebtBalance: 100, availableCreditBalance: 50 });
});
