import { RefreshCw } from 'lucide-react';
import { useState } from 'react';
import { IconButton } from '../../ui/IconButton';
import { CloseIcon } from '../../ui/icons';
import { useLocale } from '../../ui/LocaleProvider';
import { classNames, secondaryButtonStyle } from '../../ui/styles';
import type { ApkUpdatePhase } from '../package/package-attempts';
import { translateUpdateText } from '../update-texts';
import { DownloadProgress, UpdateFailure } from './UpdateStatus';
import { type UpdateTarget, updateActionLabel, updateProgressCopy } from './update-wording';

export interface UpdateButtonProps {
  needRefresh: boolean;
  updateTarget: UpdateTarget;
  onUpdate: () => void;
  isUpdating: boolean;
  updatePhase: ApkUpdatePhase;
  progress: number | null;
  hasError: boolean;
  errorCode: string | null;
  manualDownloadUrl: string | null;
}

const busyPhases: readonly ApkUpdatePhase[] = ['downloading', 'awaiting-permission', 'opening-installer'];

/** Stands in the top band only while there is an update to offer, to follow or to repeat. */
export function UpdateButton(props: UpdateButtonProps) {
  const { updateTarget, updatePhase, isUpdating, errorCode } = props;
  const { locale } = useLocale();
  const [isErrorHidden, setErrorHidden] = useState(false);
  if (!props.needRefresh) return null;

  const hasError = props.hasError || errorCode !== null || updatePhase === 'failed';
  const isBusy = isUpdating || busyPhases.includes(updatePhase);
  const isTurning = updateTarget === 'web' ? isUpdating : updatePhase === 'downloading';
  const label = updateActionLabel(locale, props, hasError);

  function start() {
    setErrorHidden(false);
    props.onUpdate();
  }

  return (
    <>
      <button
        type="button"
        aria-label={label}
        title={label}
        disabled={isBusy}
        onClick={start}
        className="relative inline-flex size-11 shrink-0 items-center justify-center rounded-full text-on-band"
      >
        <RefreshCw
          aria-hidden="true"
          className={classNames('size-5.5', isTurning && 'animate-turn motion-reduce:animate-none')}
        />
        {!isBusy && (
          <span
            className={classNames(
              'absolute top-1 right-1 size-3 rounded-full border-2 border-sync-disc',
              hasError ? 'bg-sync-problem' : 'bg-sync-waiting',
            )}
          />
        )}
      </button>
      {(hasError ? !isErrorHidden : isBusy) && (
        <div className="absolute inset-x-3 top-full z-20 mt-2 rounded-toast bg-surface p-3 text-ink shadow-toast">
          {hasError ? (
            <ErrorNotice {...props} onHide={() => setErrorHidden(true)} />
          ) : (
            <ProgressNotice {...props} />
          )}
        </div>
      )}
    </>
  );
}

function ErrorNotice({
  errorCode,
  updateTarget,
  manualDownloadUrl,
  onHide,
}: UpdateButtonProps & { onHide: () => void }) {
  const { locale } = useLocale();
  return (
    <div className="flex flex-col gap-2">
      <div className="flex items-start gap-1">
        <div className="min-w-0 flex-1">
          <UpdateFailure code={errorCode} updateTarget={updateTarget} />
        </div>
        <IconButton label={translateUpdateText(locale, 'update.optional.dismissError')} onClick={onHide}>
          <CloseIcon />
        </IconButton>
      </div>
      <p className="text-ink-muted text-small">{translateUpdateText(locale, 'update.optional.retryHint')}</p>
      {updateTarget === 'apk' && manualDownloadUrl && (
        <a href={manualDownloadUrl} className={classNames(secondaryButtonStyle, 'w-full')}>
          {translateUpdateText(locale, 'update.manualAction')}
        </a>
      )}
    </div>
  );
}

function ProgressNotice({ updateTarget, updatePhase, progress }: UpdateButtonProps) {
  const { locale } = useLocale();
  const { title, detail } = updateProgressCopy(locale, updateTarget, updatePhase);
  return (
    <div className="flex flex-col gap-2">
      <div role="status">
        <p className="font-semibold">{title}</p>
        <p className="text-ink-muted text-small">{detail}</p>
      </div>
      {updateTarget === 'apk' && updatePhase === 'downloading' && <DownloadProgress progress={progress} />}
    </div>
  );
}
