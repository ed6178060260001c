/*
 * Turns what the native recogniser reports or throws into one error type that carries a message
 * code for the user and the raw details for the diagnostics. An error with a code is looked up in
 * a table; one without is judged by the words in its text. Whatever is not recognised ends in the
 * general "android-recognition-failed", so the caller has something to show.
 */
import type { RuntimeMessage, RuntimeMessageCode } from '../speech-engine';

/** What the phone's recogniser could not do, in the user's words and in its own. */
export class AndroidSpeechFailure extends Error {
  override readonly name = 'AndroidSpeechFailure';
  readonly messageForUi: RuntimeMessage;
  readonly diagnosticCode: string;
  readonly diagnostic: string | null;

  constructor(code: RuntimeMessageCode, diagnosticCode: string, diagnostic: string | null) {
    super('android-speech-failure');
    this.messageForUi = { code };
    this.diagnosticCode = diagnosticCode;
    this.diagnostic = diagnostic;
  }
}

/**
 * The keys are in lower case because the lookup lowers the code first.
 */
const messages: Readonly<Record<string, RuntimeMessageCode>> = {
  permission: 'microphone-permission-denied',
  audio: 'android-audio-failed',
  network: 'android-network-failed',
  'network-timeout': 'android-network-failed',
  server: 'android-service-failed',
  'server-disconnected': 'android-service-failed',
  'too-many-requests': 'android-rate-limited',
  'recognizer-unavailable': 'android-recognizer-unavailable',
  unavailable: 'android-recognizer-unavailable',
  'language-not-supported': 'russian-language-not-supported',
  'language-unavailable': 'russian-language-unavailable',
  'cannot-check-support': 'android-support-check-failed',
  'cannot-listen-download': 'android-download-monitor-failed',
};

export function nativeSpeechErrorMessage(code: string | null | undefined): RuntimeMessageCode {
  const known = code?.trim().toLowerCase() ?? '';
  // `hasOwn` keeps inherited names such as "constructor" from counting as known. " Network " is
  // trimmed and lowered to "network" and found.
  return (Object.hasOwn(messages, known) && messages[known]) || 'android-recognition-failed';
}

export function toAndroidSpeechFailure(error: unknown): AndroidSpeechFailure {
  if (error instanceof AndroidSpeechFailure) return error;
  const fields: { code?: unknown; message?: unknown } = typeof error === 'object' && error ? error : {};
  // A blank text counts as none.
  const diagnostic = typeof fields.message === 'string' && fields.message.trim() ? fields.message : null;
  if (typeof fields.code === 'string') {
    return new AndroidSpeechFailure(nativeSpeechErrorMessage(fields.code), fields.code, diagnostic);
  }
  const text = diagnostic?.toLowerCase() ?? '';
  const names = (...words: string[]) => words.some((word) => text.includes(word));
  // Permission comes before language, so a text that speaks of both is taken as a refused
  // microphone.
  if (names('permission', 'микрофон')) {
    return new AndroidSpeechFailure('microphone-permission-denied', 'permission', diagnostic);
  }
  if (names('language', 'рус')) {
    return new AndroidSpeechFailure('russian-language-unavailable', 'language-unavailable', diagnostic);
  }
  return new AndroidSpeechFailure('android-recognition-failed', 'unknown', diagnostic);
}
