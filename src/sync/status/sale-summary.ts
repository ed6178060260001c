import { z } from 'zod';
import type { SyncCommand } from '../../domain/commands/wire';
import {
  moneySchema,
  nonBlankTextSchema,
  safeIntegerSchema,
  timestampSchema,
} from '../../domain/records/fields';
import { paymentMethodSchema } from '../../domain/records/payments';
import { saleTypeSchema } from '../../domain/records/sales';

// The queue may hold what another version of the app has stored. What does not fit reads as missing, so that
// a refused sale can always be shown and got rid of.

const readableText = nonBlankTextSchema.nullable().catch(null);
const readableAmount = moneySchema.nullable().catch(null);

const saleSummarySchema = z.object({
  saleType: saleTypeSchema.nullable().catch(null),
  customerId: readableText,
  finalizedAt: timestampSchema.nullable().catch(null),
  total: readableAmount,
  paidTotal: readableAmount,
  debtRemaining: readableAmount,
});
const paymentSummarySchema = z.object({ method: paymentMethodSchema.nullable().catch(null) });
const lineSummarySchema = z.object({
  itemLabel: nonBlankTextSchema,
  colorNote: readableText,
  quantity: safeIntegerSchema.min(1),
  lineTotal: readableAmount,
});
const saleRecordsSchema = z.object({
  sale: saleSummarySchema.catch(() => saleSummarySchema.parse({})),
  payment: paymentSummarySchema.catch({ method: null }),
  saleLines: z.array(lineSummarySchema.nullable().catch(null)).catch([]),
});

export type SaleLineSummary = z.infer<typeof lineSummarySchema>;

export interface SalePayloadSummary extends Omit<z.infer<typeof saleSummarySchema>, 'finalizedAt'> {
  soldAt: number | null;
  paymentMethod: z.infer<typeof paymentMethodSchema> | null;
  lines: SaleLineSummary[];
  /** With those that cannot be read. */
  lineCount: number;
}

/** Null for commands that carry no new sale. */
export function readSalePayloadSummary(command: SyncCommand): SalePayloadSummary | null {
  const records = saleRecordsSchema.safeParse(newSaleRecordsOf(command));
  if (!records.success) return null;
  const { sale, payment, saleLines } = records.data;
  const { finalizedAt, ...read } = sale;
  return {
    ...read,
    soldAt: finalizedAt,
    paymentMethod: payment.method,
    lines: saleLines.filter((line) => line !== null),
    lineCount: saleLines.length,
  };
}

function newSaleRecordsOf({ type, payload }: SyncCommand): unknown {
  if (type === 'sale.finalize') return payload;
  return type === 'sale.replace' ? payload.replacementRecords : null;
}

export function isSaleNotReturn(command: SyncCommand): boolean {
  return command.type === 'sale.finalize' && readSalePayloadSummary(command)?.saleType !== 'return';
}
