import { expect, test } from 'vitest';
import { byId } from '../../domain/collections';
import { sampleId, sampleMovement, sampleSaleLine } from '../../domain/commands/sample-records';
import { addDaysToDayKey } from '../../domain/format/days';
import { compareWithPlainCount, oneOf, printOfRule, upTo } from '../../store/figures/kept-counts-in-test';
import { tablesInTest } from '../../store/figures/tables-in-test';
import { testId } from '../../store/test-device';
import { listOpenSales } from '../ledger/customer-ledger';
import { someLedgerRow } from '../ledger/random-ledger-in-test';
import { reportDays } from './kept-report-days';
import { movementDays } from './movement-days';
import { openSales } from './open-sales';
import { soldGoods } from './sold-goods';

const someMovement = {
  stockMovements: () =>
    sampleMovement({
      id: sampleId(1 + upTo(300)),
      storeId: oneOf([sampleId(91), sampleId(92), null]),
      dayKey: addDaysToDayKey('2026-12-24', -upTo(9)),
      movementType: oneOf(['receive', 'opening']),
      quantityDelta: upTo(9) - 4,
      createdAt: upTo(1_000),
    }),
};

test('the movements kept of each day are all of it, whichever day a movement belonged to before', () =>
  compareWithPlainCount(movementDays, someMovement));

const today = '2026-12-24';
const someStore = () => oneOf([sampleId(91), sampleId(92), null]);
const someDayRow = {
  sales: () => {
    const voided = { status: 'voided', voidedBySaleId: sampleId(99), voidReason: 'other' } as const;
    return {
      ...someLedgerRow.sales(),
      storeId: someStore(),
      dayKey: addDaysToDayKey(today, -upTo(4)),
      ...oneOf([{}, {}, { saleType: 'return', originType: 'return' } as const, voided]),
      ...oneOf([{}, { finalizedByUsername: 'Азиз', finalizedByRole: 'owner' } as const]),
    };
  },
  saleLines: () =>
    sampleSaleLine({
      id: sampleId(1 + upTo(300)),
      saleId: testId(upTo(60)),
      variantId: sampleId(400 + upTo(8)),
      quantity: 1 + upTo(9),
      lineTotal: upTo(100),
      costTotal: upTo(100),
    }),
  payments: () => {
    const payment = someLedgerRow.payments();
    // What takes a payment back stands on its day.
    const dayOf = payment.note?.slice(-1) ?? payment.id.slice(-1);
    return {
      ...payment,
      storeId: someStore(),
      dayKey: addDaysToDayKey(today, -(Number(dayOf) % 4)),
      method: oneOf(['cash', 'card'] as const),
    };
  },
  paymentAllocations: someLedgerRow.paymentAllocations,
};

test('the days kept are those of all records, whichever day and sale they belonged to before', () =>
  compareWithPlainCount(reportDays, someDayRow));

test('the goods kept are those of all sales, whatever came back and was voided', () =>
  compareWithPlainCount(soldGoods, someDayRow));

test('the open sales kept are those of all records, whatever a payment settled before', () =>
  compareWithPlainCount(openSales, someLedgerRow));

test('who changes what is counted gives it the next version', async () => {
  expect([
    await printOfRule(movementDays, someMovement),
    await printOfRule(reportDays, someDayRow),
    await printOfRule(soldGoods, someDayRow),
    await printOfRule(openSales, someLedgerRow),
  ]).toEqual(['version 1: 266246da', 'version 1: b6b868df', 'version 1: ef8e956c', 'version 1: 1031f148']);
});

test('what is owed is what the ledger of all records says', async () => {
  for (let round = 0; round < 50; round += 1) {
    const some = <Row extends { id: string }>(makeRow: () => Row) => [
      ...byId(Array.from({ length: 60 }, makeRow)).values(),
    ];
    const sales = some(someLedgerRow.sales);
    const payments = some(someLedgerRow.payments);
    const paymentAllocations = some(someLedgerRow.paymentAllocations);
    const counted = await openSales.countAll(tablesInTest({ sales, payments, paymentAllocations }));
    const owed = listOpenSales({ sales, payments, paymentAllocations });
    expect(new Map(counted.map((row) => [row.id, row.outstandingAmount]))).toEqual(
      new Map(owed.map((row) => [row.saleId, row.outstandingAmount])),
    );
  }
});
