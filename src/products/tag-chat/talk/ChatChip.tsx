import type { ReactNode } from 'react';
import { Chip, type ChipProps } from '../../../ui/Choice';
import { CheckIcon } from '../../../ui/icons';
import { classNames } from '../../../ui/styles';
import { capitalized } from './chat-texts';

const looks = {
  plain: '',
  suggested: 'border-action! shadow-[0_0_0_3px_var(--color-ring)]',
  /** No answer, but the way to more of them. */
  quiet: 'border-line-strong! bg-transparent! text-ink-muted!',
  /** The owner's own words. */
  own: 'border-line-strong! bg-transparent! text-action-ink!',
};

export interface ChatChipProps extends Omit<ChipProps, 'onPage' | 'children'> {
  look?: keyof typeof looks;
  /** One of several that can be chosen together. */
  ticked?: boolean | undefined;
  /** Behind the words. */
  icon?: ReactNode;
  children: string;
}

export function ChatChip({
  look = 'plain',
  ticked,
  chosen = ticked,
  icon,
  className,
  children,
  ...chip
}: ChatChipProps) {
  return (
    <Chip
      {...chip}
      onPage
      chosen={chosen}
      className={classNames('max-w-full wrap-anywhere', !chosen && looks[look], className)}
    >
      {ticked !== undefined && <TickCircle ticked={ticked} />}
      {capitalized(children)}
      {icon}
    </Chip>
  );
}

function TickCircle({ ticked }: { ticked: boolean }) {
  return (
    <span
      className={classNames(
        'flex size-5 shrink-0 items-center justify-center rounded-full border-[1.5px]',
        ticked ? 'border-action bg-action text-on-action' : 'border-line-strong',
      )}
    >
      {ticked && <CheckIcon className="size-3.5" />}
    </span>
  );
}
