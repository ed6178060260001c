// Asks before something is taken away. The safe answer has the focus.
import type { ReactNode } from 'react';
import { useId, useRef } from 'react';
import { translateUiText } from '../domain/text/labels';
import { Alert } from './Alert';
import { BottomSheet } from './BottomSheet';
import { Button } from './Button';
import { useText } from './use-text';

export interface ConfirmSheetProps {
  title: string;
  description: string;
  /** What a screen reader says besides. */
  instruction?: string;
  /** What it will lead to, a message box. */
  children?: ReactNode;
  /** Only where «Отмена» could be taken for the deed itself. */
  cancelLabel?: string;
  confirmLabel: string;
  /** Of the button that goes on: red, unless what goes can be had again. */
  look?: 'danger' | 'primary';
  isConfirming?: boolean;
  confirmingLabel?: string;
  error?: ReactNode;
  onCancel: () => void;
  onConfirm: () => void;
}

export function ConfirmSheet({
  title,
  description,
  instruction,
  children,
  cancelLabel,
  confirmLabel,
  look = 'danger',
  isConfirming = false,
  confirmingLabel,
  error = null,
  onCancel,
  onConfirm,
}: ConfirmSheetProps) {
  const t = useText(translateUiText);
  const cancelRef = useRef<HTMLButtonElement>(null);
  const errorId = useId();
  return (
    <BottomSheet
      compact
      title={title}
      description={description}
      descriptionMode="visible"
      closeDisabled={isConfirming}
      initialFocusRef={cancelRef}
      onClose={onCancel}
      footer={
        <>
          {error && (
            <Alert id={errorId} className="basis-full">
              {error}
            </Alert>
          )}
          <Button ref={cancelRef} look="secondary" disabled={isConfirming} onClick={onCancel}>
            {cancelLabel ?? t('uiText.common.cancel')}
          </Button>
          <Button
            // A failure moves the focus to the button that tries again.
            key={error ? 'retry' : 'confirm'}
            autoFocus={Boolean(error)}
            look={look}
            busy={isConfirming}
            busyLabel={confirmingLabel}
            aria-describedby={error ? errorId : undefined}
            onClick={onConfirm}
          >
            {confirmLabel}
          </Button>
        </>
      }
    >
      {instruction && <p className="sr-only">{instruction}</p>}
      {children}
    </BottomSheet>
  );
}
