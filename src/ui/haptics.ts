// Three short cues through the phone's motor. Nobody waits for them, and without a phone nothing happens.
import { isNativeApp, loadHapticsPlugin } from '../platform/native-shell';

type HapticsPlugin = Awaited<ReturnType<typeof loadHapticsPlugin>>;

export function triggerLightHaptic(): Promise<void> {
  return play(({ Haptics, ImpactStyle }) => Haptics.impact({ style: ImpactStyle.Light }));
}

export function triggerSuccessHaptic(): Promise<void> {
  return play(({ Haptics, NotificationType }) => Haptics.notification({ type: NotificationType.Success }));
}

export function triggerErrorHaptic(): Promise<void> {
  return play(({ Haptics, NotificationType }) => Haptics.notification({ type: NotificationType.Error }));
}

async function play(cue: (plugin: HapticsPlugin) => Promise<void>): Promise<void> {
  if (!isNativeApp()) return;
  try {
    await cue(await loadHapticsPlugin());
  } catch {
    // A missing cue is not worth a word.
  }
}
