import { computeSaleTotals } from '../domain/format/money';
import { generateUuid } from '../domain/records/ids';
import type { PaymentAllocation } from '../domain/records/payments';
import type { CustomerDebtProjection } from '../domain/records/projections';
import { type SaleDraft, saleDraftSchema } from '../domain/records/sale-drafts';
import type { Sale, SaleLine } from '../domain/records/sales';
import type { AuthSession } from '../domain/records/session';
import type { LocalPendingChange } from '../domain/records/sync';
import { isRemoteSyncEnabled } from '../platform/run-mode';
import { posDatabase } from '../store/database';
import { buildPendingChangesForCommand } from '../store/implied-changes';
import { loadOverlayPendingChanges } from '../store/overlay';
import { refreshCurrentStoreContext } from '../store/store-context';
import { loadRecordsWhere } from '../store/table-readers';
import { buildSyncCommand } from '../sync/sync-command';
import { loadCustomerDebtProjection } from './accounting-rows';
import { inTurn, queueAccountingCommand } from './accounting-write';
import { applyCreditOffsetLocally, buildCreditOffsetAllocations } from './credit-offset';
import { sumAmounts } from './customer-ledger';
import { projectDebtAfterReplacement, projectDebtAfterVoid } from './debt-projection-rules';
import { assertDraftInStoreScope, pickDraftLineFields, recomputeDraftLine } from './draft-rules';
import { adoptDraftIntoCurrentStore } from './draft-store';
import {
  type FinalizeRecords,
  finalizeOffsetRecords,
  finalizeOffsetTime,
  finalizePayload,
  requireCorrectionSourceId,
} from './finalize-records';
import {
  applyFinalizeCreditOffset,
  finalizeTables,
  loadOrStartDebtProjection,
  storeFinalizedDraft,
  writeFinalizedRecords,
} from './finalize-sale';
import { type FinalizeRequest, prepareFinalizeRecords } from './prepare-finalize';
import {
  loadVoidContext,
  type PreparedVoid,
  prepareSaleVoid,
  type VoidContext,
  writeSaleVoidRecords,
} from './void-mutators';
import type { SaleVoidRecords } from './void-records';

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
  const { expectedSession } = context;
  return expectedSession === null
    ? saveCorrectionLocally(request, context)
    : inTurn(() => queueCorrection(request, context, expectedSession));
}

export function saveCorrectionLocally(
  request: FinalizeRequest,
  context: Pick<VoidContext, 'enforceTodayOnly' | 'finalizerFields'>,
): Promise<CorrectionResult> {
  return posDatabase.transaction('rw', finalizeTables, async () => {
    const saleId = requireCorrectionSourceId(await posDatabase.saleDrafts.get(request.draftId));
    const source = await prepareSaleVoid({ saleId, ...correctionVoid }, { ...context, pendingChanges: [] });
    await writeSaleVoidRecords(source.records);
    const replacement = await prepareFinalizeRecords(request, { useMerged: false });
    assertReplaces(replacement, saleId);
    await writeFinalizedRecords(replacement);
    await applyFinalizeCreditOffset(replacement);
    const { originalSale, reversalSale } = source.records;
    if (originalSale.customerId !== replacement.sale.customerId) {
      await applyCreditOffsetLocally({
        customerId: originalSale.customerId,
        offsetAt: reversalSale.updatedAt,
        fallbackStoreId: originalSale.storeId,
      });
    }
    return toCorrectionResult(replacement);
  });
}

async function queueCorrection(
  request: FinalizeRequest,
  context: VoidContext,
  session: AuthSession,
): Promise<CorrectionResult> {
  await adoptDraftIntoCurrentStore(request.draftId);
  const draft = await posDatabase.saleDrafts.get(request.draftId);
  const sourceSaleId = requireCorrectionSourceId(draft);
  const pendingChanges = await loadOverlayPendingChanges();
  const source = await prepareSaleVoid(
    { saleId: sourceSaleId, ...correctionVoid },
    { ...context, pendingChanges },
  );
  const { records: voidRecords } = source;
  const { originalSale } = voidRecords;

  // Never sent: it shows the replacement what the void will leave of stock and balances.
  const voidCommand = await buildSyncCommand({ type: 'sale.void', payload: voidRecords });
  const afterVoid = [...pendingChanges, ...buildPendingChangesForCommand(voidCommand.commandId, voidCommand)];

  const sourceProjection = await loadSourceProjection(originalSale, pendingChanges);
  const replacement = await prepareFinalizeRecords(request, {
    useMerged: true,
    pendingChanges: afterVoid,
    customerDebtProjection: sourceProjection && balanceAfterVoid(sourceProjection, source),
  });
  assertReplaces(replacement, sourceSaleId);
  const replacementProjection = await loadReplacementProjection(
    replacement,
    sourceProjection,
    session,
    pendingChanges,
  );
  const projections = projectDebtAfterReplacement({
    sourceProjection,
    replacementProjection,
    sourceSale: originalSale,
    sourceOutstandingAmount: source.preview.currentOutstandingAmount,
    sourceCreditReleaseAmount: sumAmounts(voidRecords.creditReleasePayments),
    replacementSale: replacement.sale,
    replacementPayment: replacement.payment,
    replacementPaymentAllocations: replacement.paymentAllocations,
    replacementDeferredCustomerCredit: replacement.deferredCustomerCredit,
  });
  const offsets = await buildCorrectionOffsets(voidRecords, replacement, projections, afterVoid);

  await queueAccountingCommand(
    session,
    {
      type: 'sale.replace',
      payload: {
        sourceSaleId,
        draftBaseUpdatedAt: draft?.updatedAt ?? 0,
        voidRecords: {
          ...voidRecords,
          ...(offsets.source.length > 0 && { creditOffsetAllocations: offsets.source }),
        },
        replacementRecords: {
          ...finalizePayload(replacement),
          ...(offsets.replacement.length > 0 && { creditOffsetAllocations: offsets.replacement }),
        },
      },
      baseUpdatedAt: originalSale.updatedAt,
    },
    projections,
    storeFinalizedDraft(replacement, draft),
  );
  return toCorrectionResult(replacement);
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

/** Both customers may end up with credit and debt at once. */
async function buildCorrectionOffsets(
  { originalSale, reversalSale }: SaleVoidRecords,
  replacement: FinalizeRecords,
  projections: readonly CustomerDebtProjection[],
  afterVoid: readonly LocalPendingChange[],
): Promise<{ source: PaymentAllocation[]; replacement: PaymentAllocation[] }> {
  const projectionOf = (id: string | null) => projections.find((row) => row.customerId === id) ?? null;
  const { customerId, storeId } = replacement.sale;
  return {
    source:
      customerId === originalSale.customerId
        ? []
        : await buildCreditOffsetAllocations({
            customerId: originalSale.customerId,
            pendingChanges: afterVoid,
            offsetAt: reversalSale.updatedAt,
            fallbackStoreId: originalSale.storeId,
            expectedBalanceAfter: projectionOf(originalSale.customerId),
          }),
    replacement: await buildCreditOffsetAllocations({
      customerId,
      pendingChanges: afterVoid,
      records: finalizeOffsetRecords(replacement),
      offsetAt: finalizeOffsetTime(replacement),
      fallbackStoreId: storeId,
      expectedBalanceAfter: projectionOf(customerId),
    }),
  };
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
