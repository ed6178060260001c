// A row of a list. One that leads somewhere is a link or a button and ends in a chevron.
import type { ComponentProps, ReactNode } from 'react';
import { Link } from 'react-router';
import { CheckIcon, ChevronDownIcon, ChevronRightIcon } from './icons';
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

type ButtonRowProps = RowLook &
  ComponentProps<'button'> & {
    /** Given in a list that one thing is chosen from: the chosen row is tinted and ticked, and none has an arrow. */
    chosen?: boolean;
  };

export function ButtonRow({
  chosen,
  chevron = chosen === undefined ? 'right' : 'none',
  className,
  children,
  ...button
}: ButtonRowProps) {
  return (
    <button
      type="button"
      aria-pressed={chosen}
      {...button}
      className={classNames(
        rowStyle,
        pressableStyle,
        chevron === 'none' || button.disabled ? 'pr-4' : 'pr-3',
        'disabled:text-on-disabled disabled:active:bg-transparent',
        chosen && 'bg-action-tint',
        className,
      )}
    >
      <RowContent chevron={button.disabled ? 'none' : chevron} isOpen={button['aria-expanded'] === true}>
        {children}
      </RowContent>
      {chosen && <SelectedCheckIcon />}
    </button>
  );
}

function SelectedCheckIcon() {
  return (
    <span
      aria-hidden="true"
      className="my-auto ml-3 flex size-6 shrink-0 items-center justify-center rounded-full bg-action text-on-action"
    >
      <CheckIcon className="size-4" />
    </span>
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

export interface RowLineProps {
  /** What ends the line at the right: an amount, a badge, a time. It keeps its place when the words beside it wrap. */
  end?: ReactNode;
  /** The first line says what the row is about, the others are small and quiet. */
  quiet?: boolean;
  className?: string;
  children?: ReactNode;
}

/** One line of a row. Rows are pressed as a whole, so their lines are made for a button. */
export function RowLine({ end, quiet = false, className, children }: RowLineProps) {
  return (
    <span
      className={classNames(
        'flex flex-wrap items-baseline justify-between gap-x-3',
        quiet && 'text-small text-ink-muted',
        className,
      )}
    >
      <span className={classNames('min-w-0 flex-[1_1_8rem]', !quiet && 'font-semibold')}>{children}</span>
      {end && <span className="ml-auto text-right">{end}</span>}
    </span>
  );
}

const tallyTones = {
  plain: '',
  warning: '-mr-1.5 rounded-badge bg-warning-tint px-1.5 text-warning',
  success: '-mr-1.5 rounded-badge bg-success-tint px-1.5 text-success',
};

export interface TallyProps {
  /** The word under the number («осталось»). */
  caption: ReactNode;
  tone?: keyof typeof tallyTones;
  children: ReactNode;
}

/** The one large number of a row, always pieces; it stands at the right beside the row's lines. */
export function Tally({ caption, tone = 'plain', children }: TallyProps) {
  return (
    <span className="ml-auto block shrink-0 text-right">
      <span className={classNames('inline-block text-title', tallyTones[tone])}>{children}</span>
      <span className="block text-micro text-ink-muted">{caption}</span>
    </span>
  );
}
