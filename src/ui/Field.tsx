// A labelled field with everything around it: icon, unit, counter and error. Native attributes go to the input.
import type { ComponentProps, ReactNode } from 'react';
import { useId } from 'react';
import { classNames, fieldInputStyle, fieldLabelStyle } from './styles';
import { TextLimitHint } from './TextLimitHint';

interface FieldParts {
  label: ReactNode;
  /** Quiet text at the right end of the label's line. */
  note?: ReactNode;
  error?: ReactNode;
  /** With a text value this also shows the counter; typing beyond it is allowed, the form refuses it. */
  maxLength?: number;
}

export interface FieldProps extends FieldParts, Omit<ComponentProps<'input'>, 'maxLength'> {
  icon?: ReactNode;
  /** Stands inside the field at its right end («шт.»). */
  unit?: ReactNode;
  /** A 44 px button at the right end, an IconButton. */
  action?: ReactNode;
  /** Typing stops at `maxLength`, and no counter shows: for logins and passwords. */
  endsAtLimit?: boolean;
  inputClassName?: string;
}

export function Field({
  label,
  note,
  error,
  maxLength,
  icon,
  unit,
  action,
  endsAtLimit = false,
  inputClassName,
  className,
  ...input
}: FieldProps) {
  const ownId = useId();
  const id = input.id ?? ownId;
  return (
    <FieldFrame id={id} label={label} note={note} error={error} className={className}>
      {icon && <InsideField className="ml-3.5 text-ink-faint">{icon}</InsideField>}
      <input
        {...input}
        id={id}
        maxLength={endsAtLimit ? maxLength : undefined}
        aria-invalid={error ? true : input['aria-invalid']}
        aria-describedby={describedBy(id, input)}
        className={classNames(
          fieldInputStyle,
          'row-start-1 col-start-1',
          icon && 'pl-[calc(1.25rem+26px)]',
          unit && 'pr-[calc(2.5rem+14px)]',
          action && 'pr-[50px]',
          inputClassName,
        )}
      />
      {unit && (
        <InsideField className="mr-3.5 justify-self-end text-small text-ink-muted">{unit}</InsideField>
      )}
      {action && (
        <div className="col-start-1 row-start-1 mr-0.5 self-center justify-self-end text-ink-faint">
          {action}
        </div>
      )}
      {maxLength !== undefined && !endsAtLimit && (
        <TextLimitHint value={String(input.value ?? '')} maxLength={maxLength} />
      )}
    </FieldFrame>
  );
}

export interface TextAreaFieldProps extends FieldParts, Omit<ComponentProps<'textarea'>, 'maxLength'> {}

export function TextAreaField({ label, note, error, maxLength, className, ...area }: TextAreaFieldProps) {
  const ownId = useId();
  const id = area.id ?? ownId;
  return (
    <FieldFrame id={id} label={label} note={note} error={error} className={className}>
      <textarea
        rows={3}
        {...area}
        id={id}
        aria-invalid={error ? true : area['aria-invalid']}
        aria-describedby={describedBy(id, area)}
        className={classNames(fieldInputStyle, 'py-3')}
      />
      {maxLength !== undefined && <TextLimitHint value={String(area.value ?? '')} maxLength={maxLength} />}
    </FieldFrame>
  );
}

interface FieldFrameProps extends Omit<FieldParts, 'maxLength'> {
  id: string;
  className?: string;
  children: ReactNode;
}

function FieldFrame({ id, label, note, error, className, children }: FieldFrameProps) {
  return (
    <div className={className}>
      <div className="mb-1 flex flex-wrap items-baseline justify-between gap-x-3">
        <label htmlFor={id} className={fieldLabelStyle}>
          {label}
        </label>
        {note && <span className="ml-auto text-micro text-ink-muted">{note}</span>}
      </div>
      <div className="grid">{children}</div>
      <FieldError id={errorIdOf(id)}>{error}</FieldError>
    </div>
  );
}

/** The message under a field; draws nothing while there is none. */
export function FieldError({ id, children }: { id?: string; children: ReactNode }) {
  if (!children) return null;
  return (
    <p id={id} role="alert" className="mt-1 text-small text-danger">
      {children}
    </p>
  );
}

function InsideField({ className, children }: { className: string; children: ReactNode }) {
  return (
    <span
      aria-hidden="true"
      className={classNames('pointer-events-none z-1 col-start-1 row-start-1 self-center', className)}
    >
      {children}
    </span>
  );
}

const errorIdOf = (id: string) => `${id}-error`;

/** Names the error's place even while it is empty: the counter adds itself to the same attribute, and a later change here would drop it. */
function describedBy(id: string, field: { 'aria-describedby'?: string }): string {
  return classNames(field['aria-describedby'], errorIdOf(id));
}
