import { addSafeIntegers } from '../domain/format/integers';
import { generateUuid } from '../domain/records/ids';
import type { CustomerDebtProjection } from '../domain/records/projections';
import type { SaleDraft } from '../domain/records/sale-drafts';
import type { AuthSession } from '../domain/records/session';
import type { LocalPendingChange } from '../domain/records/sync';
import { isRemoteSyncEnabled } from '../platform/run-mode';
import { posDatabase } from '../store/database';
import { loadOverlayPendingChanges } from '../store/overlay';
import { requireAuthSession } from '../sync/sync-command';
import { loadCustomerDebtProjection } from './accounting-rows';
import { inTurn, queueAccountingCommand } from './accounting-write';
import { applyCreditOffsetLocally, buildCreditOffsetAllocations } from './credit-offset';
import { loadCustomerCreditState } from './credit-payouts';
import { checkCustomerCreditReturnReady } from './customer-credit-gate';
import { emptyDebtProjection, projectDebtAfterSale } from './debt-projection-rules';
import { adoptDraftIntoCurrentStore, loadEditableSaleDraft } from './draft-store';
import {
  type FinalizeRecords,
  finalizeOffsetRecords,
  finalizeOffsetTime,
  finalizePayload,
  returnCreditAmount,
} from './finalize-records';
import { type FinalizeRequest, prepareFinalizeRecords } from './prepare-finalize';

export interface FinalizeResult {
  saleId: string;
  outstandingAmount: number;
  customerCreditAmount: number;
}

export async function finalizeSale(request: FinalizeRequest): Promise<FinalizeResult> {
  const draft = await posDatabase.saleDrafts.get(request.draftId);
  if (draft?.correctionSourceSaleId) {
    throw new Error('Исправление оформленной продажи нужно сохранять целиком.');
  }
  if (!isRemoteSyncEnabled()) return finalizeLocally(request);

  const session = await requireAuthSession();
  const allowCustomerCredit =
    request.returnResolution === 'debt-offset' && (await checkCustomerCreditReturnReady());
  return inTurn(() => queueFinalize(request, session, allowCustomerCredit));
}

async function queueFinalize(
  request: FinalizeRequest,
  session: AuthSession,
  allowCustomerCredit: boolean,
): Promise<FinalizeResult> {
  await adoptDraftIntoCurrentStore(request.draftId);
  const storedDraft = await posDatabase.saleDrafts.get(request.draftId);
  const pendingChanges = await loadOverlayPendingChanges();
  const records = await prepareFinalizeRecords(request, {
    useMerged: true,
    pendingChanges,
    allowCustomerCredit,
  });
  const { sale } = records;
  const projected = await projectBalance(records, session, pendingChanges);
  const creditOffsetAllocations = await buildCreditOffsetAllocations({
    customerId: sale.customerId,
    pendingChanges,
    records: finalizeOffsetRecords(records),
    offsetAt: finalizeOffsetTime(records),
    fallbackStoreId: sale.storeId,
    expectedBalanceAfter: projected,
  });
  await queueAccountingCommand(
    session,
    {
      type: 'sale.finalize',
      payload: {
        ...finalizePayload(records),
        ...(creditOffsetAllocations.length > 0 && { creditOffsetAllocations }),
      },
      baseUpdatedAt: storedDraft?.updatedAt ?? null,
    },
    [projected],
    storeFinalizedDraft(records, storedDraft),
  );
  return toFinalizeResult(records);
}

/** The draft is closed together with the command, and only if no other window has closed or changed it meanwhile. */
export function storeFinalizedDraft(
  { finalizedDraft }: Pick<FinalizeRecords, 'finalizedDraft'>,
  readDraft: SaleDraft | undefined,
) {
  return {
    tables: [posDatabase.saleDrafts],
    applyLocal: async () => {
      const { updatedAt } = await loadEditableSaleDraft(finalizedDraft.id);
      if (updatedAt !== readDraft?.updatedAt) {
        throw new Error('Черновик изменился, пока его оформляли. Проверьте его и оформите ещё раз.');
      }
      await posDatabase.saleDrafts.put(finalizedDraft);
    },
  };
}

