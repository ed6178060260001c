// The counter under a field with a limit. It also tells a screen reader the limit and when it comes close.
import { useEffect, useId, useRef, useState } from 'react';
import { createPortal } from 'react-dom';
import { type CountForms, formatCount } from '../domain/format/numbers';
import { translateShellText } from '../domain/text/shell-texts';
import type { UiLocale } from '../domain/text/translate';
import { useLocale } from './LocaleProvider';
import { classNames } from './styles';

type Announcement = { kind: 'over' | 'reached' | 'remaining'; count: number } | null;

export interface TextLimitHintProps {
  value: string;
  maxLength: number;
  className?: string;
}

export function TextLimitHint({ value, maxLength, className }: TextLimitHintProps) {
  const { locale } = useLocale();
  const { length } = value;
  const overBy = Math.max(length - maxLength, 0);
  const remaining = Math.max(maxLength - length, 0);
  const threshold = Math.min(24, Math.ceil(maxLength * 0.2));
  const announcement = useLimitAnnouncement({ overBy, remaining, maxLength, threshold });
  const counterRef = useRef<HTMLSpanElement>(null);
  const descriptionId = useId();

  useEffect(() => {
    const field = counterRef.current && fieldOf(counterRef.current);
    if (!field) return;
    describeField(field, descriptionId, true);
    return () => describeField(field, descriptionId, false);
  }, [descriptionId]);

  const tone =
    remaining === 0
      ? 'font-semibold text-warning'
      : remaining <= threshold
        ? 'font-medium text-warning'
        : 'font-normal text-ink-muted';
  return (
    <>
      <span
        ref={counterRef}
        aria-hidden="true"
        className={classNames('tabular-nums', className ?? 'mt-1 block text-right text-micro', tone)}
      >
        {length} / {maxLength}
      </span>
      {typeof document !== 'undefined' &&
        createPortal(
          <>
            <span id={descriptionId} className="sr-only">
              {translateShellText(locale, 'textLimit.description.maximum', {
                countLabel: formatCharacterCount(maxLength, locale),
              })}
            </span>
            {announcement && (
              <span role="status" aria-live="polite" aria-atomic="true" className="sr-only">
                {announcementText(announcement, locale)}
              </span>
            )}
          </>,
          document.body,
        )}
    </>
  );
}

export function formatCharacterCount(count: number, locale: UiLocale): string {
  const forms: CountForms = {
    ru: [
      translateShellText('ru', 'textLimit.unit.character.one'),
      translateShellText('ru', 'textLimit.unit.character.few'),
      translateShellText('ru', 'textLimit.unit.character.many'),
    ],
    'uz-Latn': translateShellText('uz-Latn', 'textLimit.unit.character.other'),
  };
  return formatCount(count, locale, forms);
}

interface LimitState {
  overBy: number;
  remaining: number;
  maxLength: number;
  threshold: number;
}

/** One message on coming near the limit, one on reaching it, and one for every change beyond it. */
function useLimitAnnouncement({ overBy, remaining, maxLength, threshold }: LimitState): Announcement {
  const previous = useRef<{ remaining: number | null; overBy: number }>({ remaining: null, overBy: 0 });
  const [announcement, setAnnouncement] = useState<Announcement>(null);
  useEffect(() => {
    const before = previous.current;
    previous.current = { remaining, overBy };
    const wasOutside = before.remaining === null || before.remaining > threshold;
    if (overBy > 0) {
      setAnnouncement({ kind: 'over', count: overBy });
    } else if (remaining === 0 && (before.remaining !== 0 || before.overBy > 0)) {
      setAnnouncement({ kind: 'reached', count: maxLength });
    } else if (remaining > 0 && remaining <= threshold && wasOutside) {
      setAnnouncement({ kind: 'remaining', count: remaining });
    } else {
      setAnnouncement(null);
    }
  }, [overBy, remaining, maxLength, threshold]);
  return announcement;
}

function announcementText({ kind, count }: NonNullable<Announcement>, locale: UiLocale): string {
  const isSingular = locale === 'ru' && count % 10 === 1 && count % 100 !== 11;
  const key =
    kind === 'remaining'
      ? (`textLimit.announcement.remaining${isSingular ? 'One' : 'Other'}` as const)
      : (`textLimit.announcement.${kind}` as const);
  return translateShellText(locale, key, { countLabel: formatCharacterCount(count, locale) });
}

type TextField = HTMLInputElement | HTMLTextAreaElement;

function isTextField(element: Element | null | undefined): element is TextField {
  return element instanceof HTMLInputElement || element instanceof HTMLTextAreaElement;
}

function fieldOf(counter: HTMLElement): TextField | null {
  const labelled = counter.closest('label')?.control;
  if (isTextField(labelled)) return labelled;
  let sibling = counter.previousElementSibling;
  while (sibling !== null && !isTextField(sibling)) sibling = sibling.previousElementSibling;
  return sibling;
}

/** Other code may describe the field too, so only our own id comes and goes. */
function describeField(field: TextField, descriptionId: string, isDescribed: boolean): void {
  const ids = new Set((field.getAttribute('aria-describedby') ?? '').split(/\s+/).filter(Boolean));
  if (isDescribed) ids.add(descriptionId);
  else ids.delete(descriptionId);
  if (ids.size > 0) field.setAttribute('aria-describedby', [...ids].join(' '));
  else field.removeAttribute('aria-describedby');
}
