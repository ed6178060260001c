import { useState } from 'react';
import { afterEach, expect, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { sale } from '../../accounting/accounting-fixtures';
import { buildStaffNameDirectory } from '../../accounting/ledger/finalizer';
import { emptyReportSummary } from '../../accounting/report/report-fixtures';
import { periodRangeForPreset } from '../../accounting/report/report-periods';
import { buildSalesHistoryRows, type SalesHistoryRow } from '../../accounting/report/sales-history-rows';
import type { MovementFigures } from '../../accounting/report/stock-figures';
import { type RenderedView, renderInTest } from '../../ui/render-in-test';
import { createLoadProgressStore } from './loading/load-progress';
import { newestSales } from './loading/load-sales-history';
import type { StockSnapshot } from './loading/load-stock-snapshot';
import type { OwnerReport } from './loading/use-owner-report';
import { monthRangeOfDayKey } from './period/quick-periods';
import { ReportsWorkspace, type ReportsWorkspaceProps } from './ReportsWorkspace';

const today = '2025-03-05';
const activeRange = periodRangeForPreset('today', today);
const { startDayKey: start, endDayKey: end } = monthRangeOfDayKey(today);
const noStock: StockSnapshot = {
  currentTotalOutstandingDebt: 500,
  outstandingDebtByStore: null,
  currentInventoryValueTotal: 0,
  lowStockVariants: [],
  outOfStockVariants: [],
};
const noMovements: MovementFigures = {
  movementRecordCount: 0,
  movementSummaryRows: [],
  recentMovementRows: [],
};
const stores = ['Бозор', 'Чорсу'].map((name) => ({ id: name, name, color: null }));

let view: RenderedView | undefined;
afterEach(() => view?.unmount());

type ReportsProps = Partial<ReportsWorkspaceProps> & { figures?: Partial<OwnerReport> };

function openReports(props: ReportsProps = {}) {
  view = renderInTest(reports(props));
}

function reports({ figures, ...props }: ReportsProps) {
  return (
    <ReportsWorkspace
      report={{ ...emptyReportSummary(activeRange), storeComparisonRows: [], ...figures }}
      hasFailed={false}
      retry={vi.fn()}
      loadProgress={createLoadProgressStore()}
      comparison={null}
      isComparisonPending={false}
      stock={noStock}
      movements={noMovements}
      sales={{ getRows: () => [], countByFilter: null, wanted: newestSales, onWantedChange: vi.fn() }}
      activeRange={activeRange}
      todayDayKey={today}
      rememberedDays={{ day: today, start, end }}
      storeScope={{ mode: 'current', storeIds: [] }}
      stores={stores}
      currentStoreId="Бозор"
      headerAction={null}
      onQuickPeriodChange={vi.fn()}
      onApplyPeriod={vi.fn()}
      onApplyStoreScope={vi.fn()}
      onRequestVoidSale={vi.fn()}
      onRequestDeleteExpense={undefined}
      {...props}
    />
  );
}

const emptyNotice = () => page.getByText('За выбранный период операций нет').query();

test.each<{ name: string; isEmpty: boolean; props: Parameters<typeof openReports>[0] }>([
  { name: 'nothing at all', isEmpty: true, props: {} },
  { name: 'only a debt entry', isEmpty: false, props: { figures: { outstandingCreatedTotal: 500_000 } } },
  { name: 'only an advance handed back', isEmpty: false, props: { figures: { collectedTotal: -100 } } },
  {
    name: 'only movements of goods',
    isEmpty: false,
    props: { movements: { ...noMovements, movementRecordCount: 1 } },
  },
  { name: 'movements that nobody has counted yet', isEmpty: false, props: { movements: null } },
])('a period with $name', ({ isEmpty, props }) => {
  openReports(props);
  expect(emptyNotice() !== null).toBe(isEmpty);
});

test('as long as something is being counted no tab says that there is nothing', async () => {
  openReports({ stock: null, figures: { topSoldVariants: null } });
  await page.getByText('Детали', { exact: true }).click();
  await page.getByRole('tab', { name: 'Дефицит: —' }).click();
  await expect.element(page.getByRole('navigation')).toHaveTextContent('Считаем по складу…');
  await expect.element(page.getByRole('tabpanel')).toHaveTextContent('Считаем остатки');
  await page.getByRole('tab', { name: 'Товары, шт.: —' }).click();
  await expect.element(page.getByRole('tabpanel')).toHaveTextContent('Считаем проданные товары');
});

function LongReport({ getRows }: { getRows: () => SalesHistoryRow[] }) {
  const [wanted, onWantedChange] = useState(newestSales);
  const sales = { getRows, countByFilter: null, wanted, onWantedChange };
  return reports({ figures: { salesRowCount: getRows().length }, sales });
}

test('in a long list of sales a search outlives the next sale', async () => {
  const rows = buildSalesHistoryRows({
    range: activeRange,
    sales: Array.from({ length: 301 }, (_, index) => sale(index, 100, index, { dayKey: today })),
    saleLines: [],
    payments: [],
    customers: [],
    staffNames: buildStaffNameDirectory([]),
    locale: 'ru',
  });
  view = renderInTest(<LongReport getRows={() => rows} />);
  await page.getByText('Детали', { exact: true }).click();
  const search = page.getByLabelText('Поиск по клиенту');
  await search.fill('Азиз');
  view.rerender(<LongReport getRows={() => [...rows]} />);
  await expect.element(search).toHaveValue('Азиз');
});

test('a search that has found more than is read says so', async () => {
  const rows = (count: number) =>
    buildSalesHistoryRows({
      range: activeRange,
      sales: Array.from({ length: count }, (_, index) => sale(index, 100, index, { dayKey: today })),
      saleLines: [],
      payments: [],
      customers: [],
      staffNames: buildStaffNameDirectory([]),
      locale: 'ru',
    });
  const found = (count: number) =>
    reports({
      figures: { salesRowCount: 400 },
      sales: {
        getRows: () => rows(count),
        countByFilter: { all: 400, debt: 0, returns: 0, voided: 0 },
        wanted: { ...newestSales, query: 'Азиз' },
        onWantedChange: vi.fn(),
      },
    });
  view = renderInTest(found(100));
  await page.getByText('Детали', { exact: true }).click();
  await expect.element(page.getByText('Показано 100+ из 400')).toBeInTheDocument();
  view.rerender(found(99));
  await expect.element(page.getByText('Показано 99 из 400')).toBeInTheDocument();
});

test.each<{ mode: 'current' | 'all' | 'compare'; storeCount: number; caption: string }>([
  { mode: 'current', storeCount: 2, caption: 'Бозор' },
  { mode: 'compare', storeCount: 2, caption: 'Сравнение: 2 точки' },
  { mode: 'all', storeCount: 2, caption: 'Все открытые долги клиентов на текущий момент.' },
  { mode: 'current', storeCount: 1, caption: 'Все открытые долги клиентов на текущий момент.' },
])('in the scope "$mode" of $storeCount stores the debts are those of: $caption', (scope) => {
  const { mode, storeCount, caption } = scope;
  openReports({ storeScope: { mode, storeIds: [] }, stores: stores.slice(0, storeCount) });
  const label = page.getByText('Долг клиентов', { exact: true }).element();
  expect(label.nextElementSibling?.textContent).toBe(caption);
});
