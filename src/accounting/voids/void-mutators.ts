import { addSafeIntegers } from '../../domain/format/integers';
import { type CustomerDebtProjection, customerDebtProjectionSchema } from '../../domain/records/projections';
import type { Sale, VoidReason } from '../../domain/records/sales';
import type { AuthSession } from '../../domain/records/session';
import type { LocalPendingChange } from '../../domain/records/sync';
import { isRemoteSyncEnabled } from '../../platform/run-mode';
import { loadCurrentCapabilities, requireCapability } from '../../session/write-guard';
import { requireAuthSession } from '../../sync/queue/sync-command';
import { loadAuthSession } from '../../sync/queue/sync-state';
import { writeChange } from '../../sync/queue/write-change';
import { buildDebtEntry } from '../finalize/debt-entries';
import { type FinalizerFields, finalizerFieldsOf, localOwnerFinalizerFields } from '../finalize/finalizer';
import { loadCustomerDebtProjection } from '../ledger/accounting-rows';
import { withCreditOffset } from '../ledger/credit-offset';
import { offsetCreditAgainstDebt, projectDebtAfterVoid } from '../ledger/debt-projection-rules';
import { loadSaleVoidInputs, type VoidScope } from './void-inputs';
import { buildSaleVoidRecords, type SaleVoidRecords } from './void-records';
import type { SaleVoidPreview } from './void-rules';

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

export interface VoidContext {
  /** Null without a server: the change then goes straight into the tables. */
  expectedSession: AuthSession | null;
  finalizerFields: FinalizerFields;
  enforceTodayOnly: boolean;
  isSeller: boolean;
}

export async function loadVoidContext(): Promise<VoidContext> {
  const expectedSession = isRemoteSyncEnabled() ? await requireAuthSession() : null;
  const session = expectedSession ?? (await loadAuthSession());
  await requireCapability('canVoidSales');
  const { isSeller } = await loadCurrentCapabilities();
  return {
    expectedSession,
    finalizerFields: session ? finalizerFieldsOf(session.user) : localOwnerFinalizerFields(),
    enforceTodayOnly: isSeller,
    isSeller,
  };
}

type VoidOptions = VoidScope & Pick<VoidContext, 'finalizerFields'>;

export interface PreparedVoid {
  records: SaleVoidRecords;
  preview: SaleVoidPreview;
}

export async function prepareSaleVoid(
  { saleId, reason, note }: VoidInput,
  { finalizerFields, ...scope }: VoidOptions,
): Promise<PreparedVoid> {
  const inputs = await loadSaleVoidInputs(saleId, scope);
  if (inputs === null) throw new Error('Продажа не найдена.');
  const records = buildSaleVoidRecords({ ...inputs, now: Date.now(), reason, note, finalizerFields });
  return { records, preview: inputs.preview };
}

export async function voidSale(input: VoidInput): Promise<{ reversalSaleId: string }> {
  const context = await loadVoidContext();
  const { expectedSession: session } = context;
  return writeChange(session, async (pendingChanges) => {
    const { records, preview } = await prepareSaleVoid(input, { ...context, pendingChanges });
    const { originalSale: sale, reversalSale } = records;
    const projection = await loadVoidDebtProjection({ sale, ...context, pendingChanges });
    const projected = projection && projectDebtAfterVoid({ projection, ...records, ...preview });
    return {
      request: await withCreditOffset(
        { type: 'sale.void', payload: records },
        { session, customerId: sale.customerId, storeId: sale.storeId, pendingChanges, projected },
      ),
      balances: [projected],
      result: { reversalSaleId: reversalSale.id },
    };
  });
}

/** A seller's phone must know the balance that it changes; the owner's works from the rows. */
export async function loadVoidDebtProjection({
  sale: { customerId },
  isSeller,
  pendingChanges,
}: {
  sale: Sale;
  isSeller: boolean;
  pendingChanges: readonly LocalPendingChange[];
}): Promise<CustomerDebtProjection | null> {
  if (customerId === null) return null;
  const projection = await loadCustomerDebtProjection(customerId, pendingChanges);
  if (projection === null && isSeller) {
    throw new Error('Серверная проекция долга клиента не готова. Обновите данные и повторите аннулирование.');
  }
  return projection;
}

interface DebtCorrectionRecords {
  voidRecords: SaleVoidRecords;
  replacementSale: Sale;
}

/** The old entry is voided, and a new one with the right amount takes its place. */
export async function correctDebtEntry(input: DebtCorrectionInput): Promise<{ replacementSaleId: string }> {
  const context = await loadVoidContext();
  const { expectedSession: session } = context;
  return writeChange(session, async (pendingChanges) => {
    const prepared = await prepareDebtCorrection(input, { ...context, pendingChanges });
    const { voidRecords, replacementSale } = prepared;
    const { customerId, storeId } = replacementSale;
    const sale = voidRecords.originalSale;
    const projection = await loadVoidDebtProjection({ sale, ...context, pendingChanges });
    const projected = projection && projectDebtAfterCorrection(projection, prepared);
    return {
      request: await withCreditOffset(
        { type: 'customer.correct-debt', payload: { voidRecords, replacementSale } },
        { session, customerId, storeId, pendingChanges, projected },
      ),
      balances: [projected],
      result: { replacementSaleId: replacementSale.id },
    };
  });
}

export async function prepareDebtCorrection(
  { saleId, amount, note }: DebtCorrectionInput,
  { finalizerFields, ...scope }: VoidOptions,
): Promise<DebtCorrectionRecords & { preview: SaleVoidPreview }> {
  const inputs = await loadSaleVoidInputs(saleId, scope);
  if (inputs === null) throw new Error('Продажа не найдена.');
  const { sale, preview } = inputs;
  const records = buildDebtCorrectionRecords({
    sale,
    preview,
    nextAmount: amount,
    now: Date.now(),
    note,
    finalizerFields,
  });
  return { ...records, preview };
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
  if (!preview.eligibility.canVoid) {
    throw new Error(preview.eligibility.blockingReason ?? 'Этот долг сейчас нельзя исправить.');
  }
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

function projectDebtAfterCorrection(
  projection: CustomerDebtProjection,
  { voidRecords, replacementSale, preview }: DebtCorrectionRecords & { preview: SaleVoidPreview },
): CustomerDebtProjection {
  const voided = projectDebtAfterVoid({ projection, ...voidRecords, ...preview });
  return customerDebtProjectionSchema.parse(
    offsetCreditAgainstDebt({
      ...voided,
      outstandingBalance: addSafeIntegers(
        voided.outstandingBalance,
        replacementSale.debtRemaining,
        'Optimistic customer outstanding balance after debt correction',
      ),
      updatedAt: Math.max(voided.updatedAt, replacementSale.updatedAt),
    }),
  );
}
