import { useEffect, useEffectEvent, useRef, useState } from 'react';
import type { AuthSession } from '../../domain/records/session';
import { onboardingRestartEvent } from '../../session/shell-requests';
import { type OnboardingIdentity, onboardingIdentity, shouldOfferOnboarding } from './onboarding-identity';

type TourMode = 'idle' | 'welcome' | 'tour';

const identityKey = ({ businessId, userId, role, remoteEnabled }: OnboardingIdentity) =>
  [businessId, userId, role, remoteEnabled].join(':');

/** Decides when the tour is offered, runs and ends. It is offered once to each user while the app stays open. */
export function useTourMode(
  session: AuthSession | null | undefined,
  remoteEnabled: boolean,
  autoPromptBlocked: boolean,
) {
  const [mode, setMode] = useState<TourMode>('idle');
  const [stepIndex, setStepIndex] = useState(0);
  const offeredKey = useRef<string | null>(null);
  const identity = onboardingIdentity(session, remoteEnabled);

  function showFromStart(next: TourMode) {
    setStepIndex(0);
    setMode(next);
  }

  const offer = useEffectEvent((isBlocked: boolean) => {
    const key = identity && identityKey(identity);
    if (!shouldOfferOnboarding(identity)) {
      offeredKey.current = key;
      setMode('idle');
    } else if (isBlocked) {
      // An offer that another sheet pushed aside comes back once that one closes.
      if (mode === 'welcome') offeredKey.current = null;
      setMode('idle');
    } else if (offeredKey.current !== key) {
      offeredKey.current = key;
      showFromStart('welcome');
    }
  });
  // biome-ignore lint/correctness/useExhaustiveDependencies: every new session value is looked at again
  useEffect(() => offer(autoPromptBlocked), [session, remoteEnabled, autoPromptBlocked]);

  const restart = useEffectEvent(() => {
    if (identity) showFromStart('tour');
  });
  useEffect(() => {
    const listener = () => restart();
    window.addEventListener(onboardingRestartEvent, listener);
    return () => window.removeEventListener(onboardingRestartEvent, listener);
  }, []);

  return {
    identity,
    mode,
    stepIndex,
    setStepIndex,
    start: () => showFromStart('tour'),
    end: () => setMode('idle'),
  };
}
