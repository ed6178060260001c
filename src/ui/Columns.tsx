// Things side by side: fields and buttons in two columns, figures in as many as fit.
import type { ReactNode } from 'react';
import { isZeroText } from './Money';
import { classNames } from './styles';

interface ColumnsProps {
  className?: string;
  children: ReactNode;
}

/** Two columns that fall into one where a column would be narrower than 10 rem. */
export function Columns({ className, children }: ColumnsProps) {
  return (
    <div
      className={classNames(
        'grid grid-cols-[repeat(auto-fit,minmax(min(100%,max(10rem,50%-4px)),1fr))] gap-2',
        className,
      )}
    >
      {children}
    </div>
  );
}

/** The figures of one thing in a row (`Fact`), each under its caption. */
export function Facts({ className, children }: ColumnsProps) {
  return (
    <dl className={classNames('grid grid-cols-[repeat(auto-fit,minmax(5rem,1fr))] gap-x-3', className)}>
      {children}
    </dl>
  );
}

export function Fact({ label, children }: { label: ReactNode; children: ReactNode }) {
  const isZero = typeof children === 'string' && isZeroText(children);
  return (
    <div>
      <dt className="text-micro text-ink-muted">{label}</dt>
      <dd className={classNames('font-semibold', isZero && 'text-ink-faint')}>{children}</dd>
    </div>
  );
}
