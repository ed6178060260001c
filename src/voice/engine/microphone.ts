/*
 * Opens the microphone, measures its loudness at short intervals and cuts the sound into phrases,
 * each handed on as a recording with its times. A recorder runs even in silence, so the beginning
 * of a phrase is already on it when speech is detected. The poll either carries a phrase on, ends
 * it, or renews the recording while nobody speaks. Closing stops the timer and recorders and
 * releases the stream; losing the microphone closes first and then tells the listener.
 */
import {
  voiceLevelPollMs,
  voiceProcessingDebounceMs,
  voiceRecorderTimesliceMs,
  voiceSilenceMs,
} from '../voice-settings';
import { SpeechCaptureError } from './capture-failure';
import { getSharedAudioContext, microphoneConstraints, releaseStream } from './prewarm-microphone';
import { createSpeechDetector } from './speech-detector';

/** Speech has begun before it is loud enough to be told from the hall. */
const leadMs = 800;
/**
 * Counted from the moved-back start, so a phrase is cut about 11,200 ms after speech was detected.
 */
const longestPhraseMs = 12_000;
/** Silence is not kept for ever: a fresh recording takes over, once it reaches back far enough itself. */
const longestSilenceMs = 10_000;

export interface RecordedPhrase {
  /** It may begin long before the phrase and ends with it. */
  recording: Blob;
  startedAt: number;
  endedAt: number;
}

export interface MicrophoneListener {
  onLevel: (level: number) => void;
  onSpeechDetected: (isDetected: boolean) => void;
  onPhrase: (phrase: RecordedPhrase) => void;
  /** The headset was pulled, a call took the microphone. */
  onLost: () => void;
}

export interface Microphone {
  audioContext: AudioContext;
  /** What is being said is forgotten. */
  close: () => void;
}

export async function openMicrophone(listener: MicrophoneListener): Promise<Microphone> {
  // `Partial`, because `mediaDevices` can be missing in a browser although the types promise it.
  const { mediaDevices } = navigator as Partial<Navigator>;
  if (!mediaDevices) throw new SpeechCaptureError('browser-microphone-unsupported');
  if (!('MediaRecorder' in globalThis)) throw new SpeechCaptureError('recording-unsupported');
  const stream = await mediaDevices.getUserMedia(microphoneConstraints);
  // From here on the stream is held, and any failure has to release it, or the microphone would
  // stay on.
  try {
    const audioContext = getSharedAudioContext();
    if (!audioContext) throw new SpeechCaptureError('audio-unavailable');
    return listenToStream(stream, audioContext, listener);
  } catch (error) {
    releaseStream(stream);
    throw error;
  }
}

