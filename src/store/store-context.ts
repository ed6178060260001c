import type { Table } from 'dexie';
import type { ChangeRecord } from '../domain/commands/change-records';
import {
  isSameJsonValue,
  type SelectedStoreSource,
  type VisibilityIdentity,
  visibilityIdentitySchema,
} from '../domain/commands/sync-records';
import {
  type AuthSession,
  type LocalCurrentStoreContext,
  localCurrentStoreContextSchema,
  type StoreContextSource,
} from '../domain/records/session';
import type { Store } from '../domain/records/stores';
import { readBooleanField, readCountField, readTextField } from '../domain/unchecked-fields';
import { keepZone } from '../platform/query-zone';
import { posDatabase } from './database';
import { watchTables } from './kept-states';

type OwnerIdentity = Extract<VisibilityIdentity, { role: 'owner' }>;
type ChosenStore = Pick<LocalCurrentStoreContext, 'storeId' | 'source'>;

interface BusinessScope {
  businessId: string;
  membershipId: string;
}

const unresolvedStore: ChosenStore = { storeId: null, source: 'unresolved' };

export function getSessionBusinessScope(session: AuthSession): BusinessScope | null {
  const { businessId, membershipId } = session.user;
  return businessId && membershipId ? { businessId, membershipId } : null;
}

/** A device that serves several accounts keeps one context for each. */
export function formatStoreContextId(businessId: string, membershipId: string, deviceId: string): string {
  return `${businessId}:${membershipId}:${deviceId}`;
}

export async function loadActiveBusinessStores(businessId: string): Promise<Store[]> {
  const stores = await posDatabase.stores
    .where('[businessId+status]')
    .equals([businessId, 'active'])
    .toArray();
  return stores.sort(
    (left, right) => left.sortOrder - right.sortOrder || left.name.localeCompare(right.name, 'ru'),
  );
}

export async function loadMembershipScopeEpoch(
  businessId: string,
  membershipId: string,
): Promise<number | null> {
  const epoch = await posDatabase.membershipStoreScopeEpochs
    .where('[businessId+membershipId]')
    .equals([businessId, membershipId])
    .first();
  return epoch?.scopeEpoch ?? null;
}

/** A seller with two stores has none: only the server can say where he works. */
export async function findSellerAssignedStore(
  businessId: string,
  membershipId: string,
  activeStores: readonly Store[] | Promise<readonly Store[]>,
): Promise<string | null> {
  const [stores, assignments] = await Promise.all([
    activeStores,
    posDatabase.businessMembershipStoreAssignments
      .where('[businessId+membershipId]')
      .equals([businessId, membershipId])
      .toArray(),
  ]);
  const [assigned, ...others] = assignments.filter(
    ({ isActive, storeId }) => isActive && isAmong(stores, storeId),
  );
  return assigned && others.length === 0 ? assigned.storeId : null;
}

function isAmong(stores: readonly Store[], storeId: string | null): storeId is string {
  return stores.some(({ id }) => id === storeId);
}

/** A store that the owner picked stays; one that he merely got stays as long as the last pull knew it. */
export function chooseOwnerStore(
  existing: ChosenStore | null,
  activeStores: readonly Store[],
  remembered: OwnerIdentity | null,
): ChosenStore {
  if (existing?.source === 'owner-selected' && isAmong(activeStores, existing.storeId)) {
    return { storeId: existing.storeId, source: 'owner-selected' };
  }
  if (remembered && isAmong(activeStores, remembered.selectedStoreId)) {
    const wasPicked = remembered.selectedStoreSource === 'owner-selected';
    return { storeId: remembered.selectedStoreId, source: wasPicked ? 'owner-selected' : 'owner-default' };
  }
  const [first] = activeStores;
  return first ? { storeId: first.id, source: 'owner-default' } : unresolvedStore;
}

/** The store that the device should work in now; stores nothing. */
export async function resolveCurrentStoreContext(
  session: AuthSession,
  deviceId: string,
  loadingStored = readStoredStoreContext(session, deviceId),
): Promise<LocalCurrentStoreContext | null> {
  const scope = getSessionBusinessScope(session);
  if (!scope) return null;
  const isSeller = session.user.role === 'seller';
  const loadingStores = loadActiveBusinessStores(scope.businessId);
  const [existing, activeStores, assigned, scopeEpoch, syncState] = await Promise.all([
    loadingStored,
    loadingStores,
    isSeller ? sellerStore(scope, loadingStores) : null,
    loadMembershipScopeEpoch(scope.businessId, scope.membershipId),
    posDatabase.syncState.get('sync'),
  ]);
  const chosen =
    assigned ??
    chooseOwnerStore(existing, activeStores, ownerIdentityOf(session, syncState?.visibilityIdentity));
  return buildStoreContext({ session, scope, deviceId, chosen, scopeEpoch, now: Date.now() });
}

async function sellerStore(
  scope: BusinessScope,
  activeStores: Promise<readonly Store[]>,
): Promise<ChosenStore> {
  const storeId = await findSellerAssignedStore(scope.businessId, scope.membershipId, activeStores);
  return storeId ? { storeId, source: 'seller-assignment' } : unresolvedStore;
}

