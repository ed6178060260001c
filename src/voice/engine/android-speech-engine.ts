/*
 * Runs speech recognition through the `NativeSpeech` plugin and shows its progress as engine
 * state. Connecting checks the recogniser and registers listeners; starting waits for both, opens
 * a native session, and from then on the plugin's events move the state. `connection` and
 * `listening` hold the current objects, and asynchronous steps compare their own object with them
 * after waiting, so that late answers do not overwrite newer state. Failures while preparing or
 * starting end in `fail`, which puts them into the state instead of throwing them at the caller.
 */
import type { PluginListenerHandle } from '@capacitor/core';
import { generateUuid } from '../../domain/records/ids';
import {
  NativeSpeech,
  type SpeechAvailability,
  type SpeechEvents,
  type SpeechRecognitionOptions,
  type SpeechSession,
} from '../../platform/native-speech';
import type { CreateSpeechEngine, SpeechDiagnostics } from '../speech-engine';
import { nativeSpeechRuntime, voiceInputConfig } from '../voice-settings';
import {
  AndroidSpeechFailure,
  nativeSpeechErrorMessage,
  toAndroidSpeechFailure,
} from './android-speech-failure';
import { buildSpeechSegment, holdEngineState, idleEngineState, initialDiagnostics } from './engine-state';
import { within } from './within';

export const nativeSpeechAvailabilityTimeoutMs = 12_000;
const openingTimeoutMs = 12_000;
/**
 * `start` waits for a running close, so this also bounds how long a new tap can be held up by an
 * old session.
 */
const closingTimeoutMs = 2_000;

const { primaryLocale, fallbackLocales, android } = voiceInputConfig.recognition;

/** From the sheet's opening to its closing. */
interface Connection {
  /** Asked once; a failed question is asked again. */
  availability: Promise<SpeechAvailability> | null;
  /** The listeners' removal, when all of them are in place. */
  listeners: Promise<() => void> | null;
}

/** From the tap on the microphone to its end. */
interface Listening {
  /**
   * Sent to the shell as `sessionId` and compared with the one its events bring back.
   */
  readonly id: string;
  /**
   * In milliseconds, set at the tap and again whenever the recogniser reports that it listens or
   * restarts. It stands in for a start time that a final result lacks.
   */
  phraseBegan: number;
}

