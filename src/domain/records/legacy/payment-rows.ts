import { generateUuid } from '../ids';
import { type Payment, type PaymentAllocation, paymentAllocationSchema, paymentSchema } from '../payments';
import type { Sale } from '../sales';
import type { OldRow } from './old-row';

export type OldPayment = OldRow<Payment, 'storeId' | 'saleId' | 'customerId' | 'kind'>;

export function mapSaleIdToCustomerId(
  sales: readonly Pick<Sale, 'id' | 'customerId'>[],
): Map<string, string | null> {
  return new Map(sales.map((sale) => [sale.id, sale.customerId]));
}

export function upgradePaymentCustomer(payment: OldPayment, saleCustomerId: string | null): Payment {
  return rebuildPayment(payment, payment.customerId ?? saleCustomerId, 'sale-time');
}

export function upgradePaymentKind(payment: OldPayment): Payment {
  return rebuildPayment(
    payment,
    payment.customerId ?? null,
    payment.kind ?? (payment.saleId ? 'sale-time' : 'settlement'),
  );
}

/**
 * The first versions took every payment for one made with a sale, and some belong to no sale. Those of a
 * customer settle his debt. Money that names neither sale nor customer is kept as it is: no rule of today
 * allows it, but it was taken.
 */
function rebuildPayment(payment: OldPayment, customerId: string | null, kind: Payment['kind']): Payment {
  const saleId = payment.saleId ?? null;
  const upgraded = { ...payment, storeId: payment.storeId ?? null, saleId, customerId, kind };
  if (saleId === null && customerId === null) return upgraded;
  if (saleId === null && kind === 'sale-time') upgraded.kind = 'settlement';
  return paymentSchema.parse(upgraded);
}

/** A payment of 0 covers nothing, so it gets no allocation. */
export function buildLegacyPaymentAllocation(payment: Payment): PaymentAllocation | null {
  if (payment.saleId === null || payment.amount === 0) return null;
  return paymentAllocationSchema.parse({
    id: generateUuid(),
    paymentId: payment.id,
    saleId: payment.saleId,
    amount: payment.amount,
    createdAt: payment.createdAt,
  });
}
