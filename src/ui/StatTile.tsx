// Key figures side by side in a band, parted by lines and not by boxes.
import type { ReactNode } from 'react';
import { keepDigitGroupsTogether } from '../domain/format/money';
import { ChevronRightIcon } from './icons';
import { classNames } from './styles';

/** The grid of tiles; with large text it falls into one column. */
export function StatTiles({ className, children }: { className?: string; children: ReactNode }) {
  return (
    <div
      className={classNames(
        'grid grid-cols-[repeat(auto-fit,minmax(min(100%,10rem),1fr))] overflow-clip *:-mt-px *:-ml-px *:border-t *:border-l *:border-line',
        className,
      )}
    >
      {children}
    </div>
  );
}

export interface StatTileProps {
  label: ReactNode;
  /** The figure: text, or `<Money size="heading">`. */
  children: ReactNode;
  /** The change since the period before, a small badge. */
  change?: ReactNode;
  caption?: ReactNode;
  onClick?: () => void;
}

export function StatTile({ label, children, change, caption, onClick }: StatTileProps) {
  const content = (
    <>
      <span className="flex flex-wrap items-start justify-between gap-x-2">
        <span className="text-small text-ink-muted">
          {label}
          {onClick && <ChevronRightIcon className="ml-0.5 inline size-3.5 align-[-2px]" />}
        </span>
        {change && <span className="ml-auto flex">{change}</span>}
      </span>
      <span className="block text-heading">{children}</span>
      {caption && (
        <span className="line-clamp-2 text-micro text-pretty text-ink-muted">
          {typeof caption === 'string' ? keepDigitGroupsTogether(caption) : caption}
        </span>
      )}
    </>
  );
  const tileStyle = 'block pt-2 pr-3 pb-2.5 pl-4 text-left';
  if (!onClick) return <div className={tileStyle}>{content}</div>;
  return (
    <button
      type="button"
      onClick={onClick}
      className={classNames(tileStyle, 'focus-inside flex! flex-col transition-colors active:bg-sunken')}
    >
      {content}
    </button>
  );
}
