import { addSafeIntegers } from '../../domain/format/integers';
import type { CustomerDebtProjection } from '../../domain/records/projections';
import type { Sale, VoidReason } from '../../domain/records/sales';
import { beginWrite } from '../../session/begin-write';
import { writeChange } from '../../sync/queue/write-change';
import { buildDebtEntry } from '../finalize/debt-entries';
import { withReturnedGoods } from '../finalize/returned-goods';
import { loadCustomerDebtProjection } from '../ledger/accounting-rows';
import { settledChange } from '../ledger/credit-offset';
import { changeBalance, projectDebtAfterVoid } from '../ledger/debt-projection-rules';
import { type FinalizerFields, finalizerFieldsOf } from '../ledger/finalizer';
import { loadSaleVoidInputs, type SaleVoidInputs, type VoidTurn } from './void-inputs';
import { buildSaleVoidRecords, type SaleVoidRecords } from './void-records';
import type { SaleVoidPreview } from './void-rules';
import { voidRefusal } from './void-texts';

export interface VoidInput {
  saleId: string;
  reason: VoidReason;
  note?: string | null;
}

export interface DebtCorrectionInput {
  saleId: string;
  /** What the customer really owes. */
  amount: number;
  note?: string | null;
}

export interface PreparedVoid {
  records: SaleVoidRecords;
  preview: SaleVoidPreview;
}

export async function prepareSaleVoid(
  { saleId, reason, note }: VoidInput,
  { writer, pendingChanges }: VoidTurn,
): Promise<PreparedVoid> {
  const inputs = await loadInputs(saleId, { writer, pendingChanges });
  const finalizerFields = finalizerFieldsOf(writer.user);
  const records = buildSaleVoidRecords({ ...inputs, now: Date.now(), reason, note, finalizerFields });
  return { records, preview: inputs.preview };
}

async function loadInputs(saleId: string, { writer, pendingChanges }: VoidTurn): Promise<SaleVoidInputs> {
  const enforceTodayOnly = writer.role === 'seller';
  const inputs = await loadSaleVoidInputs(saleId, { pendingChanges, enforceTodayOnly });
  if (inputs === null) throw new Error('Продажа не найдена.');
  return inputs;
}

export async function voidSale(input: VoidInput): Promise<{ reversalSaleId: string }> {
  const writer = await beginWrite('canVoidSales');
  const { session } = writer;
  return writeChange(session, async (pendingChanges) => {
    const { records, preview } = await prepareSaleVoid(input, { writer, pendingChanges });
    const { customerId, storeId } = records.originalSale;
    const projection = await loadVoidDebtProjection(customerId, { writer, pendingChanges });
    const projected = projection && projectDebtAfterVoid({ projection, ...records, ...preview });
    const settled = await settledChange(
      { type: 'sale.void', payload: records },
      { session, customerId, storeId, pendingChanges, projected },
    );
    return {
      ...settled,
      ...(await withReturnedGoods(settled.commands, records.reversalStockMovements, {
        writer,
        pendingChanges,
      })),
      result: { reversalSaleId: records.reversalSale.id },
    };
  });
}

/** A seller's phone must know the balance that it changes; the owner's works from the rows. */
async function loadVoidDebtProjection(
  customerId: string | null,
  { writer, pendingChanges }: VoidTurn,
): Promise<CustomerDebtProjection | null> {
  if (customerId === null) return null;
  const projection = await loadCustomerDebtProjection(customerId, pendingChanges);
  if (projection === null && writer.role === 'seller') {
    throw new Error('Серверная проекция долга клиента не готова. Обновите данные и повторите аннулирование.');
  }
  return projection;
}

interface DebtCorrectionRecords {
  voidRecords: SaleVoidRecords;
  replacementSale: Sale;
}

/** The old entry is voided, and a new one with the right amount takes its place. */
export async function correctDebtEntry({
  saleId,
  amount,
  note,
}: DebtCorrectionInput): Promise<{ replacementSaleId: string }> {
  const writer = await beginWrite('canVoidSales');
  const { session } = writer;
  return writeChange(session, async (pendingChanges) => {
    const { sale, preview } = await loadInputs(saleId, { writer, pendingChanges });
    const { voidRecords, replacementSale } = buildDebtCorrectionRecords({
      sale,
      preview,
      nextAmount: amount,
      now: Date.now(),
      note,
      finalizerFields: finalizerFieldsOf(writer.user),
    });
    const { customerId, storeId, debtRemaining: debt, updatedAt: at } = replacementSale;
    const projection = await loadVoidDebtProjection(customerId, { writer, pendingChanges });
    const projected =
      projection &&
      changeBalance(projectDebtAfterVoid({ projection, ...voidRecords, ...preview }), { debt, at });
    return {
      ...(await settledChange(
        {
          type: 'customer.correct-debt',
          payload: { voidRecords, replacementSale },
        },
        { session, customerId, storeId, pendingChanges, projected },
      )),
      result: { replacementSaleId: replacementSale.id },
    };
  });
}

export function buildDebtCorrectionRecords({
  sale,
  preview,
  nextAmount,
  now,
  note,
  finalizerFields,
}: {
  sale: Sale;
  preview: SaleVoidPreview;
  nextAmount: number;
  now: number;
  note: string | null | undefined;
  finalizerFields: FinalizerFields;
}): DebtCorrectionRecords {
  if (!preview.isDebtEntry) {
    throw new Error('Исправить сумму можно только у долга, добавленного вручную или как арава.');
  }
  const { blockingCode } = preview.eligibility;
  if (blockingCode !== null) throw voidRefusal(blockingCode);
  if (!Number.isSafeInteger(nextAmount) || nextAmount <= 0) {
    throw new Error('Новая сумма долга должна быть целым числом больше нуля.');
  }
  if (nextAmount === sale.total) {
    throw new Error('Новая сумма совпадает с текущей. Введите исправленную сумму.');
  }
  const voidRecords = buildSaleVoidRecords({
    sale,
    saleLines: [],
    preview,
    now,
    reason: 'entry-error',
    note,
    finalizerFields,
  });
  const { storeId, saleType, customerId, dayKey } = sale;
  const replacementSale = buildDebtEntry({
    storeId,
    correctsSaleId: sale.id,
    saleType,
    customerId,
    dayKey,
    note: sale.note,
    amount: nextAmount,
    now: addSafeIntegers(now, 1, 'Debt correction timestamp'),
    finalizerFields,
  });
  return { voidRecords, replacementSale };
}
