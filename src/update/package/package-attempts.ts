/*
 * Leads one installation of a package from the download to the system's installer and passes each
 * change of state to show. The attempt held in the closure decides whose news counts: events and
 * answers are compared with it before they touch the state. A watchdog marks a silent attempt as
 * timed out and asks the shell to cancel it, but that alone doesn't free the place for another.
 */
import { generateUuid } from '../../domain/records/ids';
import {
  type ApkUpdateStateEvent,
  cancelApkUpdate,
  parseNativeUpdateError,
  RetiredApkAttemptError,
  retireApkUpdateAttempt,
  startApkUpdate,
} from '../../platform/package-installer';
import { translateUpdateText } from '../update-texts';

export type ApkUpdatePhase = 'idle' | 'downloading' | 'awaiting-permission' | 'opening-installer' | 'failed';

/** How far the installation of a package is. */
export interface AttemptState {
  /** Also while an attempt that ran out of time may still be at work: no other may start beside it. */
  downloading: boolean;
  updatePhase: ApkUpdatePhase;
  /** Whole percent. */
  downloadProgress: number | null;
  updateError: string | null;
  updateErrorCode: string | null;
}

export const noAttempt: AttemptState = {
  downloading: false,
  updatePhase: 'idle',
  downloadProgress: null,
  updateError: null,
  updateErrorCode: null,
};

export const apkStartWatchdogMs = 15_000;
export const apkDownloadWatchdogMs = 300_000;
export const apkInstallerWatchdogMs = 30_000;
export const apkCancelAnswerTimeoutMs = 5_000;

/** How long the shell may be silent after each step; whoever is in the system's settings has all the time he needs. */
const silenceLimitsMs: Partial<Record<ApkUpdatePhase, number>> = {
  downloading: apkDownloadWatchdogMs,
  'opening-installer': apkInstallerWatchdogMs,
};

interface Attempt {
  readonly id: string;
  isTimedOut: boolean;
  /** The question to the shell to give it up, while its answer is awaited. */
  cancelRequest: object | null;
}

export interface PackageAttempts {
  start: (downloadUrl: string, versionCode: number) => Promise<void>;
  enterForeground: () => void;
  leaveForeground: () => void;
  stop: () => void;
}

