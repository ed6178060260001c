import { paymentLinkPrefixes } from '../../domain/records/payment-links';
import { oneOf, upTo } from '../../store/figures/kept-counts-in-test';
import { testId } from '../../store/test-device';
import { allocation, payment, sale } from '../accounting-fixtures';

const someCustomer = () => oneOf([901, 902, 903, 904, 905].map(testId));

/** Of few customers, sales and payments, so that they often belong together. */
export const someLedgerRow = {
  sales: () => sale(upTo(60), 100, upTo(90), { customerId: oneOf([someCustomer(), someCustomer(), null]) }),
  payments: () => {
    const saleId = oneOf([null, testId(upTo(60))]);
    const fields = { saleId, customerId: saleId && upTo(2) === 0 ? null : someCustomer() };
    if (fields.customerId && upTo(4) === 0) {
      const note = `${oneOf(Object.values(paymentLinkPrefixes))}${testId(100 + upTo(60))}`;
      return payment(100 + upTo(60), 'void-reversal', 50, 90 + upTo(9), { ...fields, note });
    }
    return payment(100 + upTo(60), fields.customerId ? 'settlement' : 'sale-time', 50, upTo(90), fields);
  },
  paymentAllocations: () => allocation(100 + upTo(60), upTo(60), 1 + upTo(50), upTo(90)),
};