function ownerIdentityOf(
  { user }: AuthSession,
  identity: VisibilityIdentity | null | undefined,
): OwnerIdentity | null {
  const isOwn =
    identity?.role === 'owner' &&
    identity.userId === user.id &&
    identity.businessId === user.businessId &&
    identity.membershipId === user.membershipId;
  return isOwn ? identity : null;
}

function buildStoreContext(input: {
  session: AuthSession;
  scope: BusinessScope;
  deviceId: string;
  chosen: ChosenStore;
  scopeEpoch: number | null;
  now: number;
}): LocalCurrentStoreContext {
  const { scope, deviceId } = input;
  return localCurrentStoreContextSchema.parse({
    id: formatStoreContextId(scope.businessId, scope.membershipId, deviceId),
    ...scope,
    userId: input.session.user.id,
    deviceId,
    ...input.chosen,
    scopeEpoch: input.scopeEpoch,
    updatedAt: input.now,
  });
}

/** Writes only a context that changes: every screen reads its rows again after a write, and every tap comes by here. */
export async function saveResolvedStoreContext(
  session: AuthSession,
  deviceId: string,
): Promise<LocalCurrentStoreContext | null> {
  const resolve = async () => {
    const loadingStored = readStoredStoreContext(session, deviceId);
    const [stored, context] = await Promise.all([
      loadingStored,
      resolveCurrentStoreContext(session, deviceId, loadingStored),
    ]);
    const isSame = !context || isSameJsonValue(stored, { ...context, updatedAt: stored?.updatedAt });
    return isSame ? { stored, changed: null } : { stored, changed: context };
  };
  // A transaction that may write waits for all that read.
  const { stored, changed } = await posDatabase.transaction('r', currentStoreTables, resolve);
  if (!changed) return stored;
  return posDatabase.transaction('rw', currentStoreTables, async () => {
    const latest = await resolve();
    if (latest.changed) await posDatabase.localCurrentStoreContexts.put(latest.changed);
    return latest.changed ?? latest.stored;
  });
}

/** What the current store follows from, for a transaction that asks for it. */
export const currentStoreTables: readonly Table[] = [
  posDatabase.localCurrentStoreContexts,
  posDatabase.stores,
  posDatabase.membershipStoreScopeEpochs,
  posDatabase.businessMembershipStoreAssignments,
  posDatabase.syncState,
];

/** For mutators: the current store, stored as what the device works in. Null when nobody is signed in. */
export async function refreshCurrentStoreContext(): Promise<LocalCurrentStoreContext | null> {
  const device = await loadSignedInDevice();
  return device && saveResolvedStoreContext(device.session, device.deviceId);
}

/** For screens, whose live reads must not write. */
export async function computeCurrentStoreContext(): Promise<LocalCurrentStoreContext | null> {
  const device = await loadSignedInDevice();
  return device && resolveCurrentStoreContext(device.session, device.deviceId);
}

/**
 * For what is read before its screen is opened. Every sync writes the sync state: a live query with this runs again only
 * when something else has changed from which the store follows.
 */
export async function computeStoreContextAhead(): Promise<LocalCurrentStoreContext | null> {
  const { authSession, syncState } = posDatabase;
  const others = [authSession, ...currentStoreTables].filter((table) => table !== syncState);
  await watchTables(others.map(({ name }) => name));
  // It does not see what a timer reads.
  return keepZone(
    new Promise((resolve, reject) => {
      setTimeout(() => computeCurrentStoreContext().then(resolve, reject));
    }),
  );
}

async function loadSignedInDevice(): Promise<{ session: AuthSession; deviceId: string } | null> {
  const [session, syncState] = await Promise.all([
    posDatabase.authSession.get('session'),
    posDatabase.syncState.get('sync'),
  ]);
  return session && syncState ? { session, deviceId: syncState.deviceId } : null;
}

export async function readStoredStoreContext(
  session: AuthSession | null,
  deviceId: string,
): Promise<LocalCurrentStoreContext | null> {
  const id = storeContextIdOf(session, deviceId);
  return (id && (await posDatabase.localCurrentStoreContexts.get(id))) || null;
}

export function storeContextIdOf(session: AuthSession | null, deviceId: string): string | null {
  const scope = session && getSessionBusinessScope(session);
  return scope && formatStoreContextId(scope.businessId, scope.membershipId, deviceId);
}

/** The user's own choice, in the store switcher. */
export async function saveSelectedStoreContext(
  session: AuthSession,
  deviceId: string,
  storeId: string,
  now = Date.now(),
): Promise<LocalCurrentStoreContext> {
  const scope = getSessionBusinessScope(session);
  if (!scope) throw new Error('Пользователь не привязан к бизнесу.');
  const { businessId, membershipId } = scope;
  const isSeller = session.user.role === 'seller';
  return posDatabase.transaction('rw', currentStoreTables, async () => {
    const activeStores = await loadActiveBusinessStores(businessId);
    if (!isAmong(activeStores, storeId)) throw new Error('Выбранный магазин недоступен.');
    if (isSeller && storeId !== (await findSellerAssignedStore(businessId, membershipId, activeStores))) {
      throw new Error('Продавец может работать только в назначенном магазине.');
    }
    const context = buildStoreContext({
      session,
      scope,
      deviceId,
      chosen: { storeId, source: isSeller ? 'seller-assignment' : 'owner-selected' },
      scopeEpoch: await loadMembershipScopeEpoch(businessId, membershipId),
      now,
    });
    await posDatabase.localCurrentStoreContexts.put(context);
    return context;
  });
}

