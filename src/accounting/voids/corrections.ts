import type { LocalPendingChange } from '../../domain/commands/sync-records';
import { computeSaleTotals } from '../../domain/format/money';
import { generateOrderedUuid, generateUuid } from '../../domain/records/ids';
import type { CustomerDebtProjection } from '../../domain/records/projections';
import { type SaleDraft, saleDraftSchema } from '../../domain/records/sale-drafts';
import type { Sale, SaleLine } from '../../domain/records/sales';
import { ownNotes } from '../../domain/text/own-notes';
import { beginWrite, type Writer } from '../../session/begin-write';
import { posDatabase } from '../../store/database';
import { loadOverlayPendingChanges } from '../../store/overlay';
import { loadRecordsWhere } from '../../store/table-readers';
import { stampStoreIdInCommandPayload } from '../../sync/queue/store-stamp';
import { impliedChangesOf, writeChange } from '../../sync/queue/write-change';
import { assertDraftInStoreScope, pickDraftLineFields, recomputeDraftLine } from '../drafts/draft-rules';
import { adoptDraftIntoStore, findSaleDraft, loadOpenSaleDrafts } from '../drafts/draft-store';
import { finalizePayload, requireCorrectionSourceId } from '../finalize/finalize-records';
import { closeFinalizedDraft } from '../finalize/finalize-sale';
import { type FinalizeRequest, prepareFinalizeRecords } from '../finalize/prepare-finalize';
import { withReturnedGoods } from '../finalize/returned-goods';
import { loadCustomerDebtProjection, loadOrStartDebtProjection } from '../ledger/accounting-rows';
import { withCreditOffset } from '../ledger/credit-offset';
import { projectDebtAfterSale, projectDebtAfterVoid } from '../ledger/debt-projection-rules';
import { type PreparedVoid, prepareSaleVoid } from './void-mutators';

const correctionVoid = {
  reason: 'entry-error',
  note: ownNotes.correctedSale,
} as const;

export interface CorrectionResult {
  saleId: string;
  outstandingAmount: number;
}

/**
 * A finalized sale is corrected through a draft that names it. The same sale always opens the same draft, and
 * only if the void that the correction needs would go through.
 */
export async function openCorrectionDraft(saleId: string): Promise<string> {
  const writer = await beginWrite('canVoidSales');
  const { storeContext, storeId } = writer;
  const pendingChanges = await loadOverlayPendingChanges();
  const [[sale], saleLines] = await Promise.all([
    loadRecordsWhere('sales', 'id', [saleId], pendingChanges),
    loadRecordsWhere('saleLines', 'saleId', [saleId], pendingChanges),
  ]);
  if (sale === undefined) throw new Error('Продажа не найдена.');
  if (sale.originType !== 'sale' || sale.saleType === 'return') {
    throw new Error('Исправить через черновик можно только обычную продажу.');
  }
  assertDraftInStoreScope(sale, storeContext);
  await prepareSaleVoid({ saleId, ...correctionVoid }, { writer, pendingChanges });

  const { saleDrafts } = posDatabase;
  return posDatabase.transaction('rw', saleDrafts, async () => {
    const existing = (await loadOpenSaleDrafts()).find((draft) => draft.correctionSourceSaleId === saleId);
    if (existing) {
      assertDraftInStoreScope(existing, storeContext);
      return existing.id;
    }
    const draft = buildCorrectionDraft(sale, saleLines, Date.now(), storeId);
    await saleDrafts.add(draft);
    return draft.id;
  });
}

export function buildCorrectionDraft(
  sale: Sale,
  saleLines: readonly SaleLine[],
  now: number = Date.now(),
  currentStoreId: string | null = null,
): SaleDraft {
  if (sale.status !== 'finalized' || sale.originType !== 'sale' || sale.saleType === 'return') {
    throw new Error('Исправить можно только действующую оформленную продажу.');
  }
  if (saleLines.length === 0) throw new Error('В исходной продаже нет товаров для исправления.');
  const lines = saleLines.map((line) =>
    recomputeDraftLine({ ...pickDraftLineFields(line), id: generateOrderedUuid() }, {}),
  );
  const { saleType, customerId, dayKey, note } = sale;
  return saleDraftSchema.parse({
    id: generateUuid(),
    // A sale from before there were stores is corrected in the store that shows it.
    storeId: sale.storeId ?? currentStoreId,
    correctionSourceSaleId: sale.id,
    status: 'draft',
    saleType,
    customerId,
    dayKey,
    note,
    ...computeSaleTotals(lines, 0),
    lines,
    createdAt: now,
    updatedAt: now,
  });
}

