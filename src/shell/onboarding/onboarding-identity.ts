import type { UserRole } from '../../domain/records/app-settings';
import type { AuthSession } from '../../domain/records/session';
import { persistentStore } from '../../platform/key-value-store';
import { resolveSessionRole } from '../../session/roles';

export interface OnboardingIdentity {
  userId: string;
  businessId: string;
  role: UserRole;
  remoteEnabled: boolean;
}

export type OnboardingOutcome = 'completed' | 'skipped';

/** The tour is offered once to each user in each business and role; without anybody there is no tour. */
export function onboardingIdentity(
  session: AuthSession | null | undefined,
  remoteEnabled: boolean,
): OnboardingIdentity | null {
  if (remoteEnabled && !session) return null;
  const user = session?.user;
  return {
    userId: user?.id.trim() || (remoteEnabled ? 'unknown-user' : 'local-user'),
    businessId:
      (user?.businessId ?? user?.businessSlug)?.trim() ||
      (remoteEnabled ? 'unknown-business' : 'local-business'),
    role: resolveSessionRole(session, remoteEnabled),
    remoteEnabled,
  };
}

export function onboardingStorageKey({ businessId, userId, role }: OnboardingIdentity): string {
  return ['quillet-mobile-onboarding', 'mobile-v1', businessId, userId, role].join(':');
}

export function readOnboardingOutcome(identity: OnboardingIdentity): OnboardingOutcome | null {
  const stored = persistentStore.read(onboardingStorageKey(identity));
  return stored === 'completed' || stored === 'skipped' ? stored : null;
}

export function storeOnboardingOutcome(identity: OnboardingIdentity, outcome: OnboardingOutcome): void {
  persistentStore.write(onboardingStorageKey(identity), outcome);
}

/** The demo never offers the tour by itself. */
export function shouldOfferOnboarding(identity: OnboardingIdentity | null): boolean {
  return identity?.remoteEnabled === true && readOnboardingOutcome(identity) === null;
}