export async function deleteCurrentStoreContext(
  session: AuthSession | null,
  deviceId: string,
): Promise<void> {
  const id = storeContextIdOf(session, deviceId);
  if (id) await posDatabase.localCurrentStoreContexts.delete(id);
}

export async function clearCurrentStoreContexts(): Promise<void> {
  await posDatabase.localCurrentStoreContexts.clear();
}

/**
 * What the server lets this member see. After a pull the sync hands in the store and source of the context
 * that it has just stored: without them the identity would remember the first store in order, and an owner's
 * default store would change by itself as soon as another store sorts before it.
 */
export async function resolveVisibilityIdentity(
  session: AuthSession,
  deviceId: string,
  preferredOwnerStoreId: string | null = null,
  preferredOwnerStoreSource: StoreContextSource = 'unresolved',
): Promise<VisibilityIdentity | null> {
  const scope = getSessionBusinessScope(session);
  if (!scope) return null;
  const activeStores = await loadActiveBusinessStores(scope.businessId);
  const member = { userId: session.user.id, ...scope };

  if (session.user.role !== 'owner') {
    const assignedStoreId = await findSellerAssignedStore(scope.businessId, scope.membershipId, activeStores);
    return visibilityIdentitySchema.parse({
      role: 'seller',
      ...member,
      assignedStoreId,
      ...(await storeVisibility(scope.businessId, assignedStoreId, activeStores)),
    });
  }

  const context = await readStoredStoreContext(session, deviceId);
  const picked = context?.source === 'owner-selected' ? context : null;
  const preferred = { storeId: preferredOwnerStoreId, source: preferredOwnerStoreSource };
  const selected = [picked, preferred].find((choice) => choice && isAmong(activeStores, choice.storeId));
  const selectedStoreId = selected?.storeId ?? activeStores[0]?.id ?? null;
  return visibilityIdentitySchema.parse({
    role: 'owner',
    ...member,
    selectedStoreId,
    selectedStoreSource: ownerStoreSource(selectedStoreId, selected?.source),
    ...(await storeVisibility(scope.businessId, selectedStoreId, activeStores)),
  });
}

function ownerStoreSource(
  storeId: string | null,
  source: StoreContextSource | undefined,
): SelectedStoreSource {
  if (storeId === null) return 'unresolved';
  return source === 'owner-selected' ? 'owner-selected' : 'owner-default';
}

async function storeVisibility(businessId: string, storeId: string | null, activeStores: readonly Store[]) {
  const access =
    storeId === null
      ? []
      : await posDatabase.storeLocationAccess
          .where('[businessId+storeId]')
          .equals([businessId, storeId])
          .toArray();
  return {
    primaryStockLocationId: activeStores.find(({ id }) => id === storeId)?.primaryStockLocationId ?? null,
    activeStoreIds: activeStores.map(({ id }) => id).sort(),
    locationAccess: access
      .map(({ locationId, canViewStock, canTransferFrom, canReceiveInto }) => ({
        locationId,
        canViewStock,
        canTransferFrom,
        canReceiveInto,
      }))
      .sort((left, right) => (left.locationId < right.locationId ? -1 : 1)),
  };
}

/** Whether pulled changes take a store away from the member, or give him another one. */
export function isStoreScopeChanged(
  context: LocalCurrentStoreContext | null | undefined,
  changes: readonly ChangeRecord[],
): boolean {
  return context ? changes.some((change) => altersStoreScope(context, change)) : false;
}

function altersStoreScope(context: LocalCurrentStoreContext, { table, payload }: ChangeRecord): boolean {
  const isOwnMembership =
    readTextField(payload, 'membershipId') === context.membershipId &&
    readTextField(payload, 'businessId') === context.businessId;
  switch (table) {
    case 'membershipStoreScopeEpochs': {
      const scopeEpoch = readCountField(payload, 'scopeEpoch');
      return isOwnMembership && (scopeEpoch === null || scopeEpoch !== context.scopeEpoch);
    }
    case 'businessMembershipStoreAssignments': {
      const storeId = readTextField(payload, 'storeId');
      const isActive = readBooleanField(payload, 'isActive');
      if (!isOwnMembership) return false;
      if (storeId === null || isActive === null) return true;
      return storeId === context.storeId ? !isActive : isActive;
    }
    case 'stores':
      return (
        context.storeId !== null &&
        readTextField(payload, 'id') === context.storeId &&
        readTextField(payload, 'status') !== 'active'
      );
    default:
      return false;
  }
}
