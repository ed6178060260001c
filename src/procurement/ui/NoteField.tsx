import { procurementTextLimits } from '../../domain/records/limits';
import { TextAreaField, type TextAreaFieldProps } from '../../ui/Field';
import { useText } from '../../ui/use-text';
import { translateProcurementText } from './procurement-texts';

/** What does not fit into any other field; the label says where it is more than a note. */
export function NoteField(
  field: Pick<TextAreaFieldProps, 'value' | 'onText' | 'placeholder' | 'className'> & { label?: string },
) {
  const t = useText(translateProcurementText);
  return (
    <TextAreaField
      label={t('mobileProcurement.field.note')}
      maxLength={procurementTextLimits.note}
      {...field}
    />
  );
}
