import type { MutationStatus, SyncMutation } from '../../domain/commands/sync-records';
import { isPlainObject } from '../../domain/unchecked-fields';
import { posDatabase } from '../../store/database';
import { unresolvedMutationStatuses } from '../../store/overlay';
import { readAllRows, readKeysByIndex } from '../../store/rows';
import {
  changeQueue,
  changeWhatIsFound,
  deletePendingChangesOf,
  loadMutationsWithStatus,
  storeWithoutPendingChanges,
} from './mutation-store';
import {
  failedMutationStatuses,
  finalMutationStatuses,
  isFailed,
  isRestoreReplay,
  isSaleCorrectionCommand,
  markReplaced,
  markSuperseded,
  needsManualReconciliation,
} from './mutations';

const saleCorrectionSupersedableStatuses: readonly MutationStatus[] = [
  'queued',
  'auth_blocked',
  ...failedMutationStatuses,
];

const legacyMergeRejectionCodes = [
  'merge-command-upgrade-required',
  'immutable-history-required',
  'invalid-command',
];
const legacyMergeSupersededMessage =
  'Устаревшее объединение товаров отменено после полного обновления. Продажи, склад и закупки загружены с сервера без перезаписи истории.';
const repeatedVoidMessage = 'Эта попытка заменена более новой командой и больше не блокирует синхронизацию.';

/** Retires the edits of finished sales that old versions queued: the server no longer takes them. */
export async function supersedeSaleCorrections({
  afterAuthoritativePull,
}: {
  afterAuthoritativePull: boolean;
}): Promise<void> {
  const now = Date.now();
  const statuses: readonly MutationStatus[] = afterAuthoritativePull
    ? [...saleCorrectionSupersedableStatuses, 'retryable']
    : saleCorrectionSupersedableStatuses;
  await changeWhatIsFound(
    async () =>
      (await loadMutationsWithStatus(statuses)).filter(
        (mutation) => isSaleCorrectionCommand(mutation) && !isRestoreReplay(mutation),
      ),
    (open) => storeWithoutPendingChanges(open.map((mutation) => markSuperseded(mutation, now))),
  );
  await dropLeftoverPendingChanges(isSaleCorrectionCommand);
}

/** Merges of old versions rewrote history; those that the server refused are given up. */
export async function supersedeLegacyProductMerges(): Promise<void> {
  const now = Date.now();
  await changeWhatIsFound(
    async () =>
      (await loadMutationsWithStatus(failedMutationStatuses)).filter(
        (mutation) =>
          isLegacyProductMergeCommand(mutation) &&
          mutation.lastErrorCode !== null &&
          legacyMergeRejectionCodes.includes(mutation.lastErrorCode),
      ),
    (refused) =>
      storeWithoutPendingChanges(
        refused.map((mutation) =>
          markSuperseded(mutation, now, mutation.lastErrorCode, legacyMergeSupersededMessage),
        ),
      ),
  );
  await dropLeftoverPendingChanges(
    (mutation) => mutation.status === 'superseded' && isLegacyProductMergeCommand(mutation),
  );
}

export function isLegacyProductMergeCommand({ command }: SyncMutation): boolean {
  if (command.type !== 'product.merge') return false;
  // A stored command may be older than the payload's type.
  const payload: unknown = command.payload;
  if (!isPlainObject(payload)) return true;
  return [
    'sourceBaseUpdatedAt',
    'sourceVariantBaseUpdatedAt',
    'targetBaseUpdatedAt',
    'targetVariantBaseUpdatedAt',
    'sourceProduct',
    'sourceVariant',
  ].some((field) => (payload[field] ?? null) === null);
}

/** Settled commands have no pending changes, but old versions left some behind. */
async function dropLeftoverPendingChanges(isMeant: (mutation: SyncMutation) => boolean): Promise<void> {
  const { localPendingChanges, syncMutations } = posDatabase;
  const changes = await readAllRows(localPendingChanges);
  const open = new Set(await readKeysByIndex(syncMutations, 'status', unresolvedMutationStatuses));
  const leftover = new Set(changes.map(({ mutationId }) => mutationId).filter((id) => !open.has(id)));
  if (leftover.size === 0) return;
  await changeQueue(async () => {
    const mutations = (await syncMutations.bulkGet([...leftover])).filter(
      (mutation) => mutation !== undefined,
    );
    await deletePendingChangesOf(
      mutations.filter((mutation) => finalMutationStatuses.includes(mutation.status) && isMeant(mutation)),
    );
  });
}

/**
 * A refused void blocks its sale until a newer void of the same sale takes its place. The newest one stays,
 * whatever became of it.
 */
export async function supersedeRepeatedSaleVoids(): Promise<void> {
  const now = Date.now();
  await changeQueue(async () => {
    const failedVoids = (await loadMutationsWithStatus(failedMutationStatuses)).filter(saleVoidSupersedeKey);
    const oldest = failedVoids[0];
    if (!oldest) return;

    const sinceThen = posDatabase.syncMutations.where('createdAt').aboveOrEqual(oldest.createdAt);
    const replaced = replacedSaleVoids(await sinceThen.reverse().toArray());
    await storeWithoutPendingChanges(
      replaced.map((mutation) => markReplaced(mutation, now, repeatedVoidMessage)),
    );
  });
}

function replacedSaleVoids(newestFirst: readonly SyncMutation[]): SyncMutation[] {
  const voidedSales = new Set<string>();
  return newestFirst.filter((mutation) => {
    const key = saleVoidSupersedeKey(mutation);
    const isOutOfPlay =
      mutation.status === 'superseded' || isRestoreReplay(mutation) || needsManualReconciliation(mutation);
    if (key === null || isOutOfPlay) return false;
    if (voidedSales.has(key) && isFailed(mutation)) return true;
    voidedSales.add(key);
    return false;
  });
}

export function saleVoidSupersedeKey({ command, userId }: SyncMutation): string | null {
  if (command.type !== 'sale.void') return null;
  return `${userId ?? 'anonymous'}:sale.void:${command.payload.originalSale.id}`;
}
