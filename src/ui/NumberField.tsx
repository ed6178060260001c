// A field for pieces, decimals and money. It shows what was typed as it was typed; `readNumber` tells the value.
import { type FocusEvent, useState } from 'react';
import { type NumberKind, readNumber } from '../domain/format/typed-numbers';
import { textLengthLimits } from '../domain/records/limits';
import { Field, type FieldProps } from './Field';
import { useLocale } from './LocaleProvider';
import { classNames } from './styles';

export interface NumberFieldProps
  extends Omit<FieldProps, 'value' | 'defaultValue' | 'onChange' | 'maxLength' | 'hasCounter' | 'type'> {
  kind?: NumberKind;
  value: string;
  onText: (text: string) => void;
  /** 44 px high, for a line of a list; its label is only heard. */
  compact?: boolean;
}

export function NumberField({
  kind = 'whole',
  compact = false,
  labelAt = compact ? 'hidden' : 'top',
  onFocus,
  onBlur,
  inputClassName,
  ...field
}: NumberFieldProps) {
  const { locale } = useLocale();
  const [hasLeft, setLeft] = useState(false);
  // The words come with `error` once the form is sent: a line that comes by itself would push the button that is tapped.
  const isUnreadable = hasLeft && readNumber(field.value, kind, locale).error !== null;
  return (
    <Field
      autoComplete="off"
      enterKeyHint="done"
      inputMode={/decimal/i.test(kind) ? 'decimal' : 'numeric'}
      aria-invalid={isUnreadable || undefined}
      {...field}
      labelAt={labelAt}
      maxLength={textLengthLimits.numeric}
      hasCounter={false}
      onFocus={(event: FocusEvent<HTMLInputElement>) => {
        setLeft(false);
        onFocus?.(event);
      }}
      onBlur={(event: FocusEvent<HTMLInputElement>) => {
        setLeft(true);
        onBlur?.(event);
      }}
      inputClassName={classNames(
        compact ? 'min-h-11! font-semibold' : 'text-heading',
        labelAt !== 'top' && 'text-right',
        'placeholder:font-normal',
        inputClassName,
      )}
    />
  );
}
