import { useEffect, useState } from 'react';
import type { AuthSession } from '../../domain/records/session';
import { focusWithoutScroll, isUsableFocusTarget } from '../../ui/focus';
import { useLocale } from '../../ui/LocaleProvider';
import { type OnboardingOutcome, readOnboardingOutcome, storeOnboardingOutcome } from './onboarding-identity';
import { paddedSpotlightRect, tourCardPlacement } from './spotlight';
import { TourCard } from './TourCard';
import { TourDimming } from './TourDimming';
import { type TourStep, tourStepsForRole } from './tour-steps';
import { useTourMode } from './use-tour-mode';
import { useTourTarget } from './use-tour-target';
import { WelcomeSheet } from './WelcomeSheet';

export interface OnboardingTourProps {
  session: AuthSession | null | undefined;
  remoteEnabled: boolean;
  currentPath: string;
  navigate: (path: string, replace: boolean) => void;
  /** Another sheet is open: the tour neither offers itself nor goes on. */
  autoPromptBlocked?: boolean;
}

/** Leads through the real screens. It only points at things and presses nothing. */
export function OnboardingTour({
  session,
  remoteEnabled,
  currentPath,
  navigate,
  autoPromptBlocked = false,
}: OnboardingTourProps) {
  const { locale } = useLocale();
  const tour = useTourMode(session, remoteEnabled, autoPromptBlocked);
  const { identity, mode } = tour;
  if (identity === null || mode === 'idle') return null;

  function finish(outcome: OnboardingOutcome) {
    if (identity) storeOnboardingOutcome(identity, outcome);
    tour.end();
  }

  if (mode === 'welcome') {
    // Another window may have answered the offer.
    if (readOnboardingOutcome(identity) !== null) return null;
    return <WelcomeSheet role={identity.role} onStart={tour.start} onSkip={() => finish('skipped')} />;
  }

  const steps = tourStepsForRole(identity.role, locale);
  // The role may have changed to one with a shorter tour.
  const index = tour.stepIndex < steps.length ? tour.stepIndex : 0;
  const step = steps[index];
  if (!step) return null;
  return (
    <RunningStep
      step={step}
      number={index + 1}
      count={steps.length}
      currentPath={currentPath}
      navigate={navigate}
      onSkip={() => finish('skipped')}
      onBack={() => tour.setStepIndex(index - 1)}
      onNext={() => (index + 1 < steps.length ? tour.setStepIndex(index + 1) : finish('completed'))}
    />
  );
}

interface RunningStepProps extends Pick<OnboardingTourProps, 'currentPath' | 'navigate'> {
  step: TourStep;
  number: number;
  count: number;
  onSkip: () => void;
  onBack: () => void;
  onNext: () => void;
}

function RunningStep({ step, currentPath, navigate, ...card }: RunningStepProps) {
  const isPageOpen = step.route === undefined || step.route === currentPath;
  const { box, isMissing, viewport } = useTourTarget(step, isPageOpen);
  const spotlight = paddedSpotlightRect(box, viewport);

  // biome-ignore lint/correctness/useExhaustiveDependencies: a new `navigate` is no reason to go anywhere
  useEffect(() => {
    if (step.route !== undefined && !isPageOpen) navigate(step.route, true);
  }, [step.route, isPageOpen, currentPath]);
  useEffect(holdPage, []);
  const [opener] = useState(() => document.activeElement);
  useEffect(() => () => returnFocus(opener), [opener]);

  return (
    <div aria-live="polite" className="fixed inset-0 z-60">
      <TourDimming spotlight={spotlight} viewport={viewport} />
      <TourCard
        key={step.id}
        step={step}
        isTargetMissing={isMissing}
        placement={tourCardPlacement(spotlight, viewport)}
        {...card}
      />
    </div>
  );
}

/** The page must not move under the layer by hand; the tour itself still scrolls it. */
function holdPage(): () => void {
  const { style } = document.body;
  const { overflow, overscrollBehavior } = style;
  style.overflow = 'hidden';
  style.overscrollBehavior = 'none';
  return () => {
    style.overflow = overflow;
    style.overscrollBehavior = overscrollBehavior;
  };
}

/** The tour may have led away from the page that it was started on, and with it from the button. */
function returnFocus(opener: Element | null): void {
  const isStillThere =
    opener instanceof HTMLElement && opener !== document.body && isUsableFocusTarget(opener);
  const target = isStillThere ? opener : document.querySelector('main');
  if (target) focusWithoutScroll(target);
}
