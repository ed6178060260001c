import { expect, test } from 'vitest';
import { randomSource } from '../../../tests/random';
import { sampleId, sampleSale, sampleSaleLine } from '../../domain/commands/sample-records';
import { addDaysToDayKey, type DayKey } from '../../domain/format/days';
import type { Sale, SaleLine } from '../../domain/records/sales';
import { countSoldQuantities, followSoldQuantities } from './sold-quantities';

const { upTo } = randomSource(7);

test('what is counted from the last time on is what a count of all sales gives', () => {
  const count = followSoldQuantities();
  let today: DayKey = '2026-12-24';
  let sales: Sale[] = [];
  let saleLines: SaleLine[] = [];
  const steps = [
    // Its lines may come with it, or later.
    () => sales.push(sampleSale({ id: sampleId(100 + upTo(80)), dayKey: addDaysToDayKey(today, -upTo(60)) })),
    () => {
      const goods = { variantId: sampleId(900 + upTo(6)), quantity: 1 + upTo(9) };
      saleLines.push(
        sampleSaleLine({ id: sampleId(300 + upTo(400)), saleId: sampleId(100 + upTo(80)), ...goods }),
      );
    },
    () => {
      const voidedId = sampleId(100 + upTo(80));
      sales = sales.map((sale) => (sale.id === voidedId ? { ...sale, status: 'voided' } : sale));
    },
    () => {
      saleLines = saleLines.filter((_line, index) => index !== upTo(50));
    },
    () => {
      if (upTo(8) === 0) today = addDaysToDayKey(today, 1);
    },
  ];
  for (let step = 0; step < 600; step += 1) {
    for (let change = upTo(4); change >= 0; change -= 1) steps[upTo(steps.length)]?.();
    const goods = { sales: onePerId(sales), saleLines: onePerId(saleLines), today };
    const [followed, counted] = [count(goods), countSoldQuantities(goods)];
    for (const sums of ['soldByVariant', 'recentlySoldByVariant'] as const) {
      expect(soldPieces(followed[sums]), `step ${step}`).toEqual(soldPieces(counted[sums]));
    }
  }
});

const onePerId = <Row extends { id: string }>(rows: readonly Row[]): Row[] =>
  [...new Map(rows.map((row) => [row.id, row])).values()].sort((left, right) =>
    left.id < right.id ? -1 : 1,
  );

const soldPieces = (sums: ReadonlyMap<string, number>) =>
  Object.fromEntries([...sums].filter(([, quantity]) => quantity !== 0));
