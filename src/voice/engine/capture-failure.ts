/*
 * Translates errors from opening the microphone in a browser into message codes for the user. A
 * `SpeechCaptureError` brings its own code; others are sorted by name and wording.
 */
import type { RuntimeMessageCode } from '../speech-engine';

/** Something that this device cannot do at all. */
export class SpeechCaptureError extends Error {
  override readonly name = 'SpeechCaptureError';
  readonly code: RuntimeMessageCode;

  /**
   * Narrower than the field: these three are the codes that can be raised this way.
   */
  constructor(code: 'browser-microphone-unsupported' | 'recording-unsupported' | 'audio-unavailable') {
    super(code);
    this.code = code;
  }
}

export function captureErrorMessage(error: unknown): { code: RuntimeMessageCode; diagnostic: string | null } {
  // A thrown value that is no `Error` counts as nameless and ends as "microphone-start-failed"
  // without a diagnostic.
  const { name, message } = error instanceof Error ? error : { name: '', message: '' };
  return {
    code:
      error instanceof SpeechCaptureError ? error.code : codeFor(name.toLowerCase(), message.toLowerCase()),
    diagnostic: message.trim() ? message : null,
  };
}

/** Browsers agree neither on the names nor on the words. */
function codeFor(name: string, message: string): RuntimeMessageCode {
  const says = (...words: string[]) => words.some((word) => message.includes(word));
  // Refusal is tested first: "Permission denied by device" also contains "device", but means no
  // missing microphone.
  if (['notallowederror', 'securityerror'].includes(name) || says('notallowed', 'permission', 'denied')) {
    return 'microphone-permission-denied';
  }
  if (['notfounderror', 'devicesnotfounderror'].includes(name) || says('notfound', 'device')) {
    return 'microphone-not-found';
  }
  return says('mediarecorder') ? 'recording-unsupported' : 'microphone-start-failed';
}