async function projectBalance(
  records: FinalizeRecords,
  session: AuthSession,
  pendingChanges: readonly LocalPendingChange[],
): Promise<CustomerDebtProjection | null> {
  const { sale, payment, paymentAllocations, additionalDebtSale, deferredCustomerCredit } = records;
  if (sale.customerId === null || payment?.kind === 'return-cash') return null;
  const projection = await loadOrStartDebtProjection(
    sale.customerId,
    session,
    pendingChanges,
    sale.updatedAt,
  );
  if (projection === null) return null;
  const afterSale = projectDebtAfterSale({
    projection,
    sale,
    payment,
    paymentAllocations,
    deferredCustomerCredit,
  });
  return additionalDebtSale
    ? projectDebtAfterSale({
        projection: afterSale,
        sale: additionalDebtSale,
        payment: null,
        paymentAllocations: [],
      })
    : afterSale;
}

/** The rows of a customer created on this device are all here; any other needs the server's balance. */
export async function loadOrStartDebtProjection(
  customerId: string,
  session: AuthSession,
  pendingChanges: readonly LocalPendingChange[],
  updatedAt: number,
): Promise<CustomerDebtProjection | null> {
  const projection = await loadCustomerDebtProjection(customerId, pendingChanges);
  if (projection !== null) return projection;
  const isCreatedHere =
    pendingChanges.some(
      ({ table, recordId, operation }) =>
        table === 'customers' && recordId === customerId && operation === 'upsert',
    ) && (await posDatabase.customers.get(customerId)) === undefined;
  if (!isCreatedHere) return null;
  const { creditBalance, outstandingBalance } = await loadCustomerCreditState(customerId, pendingChanges);
  const businessId = session.user.businessId ?? null;
  const empty = emptyDebtProjection({ id: generateUuid(), businessId, customerId, updatedAt });
  return { ...empty, creditBalance, outstandingBalance };
}

/** The tables that a finalize reads and writes in one transaction when there is no server. */
export const finalizeTables = [
  posDatabase.saleDrafts,
  posDatabase.sales,
  posDatabase.saleLines,
  posDatabase.payments,
  posDatabase.paymentAllocations,
  posDatabase.stockLocations,
  posDatabase.stores,
  posDatabase.businessMembershipStoreAssignments,
  posDatabase.membershipStoreScopeEpochs,
  posDatabase.localCurrentStoreContexts,
  posDatabase.authSession,
  posDatabase.syncState,
  posDatabase.stockMovements,
  posDatabase.stockLots,
  posDatabase.saleLineLotAllocations,
  posDatabase.customers,
  posDatabase.productVariants,
];

export function finalizeLocally(request: FinalizeRequest): Promise<FinalizeResult> {
  return posDatabase.transaction('rw', finalizeTables, async () => {
    const records = await prepareFinalizeRecords(request, { useMerged: false });
    await writeFinalizedRecords(records);
    await applyFinalizeCreditOffset(records);
    return toFinalizeResult(records);
  });
}

export async function applyFinalizeCreditOffset(records: FinalizeRecords): Promise<void> {
  const { customerId, storeId } = records.sale;
  await applyCreditOffsetLocally({
    customerId,
    offsetAt: finalizeOffsetTime(records),
    fallbackStoreId: storeId,
  });
}

/** New records are added, never laid over others. */
export async function writeFinalizedRecords(records: FinalizeRecords): Promise<void> {
  const { sale, additionalDebtSale, payment } = records;
  await posDatabase.sales.bulkAdd(additionalDebtSale ? [sale, additionalDebtSale] : [sale]);
  await posDatabase.saleLines.bulkAdd(records.saleLines);
  await posDatabase.stockLots.bulkAdd(records.stockLots);
  if (payment) await posDatabase.payments.add(payment);
  await posDatabase.paymentAllocations.bulkAdd(records.paymentAllocations);
  await posDatabase.saleLineLotAllocations.bulkAdd(records.saleLineLotAllocations);
  await posDatabase.stockMovements.bulkAdd(records.stockMovements);
  await posDatabase.saleDrafts.put(records.finalizedDraft);
}

function toFinalizeResult(records: FinalizeRecords): FinalizeResult {
  const { sale, additionalDebtSale } = records;
  return {
    saleId: sale.id,
    outstandingAmount: addSafeIntegers(
      sale.debtRemaining,
      additionalDebtSale?.debtRemaining ?? 0,
      'Finalized sale outstanding amount',
    ),
    customerCreditAmount: returnCreditAmount(records),
  };
}
