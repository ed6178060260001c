// Choosing one of many by the phone's own list.
import { type ComponentProps, useId } from 'react';
import type { ChoiceOption } from './Choice';
import { describedBy, FieldFrame, type FieldLabel, InsideField } from './FieldFrame';
import { ChevronDownIcon } from './icons';
import { classNames, fieldInputStyle } from './styles';
import { useFieldProblem } from './use-field-problem';

export interface SelectFieldProps<Value extends string>
  extends FieldLabel,
    Omit<ComponentProps<'select'>, 'value' | 'onChange' | 'children'> {
  options: readonly (ChoiceOption<Value> & { label: string })[];
  /** Null while nothing is chosen; the placeholder stands there then. */
  value: Value | null;
  placeholder?: string;
  onChange: (value: Value) => void;
}

export function SelectField<Value extends string>({
  label,
  labelAt,
  note,
  error: ownError,
  options,
  value,
  placeholder = '',
  onChange,
  className,
  ...select
}: SelectFieldProps<Value>) {
  const ownId = useId();
  const id = select.id ?? ownId;
  const { error, onInvalid } = useFieldProblem(value, ownError);
  return (
    <FieldFrame id={id} label={label} labelAt={labelAt} note={note} error={error} className={className}>
      <select
        {...select}
        id={id}
        value={value ?? ''}
        onInvalid={onInvalid}
        onChange={(event) => {
          const chosen = options.find((option) => option.value === event.target.value);
          if (chosen) onChange(chosen.value);
        }}
        aria-invalid={error ? true : select['aria-invalid']}
        aria-describedby={describedBy(id, select['aria-describedby'])}
        className={classNames(
          fieldInputStyle,
          'col-start-1 row-start-1 cursor-pointer appearance-none text-ellipsis pr-[46px]',
          value === null && 'text-ink-faint',
        )}
      >
        {value === null && (
          <option value="" disabled>
            {placeholder}
          </option>
        )}
        {options.map((option) => (
          <option key={option.value} value={option.value} disabled={option.disabled} className="text-ink">
            {option.label}
          </option>
        ))}
      </select>
      <InsideField className="mr-3.5 justify-self-end text-ink-faint">
        <ChevronDownIcon className="size-4.5" />
      </InsideField>
    </FieldFrame>
  );
}
