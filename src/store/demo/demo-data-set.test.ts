import { describe, expect, it } from 'vitest';
import { defaultStoreLocationId } from '../../domain/records/locations';
import { buildDemoDataSet } from './demo-data-set';

describe('the demo shop', () => {
  const demo = buildDemoDataSet(Date.parse('2026-12-22T12:00:00+05:00'));
  const variantLabels = new Map(demo.productVariants.map((variant) => [variant.id, variant.searchText]));

  it('has the stock that its movements leave, each piece in a lot of its variant', () => {
    const stock: Record<string, number> = {};
    for (const { variantId, locationId, quantityDelta, lotId } of demo.stockMovements) {
      const place = locationId === defaultStoreLocationId ? 'store' : 'container';
      const key = `${variantLabels.get(variantId)} ${place}`;
      stock[key] = (stock[key] ?? 0) + quantityDelta;
      expect(demo.stockLots.find((lot) => lot.id === lotId)?.variantId).toBe(variantId);
    }
    expect(stock).toEqual({
      '2512 классик чёрный 2xl-5xl container': 10,
      '2512 классик чёрный 2xl-5xl store': 6,
      '2345 лён синий 48-52 store': 6,
      'kids soft розовый 6-10 store': 4,
    });
  });

  it('has books that balance', () => {
    const paid = new Map(demo.paymentAllocations.map((allocation) => [allocation.saleId, allocation.amount]));
    for (const sale of demo.sales) {
      const lines = demo.saleLines.filter((line) => line.saleId === sale.id);
      expect(lines.reduce((sum, line) => sum + line.lineTotal, 0)).toBe(sale.total);
      expect(sale.total - (paid.get(sale.id) ?? 0)).toBe(sale.debtRemaining);
    }
    const debts = demo.sales.map((sale) => [
      demo.customers.find((customer) => customer.id === sale.customerId)?.name,
      sale.debtRemaining,
    ]);
    expect(debts).toEqual([
      ['Демо-клиент 2', 600_000],
      ['Демо-клиент 3', 0],
    ]);
  });

  it('got its stock from its suppliers, at the cost that the lots have', () => {
    const arrivals = demo.purchaseReceipts.flatMap((receipt) => {
      const movement = demo.stockMovements.find(({ id }) => id === receipt.stockMovementId);
      const lot = demo.stockLots.find(({ id }) => id === receipt.stockLotId);
      if (!movement || !lot) return [];
      expect(movement).toMatchObject({ lotId: lot.id, locationId: receipt.locationId });
      expect(receipt).toMatchObject({
        variantId: lot.variantId,
        receivedQuantityPieces: movement.quantityDelta,
        finalUnitCostUzs: lot.unitCost,
      });
      return [variantLabels.get(lot.variantId)];
    });
    expect(arrivals).toEqual(['2512 классик чёрный 2xl-5xl', '2345 лён синий 48-52']);
  });

  it('spreads over today and the two days before', () => {
    expect(new Set(demo.sales.map((sale) => sale.dayKey))).toEqual(new Set(['2026-12-22']));
    expect(demo.stockMovements.map((movement) => movement.dayKey.slice(-2))).toEqual([
      '20',
      '21',
      '21',
      '22',
      '22',
      '21',
      '22',
      '21',
      '22',
    ]);
  });
});
