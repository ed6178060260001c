// A section card that folds away.
import { type ReactNode, useId, useState } from 'react';
import { Badge } from './Badge';
import { ChevronDownIcon } from './icons';
import { bandStyle, classNames } from './styles';

export interface DisclosureProps {
  title: ReactNode;
  description?: ReactNode;
  badge?: ReactNode;
  headingLevel?: 2 | 3;
  defaultOpen?: boolean;
  /** False gives a plain heading over a body that always shows. */
  collapsible?: boolean;
  /** Insets the body by 16 px; rows inset themselves. */
  padded?: boolean;
  children?: ReactNode;
}

export function Disclosure({
  title,
  description,
  badge,
  headingLevel = 3,
  defaultOpen = false,
  collapsible = true,
  padded = false,
  children,
}: DisclosureProps) {
  const [isOpen, setOpen] = useState(defaultOpen);
  const bodyId = useId();
  const Heading = headingLevel === 2 ? 'h2' : 'h3';
  const badgeView = badge !== undefined && badge !== null && <Badge>{badge}</Badge>;
  const descriptionView = description && (
    <span className="block text-small font-normal text-ink-muted">{description}</span>
  );
  return (
    <section className={bandStyle}>
      {collapsible ? (
        <Heading>
          <button
            type="button"
            aria-expanded={isOpen}
            aria-controls={bodyId}
            onClick={() => setOpen(!isOpen)}
            className="focus-inside flex min-h-15 w-full items-center gap-3 px-4 py-2 text-left transition-[scale] active:scale-[0.985]"
          >
            <span className="min-w-0 flex-1">
              <span className="flex flex-wrap items-center gap-x-2">
                <span className="text-heading">{title}</span>
                {badgeView}
              </span>
              {descriptionView}
            </span>
            <ChevronDownIcon
              className={classNames(
                'size-5 text-ink-muted transition-[rotate] duration-base',
                isOpen && 'rotate-180',
              )}
            />
          </button>
        </Heading>
      ) : (
        <div className="px-4 pt-3 pb-2">
          <div className="flex flex-wrap items-center gap-x-2">
            <Heading className="text-heading">{title}</Heading>
            {badgeView}
          </div>
          {descriptionView}
        </div>
      )}
      {(isOpen || !collapsible) && (
        <div id={bodyId} className={classNames(collapsible && 'animate-item-in', padded && 'px-4 pb-4')}>
          {children}
        </div>
      )}
    </section>
  );
}
