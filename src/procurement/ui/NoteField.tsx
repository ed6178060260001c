import { procurementTextLimits } from '../../domain/records/limits';
import { Field, type FieldProps } from '../../ui/Field';
import { useText } from '../../ui/use-text';
import { translateProcurementText } from './procurement-texts';

/** What does not fit into any other field. */
export function NoteField(field: Pick<FieldProps, 'value' | 'onText' | 'placeholder' | 'className'>) {
  const t = useText(translateProcurementText);
  return (
    <Field
      label={t('mobileProcurement.field.note')}
      autoComplete="off"
      maxLength={procurementTextLimits.note}
      {...field}
    />
  );
}
