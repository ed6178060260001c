import { Dexie, type DexieOptions, type PromiseExtended, RangeSet, type Table } from 'dexie';
import type { SyncedTable } from '../domain/commands/change-records';
import type {
  LocalPendingChange,
  SyncEntityStatus,
  SyncMutation,
  SyncOutboxEntry,
  SyncSnapshotStageRecord,
  SyncSnapshotStageState,
  SyncState,
} from '../domain/commands/sync-records';
import type { TableRecords } from '../domain/records/record-schemas';
import type { AuthSession, LocalCurrentStoreContext, LocalDataOwner } from '../domain/records/session';
import type { BusinessStaffProfile } from '../domain/records/staff';
import { waitMs } from '../platform/idle';
import { persistentStore } from '../platform/key-value-store';
import { reloadWhenReachable } from '../platform/reload-page';
import { followPageSleep, untilPageWakes, whenPageSleeps } from '../platform/sleeping-page';
import { rowJournal } from './row-journal';
import { declareLatestSchema, declareSchemaVersions, latestSchemaVersion } from './upgrades/schema-versions';

export const posDatabaseName = 'quillet-pos';

/** The version that the database on this device had when it was last opened. */
export const openedVersionKey = 'quillet:database-version';

const reopenMs = 5_000;

/** Dexie adds a member for each table that the schema declares. */
type SyncedTables = { readonly [Name in SyncedTable]: Table<TableRecords[Name], string> };

const DexieWithTables = Dexie as unknown as new (name: string, options: DexieOptions) => Dexie & SyncedTables;

export class PosDatabase extends DexieWithTables {
  /** That the database had when this window opened it first. */
  #firstVersion: number | undefined;
  #isOpeningAgain = false;

  /** Keyed by `membershipId`, as the only table without an `id`. */
  declare readonly businessStaffProfiles: Table<BusinessStaffProfile, string>;

  // This device's own bookkeeping.
  declare readonly authSession: Table<AuthSession, string>;
  declare readonly syncState: Table<SyncState, string>;
  declare readonly syncMutations: Table<SyncMutation, string>;
  declare readonly localPendingChanges: Table<LocalPendingChange, string>;
  declare readonly localCurrentStoreContexts: Table<LocalCurrentStoreContext, string>;
  declare readonly localDataOwners: Table<LocalDataOwner, string>;
  declare readonly syncSnapshotStageRecords: Table<SyncSnapshotStageRecord, string>;
  declare readonly syncSnapshotStageState: Table<SyncSnapshotStageState, string>;

  // Without entries since version 10; the first now keeps the journal of changed rows.
  declare readonly syncOutbox: Table<SyncOutboxEntry, string>;
  declare readonly syncEntityStatus: Table<SyncEntityStatus, string>;

  constructor() {
    // Dexie's own cache never lets go of what is read by a query that a change has called off, and each sale calls off some.
    super(posDatabaseName, { cache: 'disabled' });
    this.#declareTables();
    this.use(rowJournal);
    this.on('versionchange', ({ newVersion }) => {
      if (newVersion !== null) return this.#giveWay();
    });
    followPageSleep();
    whenPageSleeps((isCalledOff) => {
      this.close({ disableAutoOpen: false });
      if (isCalledOff) readAgain();
      void this.#openAgain();
    });
    this.on('ready', () => this.#followConnection(), true);
  }

  /** While the page sleeps, whoever asks for something waits. */
  override open(): PromiseExtended<Dexie> {
    return untilPageWakes ? Dexie.Promise.resolve(untilPageWakes).then(() => this.open()) : super.open();
  }

  #followConnection(): void {
    const database = this.backendDB();
    this.#firstVersion ??= database.version;
    // A newer build has upgraded it while this page slept, and only that build may touch the rows now.
    if (database.version !== this.#firstVersion) {
      void this.#openAgain();
      throw new Dexie.VersionError();
    }
    database.addEventListener('close', () => void this.#openAgain());
  }

  /** Safari takes the database from a page that was long in the background, and opens it again only for a new one. */
  async #openAgain(): Promise<void> {
    if (this.#isOpeningAgain) return;
    this.#isOpeningAgain = true;
    while (!(await this.open().catch(() => null))) {
      await reloadWhenReachable();
      await waitMs(reopenMs);
    }
    this.#isOpeningAgain = false;
  }

  #declareTables(): void {
    const latest = String(latestSchemaVersion);
    if (persistentStore.read(openedVersionKey) === latest) {
      declareLatestSchema(this, () => {
        persistentStore.remove(openedVersionKey);
        window.location.reload();
      });
    } else {
      declareSchemaVersions(this);
      this.on('ready', () => void persistentStore.write(openedVersionKey, latest));
    }
  }

  /**
   * A newer build in another window waits until this one lets go of the database. This build must not
   * touch the upgraded rows either, so it closes for good and starts again as the new one. The answer
   * `false` keeps Dexie from opening the database again in the meantime.
   */
  #giveWay(): false {
    this.close();
    window.location.reload();
    return false;
  }
}

/** Every live query of this window, which waits until it wakes; the database library's own `fire` would tell all windows. */
function readAgain(): void {
  const detail = { all: new RangeSet(-Infinity, [[]]) };
  window.dispatchEvent(new CustomEvent('x-storagemutated-1', { detail }));
}

/** The one database handle of this window. */
export const posDatabase = new PosDatabase();
