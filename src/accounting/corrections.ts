import { computeSaleTotals } from '../domain/format/money';
import { generateUuid } from '../domain/records/ids';
import type { CustomerDebtProjection } from '../domain/records/projections';
import { type SaleDraft, saleDraftSchema } from '../domain/records/sale-drafts';
import type { Sale, SaleLine } from '../domain/records/sales';
import type { AuthSession } from '../domain/records/session';
import type { LocalPendingChange } from '../domain/records/sync';
import { isRemoteSyncEnabled } from '../platform/run-mode';
import { posDatabase } from '../store/database';
import { loadOverlayPendingChanges } from '../store/overlay';
import { refreshCurrentStoreContext } from '../store/store-context';
import { loadRecordsWhere } from '../store/table-readers';
import { writeChange } from '../sync/queue/write-change';
import { assertDraftInStoreScope, pickDraftLineFields, recomputeDraftLine } from './drafts/draft-rules';
import { adoptDraftIntoCurrentStore } from './drafts/draft-store';
import {
  type FinalizeRecords,
  finalizePayload,
  requireCorrectionSourceId,
} from './finalize/finalize-records';
import { loadOrStartDebtProjection, storeFinalizedDraft } from './finalize/finalize-sale';
import { type FinalizeRequest, prepareFinalizeRecords } from './finalize/prepare-finalize';
import { loadCustomerDebtProjection } from './ledger/accounting-rows';
import { impliedChangesOf, withCreditOffset } from './ledger/credit-offset';
import { sumAmounts } from './ledger/customer-ledger';
import { projectDebtAfterReplacement, projectDebtAfterVoid } from './ledger/debt-projection-rules';
import { loadVoidContext, type PreparedVoid, prepareSaleVoid } from './voids/void-mutators';

