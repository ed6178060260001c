import { afterEach, expect, test, vi } from 'vitest';
import { randomSource } from '../../../../tests/random';
import {
  closeShop,
  fillDraft,
  firstCustomerId,
  openShop,
  secondCustomerId,
  shopVariant,
} from '../../../accounting/accounting-fixtures';
import { finalizeSale } from '../../../accounting/finalize/finalize-sale';
import { buildStaffNameDirectory } from '../../../accounting/ledger/finalizer';
import { findVoidedSettlementIds } from '../../../accounting/ledger/voided-payments';
import { recordSettlement } from '../../../accounting/payments/settlements';
import { periodRangeForPreset } from '../../../accounting/report/report-periods';
import { buildReportSummary } from '../../../accounting/report/report-summary';
import { buildSalesHistoryRows } from '../../../accounting/report/sales-history-rows';
import { buildMovementFigures } from '../../../accounting/report/stock-figures';
import { voidSale } from '../../../accounting/voids/void-mutators';
import { createExpense } from '../../../daybook/expenses/expense-mutators';
import { loadTodayRecords } from '../../../daybook/today/load-today-records';
import { buildTodayViewModel } from '../../../daybook/today/today-view-model';
import { sampleMovement } from '../../../domain/commands/sample-records';
import { toDayKey } from '../../../domain/format/days';
import { defaultStoreLocationId } from '../../../domain/records/locations';
import type { MovementType } from '../../../domain/records/stock';
import { posDatabase } from '../../../store/database';
import {
  loadLocalPaymentAllocations,
  loadLocalPayments,
  loadLocalSaleLines,
  loadLocalSales,
} from '../../../store/large-tables-in-test';
import { loadOverlayPendingChanges } from '../../../store/overlay';
import { computeCurrentStoreContext, saveSelectedStoreContext } from '../../../store/store-context';
import {
  loadLocalActiveExpenses,
  loadLocalCustomers,
  loadLocalProducts,
  loadLocalProductVariants,
} from '../../../store/table-readers';
import { testId, testNow, testSession, testStore, testStoreId } from '../../../store/test-device';
import { loadOrCreateSyncState } from '../../../sync/queue/sync-state';
import { type RecordScope, type ReportStoreScope, resolveReportScope } from '../scope/report-scope';
import { buildOwnerReport } from './build-owner-report';
import { loadPeriodMovements } from './load-period-movements';
import type { ReportLoadProgress } from './load-progress';
import { loadNamedSoldGoods, loadReportData, withSoldGoods } from './load-report-data';
import { loadNewestSales } from './load-sales-history';
import { buildStockSnapshot, loadStockSnapshotData } from './load-stock-snapshot';
import { countSalesByFilter, filterSalesRows, salesFilters } from './sales-filter';

afterEach(closeShop);

const secondStoreId = testId(12);
const storeIds = [testStoreId, secondStoreId];
const range = periodRangeForPreset('today', toDayKey(testNow));
const always = periodRangeForPreset('all', toDayKey(testNow));

async function openTwoStores(): Promise<void> {
  await openShop('owner');
  await posDatabase.stores.put(
    testStore({
      id: secondStoreId,
      name: 'Чорсу',
      sortOrder: 20,
      primaryStockLocationId: defaultStoreLocationId,
    }),
  );
}

async function workIn(storeId: string): Promise<void> {
  const { deviceId } = await loadOrCreateSyncState();
  await saveSelectedStoreContext(testSession(), deviceId, storeId);
}

async function reportOf(scope: RecordScope, period = range) {
  const loaded = await loadReportData(period);
  const data = loaded.books.goods ? loaded : withSoldGoods(loaded, await loadNamedSoldGoods(period));
  return buildOwnerReport({ range: period, scope, data }, 'ru');
}

