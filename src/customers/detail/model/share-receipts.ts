import type { DayKey } from '../../../domain/format/days';

// What the texts that go to the customer are written from.

export interface SaleShareReceipt {
  saleId: string;
  dayKey: DayKey;
  finalizedAt: number;
  storeName: string | null;
  lines: { id: string; itemLabel: string; quantity: number; unitPrice: number; lineTotal: number }[];
  subtotal: number;
  total: number;
  paidAmount: number;
  outstandingAmount: number;
}

export interface PaymentShareReceipt {
  paymentId: string;
  dayKey: DayKey;
  createdAt: number;
  storeName: string | null;
  amount: number;
  methodLabel: string;
  /** Null while the payment waits for the server, which may spread it otherwise. */
  allocations: { id: string; label: string | null; amount: number; remainingAfter: number | null }[] | null;
  creditAmount: number;
}
