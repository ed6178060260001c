import { Field, type FieldProps } from '../../ui/Field';

/** A field for a login or a password. Its error stands in a message box that several fields share. */
export function AccountField(field: Omit<FieldProps, 'error'>) {
  return (
    <Field
      required
      autoCapitalize="none"
      autoCorrect="off"
      spellCheck={false}
      {...field}
      hasCounter={false}
    />
  );
}
