import { useEffect, useRef, useState } from 'react';
import { readAppBuildNumber } from '../../platform/build-number';
import { useSyncContext } from '../../session/SyncProvider';
import { useCurrentCapabilities } from '../../session/use-current-capabilities';
import type { AppShellTextKey } from '../../sync/status/app-shell-texts';
import { buildRejectedSalesOwnerReport, buildSyncDiagnosticsReport } from '../../sync/status/sync-reports';
import { rejectionBannerTitle } from '../../sync/status/sync-status';
import { useLocale } from '../../ui/LocaleProvider';
import { useStateUntil } from '../../ui/use-state-until';
import { productWordmark } from '../boot/boot-texts';
import { useShellText } from '../use-shell-text';
import { shareOrCopyText } from './share-or-copy';
import type { SyncIssues } from './use-sync-issues';

const messageMs = 2_500;

interface Report {
  title: string;
  text: string;
}

/** Sends what happened to those who can mend it, seldom the one who holds the phone. */
export function useReports(path: string, issues: SyncIssues, storeName: string | null) {
  const { locale } = useLocale();
  const text = useShellText();
  const { session, syncState } = useSyncContext();
  const { isOwner } = useCurrentCapabilities();
  const [message, setMessage] = useStateUntil<AppShellTextKey | null>(path, null);
  const [isBusy, setBusy] = useState(false);
  const isBusyNow = useRef(false);

  useEffect(() => {
    if (message === null) return;
    const timer = setTimeout(() => setMessage(null), messageMs);
    return () => clearTimeout(timer);
  }, [message, setMessage]);

  async function deliver(
    build: () => Promise<Report>,
    messages: Record<'shared' | 'copied', AppShellTextKey>,
  ) {
    if (isBusyNow.current) return;
    isBusyNow.current = true;
    setBusy(true);
    try {
      const report = await build();
      const outcome = await shareOrCopyText(report.title, report.text);
      if (outcome !== 'cancelled') setMessage(messages[outcome]);
    } catch {
      setMessage('appShell.sync.reportFailed');
    }
    isBusyNow.current = false;
    setBusy(false);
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
          storeLabel: storeName,
          senderName: session?.user.displayName ?? null,
          senderRole: isOwner ? 'owner' : 'seller',
        }),
      }),
      { shared: 'appShell.sync.ownerReportSent', copied: 'appShell.sync.ownerReportCopied' },
    );

  return { message, isBusy, sendTechnicalReport, sendOwnerReport };
}
