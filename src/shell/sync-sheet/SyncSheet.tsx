import { canShareText } from '../../platform/native-share';
import { useSyncContext } from '../../session/SyncProvider';
import { useCurrentCapabilities } from '../../session/use-current-capabilities';
import { SyncRecoveryPanel } from '../../sync/status/SyncRecoveryPanel';
import { syncOverview } from '../../sync/status/sync-status';
import { Band } from '../../ui/Band';
import { BottomSheet } from '../../ui/BottomSheet';
import { Button } from '../../ui/Button';
import { useLocale } from '../../ui/LocaleProvider';
import { useShellText } from '../use-shell-text';
import type { SyncIssues } from './use-sync-issues';
import type { SyncSheetState } from './use-sync-sheet';

export function SyncSheet({ state: { issues, recovery, reports, close } }: { state: SyncSheetState }) {
  const text = useShellText();
  const { isOwner } = useCurrentCapabilities();
  return (
    <BottomSheet
      fullScreen
      title={text('appShell.sync.sheet.title')}
      description={text('appShell.sync.sheet.description')}
      onClose={close}
      footer={<ReportFooter hasFailures={issues.failed.length > 0} reports={reports} />}
    >
      {issues.failed.length > 0 ? (
        <SyncRecoveryPanel
          mutations={issues.failed}
          viewer={isOwner ? 'owner' : 'seller'}
          canAcknowledgeManualReconciliation={isOwner}
          {...recovery}
        />
      ) : (
        <SyncOverview issues={issues} />
      )}
    </BottomSheet>
  );
}

function SyncOverview({ issues: { unresolved, syncingCount } }: { issues: SyncIssues }) {
  const { locale } = useLocale();
  const text = useShellText();
  const { syncState } = useSyncContext();
  const overview = syncOverview({
    locale,
    syncState,
    unresolvedMutations: unresolved,
    syncingMutationCount: syncingCount,
  });
  return (
    <Band padded aria-label={text('appShell.sync.sheet.sectionTitle')}>
      <h3 className="text-heading">{overview.title}</h3>
      <p className="mt-1 text-ink-muted">{overview.description}</p>
    </Band>
  );
}

interface ReportFooterProps {
  hasFailures: boolean;
  reports: SyncSheetState['reports'];
}

function ReportFooter({ hasFailures, reports }: ReportFooterProps) {
  const text = useShellText();
  const { isOwner } = useCurrentCapabilities();
  const about = !hasFailures
    ? 'appShell.sync.sheet.reportDescription'
    : isOwner
      ? 'appShell.sync.sheet.ownerReportDescriptionOwner'
      : 'appShell.sync.sheet.ownerReportDescriptionSeller';
  return (
    <div className="flex flex-col gap-2">
      <p aria-live="polite" className="text-ink-muted text-small">
        {text(reports.message ?? about)}
      </p>
      {hasFailures && (
        <Button disabled={reports.isBusy} onClick={reports.sendOwnerReport}>
          {text(isOwner ? 'appShell.sync.sheet.ownerReportOwner' : 'appShell.sync.sheet.ownerReportSeller')}
        </Button>
      )}
      <Button
        look={hasFailures ? 'text' : 'primary'}
        disabled={reports.isBusy}
        onClick={reports.sendTechnicalReport}
      >
        {text(
          reports.isBusy
            ? 'appShell.sync.sheet.reportPreparing'
            : canShareText()
              ? 'appShell.sync.sheet.reportShare'
              : 'appShell.sync.sheet.reportCopy',
        )}
      </Button>
    </div>
  );
}