/** Sells, takes money and voids, in both stores and on some days; nothing of it has reached the server. */
async function tradeAtRandom(seed: number): Promise<void> {
  await openTwoStores();
  const { upTo } = randomSource(seed);
  const sold: string[] = [];
  for (let step = 0; step < 40; step += 1) {
    vi.setSystemTime(testNow + step * 60_000);
    await workIn(storeIds[upTo(2)] ?? testStoreId);
    const customerId = upTo(2) === 0 ? firstCustomerId : secondCustomerId;
    const action = upTo(6);
    if (action < 3) {
      const draftId = await fillDraft({ customerId, quantity: 1 + step });
      const paymentAmountNow = upTo(2) * 100;
      const paymentMethod = paymentAmountNow > 0 ? 'cash' : null;
      sold.push((await finalizeSale({ draftId, paymentAmountNow, paymentMethod })).saleId);
    } else if (action === 3) {
      const paid = { customerId, paymentAmount: 50, paymentMethod: 'card' } as const;
      await recordSettlement(paid).catch(() => undefined);
    } else if (action === 4) {
      const saleId = sold.splice(upTo(sold.length), 1)[0];
      if (saleId) await voidSale({ saleId, reason: 'other', note: null }).catch(() => undefined);
    } else {
      await createExpense({ categoryId: null, categoryLabel: 'Чай', amount: 1 + upTo(9), note: null });
    }
  }
}

test('the stores add up to the whole business, and each one says what its own day says', async () => {
  await tradeAtRandom(7);
  const whole = await reportOf({ kind: 'all' });
  const stores = await Promise.all(
    storeIds.map((storeId) => reportOf({ kind: 'stores', storeIds: [storeId], isCompared: false })),
  );
  const sums = [
    'grossSalesTotal',
    'collectedTotal',
    'settlementsCollectedTotal',
    'outstandingCreatedTotal',
    'expensesTotal',
    'profitTotal',
    'totalSoldQuantity',
    'finalizedSalesCount',
  ] as const;
  for (const sum of sums) {
    expect(whole[sum], sum).not.toBe(0);
    expect(
      stores.reduce((total, store) => total + store[sum], 0),
      sum,
    ).toBe(whole[sum]);
  }

  for (const [index, storeId] of storeIds.entries()) {
    await workIn(storeId);
    const pendingChanges = await loadOverlayPendingChanges();
    const day = buildTodayViewModel({
      dayKey: toDayKey(testNow),
      pendingChanges,
      records: await loadTodayRecords(toDayKey(testNow), pendingChanges),
      currentStoreContext: await computeCurrentStoreContext(),
      isOwner: true,
      locale: 'ru',
    });
    const report = stores[index];
    expect(day).toMatchObject({
      soldTotal: report?.soldTotal,
      outstandingCreatedToday: report?.outstandingCreatedTotal,
      totalSoldQuantityToday: report?.totalSoldQuantity,
      finalizedSalesCount: report?.finalizedSalesCount,
    });
    expect(day.owner?.expenseRows).toHaveLength(report?.expenseRows.length ?? -1);
  }
});

test('a day and all years say what every record says, in each store and with what waits', async () => {
  await tradeAtRandom(8);
  // Long sold out: the reports still name it.
  await posDatabase.productVariants.update(shopVariant.id, { isActive: false });
  const rows = {
    sales: await loadLocalSales(),
    saleLines: await loadLocalSaleLines(),
    payments: await loadLocalPayments(),
    paymentAllocations: await loadLocalPaymentAllocations(),
    expenses: await loadLocalActiveExpenses(),
  };
  const names = {
    products: await loadLocalProducts(),
    variants: await loadLocalProductVariants(),
    customers: await loadLocalCustomers(),
    locale: 'ru',
  } as const;
  for (const period of [range, always]) {
    expect(await reportOf({ kind: 'all' }, period)).toEqual(
      buildReportSummary({ ...rows, ...names, range: period }),
    );
    for (const storeId of storeIds) {
      const ofStore = <Row extends { storeId?: string | null }>(all: readonly Row[]) =>
        all.filter((row) => row.storeId === storeId);
      const own = { ...rows, payments: ofStore(rows.payments), sales: ofStore(rows.sales) };
      const scope = { kind: 'stores', storeIds: [storeId], isCompared: false } as const;
      expect(await reportOf(scope, period)).toEqual(
        buildReportSummary({
          ...own,
          ...names,
          expenses: ofStore(rows.expenses),
          voidedSettlementPaymentIds: findVoidedSettlementIds(rows),
          range: period,
        }),
      );
    }
  }

  const history = buildSalesHistoryRows({
    ...rows,
    ...names,
    staffNames: buildStaffNameDirectory([]),
    saleBalanceRows: rows,
    returnOffsets: rows.paymentAllocations,
    range: always,
  });
  const { days } = (await loadReportData(always)).books;
  for (const filter of salesFilters) {
    for (const query of ['', 'а', 'нет такого']) {
      for (const count of [3, 100]) {
        const { records, countByFilter } = await loadNewestSales(
          { days, scope: { kind: 'all' } },
          { filter, query, count },
          'ru',
        );
        const found = filterSalesRows(history, filter, query).slice(0, count);
        const shown = buildSalesHistoryRows({
          ...records,
          staffNames: buildStaffNameDirectory([]),
          range: always,
          locale: 'ru',
        });
        expect(shown, `${filter} ${query} ${count}`).toEqual(found);
        expect(countByFilter).toEqual(countSalesByFilter(history));
      }
    }
  }
});

