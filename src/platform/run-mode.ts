import { buildSettings } from './build-settings';
import { normalizeBaseUrl } from './http-urls';
import { persistentStore } from './key-value-store';

export const phoneDemoStorageKey = 'quillet:phone-demo';

/** Null when the build names no usable server: the app then runs only as the demo. */
export function resolveApiBaseUrl(): string | null {
  return normalizeBaseUrl(buildSettings.apiBaseUrl);
}

export function requireApiBaseUrl(): string {
  const baseUrl = resolveApiBaseUrl();
  if (baseUrl === null) throw new Error('Remote sync is disabled.');
  return baseUrl;
}

export function isPhoneDemoEnabled(): boolean {
  return persistentStore.read(phoneDemoStorageKey) === '1';
}

export function setPhoneDemoEnabled(enabled: boolean): void {
  if (enabled) persistentStore.write(phoneDemoStorageKey, '1');
  else persistentStore.remove(phoneDemoStorageKey);
}

/** All data stay on this device. */
export function isLocalMode(): boolean {
  return isPhoneDemoEnabled();
}

/** Decides between commands for the server and the demo's own transactions. */
export function isRemoteSyncEnabled(): boolean {
  return !isLocalMode() && resolveApiBaseUrl() !== null;
}
