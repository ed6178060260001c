// What a screen asks of the frame around it. The frame stands above every screen, so the request is an event.

export const requestLogoutEvent = 'quillet:request-logout';
export const onboardingRestartEvent = 'quillet:mobile-onboarding-restart';

/** The frame asks the user before anything is signed out. */
export function requestLogout(): void {
  raise(requestLogoutEvent);
}

/** Starts the tour again, whatever came of it last time. */
export function requestOnboardingRestart(): void {
  raise(onboardingRestartEvent);
}

function raise(name: string): void {
  globalThis.window?.dispatchEvent(new Event(name));
}
