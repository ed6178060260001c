import { addSafeIntegers, subtractSafeIntegers, sumSafeIntegers } from '../../domain/format/integers';
import type { Payment, PaymentAllocation } from '../../domain/records/payments';
import { type CustomerDebtProjection, customerDebtProjectionSchema } from '../../domain/records/projections';
import type { Sale } from '../../domain/records/sales';

/**
 * Until the server's own balance of a customer arrives, the device shows the one that follows from its change.
 * Every rule ends by setting credit off against debt, so that nobody is shown both.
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

/** For a customer to whom the server has not given a balance yet. */
export function emptyDebtProjection(
  fields: Pick<CustomerDebtProjection, 'id' | 'businessId' | 'customerId' | 'updatedAt'>,
): CustomerDebtProjection {
  return customerDebtProjectionSchema.parse({ ...fields, outstandingBalance: 0, creditBalance: 0 });
}

interface SaleEffect {
  sale: Sale;
  payment: Payment | null;
  paymentAllocations: readonly PaymentAllocation[];
  /** Credit that the server will spend on this sale, because this device does not see it all. */
  deferredCustomerCredit?: number;
}

export function projectDebtAfterSale({
  projection,
  ...effect
}: SaleEffect & { projection: CustomerDebtProjection }): CustomerDebtProjection {
  const { sale, payment } = effect;
  if (sale.saleType === 'return' && payment?.kind !== 'return-debt-offset') {
    throw new Error('Cash returns do not change the customer debt projection.');
  }
  if (sale.customerId !== projection.customerId) {
    throw new Error('Sale customer does not match the customer debt projection.');
  }
  const balance =
    sale.saleType === 'return'
      ? balanceAfterReturn(projection, effect)
      : balanceAfterSale(projection, effect);
  return settle({ ...projection, ...balance, updatedAt: Math.max(projection.updatedAt, sale.updatedAt) });
}

function balanceAfterReturn(projection: Balance, effect: SaleEffect): Balance {
  const applied = appliedTotal(effect);
  const debtLabel = 'Optimistic customer outstanding balance after debt-offset return';
  const creditLabel = 'Optimistic customer credit balance after debt-offset return';
  const keptAsCredit = subtractSafeIntegers(
    effect.payment?.amount ?? 0,
    applied,
    'Optimistic return amount kept as customer credit',
  );
  // A balance that the server put below zero is the customer's money: it stays.
  const floor = Math.min(0, projection.outstandingBalance);
  return {
    outstandingBalance: Math.max(
      floor,
      subtractSafeIntegers(projection.outstandingBalance, applied, debtLabel),
    ),
    creditBalance: addSafeIntegers(projection.creditBalance, Math.max(0, keptAsCredit), creditLabel),
  };
}

function balanceAfterSale(projection: Balance, effect: SaleEffect): Balance {
  const debtLabel = 'Optimistic customer outstanding balance after sale';
  const creditDelta = subtractSafeIntegers(
    effect.payment?.amount ?? 0,
    appliedTotal(effect),
    'Optimistic sale customer credit delta',
  );
  return {
    outstandingBalance: addSafeIntegers(projection.outstandingBalance, effect.sale.debtRemaining, debtLabel),
    creditBalance: addSafeIntegers(
      projection.creditBalance,
      creditDelta,
      'Optimistic customer credit balance after sale',
    ),
  };
}

function appliedTotal({ paymentAllocations, deferredCustomerCredit = 0 }: SaleEffect): number {
  const amounts = paymentAllocations.map(({ amount }) => amount);
  return sumSafeIntegers([...amounts, deferredCustomerCredit], 'Optimistic sale allocation total');
}

interface VoidEffect {
  currentOutstandingAmount?: number;
  creditReleasePayments?: readonly Payment[];
}

