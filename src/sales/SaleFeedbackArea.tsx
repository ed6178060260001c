// What the last action led to, at the top of the screen: done, failed, or a quantity that was not stored.

import { type ReactNode, type RefObject, useEffect, useRef } from 'react';
import { Alert } from '../ui/Alert';
import { Button } from '../ui/Button';
import { IconButton } from '../ui/IconButton';
import { CloseIcon } from '../ui/icons';
import { DoneNotice } from '../ui/toasts';
import { useText } from '../ui/use-text';
import { translateSalesText } from './texts/sales-texts';

export interface SaleFeedbackAreaProps {
  successMessage: string | null;
  errorMessage: string | null;
  onDismissError: () => void;
  quantityErrorItemLabel: string | null;
  quantityRecoveryActionRef: RefObject<HTMLButtonElement | null>;
  onKeepCurrentQuantity: () => void;
}

export function SaleFeedbackArea({
  successMessage,
  errorMessage,
  onDismissError,
  quantityErrorItemLabel,
  quantityRecoveryActionRef,
  onKeepCurrentQuantity,
}: SaleFeedbackAreaProps) {
  const t = useText(translateSalesText);
  return (
    <div className="grid">
      {successMessage !== null && <DoneNotice>{successMessage}</DoneNotice>}
      {errorMessage !== null && (
        <Notice message={errorMessage}>
          <Alert className="pr-1!">
            <div className="flex items-start gap-1">
              <span className="min-w-0 flex-1">{errorMessage}</span>
              <IconButton label={t('sales.new.error.dismiss')} onClick={onDismissError} className="-my-3">
                <CloseIcon className="size-5" />
              </IconButton>
            </div>
          </Alert>
        </Notice>
      )}
      {quantityErrorItemLabel !== null && (
        <Notice message={quantityErrorItemLabel}>
          <Alert
            action={
              <Button
                ref={quantityRecoveryActionRef}
                look="secondary"
                compact
                onClick={onKeepCurrentQuantity}
              >
                {t('sales.new.action.keepCurrentQuantity')}
              </Button>
            }
          >
            {t('sales.new.error.quantityUpdateFailed', { item: quantityErrorItemLabel })}
          </Alert>
        </Notice>
      )}
    </div>
  );
}

/** The seller is often far down among the lines: a new message comes into his view. */
function Notice({ message, children }: { message: string; children: ReactNode }) {
  const boxRef = useRef<HTMLDivElement>(null);
  // biome-ignore lint/correctness/useExhaustiveDependencies: another message is the reason to show it again
  useEffect(() => {
    boxRef.current?.scrollIntoView({ block: 'nearest' });
  }, [message]);
  return (
    <div ref={boxRef} className="px-4 pt-3">
      {children}
    </div>
  );
}
