// What became of one purchase and what its supplier was paid, the newest first.
import { compareTexts } from '../../../domain/format/collation';
import type { DayKey } from '../../../domain/format/days';
import type { SupplierPayment, SupplierPaymentKind } from '../../../domain/records/procurement';
import { isNotVoided } from '../../../store/record-lists';
import type { PurchaseBundle } from '../../commands/purchase-bundle';

interface TimelineMoment {
  id: string;
  dayKey: DayKey;
  createdAt: number;
}

export type PurchaseTimelineRow = TimelineMoment &
  (
    | { event: 'purchase-created'; lineCount: number }
    | { event: 'line-ordered'; modelName: string; quantityPieces: number }
    | {
        event: 'receipt';
        quantityPieces: number;
        finalUnitCostUzs: number;
        isVoided: boolean;
      }
    | { event: 'shortage'; quantityPieces: number; isVoided: boolean }
    | { event: 'correction'; quantityDeltaPieces: number; amountLocalDelta: number }
    | { event: 'payment'; amountLocal: number; paymentKind: SupplierPaymentKind }
  );

/** Payments belong to the supplier: all that he got are there, whatever they were for. */
export function purchaseTimeline(
  { purchase, lines, receipts, shortages, corrections }: PurchaseBundle,
  payments: readonly SupplierPayment[],
): PurchaseTimelineRow[] {
  const rows: PurchaseTimelineRow[] = [
    {
      id: `purchase:${purchase.id}`,
      event: 'purchase-created',
      lineCount: lines.length,
      dayKey: purchase.orderedDayKey,
      createdAt: purchase.orderedAt,
    },
    ...lines.map((line) => ({
      id: `line:${line.id}`,
      event: 'line-ordered' as const,
      modelName: line.modelName,
      quantityPieces: line.orderedQuantityPieces,
      dayKey: purchase.orderedDayKey,
      createdAt: line.createdAt,
    })),
    ...receipts.map((receipt) => ({
      id: `receipt:${receipt.id}`,
      event: 'receipt' as const,
      quantityPieces: receipt.receivedQuantityPieces,
      finalUnitCostUzs: receipt.finalUnitCostUzs,
      isVoided: !isNotVoided(receipt),
      dayKey: receipt.receivedDayKey,
      createdAt: receipt.createdAt,
    })),
    ...shortages.map((shortage) => ({
      id: `shortage:${shortage.id}`,
      event: 'shortage' as const,
      quantityPieces: shortage.quantityPieces,
      isVoided: !isNotVoided(shortage),
      dayKey: shortage.dayKey,
      createdAt: shortage.createdAt,
    })),
    ...corrections.map((correction) => ({
      id: `correction:${correction.id}`,
      event: 'correction' as const,
      quantityDeltaPieces: correction.quantityDeltaPieces,
      amountLocalDelta: correction.amountLocalDelta,
      dayKey: correction.dayKey,
      createdAt: correction.createdAt,
    })),
    ...payments.map((payment) => ({
      id: `payment:${payment.id}`,
      event: 'payment' as const,
      amountLocal: payment.amountLocal,
      paymentKind: payment.kind,
      dayKey: payment.dayKey,
      createdAt: payment.createdAt,
    })),
  ];
  return rows.sort((left, right) => right.createdAt - left.createdAt || compareTexts(right.id, left.id));
}