const correctionVoid = {
  reason: 'entry-error',
  note: 'Продажа аннулирована при сохранении исправления.',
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
  const voidContext = await loadVoidContext();
  const storeContext = await refreshCurrentStoreContext();
  const pendingChanges = isRemoteSyncEnabled() ? await loadOverlayPendingChanges() : [];
  const [[sale], saleLines] = await Promise.all([
    loadRecordsWhere('sales', 'id', [saleId], pendingChanges),
    loadRecordsWhere('saleLines', 'saleId', [saleId], pendingChanges),
  ]);
  if (sale === undefined) throw new Error('Продажа не найдена.');
  if (sale.originType !== 'sale' || sale.saleType === 'return') {
    throw new Error('Исправить через черновик можно только обычную продажу.');
  }
  assertDraftInStoreScope(sale, storeContext);
  await prepareSaleVoid({ saleId, ...correctionVoid }, { ...voidContext, pendingChanges });

  const { saleDrafts } = posDatabase;
  return posDatabase.transaction('rw', saleDrafts, async () => {
    const open = await saleDrafts.where('status').equals('draft').toArray();
    const existing = open.find((draft) => draft.correctionSourceSaleId === saleId);
    if (existing) {
      assertDraftInStoreScope(existing, storeContext);
      return existing.id;
    }
    const draft = buildCorrectionDraft(sale, saleLines, Date.now(), storeContext?.storeId ?? null);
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
    recomputeDraftLine({ ...pickDraftLineFields(line), id: generateUuid() }, {}),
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
  const context = await loadVoidContext();
  const { expectedSession: session } = context;
  return writeChange(session, async (pendingChanges) => {
    await adoptDraftIntoCurrentStore(request.draftId);
    const draft = await posDatabase.saleDrafts.get(request.draftId);
    const sourceSaleId = requireCorrectionSourceId(draft);
    const source = await prepareSaleVoid(
      { saleId: sourceSaleId, ...correctionVoid },
      { ...context, pendingChanges },
    );
    const voiding = { type: 'sale.void', payload: source.records } as const;
    // The replacement sees what the void will leave of stock and balances.
    const afterVoid = [...pendingChanges, ...impliedChangesOf(voiding)];
    const known = session && (await loadSourceProjection(source.records.originalSale, pendingChanges));
    const replacement = await prepareFinalizeRecords(request, {
      useMerged: session !== null,
      pendingChanges: afterVoid,
      customerDebtProjection: known && balanceAfterVoid(known, source),
    });
    assertReplaces(replacement, sourceSaleId);
    const balances = session
      ? await projectBalances(source, replacement, known, session, pendingChanges)
      : [];
    const balanceOf = (id: string | null) => balances.find(({ customerId }) => customerId === id) ?? null;
    const offsetFor = ({ customerId, storeId }: Sale) => ({
      session,
      customerId,
      storeId,
      projected: balanceOf(customerId),
    });
    const { originalSale } = source.records;
    const isSameCustomer = originalSale.customerId === replacement.sale.customerId;
    const voided = isSameCustomer
      ? voiding
      : await withCreditOffset(voiding, { ...offsetFor(originalSale), pendingChanges });
    const replaced = await withCreditOffset(
      { type: 'sale.finalize', payload: finalizePayload(replacement) },
      { ...offsetFor(replacement.sale), pendingChanges: afterVoid },
    );
    return {
      request: {
        type: 'sale.replace',
        payload: {
          sourceSaleId,
          draftBaseUpdatedAt: draft?.updatedAt ?? 0,
          voidRecords: voided.payload,
          replacementRecords: replaced.payload,
        },
        baseUpdatedAt: originalSale.updatedAt,
      },
      balances,
      onDevice: storeFinalizedDraft(replacement, draft),
      result: toCorrectionResult(replacement),
    };
  });
}

/** Both customers may end up with another balance. */
async function projectBalances(
  { records: voidRecords, preview }: PreparedVoid,
  replacement: FinalizeRecords,
  sourceProjection: CustomerDebtProjection | null,
  session: AuthSession,
  pendingChanges: readonly LocalPendingChange[],
): Promise<CustomerDebtProjection[]> {
  return projectDebtAfterReplacement({
    sourceProjection,
    replacementProjection: await loadReplacementProjection(
      replacement,
      sourceProjection,
      session,
      pendingChanges,
    ),
    sourceSale: voidRecords.originalSale,
    sourceOutstandingAmount: preview.currentOutstandingAmount,
    sourceCreditReleaseAmount: sumAmounts(voidRecords.creditReleasePayments),
    replacementSale: replacement.sale,
    replacementPayment: replacement.payment,
    replacementPaymentAllocations: replacement.paymentAllocations,
    replacementDeferredCustomerCredit: replacement.deferredCustomerCredit,
  });
}

async function loadSourceProjection(
  { customerId }: Sale,
  pendingChanges: readonly LocalPendingChange[],
): Promise<CustomerDebtProjection | null> {
  if (customerId === null) return null;
  const projection = await loadCustomerDebtProjection(customerId, pendingChanges);
  if (projection === null) throw new Error('Серверная проекция долга исходного клиента не готова.');
  return projection;
}

async function loadReplacementProjection(
  { sale: { customerId, updatedAt } }: FinalizeRecords,
  sourceProjection: CustomerDebtProjection | null,
  session: AuthSession,
  pendingChanges: readonly LocalPendingChange[],
): Promise<CustomerDebtProjection | null> {
  if (customerId === null) return null;
  if (customerId === sourceProjection?.customerId) return sourceProjection;
  const projection = await loadOrStartDebtProjection(customerId, session, pendingChanges, updatedAt);
  if (projection === null) throw new Error('Серверная проекция долга нового клиента не готова.');
  return projection;
}

function balanceAfterVoid(projection: CustomerDebtProjection, { records, preview }: PreparedVoid) {
  return projectDebtAfterVoid({
    projection,
    ...records,
    currentOutstandingAmount: preview.currentOutstandingAmount,
  });
}

function assertReplaces({ sale }: FinalizeRecords, sourceSaleId: string): void {
  if (sale.correctsSaleId !== sourceSaleId) {
    throw new Error('Исправленная продажа потеряла связь с исходной.');
  }
}

function toCorrectionResult({ sale }: FinalizeRecords): CorrectionResult {
  return { saleId: sale.id, outstandingAmount: sale.debtRemaining };
}
