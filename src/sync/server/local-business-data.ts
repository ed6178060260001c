import type { Table } from 'dexie';
import type { SaleDraft } from '../../domain/records/sale-drafts';
import type { AuthSession } from '../../domain/records/session';
import { openCartPrefix, persistentStore, unfinishedWorkPrefix } from '../../platform/key-value-store';
import { businessDataTables } from '../../store/change-writer';
import { posDatabase } from '../../store/database';
import { deleteRowPacks } from '../../store/row-packs';
import { clearSnapshotStaging } from '../../store/snapshot-staging';
import { clearCurrentStoreContexts } from '../../store/store-context';
import { clearBusinessTables, isLocalDataOwnedBy, loadLocalDataOwner } from '../queue/sync-state';
import { isRememberedAccount, matchesRememberedAccount } from './remembered-account';

export const businessAndStaffTables: readonly Table[] = [
  ...businessDataTables,
  posDatabase.businessStaffProfiles,
];

/** What a transaction names that clears the local business data. */
export const localBusinessDataTables: readonly Table[] = [
  ...businessAndStaffTables,
  posDatabase.localCurrentStoreContexts,
  posDatabase.localDataOwners,
  posDatabase.syncSnapshotStageRecords,
  posDatabase.syncSnapshotStageState,
];

/** One transaction over everything that a change of the account clears or rewrites. */
export async function changeWhoseDevice(work: () => Promise<void>): Promise<void> {
  const { authSession, syncState, syncMutations, localPendingChanges } = posDatabase;
  const tables = [...localBusinessDataTables, authSession, syncState, syncMutations, localPendingChanges];
  await deleteRowPacks();
  await posDatabase.transaction('rw', tables, work);
  // Another window may have packed the old rows until then; what is done stays done if that cannot be undone now.
  await deleteRowPacks().catch(() => undefined);
}

/** Runs inside the caller's transaction over `localBusinessDataTables`. */
export async function clearLocalBusinessData(): Promise<void> {
  await clearLocalTables();
  persistentStore.removeAllUnder(unfinishedWorkPrefix);
  persistentStore.removeAllUnder(openCartPrefix);
}

async function clearLocalTables(): Promise<void> {
  await clearBusinessTables();
  await posDatabase.businessStaffProfiles.clear();
  await clearCurrentStoreContexts();
  await posDatabase.localDataOwners.clear();
  await clearSnapshotStaging();
}

/**
 * Open carts exist only on this device, so they outlast a lost session and wait for their account, as its
 * unsent commands do. Runs inside the caller's transaction over `localBusinessDataTables`.
 */
export async function clearAllButOpenDrafts(): Promise<void> {
  const openDrafts = await loadOpenSaleDrafts();
  await clearLocalTables();
  await posDatabase.saleDrafts.bulkPut(openDrafts);
}

export function loadOpenSaleDrafts(): Promise<SaleDraft[]> {
  return posDatabase.saleDrafts.where('status').equals('draft').toArray();
}

/** Whether the open carts on this device are those of the account, so that a full pull has to leave them. */
export async function ownsOpenDrafts(session: AuthSession): Promise<boolean> {
  if (await loadLocalDataOwner()) return isLocalDataOwnedBy(session);
  return matchesRememberedAccount(session) && (await isClearedDevice());
}

/** Only the remembered account finds its carts again; those of any other one would reach a stranger. */
export async function mayHoldOpenDrafts(): Promise<boolean> {
  const owner = await loadLocalDataOwner();
  return owner ? isRememberedAccount(owner.userId, owner.businessId) : isClearedDevice();
}

/** Without an owner, carts beside other data are from before owners were recorded, and may be anybody's. */
async function isClearedDevice(): Promise<boolean> {
  return (await posDatabase.stores.count()) === 0;
}
