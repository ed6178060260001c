import { FormSheet, type FormSheetProps } from '../../../ui/FormSheet';
import { useText } from '../../../ui/use-text';
import { translateSheetText } from './sheet-texts';

type CustomerFormSheetProps = Omit<FormSheetProps, 'cancelLabel' | 'busyLabel'> & { busyLabel?: string };

/** Every form over a customer backs out and saves with the same words. */
export function CustomerFormSheet(props: CustomerFormSheetProps) {
  const t = useText(translateSheetText);
  return (
    <FormSheet cancelLabel={t('customers.sheet.cancel')} busyLabel={t('customers.sheet.saving')} {...props} />
  );
}
