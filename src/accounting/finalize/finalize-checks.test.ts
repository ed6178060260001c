import { describe, expect, test } from 'vitest';
import { sampleLot, sampleMovement, sampleVariant } from '../../domain/commands/sample-records';
import { defaultStoreLocationId } from '../../domain/records/locations';
import type { ProductVariant } from '../../domain/records/products';
import type { SaleDraft } from '../../domain/records/sale-drafts';
import { testId } from '../../store/test-device';
import { newDraftLine, newSaleDraft, withDraftLines } from '../drafts/draft-rules';
import {
  findStockShortages,
  previewReturnFinalize,
  previewSaleFinalize,
  splitSalePayment,
} from './finalize-checks';
import { allocateLotsOldestFirst } from './lot-allocation';
import { costIssueBlockMessage, findSaleCostIssues } from './sale-cost-issues';

const variant = sampleVariant();
const customerId = testId(2);

const soldLine = (quantity: number, itemLabel = 'Куртка', unitPrice = 100) =>
  newDraftLine({ variantId: variant.id, itemLabel, colorNote: null, quantity, unitPrice });

/** Ten pieces for 100 each. */
function draftOf(fields: Partial<SaleDraft>): SaleDraft {
  return { ...withDraftLines(newSaleDraft('wholesale', null, 1), [soldLine(10)], 1), ...fields };
}

describe('credit pays first, then money', () => {
  const split = (saleTotal: number, credit: number, money: number, customer: string | null = customerId) =>
    splitSalePayment({
      saleTotal,
      paymentAmountNow: money,
      paymentMethod: 'cash',
      availableCustomerCredit: credit,
      customerId: customer,
    });

  test.each([
    { total: 1_000, credit: 300, money: 900, applied: [300, 700], created: 200, owed: 0, method: 'cash' },
    { total: 1_000, credit: 1_500, money: 0, applied: [1_000, 0], created: 0, owed: 0, method: null },
    { total: 1_000, credit: 100, money: 200, applied: [100, 200], created: 0, owed: 700, method: 'cash' },
  ])(
    '$total with credit $credit and money $money',
    ({ total, credit, money, applied, created, owed, method }) => {
      expect(split(total, credit, money)).toMatchObject({
        appliedCustomerCredit: applied[0],
        appliedPaymentAmountNow: applied[1],
        createdCustomerCredit: created,
        outstandingAmount: owed,
        paymentMethod: method,
        paidTotal: total - owed,
      });
    },
  );

  test('nobody can hold the change', () => {
    expect(() => split(100, 0, 101, null)).toThrow('Переплату можно сохранить только по выбранному клиенту.');
  });
});

describe('a sale is refused', () => {
  const refusal = (fields: Partial<SaleDraft>, money = 0, discount = 0, onHand = 10) => {
    const preview = () =>
      previewSaleFinalize({
        draft: draftOf(fields),
        paymentAmountNow: money,
        paymentMethod: 'cash',
        purchaseDiscountAmount: discount,
        currentOnHandByVariant: new Map([[variant.id, onHand]]),
        stockLots: [],
        stockMovements: [],
        storeLocationId: defaultStoreLocationId,
      });
    try {
      return preview().outstandingAmount;
    } catch (error) {
      return error instanceof Error ? error.message : error;
    }
  };

  test.each([
    {
      name: 'no longer open',
      answer: refusal({ status: 'finalized' }),
      says: 'Оформить можно только активный черновик.',
    },
    {
      name: 'a return',
      answer: refusal({ saleType: 'return' }),
      says: 'Черновик возврата нужно проводить через режим возврата.',
    },
    { name: 'empty', answer: refusal({ lines: [] }), says: 'В продаже должна быть хотя бы одна строка.' },
    {
      name: 'dearer than the books can count',
      answer: refusal({ customerId, lines: [soldLine(10, 'Куртка', 1_000_000_000_000)] }),
      says: 'Сумма слишком большая. Проверьте, нет ли лишних цифр.',
    },
    {
      name: 'a discount above the sum',
      answer: refusal({}, 0, 1_001),
      says: 'Общая скидка не может быть больше суммы продажи.',
    },
    { name: 'given away', answer: refusal({}, 0, 1_000), says: 0 },
    {
      name: 'retail, not fully paid, and out of stock',
      answer: refusal({ saleType: 'retail' }, 999, 0, 0),
      says: 'Розничную продажу можно оформить только полностью оплаченной.',
    },
    { name: 'nobody’s debt', answer: refusal({}), says: 'Для продажи с долгом нужно выбрать клиента.' },
    { name: 'somebody’s debt', answer: refusal({ customerId }), says: 1_000 },
    {
      name: 'out of stock',
      answer: refusal({ customerId }, 0, 0, 9),
      says: 'В магазине не хватает остатка по позициям: Куртка.',
    },
  ])('$name: $says', ({ answer, says }) => {
    expect(answer).toBe(says);
  });
});

