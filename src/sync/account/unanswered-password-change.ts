import { persistentStore } from '../../platform/key-value-store';

const storageKey = 'quillet:unanswered-password-change';

/** Written before the request: the app may be closed, or the connection break, before the answer comes. */
export function notePasswordChange(userId: string): void {
  persistentStore.write(storageKey, userId);
}

/** The server may have taken an earlier change of this user's password without his knowing. */
export function isPasswordChangeUnanswered(userId: string): boolean {
  return persistentStore.read(storageKey) === userId;
}

/** Nobody is signed in, but whoever changed his password last has not heard what became of it. */
export function isAnyPasswordChangeUnanswered(): boolean {
  return persistentStore.read(storageKey) !== null;
}

export function forgetPasswordChange(): void {
  persistentStore.remove(storageKey);
}
