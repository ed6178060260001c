// A row of a list. One that leads somewhere is a link or a button and ends in a chevron.
import type { ComponentProps, ReactNode } from 'react';
import { Link } from 'react-router';
import { ChevronDownIcon, ChevronRightIcon } from './icons';
import { classNames } from './styles';

interface RowLook {
  /** The arrow at the end; rows that can be pressed have one unless told otherwise. */
  chevron?: 'right' | 'down' | 'none';
  className?: string;
  children: ReactNode;
}

const rowStyle = 'flex min-h-12 w-full items-start py-2 pl-4 text-left';
const pressableStyle = 'focus-inside transition-colors active:bg-sunken';

/** A row that is only read. */
export function ListRow({ className, children, ...row }: ComponentProps<'div'>) {
  return (
    <div {...row} className={classNames(rowStyle, 'pr-4', className)}>
      <div className="min-w-0 flex-1 self-center">{children}</div>
    </div>
  );
}

export function ButtonRow({
  chevron = 'right',
  className,
  children,
  ...button
}: RowLook & ComponentProps<'button'>) {
  return (
    <button
      type="button"
      {...button}
      className={classNames(
        rowStyle,
        pressableStyle,
        chevron === 'none' || button.disabled ? 'pr-4' : 'pr-3',
        'disabled:text-on-disabled disabled:active:bg-transparent',
        className,
      )}
    >
      <RowContent chevron={button.disabled ? 'none' : chevron} isOpen={button['aria-expanded'] === true}>
        {children}
      </RowContent>
    </button>
  );
}

export function LinkRow({
  chevron = 'right',
  className,
  children,
  ...link
}: RowLook & ComponentProps<typeof Link>) {
  return (
    <Link
      {...link}
      className={classNames(rowStyle, pressableStyle, chevron === 'none' ? 'pr-4' : 'pr-3', className)}
    >
      <RowContent chevron={chevron}>{children}</RowContent>
    </Link>
  );
}

interface RowContentProps {
  chevron: 'right' | 'down' | 'none';
  isOpen?: boolean;
  children: ReactNode;
}

function RowContent({ chevron, isOpen = false, children }: RowContentProps) {
  const Chevron = chevron === 'down' ? ChevronDownIcon : ChevronRightIcon;
  return (
    <span className="my-auto flex min-w-0 flex-1 [align-items:inherit]">
      <span className="block min-w-0 flex-1">{children}</span>
      {chevron !== 'none' && (
        // As high as the first line, which it stands level with.
        <Chevron
          className={classNames(
            'ml-2 h-lh w-4.5 text-ink-muted transition-[rotate] duration-base',
            isOpen && 'rotate-180',
          )}
        />
      )}
    </span>
  );
}
