import { useEffect } from 'react';
import { readAppBuildNumber } from '../../platform/build-number';
import { shareOrCopyText } from '../../platform/share-or-copy';
import { useSyncContext } from '../../session/SyncProvider';
import { useCurrentCapabilities } from '../../session/use-current-capabilities';
import { type AppShellTextKey, translateAppShellText } from '../../sync/status/app-shell-texts';
import { buildRejectedSalesOwnerReport, buildSyncDiagnosticsReport } from '../../sync/status/sync-reports';
import { rejectionBannerTitle } from '../../sync/status/sync-status';
import { useLocale } from '../../ui/LocaleProvider';
import { useSingleRun } from '../../ui/use-single-run';
import { useStateUntil } from '../../ui/use-state-until';
import { useText } from '../../ui/use-text';
import { productWordmark } from '../boot/boot-texts';

import type { SyncIssues } from './use-sync-issues';

const messageMs = 2_500;

interface Report {
  title: string;
  text: string;
}

/** Sends what happened to those who can mend it, seldom the one who holds the phone. */
export function useReports(path: string, issues: SyncIssues, storeName: string | null) {
  const { locale } = useLocale();
  const text = useText(translateAppShellText);
  const { session, syncState } = useSyncContext();
  const { isOwner } = useCurrentCapabilities();
  const [message, setMessage] = useStateUntil<AppShellTextKey | null>(path, null);
  const { isRunning, run } = useSingleRun();

  useEffect(() => {
    if (message === null) return;
    const timer = setTimeout(() => setMessage(null), messageMs);
    return () => clearTimeout(timer);
  }, [message, setMessage]);

  async function deliver(
    build: () => Promise<Report>,
    messages: Record<'shared' | 'copied', AppShellTextKey>,
  ) {
    try {
      const report = await build();
      const outcome = await shareOrCopyText(report.title, report.text);
      if (outcome !== 'cancelled') setMessage(messages[outcome]);
    } catch {
      setMessage('appShell.sync.reportFailed');
    }
  }

  const sendTechnicalReport = () =>
    deliver(
      async () => ({
        title: text('appShell.sync.shareTitle', { app: productWordmark }),
        text: buildSyncDiagnosticsReport({
          locale,
          syncStatusLabel: issues.label,
          syncState,
          unresolvedMutations: issues.unresolved,
          appVersionCode: await readAppBuildNumber().catch(() => null),
        }),
      }),
      { shared: 'appShell.sync.reportSent', copied: 'appShell.sync.reportCopied' },
    );

  const sendOwnerReport = () =>
    deliver(
      async () => ({
        title: `${productWordmark}: ${rejectionBannerTitle(issues.failed, locale)}`,
        text: buildRejectedSalesOwnerReport({
          locale,
          mutations: issues.failed,
          // Where it was sold he must say himself.
          storeLabel: issues.failed.some(({ isOfFormerStore }) => isOfFormerStore) ? null : storeName,
          senderName: session?.user.displayName ?? null,
          senderRole: isOwner ? 'owner' : 'seller',
        }),
      }),
      { shared: 'appShell.sync.ownerReportSent', copied: 'appShell.sync.ownerReportCopied' },
    );

  return {
    message,
    isBusy: isRunning,
    sendTechnicalReport: () => run(sendTechnicalReport),
    sendOwnerReport: () => run(sendOwnerReport),
  };
}
