import { describe, expect, it } from 'vitest';
import { saleSchema } from '../sales';
import {
  type DiscountLine,
  detectSplitDiscountSignature,
  inferHistoricalDiscount,
  restoreHistoricalSaleSubtotal,
} from './historical-discounts';

const saleId = '00000000-0000-4000-9000-000000000001';

function line(quantity: number, finalUnitPrice: number, changes: Partial<DiscountLine> = {}): DiscountLine {
  return {
    id: crypto.randomUUID(),
    variantId: '00000000-0000-4000-9000-000000000002',
    itemLabel: 'Классик / Чёрный',
    quantity,
    baseUnitPrice: 100,
    finalUnitPrice,
    lineTotal: quantity * finalUnitPrice,
    ...changes,
  };
}

describe('a discount that was spread over two lines', () => {
  it('comes back as one group at the full price', () => {
    const lines = [line(3, 99), line(7, 100, { colorNote: null }), line(1, 100, { itemLabel: 'Лён' })];

    const discount = inferHistoricalDiscount(lines, 1_097);

    expect(discount).toMatchObject({
      inferredSubtotal: 1_100,
      inferredDiscount: 3,
      hasHistoricalDiscount: true,
    });
    expect(discount.groups).toMatchObject([
      { id: lines[0]?.id, quantity: 10, totalAmount: 997, colorNote: null, hasSplitDiscountSignature: true },
      { id: lines[2]?.id, quantity: 1, totalAmount: 100, hasSplitDiscountSignature: false },
    ]);
  });

  it.each([
    ['a single line', [line(3, 99)]],
    ['prices two apart', [line(3, 98), line(7, 100)]],
    ['three prices', [line(3, 98), line(3, 99), line(7, 100)]],
    ['one price', [line(3, 100), line(7, 100)]],
    ['a line total that was typed by hand', [line(3, 99, { lineTotal: 290 }), line(7, 100)]],
  ])('is not seen in %s', (_case, lines) => {
    expect(detectSplitDiscountSignature(lines)).toBe(false);
  });
});

describe('the subtotal of an old sale', () => {
  const lines = [line(3, 99), line(7, 100)];
  const sale = saleSchema.parse({
    id: saleId,
    status: 'finalized',
    saleType: 'wholesale',
    customerId: null,
    dayKey: '2025-03-01',
    note: null,
    subtotal: 997,
    total: 997,
    paidTotal: 997,
    debtRemaining: 0,
    voidedBySaleId: null,
    voidsSaleId: null,
    voidReason: null,
    createdAt: 1,
    updatedAt: 1,
    finalizedAt: 1,
  });

  it('is raised by the discount', () => {
    expect(restoreHistoricalSaleSubtotal(sale, lines)).toEqual({ ...sale, subtotal: 1_000 });
  });

  it.each([
    ['a return', { saleType: 'return' as const }],
    ['a voided sale', { status: 'voided' as const }],
    ['a debt without goods', { originType: 'opening-balance' as const }],
    ['a sale that shows its discount', { subtotal: 998 }],
  ])('stays as it is for %s', (_case, changes) => {
    const other = { ...sale, ...changes };
    expect(restoreHistoricalSaleSubtotal(other, lines)).toBe(other);
  });
});
