// The top of a screen: its title, a line on how things stand, its main button; above it the way back.
import { ArrowLeft } from 'lucide-react';
import type { ReactNode } from 'react';
import { IconButton } from './IconButton';
import { classNames } from './styles';

export interface PageHeaderProps {
  title: ReactNode;
  status?: ReactNode;
  /** The main button of the screen. */
  action?: ReactNode;
  className?: string;
}

export function PageHeader({ title, status, action, className }: PageHeaderProps) {
  return (
    <header
      className={classNames(
        'flex flex-wrap items-center justify-between gap-x-3 gap-y-2 px-4 pt-3 pb-2',
        className,
      )}
    >
      <div className="min-w-0 flex-[1_1_8rem]">
        <h1 className="text-title">{title}</h1>
        {status && <div className="text-small text-ink-muted">{status}</div>}
      </div>
      {action}
    </header>
  );
}

export interface BackRowProps {
  /** Where the arrow leads. Without a caption it stands beside the arrow, and both are one button. */
  label: string;
  onBack: () => void;
  /** Says what kind of page this is («Клиент»), with a badge if need be. */
  caption?: ReactNode;
  /** A text button at the right end. */
  action?: ReactNode;
}

export function BackRow({ label, onBack, caption, action }: BackRowProps) {
  return (
    <div className="flex min-h-11 flex-wrap items-center pr-4 pl-1 in-[.hero]:-mx-4 in-[.hero]:-mt-3">
      <IconButton label={label} onClick={onBack} className={caption ? '' : 'w-auto! justify-start!'}>
        <span className="inline-flex w-[clamp(44px,2.75rem,56px)] justify-center">
          <ArrowLeft className="size-5.5" />
        </span>
        {!caption && <span className="pr-2 text-small text-ink-muted">{label}</span>}
      </IconButton>
      {caption && (
        <span className="flex min-w-0 flex-[1_1_6rem] flex-wrap items-center gap-x-2 gap-y-1 text-small text-ink-muted wrap-anywhere">
          {caption}
        </span>
      )}
      {action && <span className="ml-auto pl-3">{action}</span>}
    </div>
  );
}