function listenToStream(
  stream: MediaStream,
  audioContext: AudioContext,
  { onLevel, onSpeechDetected, onPhrase, onLost }: MicrophoneListener,
): Microphone {
  const readLoudness = measureLoudness(stream, audioContext);
  const detect = createSpeechDetector();
  /** The oldest first; there are two only while one takes over from the other. */
  let recordings = [startRecording(stream)];
  // Null in silence. `lastHeardAt` moves with each poll that hears speech and measures the pause.
  let phrase: { startedAt: number; lastHeardAt: number } | null = null;
  let isSpeechDetected = false;

  function poll(): void {
    const now = Date.now();
    const { level, isSpeech } = detect(readLoudness.read());
    onLevel(level);
    if (isSpeech) {
      phrase ??= { startedAt: now - leadMs, lastHeardAt: now };
      phrase.lastHeardAt = now;
    }
    const silenceMs = phrase ? now - phrase.lastHeardAt : 0;
    // The listener hears of the silence after `voiceSilenceMs`, but the phrase ends only
    // `voiceProcessingDebounceMs` later. Speech in between carries the same phrase on.
    setSpeechDetected(phrase !== null && silenceMs < voiceSilenceMs);
    // Renewed in silence alone, so a phrase keeps the recording that holds its beginning.
    if (!phrase) renewRecording(now);
    else if (
      silenceMs >= voiceSilenceMs + voiceProcessingDebounceMs ||
      now - phrase.startedAt >= longestPhraseMs
    ) {
      endPhrase(phrase.startedAt, now);
    }
  }

  function setSpeechDetected(isDetected: boolean): void {
    if (isDetected === isSpeechDetected) return;
    isSpeechDetected = isDetected;
    onSpeechDetected(isDetected);
  }

  function renewRecording(now: number): void {
    const newest = recordings.at(-1);
    // A recording begun at 0 is joined by a second at 10,000 ms. At 11,600 the second reaches back
    // twice the lead, and the first is dropped. A phrase that begins in between is still taken
    // from the first.
    if (newest && now - newest.startedAt >= longestSilenceMs) recordings.push(startRecording(stream));
    else if (newest && recordings.length > 1 && now - newest.startedAt >= leadMs * 2) {
      for (const recording of recordings) if (recording !== newest) recording.drop();
      recordings = [newest];
    }
  }

  function endPhrase(startedAt: number, endedAt: number): void {
    // The oldest reaches back furthest and is sure to hold the start of the phrase.
    const [oldest, ...others] = recordings;
    // The next phrase may already have begun.
    recordings = [startRecording(stream)];
    phrase = null;
    for (const recording of others) recording.drop();
    // The data comes later, when the new recorder is already running. An empty recording is not
    // reported.
    oldest?.finish().then((recording) => {
      if (recording.size > 0) onPhrase({ recording, startedAt, endedAt });
    });
  }

  // `lose` is declared further down, but this callback first runs after the function has finished.
  const timer = window.setInterval(() => {
    try {
      poll();
    } catch {
      // The recorder refuses to go on.
      lose();
    }
  }, voiceLevelPollMs);
  const [track] = stream.getAudioTracks();
  // Closing first takes away the timer and the "ended" handler, so the loss is reported once.
  const lose = () => {
    close();
    onLost();
  };
  // A track stopped by the page itself does not fire "ended"; this is for an end that comes from
  // outside.
  track?.addEventListener('ended', lose);

  function close(): void {
    window.clearInterval(timer);
    track?.removeEventListener('ended', lose);
    for (const recording of recordings) recording.drop();
    releaseStream(stream);
    readLoudness.end();
  }

  return { audioContext, close };
}

/** The root mean square of the last moment. */
function measureLoudness(stream: MediaStream, audioContext: AudioContext) {
  const source = audioContext.createMediaStreamSource(stream);
  const analyser = audioContext.createAnalyser();
  analyser.fftSize = 1024;
  source.connect(analyser);
  // One buffer, refilled at each reading.
  const samples = new Float32Array(analyser.fftSize);
  return {
    read: () => {
      analyser.getFloatTimeDomainData(samples);
      // Squaring keeps the swings from cancelling out: samples of 0.1 and −0.1 in equal number
      // give 0.1, where a plain mean would give 0.
      return Math.sqrt(samples.reduce((sum, sample) => sum + sample ** 2, 0) / samples.length);
    },
    // The audio context is shared, so it stays open and just this source is taken off.
    end: () => source.disconnect(),
  };
}

interface Recording {
  readonly startedAt: number;
  finish: () => Promise<Blob>;
  drop: () => void;
}

function startRecording(stream: MediaStream): Recording {
  const recorder = new MediaRecorder(stream, { mimeType: pickRecorderMimeType() });
  const pieces: Blob[] = [];
  recorder.addEventListener('dataavailable', ({ data }) => {
    if (data.size > 0) pieces.push(data);
  });
  recorder.start(voiceRecorderTimesliceMs);
  const stop = () => {
    // A recorder may have stopped already, for instance because its track ended.
    if (recorder.state !== 'inactive') recorder.stop();
  };
  return {
    startedAt: Date.now(),
    finish: () =>
      new Promise((resolve) => {
        const end = () => resolve(new Blob(pieces, { type: recorder.mimeType || 'audio/webm' }));
        if (recorder.state === 'inactive') return end();
        // The recorder delivers its last data before "stop", so the pieces are complete by then.
        // One that is already inactive will not fire it again, hence the immediate end above.
        recorder.addEventListener('stop', end, { once: true });
        recorder.stop();
      }),
    drop: stop,
  };
}

const recorderMimeTypes = ['audio/webm;codecs=opus', 'audio/webm', 'audio/mp4', 'audio/ogg;codecs=opus'];

/** Without one the platform takes its own. */
export function pickRecorderMimeType(): string | undefined {
  // The first supported type in the list wins. Where `isTypeSupported` is missing, none matches
  // and the result is undefined.
  return recorderMimeTypes.find((type) => MediaRecorder.isTypeSupported?.(type));
}