/** The phone's own recogniser. */
export const androidSpeechEngine: CreateSpeechEngine = ({ biasPhrases = () => [] }) => {
  // The state says "loading" from the beginning, before `connect` has asked anything.
  const state = holdEngineState({
    ...idleEngineState,
    engineStatus: 'loading',
    loadingMessage: { code: 'android-checking-russian' },
    runtimeConfig: nativeSpeechRuntime,
    diagnostics: {
      ...initialDiagnostics,
      path: 'android-native',
      supportStatus: 'unknown',
      availabilityChecked: false,
    },
  });
  let connection: Connection | null = null;
  // Set from the tap on, so it also covers the time in which the session is still opening. Null
  // means that nobody wants to be heard, and events are dropped.
  let listening: Listening | null = null;
  // The close under way, shared by those who wait for it; null again once it has settled.
  let closing: Promise<void> | null = null;

  // The default is evaluated at each call, so new phrases reach the next request. `open` hands in
  // its own list, so that the number in the diagnostics belongs to the list that was sent.
  const options = (useOnDevice: boolean, biasStrings = biasPhrases()): SpeechRecognitionOptions => ({
    language: primaryLocale,
    fallbackLanguages: fallbackLocales,
    preferOffline: android.preferOffline,
    useOnDevice,
    biasStrings,
  });

  // Leaves `listening` alone: callers clear it first or make sure that there is none, otherwise
  // events would go on changing a failed state.
  function fail(error: unknown): void {
    const { messageForUi, diagnosticCode, diagnostic } = toAndroidSpeechFailure(error);
    state.set(
      {
        engineStatus: 'error',
        phase: 'error',
        errorMessage: messageForUi,
        loadingMessage: null,
        isListening: false,
      },
      { lastErrorCode: diagnosticCode, lastErrorDiagnostic: diagnostic },
    );
  }

  function askAvailability(own: Connection): Promise<SpeechAvailability> {
    // `prepare` and `start` share one question. A failure empties the field before it is passed
    // on, so those already waiting fail and the next start asks again.
    own.availability ??= within(
      nativeSpeechAvailabilityTimeoutMs,
      NativeSpeech.getAvailability(options(true)),
      () => {
        const late = 'Native speech availability check timed out.';
        throw new AndroidSpeechFailure('android-support-check-failed', 'cannot-check-support', late);
      },
    ).catch((error: unknown) => {
      own.availability = null;
      throw error;
    });
    return own.availability;
  }

  function listen(own: Connection): Promise<() => void> {
    // One set of listeners serves all sessions of a connection, since the handlers look up the
    // current `listening` when an event comes. After a failure the next start registers them
    // again.
    own.listeners ??= listenToRecogniser({
      statusChange: whileListening(onStatus),
      partialResult: whileListening(onPartialResult),
      finalResult: whileListening(onFinalResult),
      speechError: whileListening(onError),
    }).catch((error: unknown) => {
      own.listeners = null;
      throw error;
    });
    return own.listeners;
  }

  /** What an earlier session still has to say is over. */
  function whileListening<Event extends { sessionId?: string }>(
    handle: (event: Event, own: Listening) => void,
  ): (event: Event) => void {
    return (event) => {
      // While session "a" runs, an event with the id "b" is dropped and one without an id is taken
      // as belonging to "a". With no session, nothing passes.
      if (listening && (event.sessionId ?? listening.id) === listening.id) handle(event, listening);
    };
  }

  function onStatus(event: SpeechEvents['statusChange'], own: Listening): void {
    if (event.state === 'processing') {
      state.set({ phase: 'processing', isListening: true, isSpeechDetected: false, level: 0.14 });
    } else if (event.state === 'listening' || event.state === 'restarting') {
      // The clock of the next phrase begins here. A restart is shown as listening too, but without
      // detected speech. States other than these three change nothing.
      own.phraseBegan = Date.now();
      const isSpeechDetected = event.state === 'listening';
      state.set({ phase: 'listening', isListening: true, isSpeechDetected, level: 0.42 });
    }
  }

  // The text replaces the transcript instead of being added to it; of the alternatives only their
  // number is kept.
  function onPartialResult({ text, alternatives = [] }: SpeechEvents['partialResult']): void {
    state.set(
      { phase: 'listening', transcript: text, isListening: true, isSpeechDetected: true, level: 0.72 },
      { alternativesCount: alternatives.length },
    );
  }

  function onFinalResult(event: SpeechEvents['finalResult'], own: Listening): void {
    // `||` and not `??`: a time of 0 counts as missing too, and the phrase's noted beginning or
    // the present moment takes its place.
    const segment = buildSpeechSegment({
      rawText: event.text,
      alternatives: event.alternatives ?? [],
      startedAt: event.startedAt || own.phraseBegan,
      endedAt: event.endedAt || Date.now(),
    });
    if (!segment) return;
    // A change of the level alone does not wake the subscribers; `showResult` on the next line
    // does.
    state.set({ level: 0.3 });
    state.showResult(segment);
  }

  function onError({ code, message, retryable }: SpeechEvents['speechError']): void {
    // The recogniser goes on by itself, so the session stays and the error goes to the diagnostics
    // alone, with no message for the user.
    if (retryable) {
      state.set(
        { phase: 'listening', isListening: true, isSpeechDetected: false, level: 0 },
        { lastErrorCode: code ?? null, lastErrorDiagnostic: message ?? null },
      );
      return;
    }
    // Cleared before the failure is shown: later events of this session are then dropped, and a
    // new start is let in.
    listening = null;
    fail(new AndroidSpeechFailure(nativeSpeechErrorMessage(code), code ?? 'unknown', message ?? null));
  }

  /** The shell may never answer; the sheet has to close all the same. */
  function close(): Promise<void> {
    // A second caller gets the promise of the close already running. It does not reject: running
    // out of time resolves it and a native error is swallowed, so it can be awaited without a
    // `catch`.
    closing ??= within(closingTimeoutMs, NativeSpeech.stopListening(), () => undefined)
      .catch(() => undefined)
      .finally(() => {
        closing = null;
      });
    return closing;
  }

  async function open(own: Listening, availability: SpeechAvailability): Promise<SpeechSession> {
    const phrases = biasPhrases();
    state.set({}, { biasPhrasesCount: phrases.length });
    // The phrases counted above are the ones sent, and the id is what ties the coming events to
    // this session.
    const opening = NativeSpeech.startListening({
      ...options(availability.usingOnDevice ?? false, phrases),
      sessionId: own.id,
      continuous: android.continuous,
      maxResults: android.maxResults,
      restartDelayMs: android.restartDelayMs,
      autoDownloadModel: android.autoTriggerModelDownload,
    });
    // Watches the same promise apart from the timed wait below, and so still acts when that has
    // given up. If the shell answers after 13 seconds, the start has failed at 12, `listening` is
    // empty and the late session gets closed here.
    opening
      .then(async () => {
        if (listening === own) return;
        // `stopListening` names no session, so it must not be sent while a newer one is wanted.
        // That is why `listening` is looked at again after this wait.
        await closing;
        // Nobody is there any more for what has opened at last.
        if (!listening) await close();
      })
      .catch(() => undefined);
    return within(openingTimeoutMs, opening, () => {
      throw new AndroidSpeechFailure(
        'android-service-failed',
        'server',
        'Native speech did not start in time.',
      );
    });
  }

  async function prepare(own: Connection): Promise<void> {
    state.set({
      engineStatus: 'loading',
      phase: 'processing',
      errorMessage: null,
      loadingMessage: { code: 'android-checking-russian' },
    });
    try {
      // Both run side by side, and the first failure of either decides.
      const [availability] = await Promise.all([askAvailability(own), listen(own)]);
      // The sheet may have closed or a start may have taken over meanwhile; the state then belongs
      // to them.
      if (connection !== own || listening) return;
      // Stored before the check below can throw, so the support status and locales stay readable
      // after a refusal.
      state.set({ loadingMessage: null }, diagnosticsOf(availability));
      checkUsable(availability);
      state.set({ engineStatus: 'ready', phase: 'idle', errorMessage: null });
    } catch (error) {
      if (connection === own && !listening) fail(error);
    }
  }

  async function start(): Promise<void> {
    // Nothing is awaited between this check and the assignment of `listening`, so two quick taps
    // cannot both get through.
    if (!connection || listening) return;
    const at = connection;
    const own: Listening = { id: generateUuid(), phraseBegan: Date.now() };
    // True after a stop, a native error or a newer start. It is asked again after waiting, before
    // the state is touched.
    const isOver = () => listening !== own;
    listening = own;
    state.set({
      phase: 'processing',
      errorMessage: null,
      loadingMessage: { code: 'android-starting-russian' },
    });
    try {
      // Null passes straight through. Otherwise the stop for the last session is answered or given
      // up before a new one opens.
      await closing;
      // The listeners come before the opening, because the shell may send its first status before
      // `startListening` has returned.
      await listen(at);
      const availability = await askAvailability(at);
      if (isOver()) return;
      state.set({}, diagnosticsOf(availability));
      if (availability.supportStatus === 'language-unavailable') {
        // The answer may be out of date once the language has been loaded, so the next start has
        // to ask afresh.
        at.availability = null;
        await requestLanguage(availability, isOver);
      }
      // Throws for a missing language even after it was requested: this start ends with
      // "russian-language-unavailable", and it takes another tap to try again.
      checkUsable(availability);
      const session = await open(own, availability);
      if (isOver()) return;
      // `phase` and `isListening` are left out on purpose of order: the status events set them,
      // perhaps before this line is reached.
      state.set(
        { engineStatus: 'ready', loadingMessage: null },
        { ...localesOf(session), lastErrorCode: null, lastErrorDiagnostic: null },
      );
    } catch (error) {
      // The failure of a session that is already over must not replace the state of what came
      // after it.
      if (isOver()) return;
      listening = null;
      fail(error);
    }
  }

  /** Android loads the language by itself; the seller can only be told to try again. */
  async function requestLanguage(availability: SpeechAvailability, isOver: () => boolean): Promise<void> {
    if (!availability.modelDownloadRecommended) return;
    // A failed request is swallowed, since `checkUsable` reports the missing language right
    // afterwards in either case.
    await NativeSpeech.downloadLanguageModel(options(availability.onDeviceAvailable ?? false)).catch(
      () => undefined,
    );
    if (!isOver()) state.set({ loadingMessage: { code: 'android-model-download' } });
  }

  async function stop(): Promise<void> {
    // Cleared before the wait, so events that still arrive while the shell is closing are dropped.
    listening = null;
    // Otherwise the timer of a shown result could turn the phase back to "listening" during the
    // close.
    state.forgetResult();
    if (connection) await close();
    // A start during the close has put its own phase into the state, which must stay.
    if (!listening) state.set({ phase: 'idle', isListening: false, isSpeechDetected: false, level: 0 });
  }

  return {
    readState: state.read,
    subscribe: state.subscribe,
    connect: () => {
      const own: Connection = { availability: null, listeners: null };
      // A new connection simply takes the place of an older one. The older one's cleanup then
      // removes its own listeners and leaves the session alone.
      connection = own;
      void prepare(own);
      return () => {
        // Waits for the registration to finish, so a sheet closed early leaves no listeners
        // behind. If registering failed, `listenToRecogniser` has already taken back the rest.
        own.listeners?.then((remove) => remove()).catch(() => undefined);
        if (connection !== own) return;
        // `stop` runs up to its first wait at once and reads `connection` there. With these two
        // lines swapped, the shell would not be told to stop.
        void stop();
        connection = null;
      };
    },
    start,
    stop,
    // `listening` is set from the tap on, so a second tap during the opening stops it.
    toggle: () => (listening ? stop() : start()),
    clearTranscript: () => state.set({ transcript: '', latestSegment: null }, { alternativesCount: 0 }),
  };
};

