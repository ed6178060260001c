import type { LocalPendingChange, SyncMutation } from '../domain/commands/sync-records';
import type { SyncCommand } from '../domain/commands/wire';
import { readTextField } from '../domain/unchecked-fields';
import { posDatabase } from '../store/database';
import { readWaitingMutations } from '../store/overlay';
import { readAllRows } from '../store/rows';
import { transferLineExecutableQuantity } from './transfer-line-rules';

/** How far the stock shown for a variant can be trusted while commands that touch it are unsettled. */
export type StockSyncTrust = 'pending' | 'rejected' | 'recovering';

export type StockSyncTrustByVariant = ReadonlyMap<string, StockSyncTrust>;

const trustRanks: Record<StockSyncTrust, number> = { pending: 1, rejected: 2, recovering: 3 };

/** A refused command leaves wrong numbers on the screen until everything was read from the server again. */
export function stockSyncTrustOfMutation({
  status,
  authoritativeRefreshAt,
}: Pick<SyncMutation, 'status' | 'authoritativeRefreshAt'>): StockSyncTrust {
  if (status !== 'conflict' && status !== 'rejected') return 'pending';
  return authoritativeRefreshAt == null ? 'recovering' : 'rejected';
}

/** Without the commands that are about to be given up. */
export async function loadStockSyncTrustByVariant(
  givenUp: readonly Pick<SyncMutation, 'id'>[] = [],
): Promise<Map<string, StockSyncTrust>> {
  const givenUpIds = new Set(givenUp.map(({ id }) => id));
  const mutations = (await readWaitingMutations()).filter(({ id }) => !givenUpIds.has(id));
  const ids = new Set(mutations.map(({ id }) => id));
  const changes = ids.size === 0 ? [] : await readAllRows(posDatabase.localPendingChanges);
  return stockSyncTrustByVariant(
    mutations,
    changes.filter(({ mutationId }) => ids.has(mutationId)),
  );
}

export function stockSyncTrustByVariant(
  mutations: readonly SyncMutation[],
  changes: readonly LocalPendingChange[],
): Map<string, StockSyncTrust> {
  const trustByMutation = new Map(mutations.map((row) => [row.id, stockSyncTrustOfMutation(row)]));
  const trustByVariant = new Map<string, StockSyncTrust>();
  const raise = (variantId: string, trust: StockSyncTrust | undefined) => {
    const strongest = strongerTrust(trustByVariant.get(variantId), trust);
    if (strongest) trustByVariant.set(variantId, strongest);
  };
  for (const { id, command } of mutations) {
    for (const variantId of variantsMovedByServer(command)) raise(variantId, trustByMutation.get(id));
  }
  for (const change of changes) {
    const variantId = movedVariantId(change);
    if (variantId !== null) raise(variantId, trustByMutation.get(change.mutationId));
  }
  return trustByVariant;
}

export function strongestStockSyncTrust(
  variantIds: Iterable<string>,
  trustByVariant: StockSyncTrustByVariant = new Map(),
): StockSyncTrust | null {
  let strongest: StockSyncTrust | undefined;
  for (const variantId of variantIds) strongest = strongerTrust(strongest, trustByVariant.get(variantId));
  return strongest ?? null;
}

function strongerTrust(
  left: StockSyncTrust | undefined,
  right: StockSyncTrust | undefined,
): StockSyncTrust | undefined {
  if (left === undefined || right === undefined) return left ?? right;
  return trustRanks[right] > trustRanks[left] ? right : left;
}

/** A seller's transfer carries no movements of its own: the server chooses the lots. */
function variantsMovedByServer({ type, payload }: SyncCommand): string[] {
  if (type !== 'transferDraft.execute') return [];
  const { draft, stockMovements } = payload;
  if (stockMovements.length > 0) return [];
  return draft.lines
    .filter((line) => transferLineExecutableQuantity(line) > 0)
    .map(({ variantId }) => variantId);
}

function movedVariantId({ table, operation, payload }: LocalPendingChange): string | null {
  if (table !== 'stockMovements' || operation !== 'upsert') return null;
  return readTextField(payload, 'variantId');
}
