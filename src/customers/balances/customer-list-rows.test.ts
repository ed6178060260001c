import { expect, test } from 'vitest';
import { allocation, debtProjection, payment, sale } from '../../accounting/accounting-fixtures';
import type { AccountingRows } from '../../accounting/ledger/customer-ledger';
import type { OpenSale } from '../../accounting/report/open-sales';
import { sampleFinalizedDraft } from '../../domain/commands/sample-records';
import type { Customer } from '../../domain/records/customers';
import { testId } from '../../store/test-device';
import { buildCustomerRecord } from '../editing/create-customer';
import { figuresOfCustomers } from './customer-figures';
import {
  buildCustomerListRows,
  type CustomerListSource,
  type CustomerSortKey,
  otherStoreDebtTest,
  sortCustomerRows,
} from './customer-list-rows';

function customer(number: number, name: string, fields: Partial<Customer> = {}): Customer {
  const { shopName = null, phone = null } = fields;
  const record = buildCustomerRecord({
    input: { name, shopName, phone },
    customerId: testId(number),
    now: 5,
  });
  return { ...record, ...fields };
}

type Fields = Partial<CustomerListSource & AccountingRows>;

function sourceOf({
  sales = [],
  payments = [],
  paymentAllocations = [],
  ...fields
}: Fields): CustomerListSource {
  const customers = fields.customers ?? [];
  const customerIds = customers.map(({ id }) => id);
  return {
    customers,
    customerDebtProjections: [],
    figures: figuresOfCustomers(customerIds, { sales, payments, paymentAllocations }, false),
    drafts: [],
    pendingCustomerIds: [],
    ...fields,
  };
}

const [ali, vali] = [customer(31, 'Али'), customer(32, 'Вали')];
const ofAli = { customerId: ali.id };
const rowsOf = (fields: Fields) => buildCustomerListRows(sourceOf(fields)).map(({ row }) => row);

test('a row says what the customer owes and when he last came', () => {
  const rows = rowsOf({
    customers: [vali, ali],
    sales: [
      sale(1, 100, 10, ofAli),
      sale(2, 40, 20, { ...ofAli, status: 'voided', voidedBySaleId: testId(3) }),
      sale(3, 40, 90, { ...ofAli, status: 'void-reversal', voidsSaleId: testId(2) }),
    ],
    payments: [payment(11, 'settlement', 30, 50, ofAli)],
    paymentAllocations: [allocation(11, 1, 30, 50)],
    drafts: [sampleFinalizedDraft({ ...ofAli, status: 'draft', updatedAt: 45 })],
    pendingCustomerIds: [vali.id],
  });
  expect(rows).toMatchObject([
    {
      name: 'Али',
      outstandingBalance: 70,
      finalizedSalesCount: 2,
      openFinalizedSalesCount: 1,
      linkedDraftsCount: 1,
      recentActivityAt: 50,
      lastDebtRepaymentAt: 50,
      isPendingSync: false,
    },
    {
      name: 'Вали',
      outstandingBalance: 0,
      recentActivityAt: 5,
      hasRecentActivity: false,
      isPendingSync: true,
    },
  ]);
});

test('a voided settlement is no activity and no repayment', () => {
  const [row] = rowsOf({
    customers: [ali],
    payments: [
      payment(11, 'settlement', 30, 50, ofAli),
      payment(12, 'void-reversal', 30, 60, { ...ofAli, note: `credit-reversal:${testId(11)}` }),
    ],
  });
  expect(row).toMatchObject({ hasRecentActivity: false, lastDebtRepaymentAt: null, outstandingBalance: 0 });
});

test("the server's balance wins, and what the store at work cannot explain is owed elsewhere", () => {
  const sales = [sale(1, 100, 10, ofAli), sale(2, 50, 10, { customerId: vali.id })];
  const source = sourceOf({
    customers: [ali, vali],
    sales,
    customerDebtProjections: [debtProjection(ali.id, { outstandingBalance: 300 })],
  });
  const rows = buildCustomerListRows(source).map(({ row }) => row);
  expect(rows.map(({ outstandingBalance }) => outstandingBalance)).toEqual([300, 50]);
  const paidElsewhere = { ...source, customerDebtProjections: [debtProjection(ali.id)] };
  expect(buildCustomerListRows(paidElsewhere)[0]?.row.openFinalizedSalesCount).toBe(0);
  const owed = (customerId: string, storeId: string, outstandingAmount: number) => ({
    ...{ id: testId(outstandingAmount), customerId, storeId, outstandingAmount },
    dayKey: '2026-12-24',
    isDebtEntry: false,
  });
  const atWork = { storeId: testId(91), source: 'owner-selected' } as const;
  const whoOwesElsewhere = (openSales: OpenSale[]) =>
    rows.filter(otherStoreDebtTest(openSales, atWork)).map(({ name }) => name);
  const here = [owed(ali.id, testId(91), 100), owed(vali.id, testId(91), 50)];
  expect(whoOwesElsewhere(here)).toEqual(['Али']);
  expect(whoOwesElsewhere([...here, owed(vali.id, testId(92), 10)])).toEqual(['Али', 'Вали']);
});

test('a hidden customer stands in the list as long as something is open', () => {
  const hidden = { ...ali, deletedAt: 7 };
  const debt = sale(1, 400, 10, ofAli);
  expect(rowsOf({ customers: [hidden], sales: [debt] })).toMatchObject([{ outstandingBalance: 400 }]);
  const paid = {
    payments: [payment(11, 'settlement', 400, 50, ofAli)],
    paymentAllocations: [allocation(11, 1, 400, 50)],
  };
  expect(rowsOf({ customers: [hidden], sales: [debt], ...paid })).toEqual([]);
});

const debtors = sourceOf({
  customers: [
    customer(41, 'Борис'),
    customer(42, 'Анна', { phone: '+998 (90) 123-45-67' }),
    customer(43, 'Вера', { shopName: 'Анор' }),
    customer(44, 'Диана'),
  ],
  sales: [
    sale(1, 100, 10, { customerId: testId(41) }),
    sale(2, 300, 30, { customerId: testId(42) }),
    sale(3, 300, 20, { customerId: testId(43) }),
  ],
  payments: [
    payment(11, 'settlement', 1, 60, { customerId: testId(41) }),
    payment(12, 'settlement', 1, 50, { customerId: testId(42) }),
    payment(13, 'settlement', 9, 70, { customerId: testId(44) }),
  ],
});

test.each<{ query?: string; sortBy: CustomerSortKey; names: string }>([
  { sortBy: 'name', names: 'Анна Борис Вера Диана' },
  { sortBy: 'highest-outstanding', names: 'Вера Анна Борис Диана' },
  { sortBy: 'recent-activity', names: 'Диана Борис Анна Вера' },
  { sortBy: 'stale-debt-repayment', names: 'Вера Анна Борис Диана' },
  // The beginning of the name first, then of a later word, then anything else, whatever the order.
  { query: 'ан', sortBy: 'recent-activity', names: 'Анна Вера Диана' },
  { query: '90 123', sortBy: 'name', names: 'Анна' },
])('"$query" by $sortBy: $names', ({ query = '', sortBy, names }) => {
  const rows = sortCustomerRows(buildCustomerListRows(debtors), query, sortBy);
  expect(rows.map(({ name }) => name).join(' ')).toBe(names);
});
