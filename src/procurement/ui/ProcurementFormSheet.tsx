import { FormSheet, type FormSheetProps } from '../../ui/FormSheet';
import { useText } from '../../ui/use-text';
import { translateProcurementText } from './procurement-texts';

interface ProcurementFormSheetProps
  extends Omit<FormSheetProps, 'cancelLabel' | 'submitLabel' | 'busyLabel'> {
  /** «Отмена» when left out. */
  cancelLabel?: string;
  /** «Сохранить» when left out. */
  primaryLabel?: string;
  /** «Сохраняем…» when left out. */
  pendingLabel?: string;
}

/** Every form of the purchases speaks with the same words. */
export function ProcurementFormSheet({
  cancelLabel,
  primaryLabel,
  pendingLabel,
  ...sheet
}: ProcurementFormSheetProps) {
  const t = useText(translateProcurementText);
  return (
    <FormSheet
      {...sheet}
      cancelLabel={cancelLabel ?? t('mobileProcurement.footer.cancel')}
      submitLabel={primaryLabel ?? t('mobileProcurement.action.save')}
      busyLabel={pendingLabel ?? t('mobileProcurement.footer.saving')}
    />
  );
}
