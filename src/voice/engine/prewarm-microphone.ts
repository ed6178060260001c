// Loaded with the sale screen, unlike the rest of the engine: keep it small.

export const microphoneConstraints: MediaStreamConstraints = {
  audio: { channelCount: 1, echoCancellation: true, noiseSuppression: true, autoGainControl: true },
};

let sharedAudioContext: AudioContext | null = null;
let waking: Promise<void> = Promise.resolve();

/**
 * Null where the platform has none. The browser lets sound in only after a tap, so it is kept. Nobody waits until it is
 * awake: what is said meanwhile is recorded.
 */
export function getSharedAudioContext(): AudioContext | null {
  if (!sharedAudioContext || sharedAudioContext.state === 'closed') {
    const platform = globalThis as {
      AudioContext?: typeof AudioContext;
      webkitAudioContext?: typeof AudioContext;
    };
    const Context = platform.AudioContext ?? platform.webkitAudioContext;
    if (!Context) return null;
    sharedAudioContext = new Context();
  }
  waking = sharedAudioContext.resume().catch(() => undefined);
  return sharedAudioContext;
}

/** While it runs it keeps the processor and the loudspeaker awake, also when nobody listens. */
export async function restSharedAudioContext(): Promise<void> {
  const lastWaking = waking;
  // Sent to rest before it is awake, it would run on.
  await lastWaking;
  if (waking === lastWaking) await sharedAudioContext?.suspend().catch(() => undefined);
}

export function releaseStream(stream: MediaStream): void {
  for (const track of stream.getTracks()) track.stop();
}

/** In the tap that opens the sheet: the question for the permission then comes before the sheet waits for its model. */
export async function prewarmMicrophone(): Promise<void> {
  const { mediaDevices } = navigator as Partial<Navigator>;
  if (!mediaDevices) return;
  getSharedAudioContext();
  releaseStream(await mediaDevices.getUserMedia(microphoneConstraints));
}
