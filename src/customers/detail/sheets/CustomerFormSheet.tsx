import { FormSheet, type FormSheetProps } from '../../../ui/FormSheet';
import { useText } from '../../../ui/use-text';
import { translateSheetText } from './sheet-texts';

type CustomerFormSheetProps = Omit<FormSheetProps, 'busyLabel'> & { busyLabel?: string };

/** Every form over a customer saves with the same words. */
export function CustomerFormSheet(props: CustomerFormSheetProps) {
  const t = useText(translateSheetText);
  return <FormSheet busyLabel={t('customers.sheet.saving')} {...props} />;
}