/** Voids the source and finalizes its replacement, both or neither. */
export async function saveCorrection(request: FinalizeRequest): Promise<CorrectionResult> {
  const writer = await beginWrite('canVoidSales');
  const { session } = writer;
  await adoptDraftIntoStore(request.draftId, writer.storeContext);
  return writeChange(session, async (pendingChanges) => {
    const draft = await findSaleDraft(request.draftId);
    const sourceSaleId = requireCorrectionSourceId(draft);
    const source = await prepareSaleVoid(
      { saleId: sourceSaleId, ...correctionVoid },
      { writer, pendingChanges },
    );
    const { originalSale } = source.records;
    const voiding = { type: 'sale.void', payload: source.records } as const;
    // The replacement sees what the void will leave of stock and balances.
    const placed = writer.storeId === null ? voiding : stampStoreIdInCommandPayload(voiding, writer.storeId);
    const afterVoid = [...pendingChanges, ...impliedChangesOf(placed)];
    const sourceBalance = session && (await projectSourceBalance(source, pendingChanges));
    const replacement = await prepareFinalizeRecords(request, {
      writer,
      pendingChanges: afterVoid,
      customerDebtProjection: sourceBalance,
    });
    const { sale } = replacement;
    if (sale.correctsSaleId !== sourceSaleId) {
      throw new Error('Исправленная продажа потеряла связь с исходной.');
    }
    const isSameCustomer = sale.customerId === originalSale.customerId;
    const projection = isSameCustomer
      ? sourceBalance
      : session && (await loadNewCustomerBalance(sale, writer, pendingChanges));
    const replacementBalance = projection && projectDebtAfterSale({ projection, ...replacement });
    const voided = isSameCustomer
      ? { settled: voiding, expectedRows: [] }
      : await withCreditOffset(voiding, {
          ...placeOf(originalSale),
          session,
          pendingChanges,
          projected: sourceBalance,
        });
    const replaced = await withCreditOffset(
      { type: 'sale.finalize', payload: finalizePayload(replacement) },
      { ...placeOf(sale), session, pendingChanges: afterVoid, projected: replacementBalance },
    );
    const correction = {
      type: 'sale.replace',
      payload: {
        sourceSaleId,
        draftBaseUpdatedAt: draft?.updatedAt ?? 0,
        voidRecords: voided.settled.payload,
        replacementRecords: replaced.settled.payload,
      },
      baseUpdatedAt: originalSale.updatedAt,
    } as const;
    const moved = [...source.records.reversalStockMovements, ...replacement.stockMovements];
    return {
      ...(await withReturnedGoods([correction], moved, { writer, pendingChanges })),
      balances: [isSameCustomer ? null : sourceBalance, replacementBalance],
      expectedRows: [...voided.expectedRows, ...replaced.expectedRows],
      inTransaction: closeFinalizedDraft(replacement, draft),
      result: { saleId: sale.id, outstandingAmount: sale.debtRemaining },
    };
  });
}

const placeOf = ({ customerId, storeId }: Sale) => ({ customerId, storeId });

/** What the customer of the source is left with when it is void. */
async function projectSourceBalance(
  { records, preview: { currentOutstandingAmount } }: PreparedVoid,
  pendingChanges: readonly LocalPendingChange[],
): Promise<CustomerDebtProjection | null> {
  const { customerId } = records.originalSale;
  if (customerId === null) return null;
  const projection = await loadCustomerDebtProjection(customerId, pendingChanges);
  if (projection === null) throw new Error('Серверная проекция долга исходного клиента не готова.');
  return projectDebtAfterVoid({ projection, ...records, currentOutstandingAmount });
}

async function loadNewCustomerBalance(
  { customerId, updatedAt }: Sale,
  writer: Writer,
  pendingChanges: readonly LocalPendingChange[],
): Promise<CustomerDebtProjection | null> {
  if (customerId === null) return null;
  const projection = await loadOrStartDebtProjection(customerId, writer, pendingChanges, updatedAt);
  if (projection === null) throw new Error('Серверная проекция долга нового клиента не готова.');
  return projection;
}
