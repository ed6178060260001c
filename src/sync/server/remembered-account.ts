import type { AuthSession } from '../../domain/records/session';
import { persistentStore } from '../../platform/key-value-store';

export const lastUserIdStorageKey = 'quillet:last-user-id';
export const lastBusinessIdStorageKey = 'quillet:last-business-id';

/** The last account that signed in here. It outlives a lost session, but not a wanted sign-out. */
export function rememberLastAccount({ user }: AuthSession): void {
  persistentStore.write(lastUserIdStorageKey, user.id);
  persistentStore.write(lastBusinessIdStorageKey, user.businessId ?? '');
}

export function forgetLastAccount(): void {
  persistentStore.remove(lastUserIdStorageKey);
  persistentStore.remove(lastBusinessIdStorageKey);
}

export function matchesRememberedAccount({ user }: AuthSession): boolean {
  return isRememberedAccount(user.id, user.businessId ?? null);
}

export function isRememberedAccount(userId: string, businessId: string | null): boolean {
  return (
    persistentStore.read(lastUserIdStorageKey) === userId &&
    persistentStore.read(lastBusinessIdStorageKey) === (businessId ?? '')
  );
}
