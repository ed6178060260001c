import type { BootProgress } from '../../sync/queue/sync-progress';
import { useLocale } from '../../ui/LocaleProvider';
import { useIsLong } from '../../ui/use-is-long';
import { type BootStageText, bootStageText, translateBootText } from './boot-texts';

/** The first data are asked for again for minutes before the start gives up. */
const slowServerMs = 12_000;

/** What the user reads of a stage, also when the server takes its time. */
export function useStageText(progress: BootProgress | null | undefined): BootStageText | null {
  const { locale } = useLocale();
  const isServerSlow = useIsLong(progress?.stage === 'connecting-to-server', slowServerMs);
  if (!progress) return null;
  const text = bootStageText(locale, progress);
  return isServerSlow
    ? { ...text, detail: translateBootText(locale, 'boot.progress.connectingToServer.slow') }
    : text;
}
