import type { LocalPendingChange } from '../../domain/commands/sync-records';
import { addSafeIntegers } from '../../domain/format/integers';
import type { CustomerDebtProjection } from '../../domain/records/projections';
import { isCorrectionDraft, type SaleDraft } from '../../domain/records/sale-drafts';
import { beginWrite, type Writer } from '../../session/begin-write';
import { posDatabase } from '../../store/database';
import { writeChange } from '../../sync/queue/write-change';
import { adoptDraftIntoStore, findSaleDraft, loadEditableSaleDraft } from '../drafts/draft-store';
import { loadOrStartDebtProjection } from '../ledger/accounting-rows';
import { settledChange } from '../ledger/credit-offset';
import { changeBalance, projectDebtAfterSale } from '../ledger/debt-projection-rules';
import { checkCustomerCreditReturnReady } from '../payments/customer-credit-gate';
import { type FinalizeRecords, finalizePayload, returnCreditAmount } from './finalize-records';
import { type FinalizeRequest, prepareFinalizeRecords } from './prepare-finalize';
import { withReturnedGoods } from './returned-goods';

export interface FinalizeResult {
  saleId: string;
  outstandingAmount: number;
  customerCreditAmount: number;
}

export async function finalizeSale(request: FinalizeRequest): Promise<FinalizeResult> {
  const [draft, writer] = await Promise.all([findOrdinaryDraft(request.draftId), beginWrite('everyone')]);
  const { session } = writer;
  if (!draft?.storeId) await adoptDraftIntoStore(request.draftId, writer.storeContext);
  const allowCustomerCredit =
    request.returnResolution === 'debt-offset' && (await checkCustomerCreditReturnReady());
  return writeChange(session, async (pendingChanges) => {
    // The first of the two reads the draft first: what changes in between is noticed when the sale is written.
    const [storedDraft, records] = await Promise.all([
      findSaleDraft(request.draftId),
      prepareFinalizeRecords(request, { writer, pendingChanges, allowCustomerCredit }),
    ]);
    const { customerId, storeId } = records.sale;
    const projected = session && (await projectBalance(records, writer, pendingChanges));
    const settled = await settledChange(
      {
        type: 'sale.finalize',
        payload: finalizePayload(records),
        baseUpdatedAt: storedDraft?.updatedAt ?? null,
      },
      { session, customerId, storeId, pendingChanges, projected },
    );
    return {
      ...settled,
      ...(await withReturnedGoods(settled.commands, records.stockMovements, { writer, pendingChanges })),
      inTransaction: closeFinalizedDraft(records, storedDraft),
      result: toFinalizeResult(records),
    };
  });
}

async function findOrdinaryDraft(draftId: string): Promise<SaleDraft | undefined> {
  const draft = await findSaleDraft(draftId);
  if (draft && isCorrectionDraft(draft)) {
    throw new Error('Исправление оформленной продажи нужно сохранять целиком.');
  }
  return draft;
}

/** The draft is closed together with the command, and only if no other window has closed or changed it meanwhile. */
export function closeFinalizedDraft(
  { finalizedDraft }: Pick<FinalizeRecords, 'finalizedDraft'>,
  readDraft: SaleDraft | undefined,
) {
  return {
    tables: [posDatabase.saleDrafts],
    run: async () => {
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
  writer: Writer,
  pendingChanges: readonly LocalPendingChange[],
): Promise<CustomerDebtProjection | null> {
  const { sale, payment, additionalDebtSale } = records;
  const { customerId, updatedAt: at } = sale;
  if (customerId === null || payment?.kind === 'return-cash') return null;
  const projection = await loadOrStartDebtProjection(customerId, writer, pendingChanges, at);
  if (projection === null) return null;
  const afterSale = projectDebtAfterSale({ projection, ...records });
  return changeBalance(afterSale, { debt: additionalDebtSale?.debtRemaining ?? 0, at });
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
