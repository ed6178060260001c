import { expect, it } from 'vitest';
import { sampleId, samplePayment, samplePaymentAllocation } from '../commands/sample-records';
import { extractSchemaIssues } from '../text/schema-issues';
import { type Payment, paymentAllocationSchema, paymentSchema } from './payments';

const saleId = sampleId(6);
const customerId = sampleId(2);
const recorder = {
  recordedByUserId: sampleId(40),
  recordedByMembershipId: sampleId(41),
  recordedByUsername: 'Aziz',
  recordedByRole: 'seller',
} as const;

it.each<[Partial<Payment>, ...string[]]>([
  [{ amount: 0 }],
  [recorder],
  [{ saleId, customerId }],
  [{ kind: 'sale-time', saleId, customerId: null }],
  [{ kind: 'credit-payout' }],
  [{ ...recorder, recordedByMembershipId: null }, 'payment.incompleteRecorder'],
  [{ kind: 'void-reversal', customerId: null }, 'payment.missingSubject'],
  [{ kind: 'sale-time' }, 'payment.saleTimeMissingSale'],
  [{ kind: 'return-cash' }, 'payment.returnCashMissingSale'],
  [{ kind: 'return-debt-offset', saleId, customerId: null }, 'payment.returnDebtOffsetMissingCustomer'],
  [{ kind: 'settlement', saleId, customerId: null }, 'payment.settlementMissingCustomer'],
  [{ kind: 'credit-payout', saleId }, 'payment.creditPayoutCustomerOnly'],
  [{ kind: 'credit-payout', customerId: null }, 'payment.missingSubject', 'payment.creditPayoutCustomerOnly'],
])('payment with %j', (changes, ...codes) => {
  const { success, error } = paymentSchema.safeParse(samplePayment(changes));
  expect(extractSchemaIssues(error).map(({ code }) => code)).toEqual(codes);
  expect(success).toBe(codes.length === 0);
});

it('allocates no empty amounts', () => {
  expect(paymentAllocationSchema.safeParse(samplePaymentAllocation({ amount: 0 })).success).toBe(false);
});
