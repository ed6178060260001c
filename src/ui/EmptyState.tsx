// What a list says while it has nothing: why, and the one thing to do about it. Stands in a band.
import type { ReactNode } from 'react';
import { classNames } from './styles';

export interface EmptyStateProps {
  /** An icon of 28 px, `size-7`. */
  icon: ReactNode;
  /** Left out where one sentence says it all. */
  title?: ReactNode;
  children?: ReactNode;
  action?: ReactNode;
  className?: string;
}

export function EmptyState({ icon, title, children, action, className }: EmptyStateProps) {
  return (
    <div className={classNames('flex flex-col items-center px-4 py-6 text-center wrap-anywhere', className)}>
      <div className="mb-3 flex size-14 items-center justify-center rounded-full bg-sunken text-ink-faint">
        {icon}
      </div>
      {title && <div className="text-heading text-balance">{title}</div>}
      {children && <div className="mt-1 max-w-80 text-balance text-ink-muted">{children}</div>}
      {action && <div className="mt-4">{action}</div>}
    </div>
  );
}
