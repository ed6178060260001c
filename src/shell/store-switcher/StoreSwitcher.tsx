import { useState } from 'react';
import type { Store } from '../../domain/records/stores';
import {
  type StoreSwitchErrorCode,
  storeSwitchErrorKeys,
  translateAppShellText,
} from '../../sync/status/app-shell-texts';
import { Alert } from '../../ui/Alert';
import { Badge } from '../../ui/Badge';
import { Band } from '../../ui/Band';
import { BottomSheet } from '../../ui/BottomSheet';
import { Button } from '../../ui/Button';
import { ColorDot } from '../../ui/ColorDot';
import { focusWithoutScroll } from '../../ui/focus';
import { ButtonRow } from '../../ui/ListRow';
import { useText } from '../../ui/use-text';

export interface StoreSwitcherProps {
  isOpen: boolean;
  currentStoreLabel: string;
  errorCode: StoreSwitchErrorCode | null;
  isConfirming: boolean;
  blockingDraftCount: number;
  /** The store that was picked and has to be confirmed. */
  pendingStore: Store | null;
  stores: readonly Store[];
  currentStoreId: string | null;
  onClose: () => void;
  onClearPendingStore: () => void;
  onConfirmPendingStore: () => void;
  onSelectStore: (storeId: string) => void;
}

const defaultStoreColor = '#d97706';

const focusOnMount = (element: HTMLElement | null) => {
  if (element) focusWithoutScroll(element);
};

export function StoreSwitcher(props: StoreSwitcherProps) {
  const text = useText(translateAppShellText);
  const [pickedStoreId, setPickedStoreId] = useState<string | null>(null);
  if (!props.isOpen) return null;

  const { errorCode, pendingStore, isConfirming } = props;
  const isBlocked = props.blockingDraftCount > 0 || errorCode === 'draft-blocked';
  return (
    <BottomSheet
      compact
      title={text('appShell.storeSwitcher.title')}
      description={text('appShell.storeSwitcher.description', { store: props.currentStoreLabel })}
      closeDisabled={isConfirming}
      onClose={props.onClose}
      footer={
        pendingStore && (
          <>
            <Button
              // Another store, or a draft in the way, brings the focus back to the safe choice.
              key={`${pendingStore.id}:${errorCode === 'draft-blocked'}`}
              ref={focusOnMount}
              look="secondary"
              disabled={isConfirming}
              onClick={props.onClearPendingStore}
            >
              {text('appShell.storeSwitcher.stay')}
            </Button>
            <Button
              disabled={isBlocked && !isConfirming}
              aria-disabled={isConfirming || undefined}
              busy={isConfirming}
              busyLabel={text('appShell.storeSwitcher.switching')}
              onClick={props.onConfirmPendingStore}
            >
              {text('appShell.storeSwitcher.confirm')}
            </Button>
          </>
        )
      }
    >
      <div className="flex flex-col gap-3">
        {errorCode && <Alert>{text(storeSwitchErrorKeys[errorCode])}</Alert>}
        {props.blockingDraftCount > 0 && errorCode !== 'draft-blocked' && (
          <Alert tone="warning">{text('appShell.storeSwitcher.draftWarning')}</Alert>
        )}
        {pendingStore ? (
          <div>
            <h3 className="text-heading">
              {text('appShell.storeSwitcher.confirmTitle', { store: pendingStore.name })}
            </h3>
            <p className="mt-1 text-ink-muted">{text('appShell.storeSwitcher.confirmDescription')}</p>
          </div>
        ) : (
          <Band divided>
            {props.stores.map((store) => (
              <StoreRow
                key={store.id}
                store={store}
                isCurrent={store.id === props.currentStoreId}
                takesFocus={store.id === pickedStoreId}
                onSelect={() => {
                  setPickedStoreId(store.id);
                  props.onSelectStore(store.id);
                }}
              />
            ))}
          </Band>
        )}
      </div>
    </BottomSheet>
  );
}

interface StoreRowProps {
  store: Store;
  isCurrent: boolean;
  takesFocus: boolean;
  onSelect: () => void;
}

function StoreRow({ store, isCurrent, takesFocus, onSelect }: StoreRowProps) {
  const text = useText(translateAppShellText);
  return (
    <ButtonRow
      chosen={isCurrent}
      ref={takesFocus ? focusOnMount : undefined}
      aria-label={text(
        isCurrent ? 'appShell.storeSwitcher.selectedAria' : 'appShell.storeSwitcher.switchAria',
        { store: store.name },
      )}
      onClick={onSelect}
    >
      <span className="flex items-center gap-3">
        <ColorDot color={store.color ?? defaultStoreColor} />
        <span className="min-w-0 flex-1">
          <span className="block font-semibold">{store.name}</span>
          {isCurrent && (
            <span className="block text-ink-muted text-small">
              {text('appShell.storeSwitcher.selectedLabel')}
            </span>
          )}
        </span>
        {isCurrent && <Badge tone="action">{text('appShell.storeSwitcher.currentBadge')}</Badge>}
      </span>
    </ButtonRow>
  );
}
