/*
 * Draws the update button of the top band and, below it, a notice about the running or failed
 * attempt. Both are derived from the props on each render; the one thing remembered is which
 * notice was put away. That memory is compared with the current notice, so a change of phase shows
 * the next one without any reset.
 */
import { RefreshCw } from 'lucide-react';
import { useState } from 'react';
import { IconButton } from '../../ui/IconButton';
import { CloseIcon } from '../../ui/icons';
import { useLocale } from '../../ui/LocaleProvider';
import { classNames, secondaryButtonStyle, topBandButtonStyle, topBandIconStyle } from '../../ui/styles';
import type { ApkUpdatePhase } from '../package/package-attempts';
import { translateUpdateText } from '../update-texts';
import { UpdateFailure, UpdateProgressStatus } from './UpdateStatus';
import { type UpdateProgress, updateActionLabel } from './update-wording';

export interface UpdateButtonProps extends UpdateProgress {
  needRefresh: boolean;
  onUpdate: () => void;
  hasError: boolean;
  errorCode: string | null;
  manualDownloadUrl: string | null;
}

/**
 * The phases in which an attempt is under way; idle and failed are left out, so the button can be
 * pressed in both.
 */
const busyPhases: readonly ApkUpdatePhase[] = ['downloading', 'awaiting-permission', 'opening-installer'];

/** Stands in the top band only while there is an update to offer, to follow or to repeat. */
export function UpdateButton(props: UpdateButtonProps) {
  const { updateTarget, updatePhase, isUpdating, errorCode } = props;
  const { locale } = useLocale();
  // A slow download takes minutes: whoever sells meanwhile puts its notice away, until there is something new to tell.
  const [hiddenNotice, setHiddenNotice] = useState<ApkUpdatePhase | null>(null);
  // Comes after the hooks, which have to run on each render. A notice put away stays remembered
  // while the button is gone, as the component is still mounted.
  if (!props.needRefresh) return null;

  const hasError = props.hasError || errorCode !== null || updatePhase === 'failed';
  // The phases alone would miss an update under way with an idle phase, so isUpdating counts as
  // well.
  const isBusy = isUpdating || busyPhases.includes(updatePhase);
  // The icon turns during the download itself; while permission or the installer is awaited it
  // stands still, though the button stays disabled.
  const isTurning = updateTarget === 'web' ? isUpdating : updatePhase === 'downloading';
  const label = updateActionLabel(locale, props, hasError);
  // An error counts as failed whatever the phase says. Someone who hid "downloading" therefore
  // still sees the failure, even if the phase has not moved on.
  const notice = hasError ? 'failed' : updatePhase;

  function start() {
    // Without this, a failure that was put away would hide the next one too, since both go by the
    // name "failed".
    setHiddenNotice(null);
    props.onUpdate();
  }

  // The dot marks an update that can be started or repeated, so it is left out while busy. The
  // notice needs an error or a running attempt: a mere offer shows the button alone.
  return (
    <>
      <button
        type="button"
        aria-label={label}
        title={label}
        disabled={isBusy}
        onClick={start}
        className={topBandButtonStyle}
      >
        <RefreshCw
          aria-hidden="true"
          className={classNames(topBandIconStyle, isTurning && 'animate-turn motion-reduce:animate-none')}
        />
        {!isBusy && (
          <span
            className={classNames(
              'absolute top-[6px] right-[6px] size-[12px] rounded-full border-2 border-sync-disc',
              hasError ? 'bg-sync-problem' : 'bg-sync-waiting',
            )}
          />
        )}
      </button>
      {(hasError || isBusy) && notice !== hiddenNotice && (
        <UpdateNotice {...props} hasError={hasError} onHide={() => setHiddenNotice(notice)} />
      )}
    </>
  );
}

/**
 * What is left after the named props still holds the target, phase and progress, and goes on to
 * the status line as a whole. The manual link needs three things: a failure, the apk target and an
 * address.
 */
function UpdateNotice({
  hasError,
  errorCode,
  manualDownloadUrl,
  onHide,
  ...progress
}: UpdateButtonProps & { onHide: () => void }) {
  const { locale } = useLocale();
  // The height is capped and the content scrolls, so a long failure text with its hint and link
  // stays within the screen.
  return (
    <div className="absolute inset-x-3 top-full z-20 mt-2 flex max-h-[calc(100dvh-152px)] flex-col gap-2 overflow-y-auto rounded-toast bg-surface p-3 text-ink shadow-toast">
      <div className="flex items-start gap-1">
        <div className="min-w-0 flex-1">
          {hasError ? (
            <UpdateFailure code={errorCode} updateTarget={progress.updateTarget} />
          ) : (
            <UpdateProgressStatus {...progress} />
          )}
        </div>
        <IconButton
          label={translateUpdateText(
            locale,
            hasError ? 'update.optional.dismissError' : 'update.releaseNotes.close',
          )}
          className="-mt-2 -mr-2"
          onClick={onHide}
        >
          <CloseIcon />
        </IconButton>
      </div>
      {hasError && (
        <p className="text-ink-muted text-small">
          {translateUpdateText(locale, 'update.optional.retryHint')}
        </p>
      )}
      {hasError && progress.updateTarget === 'apk' && manualDownloadUrl && (
        <a href={manualDownloadUrl} className={classNames(secondaryButtonStyle, 'w-full')}>
          {translateUpdateText(locale, 'update.manualAction')}
        </a>
      )}
    </div>
  );
}
