import { expect, test } from 'vitest';
import { someLedgerRow } from '../../accounting/ledger/random-ledger-in-test';
import { compareWithPlainCount, printOfRule } from '../../store/figures/kept-counts-in-test';
import { customerFigures } from './customer-figures';

test('who changes what is counted of a customer gives the figures the next version', async () => {
  expect(await printOfRule(customerFigures(false), someLedgerRow)).toBe('version 1: a0837f74');
});

test('the figures kept of a customer are those of all records, whoever a record belonged to before', () =>
  compareWithPlainCount(customerFigures(false), someLedgerRow));
