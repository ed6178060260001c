// A field for money: large digits and the currency at the right end. Inline it stands at the end of its label's line.
import type { ReactNode } from 'react';
import { useId } from 'react';
import { Field, FieldError, type FieldProps } from './Field';
import { classNames, fieldInputStyle } from './styles';

export interface AmountFieldProps extends Omit<FieldProps, 'unit' | 'icon' | 'action' | 'maxLength'> {
  currency: ReactNode;
  inline?: boolean;
}

export function AmountField({ currency, inline = false, ...field }: AmountFieldProps) {
  if (inline) return <InlineAmountField currency={currency} {...field} />;
  return (
    <Field
      inputMode="numeric"
      autoComplete="off"
      {...field}
      unit={currency}
      inputClassName={classNames('text-heading', field.inputClassName)}
    />
  );
}

function InlineAmountField({
  currency,
  label,
  note,
  error,
  className,
  inputClassName,
  ...input
}: Omit<AmountFieldProps, 'inline'>) {
  const ownId = useId();
  const id = input.id ?? ownId;
  const errorId = `${id}-error`;
  return (
    <div className={className}>
      <div className="flex flex-wrap items-center justify-between gap-x-3">
        <label htmlFor={id} className="min-w-0 flex-[1_1_8rem]">
          {label}
          {note && <span className="block text-micro text-ink-muted">{note}</span>}
        </label>
        <div className="relative ml-auto w-38 min-w-[152px]">
          <input
            inputMode="numeric"
            autoComplete="off"
            {...input}
            id={id}
            aria-invalid={error ? true : input['aria-invalid']}
            aria-describedby={classNames(input['aria-describedby'], error && errorId) || undefined}
            className={classNames(
              fieldInputStyle,
              'pr-[calc(2.25rem+14px)] text-right text-heading placeholder:font-normal',
              inputClassName,
            )}
          />
          <span
            aria-hidden="true"
            className="pointer-events-none absolute inset-y-0 right-3.5 flex items-center text-small text-ink-muted"
          >
            {currency}
          </span>
        </div>
      </div>
      <FieldError id={errorId}>{error}</FieldError>
    </div>
  );
}