describe('a return of 1,000 against the debt', () => {
  const preview = (customerOutstanding: number, allowCustomerCredit: boolean) =>
    previewReturnFinalize({
      draft: draftOf({ saleType: 'return', customerId }),
      returnResolution: 'debt-offset',
      refundMethod: 'cash',
      customerOutstanding,
      allowCustomerCredit,
    });

  test('leaves credit only where every phone knows such credit', () => {
    expect(preview(600, true)).toMatchObject({
      debtOffsetAmount: 600,
      customerCreditAmount: 400,
      refundMethod: null,
    });
    expect(preview(0, true).customerCreditAmount).toBe(1_000);
    expect(() => preview(600, false)).toThrow('Сумма возврата не может быть больше текущего долга клиента.');
    expect(() => preview(0, false)).toThrow('У выбранного клиента сейчас нет долга для зачета возврата.');
    expect(() => preview(-1, true)).toThrow('Текущий долг клиента должен быть целым числом от 0 и больше.');
  });
});

test('two lines of one variant are short together', () => {
  const lines = [soldLine(3, 'Куртка'), soldLine(4, 'Куртка синяя')];
  expect(findStockShortages(lines, new Map([[variant.id, 5]]))).toEqual([
    { variantId: variant.id, itemLabel: 'Куртка синяя', requestedQuantity: 7, onHand: 5, shortage: 2 },
  ]);
});

/** Lots in the order of their age, with the pieces that lie in the shop. */
function stockOf(lots: [quantity: number, unitCost: number][], locationId = defaultStoreLocationId) {
  return {
    stockLots: lots
      .map(([, unitCost], index) => sampleLot({ id: testId(20 + index), unitCost, createdAt: 5 }))
      .reverse(),
    stockMovements: lots.map(([quantityDelta], index) =>
      sampleMovement({ id: testId(30 + index), lotId: testId(20 + index), quantityDelta, locationId }),
    ),
  };
}

describe('lots', () => {
  const take = (requestedQuantity: number, stock: ReturnType<typeof stockOf>) =>
    allocateLotsOldestFirst({ variantId: variant.id, requestedQuantity, ...stock }).map(
      ({ quantity, costTotal }) => [quantity, costTotal],
    );
  const noLots = 'В магазине не хватает партий для списания. Сначала пополните магазин со склада.';

  test('the oldest go first, each at its own cost', () => {
    const stock = stockOf([
      [3, 60],
      [0, 0],
      [10, 70],
      [1, 0],
    ]);
    expect(take(5, stock)).toEqual([
      [3, 180],
      [2, 140],
    ]);
    expect(() => take(14, stock)).toThrow('в истории осталась партия без себестоимости');
    expect(() => take(4, stockOf([[3, 60]]))).toThrow(noLots);
    expect(() => take(1, stockOf([[3, 60]], testId(99)))).toThrow(noLots);
  });
});

describe('missing costs', () => {
  const issuesOf = (
    quantities: number[],
    {
      stock = stockOf([]),
      defaultUnitCost = 0,
      saleType = 'wholesale' as const,
    }: {
      stock?: ReturnType<typeof stockOf>;
      defaultUnitCost?: ProductVariant['defaultUnitCost'];
      saleType?: 'wholesale' | 'return';
    } = {},
  ) => {
    const lines = quantities.map((quantity) => soldLine(quantity));
    const variants = [{ ...variant, defaultUnitCost }];
    return findSaleCostIssues({ saleType, lines, variants, ...stock });
  };
  const pieces = (issues: ReturnType<typeof issuesOf>) =>
    issues.map(({ quantity, reason }) => [quantity, reason]);

  test('only the line that first reaches an old lot without a cost is at fault', () => {
    const stock = stockOf([
      [2, 60],
      [2, 0],
      [9, 70],
    ]);
    expect(pieces(issuesOf([1, 1], { stock }))).toEqual([]);
    expect(pieces(issuesOf([2, 1, 5], { stock }))).toEqual([[1, 'legacy-zero-cost-lots']]);
  });

  test('a return, and goods never kept in lots, need a cost of today', () => {
    expect(pieces(issuesOf([1, 2]))).toEqual([
      [1, 'missing-default-unit-cost'],
      [2, 'missing-default-unit-cost'],
    ]);
    expect(pieces(issuesOf([1], { saleType: 'return', stock: stockOf([[9, 70]]) }))).toHaveLength(1);
    expect(pieces(issuesOf([1], { defaultUnitCost: 1 }))).toEqual([]);
  });

  test('what the owner can mend is named first', () => {
    const [missing] = issuesOf([1]);
    const [legacy] = issuesOf([1], { stock: stockOf([[2, 0]]) });
    if (!missing || !legacy) throw new Error('Both issues are expected.');
    expect(costIssueBlockMessage([legacy, { ...missing, itemLabel: 'Пальто' }])).toBe(
      'Оформление заблокировано: укажите текущую себестоимость по позициям Пальто.',
    );
    expect(costIssueBlockMessage([legacy])).toBe(
      'Оформление заблокировано: в истории остались партии без себестоимости по позициям Куртка. Сначала выполните проверку и исправление истории.',
    );
  });
});
