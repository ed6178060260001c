import { registerPlugin } from '@capacitor/core';
import { isNativeApp, isNativePluginAvailable } from './native-shell';

interface NativeSharePlugin {
  shareText(message: { title: string; text: string }): Promise<void>;
}

export const nativeSharePlugin = registerPlugin<NativeSharePlugin>('NativeShare');

export function isNativeShareAvailable(): boolean {
  return isNativeApp() && isNativePluginAvailable('NativeShare');
}
