// What stands around every field: its label, a note, and the error under it.
import type { ReactNode } from 'react';
import { classNames, fieldLabelStyle } from './styles';

export interface FieldLabel {
  label: ReactNode;
  /**
   * Over the field; at the start of its line, with a field of 152 px or, `wide`, of 192 px at the end; or only heard,
   * where the place and the placeholder say what belongs there.
   */
  labelAt?: 'top' | 'side' | 'wideSide' | 'hidden';
  /** Quiet text at the right end of the label's line, or under a label at the side. */
  note?: ReactNode;
  error?: ReactNode;
}

export interface FieldFrameProps extends FieldLabel {
  /** The field's own id; its error has the id `errorIdOf(id)`. */
  id: string;
  className?: string;
  children: ReactNode;
}

export function FieldFrame({
  id,
  label,
  labelAt = 'top',
  note,
  error,
  className,
  children,
}: FieldFrameProps) {
  const errorView = <FieldError id={errorIdOf(id)}>{error}</FieldError>;
  if (labelAt === 'side' || labelAt === 'wideSide') {
    const isWide = labelAt === 'wideSide';
    return (
      <div data-field="" className={classNames('min-w-0', className)}>
        <div className="flex flex-wrap items-center justify-between gap-x-3 gap-y-1">
          <div className={isWide ? 'min-w-0 flex-[1_1_7rem]' : 'min-w-0 flex-[1_1_8rem]'}>
            <label htmlFor={id} className={isWide ? fieldLabelStyle : 'block'}>
              {label}
            </label>
            {note && (
              <span id={noteIdOf(id)} className="block text-micro text-ink-muted">
                {note}
              </span>
            )}
          </div>
          <div className={classNames('ml-auto grid max-w-full', isWide ? 'w-48' : 'w-38')}>{children}</div>
        </div>
        {errorView}
      </div>
    );
  }
  return (
    <div data-field="" className={classNames('min-w-0', className)}>
      {labelAt === 'hidden' ? (
        <label htmlFor={id} className="sr-only">
          {label}
        </label>
      ) : (
        <div className="mb-1 flex flex-wrap items-baseline justify-between gap-x-3">
          <label htmlFor={id} className={fieldLabelStyle}>
            {label}
          </label>
          {note && (
            <span id={noteIdOf(id)} className="ml-auto text-micro text-ink-muted">
              {note}
            </span>
          )}
        </div>
      )}
      <div className="grid">{children}</div>
      {errorView}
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

/** Something drawn over a field: an icon, a unit, an arrow. Taps go through to the field. */
export function InsideField({ className, children }: { className: string; children: ReactNode }) {
  return (
    <span
      aria-hidden="true"
      className={classNames('pointer-events-none z-1 col-start-1 row-start-1 self-center', className)}
    >
      {children}
    </span>
  );
}

export const errorIdOf = (id: string) => `${id}-error`;
const noteIdOf = (id: string) => `${id}-note`;

/**
 * Names the places of note and error even while they are empty: the counter adds itself to the same attribute, and a
 * later change here would drop it.
 */
export function describedBy(id: string, others: string | undefined): string {
  return classNames(others, noteIdOf(id), errorIdOf(id));
}
