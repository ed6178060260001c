import { expect, test } from 'vitest';
import { randomSource } from '../../../tests/random';
import { allocation, payment, sale } from '../../accounting/accounting-fixtures';
import type { AccountingRows } from '../../accounting/ledger/customer-ledger';
import { testId } from '../../store/test-device';
import { followLedgers, ledgersByCustomer } from './ledgers-by-customer';

const { upTo } = randomSource(5);
const customerIds = [1, 2, 3, 4, 5].map((number) => testId(900 + number));
const someCustomer = () => customerIds[upTo(6)] ?? null;

/** Another one with the same id takes the place of the last. */
const steps: ((rows: AccountingRows) => Partial<AccountingRows>)[] = [
  ({ sales }) => ({ sales: [...sales, sale(upTo(60), 100, 1, { customerId: someCustomer() })] }),
  ({ payments }) => {
    const saleId = upTo(2) === 0 ? testId(upTo(60)) : null;
    const fields = { customerId: someCustomer(), saleId };
    return { payments: [...payments, payment(100 + upTo(60), 'settlement', 50, 1, fields)] };
  },
  ({ paymentAllocations }) => ({
    paymentAllocations: [...paymentAllocations, allocation(100 + upTo(60), upTo(60), 1 + upTo(50), 1)],
  }),
  ({ sales }) => ({ sales: sales.filter((_sale, index) => index !== upTo(40)) }),
  ({ payments }) => ({ payments: payments.filter((_payment, index) => index !== upTo(40)) }),
  ({ paymentAllocations }) => ({
    paymentAllocations: paymentAllocations.filter((_allocation, index) => index !== upTo(40)),
  }),
];

test('ledgers that follow the records are those of all records, whoever a record belonged to before', () => {
  const follow = followLedgers();
  let rows: AccountingRows = { sales: [], payments: [], paymentAllocations: [] };
  for (let step = 0; step < 1_500; step += 1) {
    rows = { ...rows, ...steps[upTo(steps.length)]?.(rows) };
    rows = {
      sales: onePerId(rows.sales),
      payments: onePerId(rows.payments),
      paymentAllocations: onePerId(rows.paymentAllocations),
    };
    const [followed, whole] = [follow(rows), ledgersByCustomer(rows)];
    for (const id of customerIds) expect(followed(id), `step ${step}`).toEqual(whole(id));
  }
});

const onePerId = <Row extends { id: string }>(rows: readonly Row[]): Row[] =>
  [...new Map(rows.map((row) => [row.id, row])).values()].sort((left, right) =>
    left.id < right.id ? -1 : 1,
  );
