/*
 * Covers the app with a dialog that offers nothing but the update and a choice of language. The
 * upper part explains: the message, a warning about changes not yet sent and the release notes.
 * The footer acts, and turns the phase and errors of the attempt into progress, failure, a manual
 * link or a button. The attempt itself is run by the caller, which passes its state in and gets
 * onUpdate back.
 */
import { useEffect, useId, useRef } from 'react';
import { loadUnresolvedMutations } from '../../sync/queue/mutation-store';
import { Alert } from '../../ui/Alert';
import { Button } from '../../ui/Button';
import { focusWithoutScroll } from '../../ui/focus';
import { useLocale } from '../../ui/LocaleProvider';
import { LocaleSelector } from '../../ui/LocaleSelector';
import { classNames, secondaryButtonStyle } from '../../ui/styles';
import { useLiveQuery } from '../../ui/use-live-query';
import type { ApkUpdatePhase } from '../package/package-attempts';
import { hasReleaseInfoContent, type ReleaseText } from '../release-notes';
import { translateUpdateText } from '../update-texts';
import { ReleaseNotes } from './ReleaseNotes';
import { trapRequiredUpdateFocus } from './required-update-focus';
import { UpdateFailure, UpdateProgressStatus } from './UpdateStatus';
import { type UpdateTarget, updateActionLabel } from './update-wording';

export interface RequiredUpdateScreenProps extends ReleaseText {
  canStartUpdate: boolean;
  isUpdating: boolean;
  updatePhase: ApkUpdatePhase;
  downloadProgress: number | null;
  /**
   * Counts just as a sign that something failed; its text is not shown, as the wording comes from
   * the code.
   */
  updateError: string | null;
  updateErrorCode: string | null;
  /**
   * Offered as a link after a failure, when the target is not the web.
   */
  manualDownloadUrl: string | null;
  updateTarget: UpdateTarget;
  onUpdate: () => void;
  /**
   * The server's own words, shown to readers of Russian alone; in other languages, or when it is
   * null, the translated text stands in.
   */
  message: string | null;
}

/** Stands over the whole app while the server refuses this build. */
export function RequiredUpdateScreen(props: RequiredUpdateScreenProps) {
  const { message, releaseTitle, releaseNotes } = props;
  const { locale } = useLocale();
  const dialog = useRef<HTMLDivElement>(null);
  const titleId = useId();
  const messageId = useId();
  // Followed live, so the warning goes away once the last unsent change has been accepted.
  const hasUnsentChanges = useLiveQuery(loadHasUnsentChanges);

  useEffect(() => {
    // Moves focus off the covered app once, on mounting. The container can take it because of its
    // tabIndex of -1, and from then on key presses reach the focus trap.
    if (dialog.current) focusWithoutScroll(dialog.current);
  }, []);

  return (
    <div
      ref={dialog}
      role="dialog"
      aria-modal="true"
      aria-labelledby={titleId}
      aria-describedby={messageId}
      tabIndex={-1}
      onKeyDown={trapRequiredUpdateFocus}
      className="fixed inset-0 z-100 flex flex-col bg-surface outline-none"
    >
      <header className="flex flex-wrap items-center justify-between gap-2 bg-band px-4 pt-[calc(env(safe-area-inset-top)+8px)] pb-2 text-on-band">
        <p className="font-medium">{translateUpdateText(locale, 'update.eyebrow')}</p>
        <LocaleSelector variant="auth" />
      </header>
      <div className="flex min-h-0 flex-1 flex-col gap-6 overflow-y-auto px-4 py-6">
        <div className="flex flex-col gap-2">
          <h1 id={titleId} className="text-title">
            {translateUpdateText(locale, 'update.requiredTitle')}
          </h1>
          <p id={messageId} className="text-ink-muted">
            {(locale === 'ru' && message) || translateUpdateText(locale, 'update.requiredMessage')}
          </p>
        </div>
        {hasUnsentChanges && (
          <Alert tone="warning">{translateUpdateText(locale, 'update.unsentChanges')}</Alert>
        )}
        {hasReleaseInfoContent({ releaseTitle, releaseNotes }) && (
          <section className="flex flex-col gap-2">
            <h2 className="text-heading">{translateUpdateText(locale, 'update.highlightsTitle')}</h2>
            <ReleaseNotes releaseTitle={releaseTitle} releaseNotes={releaseNotes} />
          </section>
        )}
      </div>
      <UpdateActions {...props} />
    </div>
  );
}

/** What the server has accepted is safe there. */
async function loadHasUnsentChanges(): Promise<boolean> {
  // A change with the status acked_needs_pull has reached the server and merely waits to be pulled
  // back, so it raises no warning. One change in any other status is enough for it.
  return (await loadUnresolvedMutations()).some(({ status }) => status !== 'acked_needs_pull');
}

function UpdateActions({
  canStartUpdate,
  isUpdating,
  updatePhase,
  downloadProgress,
  updateError,
  updateErrorCode,
  manualDownloadUrl,
  updateTarget,
  onUpdate,
}: RequiredUpdateScreenProps) {
  const { locale } = useLocale();
  // The phase is tested as well, because an attempt can fail without a code. Conversely, a code
  // may be there while isUpdating is still true: the failure is then shown, but the button stays
  // disabled until the attempt is let go.
  const hasError = Boolean(updateError || updateErrorCode) || updatePhase === 'failed';
  // The same object feeds the progress line and the button's label, so the two speak of the same
  // phase.
  const progress = { updateTarget, updatePhase, isUpdating, progress: downloadProgress };
  // Progress and failure exclude each other, and an idle phase without an error shows neither. The
  // message area scrolls and shrinks while the button does not, so long texts cannot push it off
  // the screen. Without a way to start the update, a warning takes the button's place.
  return (
    // Whatever comes to be told stands over the button: a second tap still finds it there, with large text too.
    <footer className="flex max-h-3/4 flex-col border-line border-t px-4 pt-3 pb-[calc(env(safe-area-inset-bottom)+12px)]">
      <div className="flex min-h-0 flex-col gap-3 overflow-y-auto not-empty:mb-3">
        {!hasError && updatePhase !== 'idle' && <UpdateProgressStatus {...progress} />}
        {hasError && <UpdateFailure code={updateErrorCode} updateTarget={updateTarget} />}
        {updateTarget !== 'web' && hasError && manualDownloadUrl && (
          <>
            <p className="text-ink-muted text-small">{translateUpdateText(locale, 'update.manualHelp')}</p>
            <a href={manualDownloadUrl} className={classNames(secondaryButtonStyle, 'w-full')}>
              {translateUpdateText(locale, 'update.manualAction')}
            </a>
          </>
        )}
      </div>
      {canStartUpdate ? (
        <Button
          className="shrink-0"
          disabled={isUpdating || updatePhase === 'opening-installer'}
          onClick={onUpdate}
        >
          {updateActionLabel(locale, progress, hasError)}
        </Button>
      ) : (
        <Alert tone="warning">{translateUpdateText(locale, 'update.linkUnavailable')}</Alert>
      )}
    </footer>
  );
}
