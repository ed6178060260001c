import { FormSheet, type FormSheetProps } from '../../ui/FormSheet';
import { useText } from '../../ui/use-text';
import { translateProcurementText } from './procurement-texts';

type ProcurementFormSheetProps = Omit<FormSheetProps, 'submitLabel' | 'busyLabel'> &
  Partial<Pick<FormSheetProps, 'submitLabel' | 'busyLabel'>>;

/** Every form of the purchases saves with the same words, where it has none of its own. */
export function ProcurementFormSheet(props: ProcurementFormSheetProps) {
  const t = useText(translateProcurementText);
  return (
    <FormSheet
      submitLabel={t('mobileProcurement.action.save')}
      busyLabel={t('mobileProcurement.footer.saving')}
      {...props}
    />
  );
}
