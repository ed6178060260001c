// The white strip that every screen is laid out in: full width, no box, 8 px of page after it.
import type { ComponentProps, ReactNode } from 'react';
import { useId } from 'react';
import { bandStyle, classNames } from './styles';

export interface BandProps extends Omit<ComponentProps<'section'>, 'title'> {
  title?: ReactNode;
  /** The quiet text at the right end of the heading row. */
  note?: ReactNode;
  headingLevel?: 2 | 3;
  /** For rows, which inset themselves: parts the heading and every child by lines. */
  divided?: boolean;
  /** For anything else: insets the content by 16 px. */
  padded?: boolean;
}

export function Band({
  title,
  note,
  headingLevel = 2,
  divided = false,
  padded = false,
  className,
  children,
  ...section
}: BandProps) {
  const headingId = useId();
  return (
    <section
      aria-labelledby={title ? headingId : undefined}
      {...section}
      className={classNames(bandStyle, divided && 'divide-y divide-line', className)}
    >
      {title && (
        <BandHeading id={headingId} level={headingLevel} note={note}>
          {title}
        </BandHeading>
      )}
      {padded ? <div className={classNames('px-4 pb-4', !title && 'pt-3')}>{children}</div> : children}
    </section>
  );
}

interface BandHeadingProps {
  children: ReactNode;
  note?: ReactNode;
  level?: 2 | 3;
  id?: string;
}

/** The heading row alone, for a heading that stands on the page. */
export function BandHeading({ children, note, level = 2, id }: BandHeadingProps) {
  const Heading = level === 2 ? 'h2' : 'h3';
  return (
    <div className="flex flex-wrap items-baseline justify-between gap-x-3 px-4 pt-3 pb-2 in-sheet:[:first-child>&]:pt-0">
      <Heading id={id} className="text-heading">
        {children}
      </Heading>
      {note && <div className="ml-auto text-right text-small text-ink-muted">{note}</div>}
    </div>
  );
}
