import { addSafeIntegers } from '../../domain/format/integers';
import { generateUuid } from '../../domain/records/ids';
import type { CustomerDebtProjection } from '../../domain/records/projections';
import type { SaleDraft } from '../../domain/records/sale-drafts';
import type { AuthSession } from '../../domain/records/session';
import type { LocalPendingChange } from '../../domain/records/sync';
import { isRemoteSyncEnabled } from '../../platform/run-mode';
import { posDatabase } from '../../store/database';
import { requireAuthSession } from '../../sync/queue/sync-command';
import { writeChange } from '../../sync/queue/write-change';
import { adoptDraftIntoCurrentStore, loadEditableSaleDraft } from '../drafts/draft-store';
import { loadCustomerDebtProjection } from '../ledger/accounting-rows';
import { withCreditOffset } from '../ledger/credit-offset';
import { emptyDebtProjection, projectDebtAfterSale } from '../ledger/debt-projection-rules';
import { loadCustomerCreditState } from '../payments/credit-payouts';
import { checkCustomerCreditReturnReady } from '../payments/customer-credit-gate';
import { type FinalizeRecords, finalizePayload, returnCreditAmount } from './finalize-records';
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
  const session = isRemoteSyncEnabled() ? await requireAuthSession() : null;
  const allowCustomerCredit =
    request.returnResolution === 'debt-offset' && (await checkCustomerCreditReturnReady());
  return writeChange(session, async (pendingChanges) => {
    await adoptDraftIntoCurrentStore(request.draftId);
    const storedDraft = await posDatabase.saleDrafts.get(request.draftId);
    const records = await prepareFinalizeRecords(request, {
      useMerged: session !== null,
      pendingChanges,
      allowCustomerCredit,
    });
    const { customerId, storeId } = records.sale;
    const projected = session && (await projectBalance(records, session, pendingChanges));
    return {
      request: await withCreditOffset(
        {
          type: 'sale.finalize',
          payload: finalizePayload(records),
          baseUpdatedAt: storedDraft?.updatedAt ?? null,
        },
        { session, customerId, storeId, pendingChanges, projected },
      ),
      balances: [projected],
      onDevice: storeFinalizedDraft(records, storedDraft),
      result: toFinalizeResult(records),
    };
  });
}

/** The draft is closed together with the command, and only if no other window has closed or changed it meanwhile. */
export function storeFinalizedDraft(
  { finalizedDraft }: Pick<FinalizeRecords, 'finalizedDraft'>,
  readDraft: SaleDraft | undefined,
) {
  return {
    tables: [posDatabase.saleDrafts],
    write: async () => {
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
