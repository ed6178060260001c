import { type KeyboardEvent, useEffect, useId, useRef } from 'react';
import { Button } from '../../ui/Button';
import { focusWithoutScroll, trapTab } from '../../ui/focus';
import { useLocale } from '../../ui/LocaleProvider';
import { classNames, infoBoxStyle } from '../../ui/styles';
import { translateOnboardingText } from './onboarding-texts';
import type { TourStep } from './tour-steps';

interface TourCardProps {
  step: TourStep;
  number: number;
  count: number;
  placement: 'top' | 'bottom' | 'center';
  isTargetMissing: boolean;
  onSkip: () => void;
  onBack: () => void;
  onNext: () => void;
}

const placementStyles = {
  top: 'top-[calc(84px+env(safe-area-inset-top))] max-h-[calc(100dvh-100px-env(safe-area-inset-top))]',
  bottom: 'bottom-[calc(1rem+env(safe-area-inset-bottom))] max-h-[calc(100dvh-2rem)]',
  center: 'top-1/2 max-h-[calc(100dvh-2rem)] -translate-y-1/2',
};

export function TourCard({ step, number, count, placement, isTargetMissing, ...actions }: TourCardProps) {
  const { locale } = useLocale();
  const card = useRef<HTMLDivElement>(null);
  const titleId = useId();
  const bodyId = useId();
  const hint = isTargetMissing
    ? translateOnboardingText(locale, 'mobileOnboarding.targetMissing')
    : step.hint;

  useEffect(() => {
    if (card.current) focusWithoutScroll(card.current);
  }, []);

  function handleTourKeyDown(event: KeyboardEvent<HTMLElement>) {
    if (event.key === 'Escape') {
      event.preventDefault();
      actions.onSkip();
    } else if (event.key === 'Tab') {
      trapTab(event.nativeEvent, event.currentTarget);
    }
  }

  return (
    <div
      ref={card}
      role="dialog"
      aria-modal="true"
      aria-labelledby={titleId}
      aria-describedby={bodyId}
      tabIndex={-1}
      onKeyDown={handleTourKeyDown}
      className={classNames(
        'absolute inset-x-4 overflow-y-auto overscroll-contain rounded-sheet bg-surface p-4 shadow-toast outline-none',
        'sm:right-auto sm:left-1/2 sm:w-[420px] sm:-translate-x-1/2',
        placementStyles[placement],
      )}
    >
      <div className="flex items-baseline justify-between gap-3 text-ink-muted text-small">
        <p>{step.eyebrow}</p>
        <p className="shrink-0">{`${number}/${count}`}</p>
      </div>
      <h2 id={titleId} className="mt-1 text-heading">
        {step.title}
      </h2>
      <p id={bodyId} className="mt-1">
        {step.body}
      </p>
      {hint && <p className={classNames(infoBoxStyle, 'mt-3')}>{hint}</p>}
      <div aria-hidden="true" className="mt-4 h-1.5 overflow-hidden rounded-full bg-sunken">
        <div
          className="h-full rounded-full bg-action transition-[width] duration-base"
          style={{ width: `${(number / count) * 100}%` }}
        />
      </div>
      <div className="mt-3 flex flex-wrap items-center gap-x-3 gap-y-1">
        <Button look="text" onClick={actions.onSkip}>
          {translateOnboardingText(locale, 'mobileOnboarding.action.skip')}
        </Button>
        <div className="flex grow flex-wrap gap-2 *:grow">
          <Button look="secondary" compact disabled={number === 1} onClick={actions.onBack}>
            {translateOnboardingText(locale, 'mobileOnboarding.action.back')}
          </Button>
          <Button compact onClick={actions.onNext}>
            {translateOnboardingText(
              locale,
              number === count ? 'mobileOnboarding.action.done' : 'mobileOnboarding.action.next',
            )}
          </Button>
        </div>
      </div>
    </div>
  );
}
