import { type DayKey, toDayKey } from '../../domain/format/days';
import { addSafeIntegers } from '../../domain/format/integers';
import { isCountableAmount } from '../../domain/format/money';
import { generateUuid } from '../../domain/records/ids';
import { normalizeOptionalText } from '../../domain/records/names';
import { type SupplierPayment, supplierPaymentSchema } from '../../domain/records/procurement';
import { loadRecordsWhere } from '../../store/table-readers';
import { writeChange } from '../../sync/queue/write-change';
import { supplierPaymentReversalMinVersion } from '../../update/client-capabilities';
import { dayKeyToNoonUtc } from '../rules/moments';
import { refusal } from '../rules/refusal-texts';
import { requireProcurementOwner } from './procurement-owner';
import { writeReleasedChange } from './released-change';

export interface SupplierPaymentInput {
  supplierId: string;
  /** In the supplier's currency, scaled by 10,000. */
  amountLocal: number;
  dayKey: DayKey;
  note: string | null;
}

export async function createSupplierPayment(input: SupplierPaymentInput): Promise<string> {
  const { session, businessId } = await requireProcurementOwner();
  if (input.amountLocal <= 0) throw new Error('Сумма оплаты должна быть больше нуля.');
  if (!isCountableAmount(input.amountLocal)) throw new Error('Сумма оплаты слишком большая.');
  return writeChange(session, async (pendingChanges) => {
    const [supplier] = await loadRecordsWhere('suppliers', 'id', [input.supplierId], pendingChanges);
    if (!supplier || isForeign(supplier, businessId)) {
      throw new Error('Поставщик не найден. Обновите данные и повторите.');
    }
    const supplierPayment = supplierPaymentSchema.parse({
      ...input,
      id: generateUuid(),
      businessId,
      kind: 'payment',
      originalPaymentId: null,
      note: normalizeOptionalText(input.note),
      createdAt: dayKeyToNoonUtc(input.dayKey),
    });
    return {
      commands: [
        {
          type: 'supplierPayment.create',
          payload: { supplierPayment },
          baseUpdatedAt: supplier.updatedAt,
        },
      ],
      result: supplierPayment.id,
    };
  });
}

export interface SupplierPaymentReversalInput {
  paymentId: string;
  dayKey: DayKey;
  note: string | null;
}

/** Payments are never changed or deleted: a second record makes up for the first. */
export async function reverseSupplierPayment(input: SupplierPaymentReversalInput): Promise<string> {
  const { session, businessId } = await requireProcurementOwner();
  return writeReleasedChange({
    session,
    requiredVersionCode: supplierPaymentReversalMinVersion,
    refusalKey: 'reversal.updateFirst',
    prepare: async (pendingChanges) => {
      const [payment] = await loadRecordsWhere('supplierPayments', 'id', [input.paymentId], pendingChanges);
      if (!payment || isForeign(payment, businessId)) {
        throw new Error('Оплата не найдена. Обновите данные и повторите.');
      }
      if (payment.kind !== 'payment') {
        throw new Error('Компенсирующую запись нельзя сторнировать повторно.');
      }
      const { supplierId } = payment;
      const ofSupplier = await loadRecordsWhere(
        'supplierPayments',
        'supplierId',
        [supplierId],
        pendingChanges,
      );
      if (ofSupplier.some(({ originalPaymentId }) => originalPaymentId === payment.id)) {
        throw refusal('reversal.repeated');
      }
      const reversalPayment = supplierPaymentSchema.parse({
        id: generateUuid(),
        businessId,
        supplierId,
        kind: 'reversal',
        originalPaymentId: payment.id,
        dayKey: input.dayKey,
        amountLocal: payment.amountLocal,
        note: normalizeOptionalText(input.note),
        createdAt: reversalTime(payment, input.dayKey),
      });
      return {
        commands: [{ type: 'supplierPayment.reverse', payload: { reversalPayment } }],
        result: reversalPayment.id,
      };
    },
  });
}

/** In the account the reversal stands after its payment, and on its own day. */
function reversalTime(payment: SupplierPayment, dayKey: DayKey): number {
  const reversalNoon = dayKeyToNoonUtc(dayKey);
  if (reversalNoon < dayKeyToNoonUtc(payment.dayKey)) {
    throw refusal('reversal.beforePayment');
  }
  const time = Math.max(
    addSafeIntegers(reversalNoon, 1, 'Supplier payment reversal day timestamp'),
    addSafeIntegers(payment.createdAt, 1, 'Supplier payment reversal original timestamp'),
  );
  if (toDayKey(time) !== dayKey) {
    throw refusal('reversal.laterDay');
  }
  return time;
}

function isForeign(record: { businessId?: string | null | undefined }, businessId: string | null): boolean {
  return businessId !== null && record.businessId !== businessId;
}