/** One attempt at a time. What arrives of an earlier one changes nothing. */
export function followPackageAttempts(show: (state: AttemptState) => void): PackageAttempts {
  let state = noAttempt;
  let attempt: Attempt | null = null;
  let isInForeground = isPageVisible();
  let watchdog: number | undefined;

  function set(change: Partial<AttemptState>): void {
    state = { ...state, ...change };
    show(state);
  }

  // The change is spread last so that it can override the reset: a download that fails at 40
  // percent hands its 40 back in and keeps showing it.
  function end(change: Partial<AttemptState>): void {
    window.clearTimeout(watchdog);
    attempt = null;
    set({ downloading: false, downloadProgress: null, ...change });
  }

  /** Time that nobody looked at the app doesn't count: the system may have stopped it. */
  function watch(limitMs: number | undefined): void {
    // Each step starts the time anew, so the limit measures silence and not the length of the
    // whole download.
    window.clearTimeout(watchdog);
    // A phase without a limit, such as awaiting-permission, runs with no timer at all.
    if (limitMs === undefined) return;
    watchdog = window.setTimeout(() => {
      // Looked at only when the timer fires. Out of view, the full limit begins again, not just a
      // remainder.
      if (isInForeground && isPageVisible()) runOutOfTime();
      else watch(limitMs);
    }, limitMs);
  }

  function runOutOfTime(): void {
    if (!attempt) return;
    attempt.isTimedOut = true;
    void retireApkUpdateAttempt(attempt.id);
    // downloading is not touched and stays true, so the failure is shown while the attempt still
    // holds its place.
    set({ downloadProgress: null, ...timeout });
    cancel(attempt);
  }

  function cancel(timedOut: Attempt): void {
    if (timedOut.cancelRequest) return;
    // A new object stands for this one question. If its failure arrives after the five seconds,
    // when another question may be open, forget sees a different object and leaves that one alone.
    const request = {};
    timedOut.cancelRequest = request;
    const forget = () => {
      if (timedOut.cancelRequest === request) timedOut.cancelRequest = null;
    };
    const timer = window.setTimeout(forget, apkCancelAnswerTimeoutMs);
    cancelApkUpdate(timedOut.id)
      .then(() => {
        // A confirmation frees the place even after the five seconds, provided that this attempt
        // still holds it.
        if (attempt === timedOut) end(timeout);
      }, forget)
      .finally(() => window.clearTimeout(timer));
  }

  function follow({ state: updatePhase, ...event }: ApkUpdateStateEvent, progress: number | undefined): void {
    if (updatePhase === 'failed') {
      const { downloadProgress } = state;
      end({ updatePhase, downloadProgress, ...failureOf(event) });
      return;
    }
    watch(silenceLimitsMs[updatePhase]);
    // An event without a percentage keeps the last one shown.
    set({ downloading: true, updatePhase, downloadProgress: progress ?? state.downloadProgress });
  }

  return {
    start: async (downloadUrl, versionCode) => {
      // Also ignores the call while a timed-out attempt waits for its cancellation.
      if (attempt) return;
      let id: string;
      try {
        id = generateUuid();
      } catch {
        end({ updatePhase: 'failed', ...failureOf({ code: 'ATTEMPT_ID_UNAVAILABLE' }) });
        return;
      }
      const own: Attempt = { id, isTimedOut: false, cancelRequest: null };
      // Taken before the first await, so a second call in the meantime returns at the check above.
      attempt = own;
      set({ ...noAttempt, downloading: true, updatePhase: 'downloading', downloadProgress: 0 });
      // Holds until the first event; from then on the limit of the reported phase applies.
      watch(apkStartWatchdogMs);
      try {
        await startApkUpdate(
          { attemptId: id, downloadUrl, expectedVersionCode: versionCode },
          (event, progress) => {
            // An event after the timeout would turn the failure on show back into a running
            // download.
            if (attempt === own && !own.isTimedOut) follow(event, progress);
          },
        );
        // If a cancellation was confirmed first, attempt is already null and nothing is ended
        // twice.
        if (attempt === own) end(own.isTimedOut ? timeout : noAttempt);
      } catch (error) {
        if (attempt !== own) return;
        // A timed-out attempt that rejects as retired keeps its place until a cancellation is
        // confirmed; any other error then ends it as a timeout.
        if (!own.isTimedOut) end({ updatePhase: 'failed', ...failureOf(error) });
        else if (!(error instanceof RetiredApkAttemptError)) end(timeout);
      }
    },
    enterForeground: () => {
      isInForeground = true;
      // Asks again if the earlier question failed or got no answer in five seconds; while one is
      // open, cancel does nothing.
      if (attempt?.isTimedOut) cancel(attempt);
      else if (attempt && state.updatePhase === 'opening-installer') {
        // Whoever is back from the system's installer has not installed: the new build would have started anew.
        void retireApkUpdateAttempt(attempt.id);
        // This also clears the attempt, so a late result of the pending start call is ignored.
        end(noAttempt);
      }
    },
    leaveForeground: () => {
      isInForeground = false;
    },
    stop: () => {
      window.clearTimeout(watchdog);
      // A timed-out attempt has been retired and asked to cancel already.
      if (attempt && !attempt.isTimedOut) {
        void retireApkUpdateAttempt(attempt.id);
        cancelApkUpdate(attempt.id).catch(() => undefined);
      }
      // Cleared without a call of show: the last state stays as it was, and late answers find no
      // attempt to change.
      attempt = null;
      isInForeground = false;
    },
  };
}

const isPageVisible = () => document.visibilityState === 'visible';

const timeout = {
  updatePhase: 'failed',
  updateError: translateUpdateText('ru', 'update.error.timeout'),
  updateErrorCode: 'NATIVE_UPDATE_TIMEOUT',
} as const;

function failureOf(error: unknown): Pick<AttemptState, 'updateError' | 'updateErrorCode'> {
  // An error that isn't recognised gets the general text and no code.
  const known = parseNativeUpdateError(error);
  return {
    updateError: known?.message ?? translateUpdateText('ru', 'update.error.generic'),
    updateErrorCode: known?.code ?? null,
  };
}
