import type { Transaction } from 'dexie';
import {
  type DiscountLine,
  restoreHistoricalDraftSubtotal,
  restoreHistoricalSaleSubtotal,
} from '../../domain/records/legacy/historical-discounts';
import {
  buildLegacyPaymentAllocation,
  mapSaleIdToCustomerId,
  type OldPayment,
  upgradePaymentCustomer,
  upgradePaymentKind,
} from '../../domain/records/legacy/payment-rows';
import {
  cleanDraftLineColorNote,
  cleanSaleLineColorNote,
  type OldDraftLine,
  type OldSale,
  type OldSaleLine,
  upgradeSaleVoidFields,
} from '../../domain/records/legacy/sale-rows';
import type { PaymentAllocation } from '../../domain/records/payments';
import { type SaleDraft, saleDraftSchema } from '../../domain/records/sale-drafts';
import type { Sale } from '../../domain/records/sales';

export async function allocatePayments(transaction: Transaction): Promise<void> {
  const customerOfSale = mapSaleIdToCustomerId(await transaction.table<Sale, string>('sales').toArray());
  const table = transaction.table<OldPayment, string>('payments');
  const payments = (await table.toArray()).map((payment) =>
    upgradePaymentCustomer(payment, customerOfSale.get(payment.saleId ?? '') ?? null),
  );
  await table.bulkPut(payments);
  await transaction
    .table<PaymentAllocation, string>('paymentAllocations')
    .bulkPut(payments.flatMap((payment) => buildLegacyPaymentAllocation(payment) ?? []));
}

export async function addVoidFieldsAndPaymentKinds(transaction: Transaction): Promise<void> {
  const sales = transaction.table<OldSale, string>('sales');
  await sales.bulkPut((await sales.toArray()).map(upgradeSaleVoidFields));
  const payments = transaction.table<OldPayment, string>('payments');
  await payments.bulkPut((await payments.toArray()).map(upgradePaymentKind));
}

export async function dropNicknamesAndAddSaleOrigins(transaction: Transaction): Promise<void> {
  await transaction
    .table<{ nickname?: unknown }, string>('customers')
    .toCollection()
    .modify((customer) => {
      delete customer.nickname;
    });
  await transaction
    .table<{ originType?: string | null }, string>('sales')
    .toCollection()
    .modify((sale) => {
      sale.originType ??= 'sale';
    });
}

export async function restoreHistoricalSubtotals(transaction: Transaction): Promise<void> {
  const lines = await transaction.table<DiscountLine & { saleId: string }, string>('saleLines').toArray();
  const linesBySale = new Map<string, DiscountLine[]>();
  for (const line of lines) {
    const saleLines = linesBySale.get(line.saleId) ?? [];
    saleLines.push(line);
    linesBySale.set(line.saleId, saleLines);
  }
  const sales = transaction.table<Sale, string>('sales');
  await sales.bulkPut(
    (await sales.toArray()).map((sale) =>
      restoreHistoricalSaleSubtotal(sale, linesBySale.get(sale.id) ?? []),
    ),
  );
  const drafts = transaction.table<SaleDraft, string>('saleDrafts');
  await drafts.bulkPut((await drafts.toArray()).map(restoreHistoricalDraftSubtotal));
}

export async function cleanColorNotes(transaction: Transaction): Promise<void> {
  const drafts = transaction.table<{ id: string; lines: OldDraftLine[] }, string>('saleDrafts');
  await drafts.bulkPut(
    (await drafts.toArray()).map((draft) =>
      saleDraftSchema.parse({ ...draft, lines: draft.lines.map(cleanDraftLineColorNote) }),
    ),
  );
  const saleLines = transaction.table<OldSaleLine, string>('saleLines');
  await saleLines.bulkPut((await saleLines.toArray()).map(cleanSaleLineColorNote));
}
