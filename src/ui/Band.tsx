// The white strip that every screen is laid out in: full width, no box, 8 px of page after it.
import type { ComponentProps, ReactNode } from 'react';
import { useId } from 'react';
import { bandStyle, classNames } from './styles';

interface HeadingParts {
  /** The quiet text at the right end of the heading row. */
  note?: ReactNode;
  /** Says under the heading what the band is for. */
  caption?: ReactNode;
  /** In place of a note: what can be done with the whole band, a text button or a compact one. */
  action?: ReactNode;
}

export interface BandProps extends HeadingParts, Omit<ComponentProps<'section'>, 'title'> {
  title?: ReactNode;
  headingLevel?: 2 | 3;
  /** For rows, which inset themselves: parts the heading and every child by lines. */
  divided?: boolean;
  /** For anything else: insets the content by 16 px. */
  padded?: boolean;
}

export function Band({
  title,
  note,
  caption,
  action,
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
        <BandHeading id={headingId} level={headingLevel} note={note} caption={caption} action={action}>
          {title}
        </BandHeading>
      )}
      {padded ? <div className={classNames('px-4 pb-4', !title && 'pt-3')}>{children}</div> : children}
    </section>
  );
}

interface BandHeadingProps extends HeadingParts {
  children: ReactNode;
  level?: 2 | 3 | 4;
  id?: string;
}

/** The heading row alone, for a heading that stands on the page. */
export function BandHeading({ children, note, caption, action, level = 2, id }: BandHeadingProps) {
  const Heading = `h${level}` as const;
  return (
    <div className="flex flex-wrap items-baseline justify-between gap-x-3 px-4 pt-3 pb-2 in-sheet:[:first-child>&]:pt-0">
      <div className={classNames('min-w-0', (caption || action) && 'flex-[1_1_8rem]')}>
        <Heading id={id} className="text-heading">
          {children}
        </Heading>
        {caption && <div className="text-small text-pretty text-ink-muted">{caption}</div>}
      </div>
      {note && <div className="ml-auto text-right text-small text-ink-muted">{note}</div>}
      {/* Higher than the heading, but the row stays as high as any other. */}
      {action && <div className="-my-2.5 ml-auto flex max-w-full self-center">{action}</div>}
    </div>
  );
}
