/** What the speech model listens to. */
export const speechSampleRate = 16_000;

/** The recording's last seconds as the model wants them. */
export async function decodeSegmentAudio(
  recording: Blob,
  seconds: number,
  audioContext: BaseAudioContext,
): Promise<Float32Array<ArrayBuffer>> {
  const audio = await audioContext.decodeAudioData(await recording.arrayBuffer());
  const channels = Array.from({ length: audio.numberOfChannels }, (_, index) => audio.getChannelData(index));
  const firstSample = Math.max(0, audio.length - Math.round(seconds * audio.sampleRate));
  return resampleTo16k(mixToMono(channels.map((samples) => samples.subarray(firstSample))), audio.sampleRate);
}

export function mixToMono(channels: readonly Float32Array[]): Float32Array<ArrayBuffer> {
  const mixed = new Float32Array(channels[0]?.length ?? 0);
  for (const samples of channels) {
    for (const [index, sample] of samples.entries())
      mixed[index] = (mixed[index] ?? 0) + sample / channels.length;
  }
  return mixed;
}

export function resampleTo16k(samples: Float32Array<ArrayBuffer>, rate: number): Float32Array<ArrayBuffer> {
  if (rate === speechSampleRate) return samples;
  const ratio = rate / speechSampleRate;
  const last = samples.length - 1;
  return Float32Array.from({ length: Math.max(1, Math.round(samples.length / ratio)) }, (_, index) => {
    const position = index * ratio;
    const before = Math.floor(position);
    const share = position - before;
    const next = samples[Math.min(before + 1, last)] ?? 0;
    return (samples[before] ?? 0) * (1 - share) + next * share;
  });
}
