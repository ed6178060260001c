import { useId } from 'react';
import { Alert } from '../../ui/Alert';
import { useLocale } from '../../ui/LocaleProvider';
import { classNames } from '../../ui/styles';
import { translateUpdateText } from '../update-texts';
import {
  downloadProgressText,
  nativeUpdateErrorMessage,
  type UpdateProgress,
  type UpdateTarget,
  updateProgressCopy,
} from './update-wording';

/** What an update under way is doing, and what it waits for. */
export function UpdateProgressStatus({ updateTarget, updatePhase, progress }: UpdateProgress) {
  const { locale } = useLocale();
  const { title, detail } = updateProgressCopy(locale, updateTarget, updatePhase);
  return (
    <div className="flex flex-col gap-2">
      <div role="status">
        <p className="font-semibold">{title}</p>
        <p className="text-ink-muted text-small">{detail}</p>
      </div>
      {updatePhase === 'downloading' && <DownloadProgress progress={progress} />}
    </div>
  );
}

function DownloadProgress({ progress }: { progress: number | null }) {
  const { locale } = useLocale();
  const textId = useId();
  return (
    <div>
      <div
        role="progressbar"
        aria-label={translateUpdateText(locale, 'update.downloadProgressLabel')}
        aria-valuemin={0}
        aria-valuemax={100}
        aria-valuenow={progress ?? undefined}
        aria-describedby={textId}
        className="h-1.5 overflow-hidden rounded-full bg-sunken"
      >
        <div
          className={classNames(
            'h-full rounded-full bg-action transition-[width]',
            progress === null && 'w-1/3 animate-pulse motion-reduce:animate-none',
          )}
          style={progress === null ? undefined : { width: `${progress}%` }}
        />
      </div>
      <p id={textId} className="mt-1 text-ink-muted text-small">
        {downloadProgressText(locale, progress)}
      </p>
    </div>
  );
}

export function UpdateFailure({ code, updateTarget }: { code: string | null; updateTarget: UpdateTarget }) {
  const { locale } = useLocale();
  return (
    <Alert>
      <p>{nativeUpdateErrorMessage(locale, code, updateTarget)}</p>
      {code && <p className="mt-1">{translateUpdateText(locale, 'update.errorCode', { code })}</p>}
    </Alert>
  );
}
