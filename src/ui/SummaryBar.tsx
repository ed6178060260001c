// The bar over the navigation that carries the sum so far and the button that ends the job. Last in its page.
import type { ReactNode } from 'react';
import { classNames } from './styles';

export interface SummaryBarProps {
  /** The small line over the total, badges included. */
  label: ReactNode;
  /** A warning badge under the small line. */
  warning?: ReactNode;
  /** The sum, `<Money size="title">`. */
  total: ReactNode;
  action: ReactNode;
  className?: string;
}

export function SummaryBar({ label, warning, total, action, className }: SummaryBarProps) {
  return (
    <div
      data-summary-bar=""
      className={classNames(
        'sticky bottom-(--nav-height) z-20 mt-auto flex flex-wrap items-center justify-between gap-x-3 gap-y-2',
        'border-t-2 border-dashed border-action bg-surface px-4 pt-2 pb-3 shadow-bar',
        className,
      )}
    >
      <div className="min-w-0">
        <div className="flex flex-wrap items-center gap-x-2 text-small text-ink-muted">{label}</div>
        {warning && <div className="flex">{warning}</div>}
        <div className="flex">{total}</div>
      </div>
      <div className="ml-auto flex max-w-full shrink-0">{action}</div>
    </div>
  );
}
