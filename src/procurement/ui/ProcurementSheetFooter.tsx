// Ends every form of the purchases: back out, or save. It stands outside the form and submits it by its id.
import { Button } from '../../ui/Button';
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
  onCancel: () => void;
}

export function ProcurementSheetFooter({
  form,
  cancelLabel,
  primaryLabel,
  pendingLabel,
  isPending,
  isDisabled = false,
  onCancel,
}: ProcurementSheetFooterProps) {
  const t = useText(translateProcurementText);
  return (
    <>
      <Button look="secondary" disabled={isPending} onClick={onCancel} className="basis-0">
        {cancelLabel ?? t('mobileProcurement.footer.cancel')}
      </Button>
      <Button
        type="submit"
        form={form}
        disabled={isDisabled}
        busy={isPending}
        busyLabel={pendingLabel ?? t('mobileProcurement.footer.saving')}
        className="basis-0"
      >
        {primaryLabel}
      </Button>
    </>
  );
}
