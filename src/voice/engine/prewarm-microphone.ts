// Loaded with the sale screen, unlike the rest of the engine: keep it small.

export const microphoneConstraints: MediaStreamConstraints = {
  audio: { channelCount: 1, echoCancellation: true, noiseSuppression: true, autoGainControl: true },
};

let sharedAudioContext: AudioContext | null = null;

/** Null where the platform has none. The browser lets sound in only after a tap, so it is kept once it runs. */
export async function getSharedAudioContext(): Promise<AudioContext | null> {
  if (!sharedAudioContext || sharedAudioContext.state === 'closed') {
    const platform = globalThis as {
      AudioContext?: typeof AudioContext;
      webkitAudioContext?: typeof AudioContext;
    };
    const Context = platform.AudioContext ?? platform.webkitAudioContext;
    if (!Context) return null;
    sharedAudioContext = new Context();
  }
  if (sharedAudioContext.state === 'suspended') await sharedAudioContext.resume();
  return sharedAudioContext;
}

export function releaseStream(stream: MediaStream): void {
  for (const track of stream.getTracks()) track.stop();
}

/** In the tap that opens the sheet: the question for the permission then comes before the sheet waits for its model. */
export async function prewarmMicrophone(): Promise<void> {
  const { mediaDevices } = navigator as Partial<Navigator>;
  if (!mediaDevices) return;
  const [stream] = await Promise.all([
    mediaDevices.getUserMedia(microphoneConstraints),
    getSharedAudioContext(),
  ]);
  releaseStream(stream);
}
