import { expect, test } from 'vitest';
import { allocation, payment, sale } from '../../accounting/accounting-fixtures';
import { paymentEffectRows } from '../../accounting/ledger/customer-ledger';
import { allocationRemainingDebts } from './remaining-debts';

test('after each payment it is known what was left of the sale, also when one is taken back', () => {
  const rows = paymentEffectRows({
    payments: [
      payment(11, 'settlement', 60, 10),
      payment(12, 'settlement', 40, 20),
      payment(13, 'void-reversal', 40, 30),
    ],
    paymentAllocations: [allocation(11, 1, 60, 10), allocation(12, 1, 40, 20), allocation(13, 1, 40, 30)],
  });
  expect([...allocationRemainingDebts([sale(1, 100, 5)], rows).values()]).toEqual([40, 0, 40]);
  expect([...allocationRemainingDebts([sale(1, 100, 5, { status: 'voided' })], rows).values()]).toEqual([
    0, 0, 0,
  ]);
});
