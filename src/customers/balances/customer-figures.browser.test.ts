import { expect, test } from 'vitest';
import { someLedgerRow } from '../../accounting/ledger/random-ledger-in-test';
import { compareWithPlainCount } from '../../store/kept-counts-in-test';
import { tablesInTest } from '../../store/tables-in-test';
import { customerFigures } from './customer-figures';

test('who changes what is counted of a customer gives the figures the next version', async () => {
  const rowsOf = ([table, makeRow]: [string, () => { id: string }]) => {
    const rows = Array.from({ length: 150 }, makeRow);
    return [table, [...new Map(rows.map((row) => [row.id, row])).values()]];
  };
  const count = customerFigures(false);
  const figures = await count.countAll(
    tablesInTest(Object.fromEntries(Object.entries(someLedgerRow).map(rowsOf))),
  );
  const of = ({ id, ...numbers }: (typeof figures)[number]) => Object.values(numbers).join(' ');
  // Phones keep the figures of version 1: they are only counted anew when its number is another one.
  expect([count.version, ...figures.map(of)]).toEqual([
    '1',
    '554 28 8 9 75 77',
    '100 58 1 2 76 88',
    '248 14 4 4 75 75',
    '745 161 9 9 89 89',
    '417 45 6 8 76 82',
  ]);
});

test('the figures kept of a customer are those of all records, whoever a record belonged to before', () =>
  compareWithPlainCount(customerFigures(false), someLedgerRow));
