import { Capacitor, type PluginListenerHandle } from '@capacitor/core';

export function isNativeApp(): boolean {
  return Capacitor.isNativePlatform();
}

export function isAndroidApp(): boolean {
  return isNativeApp() && Capacitor.getPlatform() === 'android';
}

export function isNativePluginAvailable(name: string): boolean {
  return Capacitor.isPluginAvailable(name);
}

/*
 * A plugin's code loads on its first use, so that a browser never pays for it. These give the module and not the
 * plugin itself: a plugin answers to every name, `then` too, and a promise that resolves to one never ends.
 */
export const loadAppPlugin = () => import('@capacitor/app');
export const loadHapticsPlugin = () => import('@capacitor/haptics');
export const loadPushPlugin = () => import('@capacitor/push-notifications');
export const loadLiveUpdatePlugin = () => import('@capawesome/capacitor-live-update');

/** Gives the removal at once, also while the shell is still registering the listener. */
export function keepNativeListener(register: () => Promise<PluginListenerHandle>): () => void {
  const registration = register().catch(() => null);
  return () => {
    registration.then((handle) => handle?.remove()).catch(() => undefined);
  };
}

/** Does nothing in a browser, which has no such events. */
export function subscribeToAppState(listener: (isActive: boolean) => void): () => void {
  if (!isNativeApp()) return () => undefined;
  return keepNativeListener(async () => {
    const { App } = await loadAppPlugin();
    return await App.addListener('appStateChange', ({ isActive }) => listener(isActive));
  });
}

/** While anyone listens, the Android back button does nothing of its own. */
export function subscribeToBackButton(listener: () => void): () => void {
  if (!isNativeApp()) return () => undefined;
  return keepNativeListener(async () => {
    const { App } = await loadAppPlugin();
    return await App.addListener('backButton', () => listener());
  });
}

export async function exitNativeApp(): Promise<void> {
  const { App } = await loadAppPlugin();
  await App.exitApp();
}
