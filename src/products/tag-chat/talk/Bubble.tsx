import type { ReactNode } from 'react';
import { classNames } from '../../../ui/styles';

export interface BubbleProps {
  /** The owner's own words stand at the right. */
  mine?: boolean;
  /** Remarks, softer than what the bot says about the product. */
  quiet?: boolean;
  className?: string;
  children: ReactNode;
}

export function Bubble({ mine = false, quiet = false, className, children }: BubbleProps) {
  return (
    <div
      className={classNames(
        'w-fit max-w-[calc(100%-32px)] rounded-field px-3 py-2 text-pretty wrap-anywhere',
        mine ? 'ml-auto rounded-br-bar bg-toast text-on-toast' : 'rounded-bl-bar bg-surface',
        quiet && 'text-ink-muted',
        className,
      )}
    >
      {children}
    </div>
  );
}