/** All of them or none. */
async function listenToRecogniser(
  handlers: {
    [Name in keyof SpeechEvents]: (event: SpeechEvents[Name]) => void;
  },
): Promise<() => void> {
  // Waits for all four even if one fails. `Promise.all` would reject at the first failure, and the
  // handles of the others would be lost without being removed.
  const registrations = await Promise.allSettled([
    NativeSpeech.addListener('statusChange', handlers.statusChange),
    NativeSpeech.addListener('partialResult', handlers.partialResult),
    NativeSpeech.addListener('finalResult', handlers.finalResult),
    NativeSpeech.addListener('speechError', handlers.speechError),
  ]);
  const remove = () => {
    for (const registration of registrations) {
      if (registration.status === 'fulfilled') removeQuietly(registration.value);
    }
  };
  const failed = registrations.find(({ status }) => status === 'rejected');
  // `find` does not narrow the type, so the status is compared once more; this covers both "none
  // failed" and access to `reason` below.
  if (failed?.status !== 'rejected') return remove;
  remove();
  throw failed.reason;
}

function removeQuietly(listener: PluginListenerHandle): void {
  // Not awaited, and an error is dropped: the listener's owner is gone by then.
  listener.remove().catch(() => undefined);
}

/**
 * Returns quietly when the recogniser can be used and throws otherwise. With `available: false`
 * the phone's own code picks the message, so "cannot-check-support" becomes
 * "android-support-check-failed"; without a code it is "android-recognizer-unavailable". A missing
 * or other support status passes.
 */
