// Ends every form of the purchases.
import { FormFooter } from '../../ui/FormFooter';
import { useText } from '../../ui/use-text';
import { translateProcurementText } from './procurement-texts';

export interface ProcurementSheetFooterProps {
  form: string;
  /** «Отмена» when left out. */
  cancelLabel?: string;
  primaryLabel: string;
  /** What the button says while it saves; «Сохраняем…» when left out. */
  pendingLabel?: string;
  isPending: boolean;
  isDisabled?: boolean;
  isDanger?: boolean;
  onCancel: () => void;
}

export function ProcurementSheetFooter({
  cancelLabel,
  primaryLabel,
  pendingLabel,
  isPending,
  ...footer
}: ProcurementSheetFooterProps) {
  const t = useText(translateProcurementText);
  return (
    <FormFooter
      {...footer}
      cancelLabel={cancelLabel ?? t('mobileProcurement.footer.cancel')}
      submitLabel={primaryLabel}
      busyLabel={pendingLabel ?? t('mobileProcurement.footer.saving')}
      isBusy={isPending}
    />
  );
}
