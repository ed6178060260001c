import { registerPlugin } from '@capacitor/core';
import { isNativeApp, isNativePluginAvailable } from './native-shell';

interface SharedText {
  title: string;
  text: string;
}

interface NativeSharePlugin {
  shareText(message: SharedText): Promise<void>;
}

const nativeSharePlugin = registerPlugin<NativeSharePlugin>('NativeShare');

/** The phone's web view has no share sheet of its own; the shell around it brings one. */
function isNativeShareAvailable(): boolean {
  return isNativeApp() && isNativePluginAvailable('NativeShare');
}

export function canShareText(): boolean {
  return isNativeShareAvailable() || typeof navigator.share === 'function';
}

/** Fails with an "AbortError" when the user closes the browser's share sheet. */
export async function shareText(message: SharedText): Promise<void> {
  if (isNativeShareAvailable()) await nativeSharePlugin.shareText(message);
  else await navigator.share(message);
}