export function projectDebtAfterVoid({
  projection,
  originalSale,
  reversalPaymentAllocations,
  customerCreditCancelAmount = 0,
  debtEntry,
  ...sale
}: VoidEffect & {
  projection: CustomerDebtProjection;
  /** The sale as the void leaves it. */
  originalSale: Sale;
  reversalPaymentAllocations: readonly PaymentAllocation[];
  customerCreditCancelAmount?: number;
  debtEntry?: VoidEffect;
}): CustomerDebtProjection {
  if (originalSale.customerId !== projection.customerId) {
    throw new Error('Voided sale customer does not match the customer debt projection.');
  }
  const released = debtEntry?.creditReleasePayments ?? sale.creditReleasePayments ?? [];
  const outstanding =
    debtEntry?.currentOutstandingAmount ?? sale.currentOutstandingAmount ?? originalSale.debtRemaining;
  const debtDelta =
    originalSale.saleType === 'return'
      ? sumSafeIntegers(
          reversalPaymentAllocations.map(({ amount }) => amount),
          'Optimistic voided return allocation total',
        )
      : subtractSafeIntegers(0, outstanding, 'Optimistic voided sale outstanding delta');
  const creditDelta = subtractSafeIntegers(
    sumSafeIntegers(
      released.map(({ amount }) => amount),
      'Optimistic released customer credit',
    ),
    customerCreditCancelAmount,
    'Optimistic customer credit after a void',
  );
  return settle({
    ...projection,
    outstandingBalance: addSafeIntegers(
      projection.outstandingBalance,
      debtDelta,
      'Optimistic customer outstanding balance after sale void',
    ),
    creditBalance: addSafeIntegers(
      projection.creditBalance,
      creditDelta,
      'Optimistic customer credit balance after sale void',
    ),
    updatedAt: Math.max(projection.updatedAt, originalSale.updatedAt),
  });
}

/** A correction may move the sale to another customer: then both balances change. */
export function projectDebtAfterReplacement({
  sourceProjection,
  replacementProjection,
  sourceSale,
  sourceOutstandingAmount,
  sourceCreditReleaseAmount = 0,
  replacementSale,
  replacementPayment,
  replacementPaymentAllocations,
  replacementDeferredCustomerCredit = 0,
}: {
  sourceProjection: CustomerDebtProjection | null;
  replacementProjection: CustomerDebtProjection | null;
  sourceSale: Sale;
  sourceOutstandingAmount?: number;
  sourceCreditReleaseAmount?: number;
  replacementSale: Sale;
  replacementPayment: Payment | null;
  replacementPaymentAllocations: readonly PaymentAllocation[];
  replacementDeferredCustomerCredit?: number;
}): CustomerDebtProjection[] {
  const projections = new Map<string, CustomerDebtProjection>();
  for (const projection of [sourceProjection, replacementProjection]) {
    if (projection) projections.set(projection.customerId, projection);
  }

  if (sourceSale.customerId !== null) {
    const projection = projections.get(sourceSale.customerId);
    if (!projection) throw new Error('Source sale customer debt projection is missing.');
    // Not settled yet: the replacement's debt may still fill a balance that goes below zero here.
    const reversed = customerDebtProjectionSchema.parse({
      ...projection,
      outstandingBalance: subtractSafeIntegers(
        projection.outstandingBalance,
        sourceOutstandingAmount ?? sourceSale.debtRemaining,
        'Optimistic customer outstanding balance after sale reversal',
      ),
      creditBalance: addSafeIntegers(
        projection.creditBalance,
        sourceCreditReleaseAmount,
        'Optimistic customer credit after sale reversal',
      ),
      updatedAt: Math.max(projection.updatedAt, sourceSale.updatedAt),
    });
    projections.set(sourceSale.customerId, reversed);
  }

  if (replacementSale.customerId !== null) {
    const projection = projections.get(replacementSale.customerId);
    if (!projection) throw new Error('Replacement sale customer debt projection is missing.');
    const replaced = projectDebtAfterSale({
      projection,
      sale: replacementSale,
      payment: replacementPayment,
      paymentAllocations: replacementPaymentAllocations,
      deferredCustomerCredit: replacementDeferredCustomerCredit,
    });
    projections.set(replacementSale.customerId, replaced);
  }
  return [...projections.values()].map(settle);
}

/**
 * The balance may be older than the rows that the change was made from. Credit that it does not hold then counts
 * as debt, which is no reason to refuse the change.
 */
function settle(projection: CustomerDebtProjection): CustomerDebtProjection {
  const missingCredit = Math.max(0, -projection.creditBalance);
  const balance = {
    creditBalance: addSafeIntegers(projection.creditBalance, missingCredit, 'Customer credit'),
    outstandingBalance: addSafeIntegers(projection.outstandingBalance, missingCredit, 'Customer debt'),
  };
  return customerDebtProjectionSchema.parse(offsetCreditAgainstDebt({ ...projection, ...balance }));
}
