// The round place for a photo or, without one, for initials.
import type { ReactNode } from 'react';
import { classNames } from './styles';

export interface AvatarProps {
  /** Initials or an `<img>`; the name itself stands beside it, so the avatar is not read out. */
  children: ReactNode;
  large?: boolean;
  className?: string;
}

export function Avatar({ children, large = false, className }: AvatarProps) {
  return (
    <span
      aria-hidden="true"
      className={classNames(
        'inline-flex shrink-0 items-center justify-center overflow-clip rounded-full bg-sunken font-semibold text-ink-muted *:[img]:size-full *:[img]:object-cover',
        large ? 'size-16 text-heading' : 'size-10 text-small',
        className,
      )}
    >
      {children}
    </span>
  );
}
