import { addSafeIntegers, subtractSafeIntegers } from '../../domain/format/integers';
import type { Payment, PaymentAllocation } from '../../domain/records/payments';
import { type CustomerDebtProjection, customerDebtProjectionSchema } from '../../domain/records/projections';
import type { Sale } from '../../domain/records/sales';
import { sumAmounts } from './customer-ledger';

/**
 * Until the server's own balance of a customer arrives, the device shows the one that follows from its change: each
 * rule here says by how much a change moves debt and credit, and `changeBalance` does the rest.
 */

type Balance = Pick<CustomerDebtProjection, 'creditBalance' | 'outstandingBalance'>;

export function creditOffsetAmount({ creditBalance, outstandingBalance }: Balance): number {
  return Math.min(Math.max(creditBalance, 0), Math.max(outstandingBalance, 0));
}

export function offsetCreditAgainstDebt(projection: CustomerDebtProjection): CustomerDebtProjection {
  const amount = creditOffsetAmount(projection);
  if (amount === 0) return projection;
  return {
    ...projection,
    creditBalance: subtractSafeIntegers(projection.creditBalance, amount, 'Customer credit after offset'),
    outstandingBalance: subtractSafeIntegers(
      projection.outstandingBalance,
      amount,
      'Customer debt after offset',
    ),
  };
}

/** By how much a change raises, or below 0 lowers, what a customer owes and holds. */
interface BalanceChange {
  debt?: number;
  credit?: number;
  /** The time of the records that the change writes. */
  at: number;
}

/**
 * Nobody is shown debt and credit at once. The balance may be older than the rows that the change was made from:
 * credit that it does not hold then counts as debt, which is no reason to refuse the change.
 */
export function changeBalance(
  projection: CustomerDebtProjection,
  { debt = 0, credit = 0, at }: BalanceChange,
): CustomerDebtProjection {
  const creditAfter = addSafeIntegers(projection.creditBalance, credit, 'Customer credit after a change');
  const debtAfter = addSafeIntegers(projection.outstandingBalance, debt, 'Customer debt after a change');
  const missingCredit = Math.max(0, -creditAfter);
  return customerDebtProjectionSchema.parse(
    offsetCreditAgainstDebt({
      ...projection,
      creditBalance: Math.max(0, creditAfter),
      outstandingBalance: addSafeIntegers(debtAfter, missingCredit, 'Customer debt for missing credit'),
      updatedAt: Math.max(projection.updatedAt, at),
    }),
  );
}

/** For a customer to whom the server has not given a balance yet. */
export function emptyDebtProjection(
  fields: Pick<CustomerDebtProjection, 'id' | 'businessId' | 'customerId' | 'updatedAt'>,
): CustomerDebtProjection {
  return customerDebtProjectionSchema.parse({ ...fields, outstandingBalance: 0, creditBalance: 0 });
}

export function projectDebtAfterSale({
  projection,
  sale,
  payment,
  paymentAllocations,
  deferredCustomerCredit = 0,
}: {
  projection: CustomerDebtProjection;
  sale: Sale;
  payment: Payment | null;
  paymentAllocations: readonly PaymentAllocation[];
  /** Credit that the server will spend on this sale, because this device does not see it all. */
  deferredCustomerCredit?: number;
}): CustomerDebtProjection {
  if (sale.saleType === 'return' && payment?.kind !== 'return-debt-offset') {
    throw new Error('Cash returns do not change the customer debt projection.');
  }
  if (sale.customerId !== projection.customerId) {
    throw new Error('Sale customer does not match the customer debt projection.');
  }
  const applied = addSafeIntegers(sumAmounts(paymentAllocations), deferredCustomerCredit, 'Paid by a sale');
  const unspent = subtractSafeIntegers(payment?.amount ?? 0, applied, 'Left over from a sale');
  const at = sale.updatedAt;
  if (sale.saleType !== 'return') {
    return changeBalance(projection, { debt: sale.debtRemaining, credit: unspent, at });
  }
  // A balance that the server put below zero is the customer's money: it stays.
  const paidDebt = Math.min(applied, Math.max(0, projection.outstandingBalance));
  // The balance may know of money that has paid this debt already: then the return is his as well.
  const paidBefore = subtractSafeIntegers(applied, paidDebt, 'Debt that was paid before a return');
  const credit = addSafeIntegers(Math.max(0, unspent), paidBefore, 'Customer credit from a return');
  return changeBalance(projection, { debt: -paidDebt, credit, at });
}

export function projectDebtAfterVoid({
  projection,
  originalSale,
  reversalPaymentAllocations,
  creditReleasePayments = [],
  currentOutstandingAmount = originalSale.debtRemaining,
  customerCreditCancelAmount = 0,
}: {
  projection: CustomerDebtProjection;
  /** The sale as the void leaves it. */
  originalSale: Sale;
  reversalPaymentAllocations: readonly PaymentAllocation[];
  creditReleasePayments?: readonly Payment[];
  currentOutstandingAmount?: number;
  customerCreditCancelAmount?: number;
}): CustomerDebtProjection {
  if (originalSale.customerId !== projection.customerId) {
    throw new Error('Voided sale customer does not match the customer debt projection.');
  }
  const isReturn = originalSale.saleType === 'return';
  return changeBalance(projection, {
    debt: isReturn ? sumAmounts(reversalPaymentAllocations) : -currentOutstandingAmount,
    credit: subtractSafeIntegers(
      sumAmounts(creditReleasePayments),
      customerCreditCancelAmount,
      'Credit released by a void',
    ),
    at: originalSale.updatedAt,
  });
}
