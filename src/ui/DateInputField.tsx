// A day as people write it, over the platform's own date picker. It stands beside its label; only where two days share a
// line are their labels over them.
import { useId, useLayoutEffect, useRef } from 'react';
import { formatDayKey } from '../domain/format/dates';
import type { DayKey } from '../domain/format/days';
import { describedBy, FieldFrame, type FieldLabel } from './FieldFrame';
import { CalendarIcon } from './icons';
import { useLocale } from './LocaleProvider';
import { classNames, fieldInputStyle } from './styles';
import { useFieldProblem } from './use-field-problem';

export interface DateInputFieldProps extends FieldLabel {
  id?: string;
  /** A day key, or an empty text. */
  value: DayKey | '';
  min?: DayKey;
  max?: DayKey;
  disabled?: boolean;
  required?: boolean;
  ariaDescribedBy?: string | undefined;
  /** Gets an empty text when the picker is cleared. */
  onChange: (value: DayKey | '') => void;
  className?: string;
}

/** «28.05.26» is a day of this century. */
const dayIn = (field: HTMLInputElement): DayKey | '' => field.value.replace(/^00/, '20');

export function DateInputField({
  id: givenId,
  label,
  labelAt = 'wideSide',
  note,
  error: ownError,
  value,
  min,
  max,
  disabled = false,
  required = false,
  ariaDescribedBy,
  onChange,
  className,
}: DateInputFieldProps) {
  const { locale } = useLocale();
  const ownId = useId();
  const id = givenId ?? ownId;
  const { error, onInvalid } = useFieldProblem(value, ownError);
  const fieldRef = useRef<HTMLInputElement>(null);
  // React would fill the old day in again between two digits, and the browser's field forget the first of them.
  useLayoutEffect(() => {
    const field = fieldRef.current;
    if (field && dayIn(field) !== value) field.value = value;
  }, [value]);
  return (
    <FieldFrame id={id} label={label} labelAt={labelAt} note={note} error={error} className={className}>
      {/* The input comes first in the page so that its focus can be drawn on the face. */}
      <input
        ref={fieldRef}
        id={id}
        type="date"
        lang={locale}
        min={min}
        max={max}
        disabled={disabled}
        required={required}
        aria-invalid={error ? true : undefined}
        aria-describedby={describedBy(id, ariaDescribedBy)}
        onInvalid={onInvalid}
        onChange={({ target }) => {
          onChange(dayIn(target));
          // Cleared, while its owner may need a day and keep the old one.
          if (target.value === '' && !target.validity.badInput) target.value = value;
        }}
        onBlur={({ target }) => {
          if (target.value !== value) target.value = value;
        }}
        onKeyDown={({ key, currentTarget }) => {
          if (key !== 'Enter' || currentTarget.validity.badInput) return;
          // A short year is only filled in when the field is left, and the form checks what stands there.
          currentTarget.blur();
          currentTarget.focus();
        }}
        className={classNames(
          'peer relative z-1 col-start-1 row-start-1 min-h-12 w-full min-w-0 cursor-pointer opacity-0 disabled:cursor-not-allowed',
          '[&::-webkit-calendar-picker-indicator]:absolute [&::-webkit-calendar-picker-indicator]:inset-0',
          '[&::-webkit-calendar-picker-indicator]:size-full [&::-webkit-calendar-picker-indicator]:cursor-[inherit]',
        )}
      />
      <div
        aria-hidden="true"
        className={classNames(
          fieldInputStyle,
          'col-start-1 row-start-1 flex! items-center justify-between gap-3',
          'peer-aria-invalid:border-danger peer-aria-invalid:shadow-[inset_0_0_0_0.5px_var(--color-danger)]',
          'peer-focus:border-action peer-focus:shadow-[inset_0_0_0_0.5px_var(--color-action),0_0_0_3px_var(--color-ring)]',
          'peer-aria-invalid:peer-focus:shadow-[inset_0_0_0_0.5px_var(--color-danger),0_0_0_3px_var(--color-ring)]',
          'peer-disabled:border-disabled peer-disabled:bg-disabled peer-disabled:text-on-disabled',
        )}
      >
        {value === '' ? '—' : formatDayKey(value, locale)}
        <CalendarIcon className="size-5 opacity-70" />
      </div>
    </FieldFrame>
  );
}
