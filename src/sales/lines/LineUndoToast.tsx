import type { FocusEvent, RefObject } from 'react';
import { lineDisplayLabel } from '../../domain/records/names';
import type { SaleDraftLine } from '../../domain/records/sale-drafts';
import { classNames } from '../../ui/styles';
import { toastStyle } from '../../ui/toasts';
import { useText } from '../../ui/use-text';
import { translateSalesText } from '../texts/sales-texts';

export interface LineUndoToastProps {
  line: Pick<SaleDraftLine, 'itemLabel' | 'colorNote'>;
  hasRestoreError: boolean;
  restoreErrorId: string;
  isRestoring: boolean;
  undoButtonRef: RefObject<HTMLButtonElement | null>;
  onFocusWithinChange: (hasFocus: boolean) => void;
  onUndo: () => void;
}

/** A line that was just removed can be had back for a few seconds. */
export function LineUndoToast({
  line,
  hasRestoreError,
  restoreErrorId,
  isRestoring,
  undoButtonRef,
  onFocusWithinChange,
  onUndo,
}: LineUndoToastProps) {
  const t = useText(translateSalesText);
  const item = lineDisplayLabel(line);
  const action = isRestoring ? 'restoring' : hasRestoreError ? 'retry' : 'restore';
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: it only hears whether its button has the focus
    <div
      onFocus={() => onFocusWithinChange(true)}
      onBlur={({ currentTarget, relatedTarget }: FocusEvent) => {
        if (!currentTarget.contains(relatedTarget)) onFocusWithinChange(false);
      }}
      className={toastStyle}
    >
      <p
        id={restoreErrorId}
        role={hasRestoreError ? 'alert' : 'status'}
        className={classNames(
          'min-w-[min(7rem,48%)] flex-1 wrap-anywhere',
          !hasRestoreError && 'line-clamp-2',
        )}
      >
        {t(hasRestoreError ? 'sales.new.undo.error.restoreFailed' : 'sales.new.undo.lineRemoved', { item })}
      </p>
      <button
        ref={undoButtonRef}
        type="button"
        disabled={isRestoring}
        aria-busy={isRestoring || undefined}
        aria-describedby={restoreErrorId}
        onClick={onUndo}
        className="-mr-2 min-h-11 rounded-full px-2 font-semibold text-toast-action outline-on-toast transition-[scale] active:scale-[0.97]"
      >
        {t(`sales.new.undo.action.${action}`)}
      </button>
    </div>
  );
}
