import { useState } from 'react';
import type { AuthSession } from '../../domain/records/session';
import type { Store } from '../../domain/records/stores';
import { useSyncContext } from '../../session/SyncProvider';
import { useCurrentCapabilities } from '../../session/use-current-capabilities';
import { loadActiveBusinessStores } from '../../store/store-context';
import { type StoreSwitchErrorCode, translateAppShellText } from '../../sync/status/app-shell-texts';
import { useLiveQuery } from '../../ui/use-live-query';
import { useSingleRun } from '../../ui/use-single-run';
import { useStateUntil } from '../../ui/use-state-until';
import { useText } from '../../ui/use-text';
import { countOpenSaleDrafts } from './open-sale-drafts';

export interface StoreSwitcherState {
  stores: readonly Store[];
  currentStore: Store | null;
  currentStoreId: string | null;
  isOpen: boolean;
  errorCode: StoreSwitchErrorCode | null;
  pendingStore: Store | null;
  isConfirming: boolean;
  blockingDraftCount: number;
  open: () => void;
  close: () => void;
  clearPendingStore: () => void;
  selectStore: (storeId: string) => Promise<void>;
  confirmPendingStore: () => Promise<void>;
}

let storesAtStart: readonly Store[] | undefined;

/** For an app that is being opened: the strip with the store's name stands there at once, and pushes nothing down. */
export async function readStoresAhead(session: AuthSession | null): Promise<void> {
  storesAtStart = await loadStoresOf(session?.user.businessId);
}

/** Only the first drawing gets them: whoever signs in next may have others. */
function takeStoresReadAhead(): readonly Store[] {
  const taken = storesAtStart ?? [];
  storesAtStart = undefined;
  return taken;
}

async function loadStoresOf(businessId: string | null | undefined): Promise<readonly Store[]> {
  return businessId ? loadActiveBusinessStores(businessId) : [];
}

/** Another page starts the choice anew, but leaves the sheet open. */
export function useStoreSwitcher(path: string): StoreSwitcherState {
  const { session, syncState, currentStoreContext, selectCurrentStore } = useSyncContext();
  const businessId = session?.user.businessId ?? null;
  // While a seller's data are exchanged for those of another store, the context comes and goes a moment apart from them.
  const seen = syncState?.visibilityIdentity;
  const assignedStoreId = seen?.role === 'seller' ? seen.assignedStoreId : null;
  const currentStoreId = currentStoreContext?.storeId ?? assignedStoreId;
  const [readAhead] = useState(takeStoresReadAhead);
  const stores = useLiveQuery(() => loadStoresOf(businessId), [businessId], readAhead);
  const blockingDraftCount =
    useLiveQuery(() => countOpenSaleDrafts(currentStoreContext), [currentStoreContext]) ?? 0;

  const [isOpen, setOpen] = useState(false);
  const [errorCode, setErrorCode] = useStateUntil<StoreSwitchErrorCode | null>(path, null);
  const [pendingStoreId, setPendingStoreId] = useStateUntil<string | null>(path, null);
  const confirming = useSingleRun();

  function start(nextOpen: boolean) {
    setOpen(nextOpen);
    setErrorCode(null);
    setPendingStoreId(null);
  }

  async function selectStore(storeId: string) {
    if (storeId !== currentStoreId) {
      if (blockingDraftCount > 0) return setErrorCode('draft-blocked');
      setErrorCode(null);
      return setPendingStoreId(storeId);
    }
    if (currentStoreContext?.source !== 'owner-default') return start(false);
    // The owner merely got this store; now it is his choice.
    start(false);
    try {
      await selectCurrentStore(storeId);
    } catch {
      setOpen(true);
      setErrorCode('select-failed');
    }
  }

  async function confirmPendingStore() {
    if (pendingStoreId === null) return;
    const failure = await switchTo(pendingStoreId);
    if (failure) setErrorCode(failure);
    else start(false);
  }

  async function switchTo(storeId: string): Promise<StoreSwitchErrorCode | null> {
    try {
      if ((await countOpenSaleDrafts(currentStoreContext)) > 0) return 'draft-blocked';
    } catch {
      return 'draft-check-failed';
    }
    setErrorCode(null);
    try {
      await selectCurrentStore(storeId);
      return null;
    } catch {
      return 'switch-failed';
    }
  }

  return {
    stores,
    currentStore: stores.find(({ id }) => id === currentStoreId) ?? null,
    currentStoreId,
    isOpen,
    errorCode,
    pendingStore: stores.find(({ id }) => id === pendingStoreId) ?? null,
    isConfirming: confirming.isRunning,
    blockingDraftCount,
    open: () => start(true),
    close: () => start(false),
    clearPendingStore: () => setPendingStoreId(null),
    selectStore,
    confirmPendingStore: () => confirming.run(confirmPendingStore),
  };
}

export function useStoreLabel({ currentStore, currentStoreId, stores }: StoreSwitcherState): string {
  const text = useText(translateAppShellText);
  const { isSeller } = useCurrentCapabilities();
  if (currentStore) return currentStore.name;
  if (currentStoreId) return text('appShell.store.selectedFallback');
  if (stores.length === 0) return text('appShell.store.notConfigured');
  return text(isSeller ? 'appShell.store.notAssigned' : 'appShell.store.notSelected');
}
