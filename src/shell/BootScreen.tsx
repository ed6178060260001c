import { CircleAlert } from 'lucide-react';
import { useState } from 'react';
import { copyTextToClipboardChecked } from '../platform/clipboard';
import { reloadWhenReachable } from '../platform/reload-page';
import type { BootProgress } from '../sync/queue/sync-progress';
import { Button } from '../ui/Button';
import { Disclosure } from '../ui/Disclosure';
import { useLocale } from '../ui/LocaleProvider';
import { bandStyle, classNames } from '../ui/styles';
import { useSingleRun } from '../ui/use-single-run';
import { BootHeader } from './boot/BootHeader';
import { BootRail } from './boot/BootRail';
import {
  bootErrorText,
  bootStatusText,
  silentDatabaseDiagnostic,
  translateBootText,
} from './boot/boot-texts';
import { useSilentDatabase } from './boot/use-silent-database';
import { useStageText } from './boot/use-stage-text';

interface BootStatusProps {
  status: 'checking-update' | 'preparing-workspace';
  progress?: BootProgress | null;
}

type BootScreenProps = BootStatusProps | { status?: undefined; diagnostic: string | null };

export function BootScreen(props: BootScreenProps) {
  return props.status === undefined ? (
    <BootErrorCard diagnostic={props.diagnostic} />
  ) : (
    <BootStatus {...props} />
  );
}

function BootStatus({ status, progress }: BootStatusProps) {
  const { locale } = useLocale();
  const isDatabaseSilent = useSilentDatabase();
  const stageText = useStageText(progress);
  // Later stages, and the upgrade of an old database, may well keep it busy for minutes.
  const isOpening = !progress || progress.stage === 'opening-local-database';
  if (isDatabaseSilent && isOpening) {
    return <BootErrorCard diagnostic={`${silentDatabaseDiagnostic}\n${navigator.userAgent}`} />;
  }
  const { label, detail } = stageText ?? { label: bootStatusText(locale, status), detail: null };
  return <BootRail status={label} detail={detail} progressValue={progress?.value} />;
}

function BootErrorCard({ diagnostic }: { diagnostic: string | null }) {
  const { locale } = useLocale();
  const retrying = useSingleRun();
  const [copyNotice, setCopyNotice] = useState<'copied' | 'copyFailed' | null>(null);

  const copy = (text: string) =>
    copyTextToClipboardChecked(text).then(
      () => setCopyNotice('copied'),
      () => setCopyNotice('copyFailed'),
    );

  return (
    <main className="flex min-h-dvh flex-col bg-page">
      <BootHeader />
      <div className="mx-auto w-full max-w-xl flex-1 sm:pt-4">
        <div
          role="alert"
          className={classNames(bandStyle, 'flex flex-col items-center px-4 py-6 text-center')}
        >
          <span className="mb-3 grid size-14 place-items-center rounded-full bg-danger-tint text-danger">
            <CircleAlert className="size-7" />
          </span>
          <h1 className="text-balance text-title">{translateBootText(locale, 'boot.error.heading')}</h1>
          <p className="mt-1 max-w-80 text-balance text-ink-muted">{bootErrorText(locale, diagnostic)}</p>
        </div>
        {diagnostic && (
          <Disclosure title={translateBootText(locale, 'boot.error.details')} headingLevel={2} padded>
            <pre className="max-h-48 overflow-y-auto whitespace-pre-wrap text-small [overflow-wrap:anywhere]">
              {diagnostic}
            </pre>
          </Disclosure>
        )}
      </div>
      <footer className="bg-surface px-4 pt-3 pb-[calc(12px+env(safe-area-inset-bottom))]">
        <div className="mx-auto flex max-w-xl flex-wrap gap-2 *:flex-[1_1_0]">
          {diagnostic && (
            <Button look="secondary" onClick={() => copy(diagnostic)}>
              {translateBootText(locale, 'boot.error.copy')}
            </Button>
          )}
          <Button
            busy={retrying.isRunning}
            busyLabel={translateBootText(locale, 'boot.screenError.retrying')}
            onClick={() => void retrying.run(reloadWhenReachable)}
          >
            {translateBootText(locale, 'boot.error.retry')}
          </Button>
        </div>
        <p role="status" className="mt-2 min-h-5 text-center text-ink-muted text-small">
          {copyNotice && translateBootText(locale, `boot.error.${copyNotice}`)}
        </p>
      </footer>
    </main>
  );
}
