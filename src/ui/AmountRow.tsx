// A label and its amount on one baseline; when both don't fit, the amount goes under and keeps the right edge.
import type { ReactNode } from 'react';
import { classNames } from './styles';

export interface AmountRowProps {
  label: ReactNode;
  /** The amount, usually `<Money>`. */
  children: ReactNode;
  /** For the sum under a seam. */
  strong?: boolean;
  className?: string;
}

export function AmountRow({ label, children, strong = false, className }: AmountRowProps) {
  return (
    <div
      className={classNames('flex min-h-8 flex-wrap items-baseline justify-between gap-x-3 py-1', className)}
    >
      <span className={strong ? 'text-heading' : 'in-[.hero]:text-ink-muted'}>{label}</span>
      <span className="ml-auto text-right wrap-anywhere">{children}</span>
    </div>
  );
}
