// The denim panel for the one figure a screen exists for: dark in both themes, at most one on a screen.
import type { ComponentProps, ReactNode } from 'react';
import { classNames } from './styles';

export function Hero({ className, children, ...section }: ComponentProps<'section'>) {
  return (
    <section
      {...section}
      data-theme="dark"
      className={classNames('hero mb-2 bg-surface px-4 pt-3 pb-4 sm:rounded-toast', className)}
    >
      {children}
    </section>
  );
}

interface HeroFigureProps {
  caption: ReactNode;
  /** The amount, `<Money size="figure">`. */
  children: ReactNode;
  /** What stands at the right end of the figure's line, a badge. */
  aside?: ReactNode;
  detail?: ReactNode;
}

export function HeroFigure({ caption, children, aside, detail }: HeroFigureProps) {
  return (
    <div className="pb-2">
      <div className="text-small text-ink-muted">{caption}</div>
      <div className="flex flex-wrap items-center justify-between gap-x-3">
        {children}
        {aside && <div className="ml-auto">{aside}</div>}
      </div>
      {detail && <div className="text-small text-ink-muted">{detail}</div>}
    </div>
  );
}
