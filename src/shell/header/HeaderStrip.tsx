import type { ReactNode } from 'react';
import { ChevronRightIcon } from '../../ui/icons';

interface HeaderStripProps {
  icon?: ReactNode;
  children: ReactNode;
  /** What a tap does («Сменить»); without it the strip is only read. */
  action?: { label: string; accessibleName: string; onPress: () => void };
}

const stripStyle =
  '-mt-1 flex min-h-12 w-full items-center gap-2 px-4 pt-2 pb-3.5 text-left font-medium text-small transition-colors';

/** A line under the header row that scrolls away with the page. */
export function HeaderStrip({ icon, children, action }: HeaderStripProps) {
  const content = (
    <>
      {icon}
      <span className="min-w-0 flex-1">{children}</span>
    </>
  );
  if (!action) return <div className={stripStyle}>{content}</div>;
  return (
    <button
      type="button"
      aria-label={action.accessibleName}
      onClick={action.onPress}
      className={`focus-inside ${stripStyle} active:bg-on-band/10`}
    >
      {content}
      <span className="flex shrink-0 items-center gap-1">
        {action.label}
        <ChevronRightIcon className="-mr-[5px] size-4.5" />
      </span>
    </button>
  );
}