test('a closed second store leaves its sales and debts in the report of the business', async () => {
  await openTwoStores();
  await workIn(secondStoreId);
  await finalizeSale({
    draftId: await fillDraft({ quantity: 7 }),
    paymentAmountNow: 0,
    paymentMethod: null,
  });
  await posDatabase.stores.update(secondStoreId, { status: 'inactive' });
  await workIn(testStoreId);

  const storeScope: ReportStoreScope = { mode: 'current', storeIds: [] };
  const scope = resolveReportScope({
    scope: storeScope,
    stores: [{ id: testStoreId, name: 'Бета', color: null }],
    currentStoreContext: await computeCurrentStoreContext(),
  });
  expect((await reportOf(scope)).grossSalesTotal).toBe(700);
  expect((await loadStockSnapshotData(scope)).debt.currentTotalOutstandingDebt).toBe(700);
});

test('the bar is full when all is read, and not before', async () => {
  await openTwoStores();
  for (const period of [range, always]) {
    const onProgress = vi.fn<(progress: ReportLoadProgress) => void>();
    await loadReportData(period, onProgress);
    const steps = onProgress.mock.calls.map(([progress]) => progress);
    expect(steps.findIndex((step) => step.completedQueries === step.totalQueries)).toBe(steps.length - 1);
  }
});

test('a customer with an advance hides nobody else’s debt', async () => {
  await openTwoStores();
  const projection = (id: number, customer: number, outstandingBalance: number, updatedAt: number) => ({
    id: testId(id),
    businessId: testId(1),
    customerId: testId(customer),
    outstandingBalance,
    creditBalance: 0,
    updatedAt,
  });
  await posDatabase.customerDebtProjections.clear();
  await posDatabase.customerDebtProjections.bulkPut([
    projection(81, 31, 900_000, 1),
    projection(82, 31, 600_000, 2),
    projection(83, 32, -100_000, 2),
  ]);
  const { debt } = await loadStockSnapshotData({ kind: 'all' });
  expect(debt.currentTotalOutstandingDebt).toBe(600_000);
});

test('goods that went through the warehouse are counted once, whichever store asks', async () => {
  await openTwoStores();
  const moved = (number: number, storeId: string, movementType: MovementType, quantityDelta: number) =>
    sampleMovement({ id: testId(90 + number), storeId, movementType, quantityDelta, lotId: testId(61) });
  await posDatabase.stockMovements.clear();
  // The first store received them and sent four on, the second sold three of those.
  await posDatabase.stockMovements.bulkPut([
    moved(1, testStoreId, 'receive', 10),
    moved(2, testStoreId, 'transfer-out', -4),
    moved(3, testStoreId, 'transfer-in', 4),
    moved(4, secondStoreId, 'sale', -3),
  ]);
  const store = (storeId: string) => ({ kind: 'stores', storeIds: [storeId], isCompared: false }) as const;
  const movementCounts = [];
  for (const scope of [{ kind: 'all' } as const, ...storeIds.map(store)]) {
    expect(buildStockSnapshot(await loadStockSnapshotData(scope), 'ru')).toMatchObject({
      currentInventoryValueTotal: 7 * 60,
      lowStockVariants: [],
      outOfStockVariants: [],
    });
    const movements = await loadPeriodMovements({ range: always, scope });
    movementCounts.push(buildMovementFigures(movements, 'ru').movementRecordCount);
  }
  expect(movementCounts).toEqual([4, 3, 1]);
});