function checkUsable({ available, supportStatus, errorCode, errorMessage = null }: SpeechAvailability): void {
  const refuse = (code: string) => {
    throw new AndroidSpeechFailure(nativeSpeechErrorMessage(code), errorCode ?? code, errorMessage);
  };
  if (!available || supportStatus === 'recognizer-unavailable') refuse(errorCode ?? 'recognizer-unavailable');
  if (supportStatus === 'language-not-supported' || supportStatus === 'language-unavailable') {
    refuse(supportStatus);
  }
}

/**
 * Absent fields get defaults instead of being left out, so an error from an earlier check is wiped
 * by an answer that has none.
 */
function diagnosticsOf(availability: SpeechAvailability): Partial<SpeechDiagnostics> {
  return {
    ...localesOf(availability),
    supportStatus: availability.supportStatus ?? 'unknown',
    availabilityChecked: true,
    modelDownloadRecommended: availability.modelDownloadRecommended ?? false,
    lastErrorCode: availability.errorCode ?? null,
    lastErrorDiagnostic: availability.errorMessage ?? null,
  };
}

/**
 * Serves the availability answer as well as the opened session; a locale the phone does not name
 * is taken to be the primary one.
 */
const localesOf = ({ requestedLocale, actualLocale, usingOnDevice }: SpeechSession) => ({
  requestedLocale: requestedLocale ?? primaryLocale,
  actualLocale: actualLocale ?? primaryLocale,
  usingOnDevice: usingOnDevice ?? false,
});
