import { CircleCheck, Clock, CloudOff, LogIn, RefreshCw } from 'lucide-react';
import type { ReactNode } from 'react';
import { formatNumber } from '../../domain/format/numbers';
import { canShareText } from '../../platform/native-share';
import { useSyncContext } from '../../session/SyncProvider';
import { useCurrentCapabilities } from '../../session/use-current-capabilities';
import { isLeftByColleague } from '../../sync/queue/mutations';
import { awaitsFirstData } from '../../sync/queue/sync-state';
import { translateAppShellText } from '../../sync/status/app-shell-texts';
import { describeMutationForDisplay } from '../../sync/status/mutation-card';
import { OperationSummary } from '../../sync/status/OperationSummary';
import { mustBeReported } from '../../sync/status/recovery-choices';
import { SyncRecoveryPanel } from '../../sync/status/SyncRecoveryPanel';
import { type OverviewKind, syncOverview } from '../../sync/status/sync-overview';
import { Band } from '../../ui/Band';
import { BottomSheet } from '../../ui/BottomSheet';
import { Button } from '../../ui/Button';
import { EmptyState } from '../../ui/EmptyState';
import { useLocale } from '../../ui/LocaleProvider';
import { classNames } from '../../ui/styles';
import { useText } from '../../ui/use-text';
import { DataLoading } from '../boot/DataLoading';
import type { SyncIssues } from './use-sync-issues';
import type { SyncSheetState } from './use-sync-sheet';

/** With a server in trouble, a whole day's sales may wait. */
const listedOperationLimit = 20;

export function SyncSheet({ state: { issues, recovery, reports, close } }: { state: SyncSheetState }) {
  const text = useText(translateAppShellText);
  const { isOwner } = useCurrentCapabilities();
  const viewer = isOwner ? 'owner' : 'seller';
  const mustReport = issues.undecided.some((mutation) => mustBeReported(mutation, viewer));
  // On a small phone the foot would hide the button that helps, so there it stands only for a report that helps.
  const isReportBelow = issues.undecided.length > 0 && !mustReport;
  const reportButtons = <ReportButtons issues={issues} reports={reports} mustReport={mustReport} />;
  return (
    <BottomSheet
      fullScreen
      title={text('appShell.sync.sheet.title')}
      description={text('appShell.sync.sheet.description')}
      onClose={close}
      footer={!isReportBelow && reportButtons}
    >
      {issues.undecided.length > 0 ? (
        <SyncRecoveryPanel
          mutations={issues.undecided}
          viewer={viewer}
          canAcknowledgeManualReconciliation={isOwner}
          {...recovery}
        />
      ) : (
        <SyncOverview issues={issues} />
      )}
      {isReportBelow && (
        <Band padded className="border-page border-t-8">
          {reportButtons}
        </Band>
      )}
    </BottomSheet>
  );
}

/** Whether all is well is seen before it is read. */
const overviewIcons: Record<OverviewKind, ReactNode> = {
  ready: <CircleCheck className="size-7 text-success" />,
  syncing: <RefreshCw className="size-7" />,
  notTaken: <Clock className="size-7" />,
  trouble: <CloudOff className="size-7" />,
  offline: <CloudOff className="size-7" />,
  login: <LogIn className="size-7" />,
};

function SyncOverview({ issues: { unresolved, syncingCount } }: { issues: SyncIssues }) {
  const { locale } = useLocale();
  const text = useText(translateAppShellText);
  const { syncState } = useSyncContext();
  const { kind, title, description, notTaken } = syncOverview({
    locale,
    syncState,
    unresolvedMutations: unresolved,
    syncingMutationCount: syncingCount,
  });
  if (kind === 'ready' && awaitsFirstData(syncState)) return <DataLoading />;
  const hiddenCount = notTaken.length - listedOperationLimit;
  return (
    <>
      <Band aria-label={text('appShell.sync.sheet.sectionTitle')}>
        <EmptyState icon={overviewIcons[kind]} title={<h3>{title}</h3>}>
          {description}
        </EmptyState>
      </Band>
      {notTaken.slice(0, listedOperationLimit).map((mutation) => (
        <Band key={mutation.id} padded>
          <OperationSummary card={describeMutationForDisplay(mutation, locale)} />
        </Band>
      ))}
      {hiddenCount > 0 && (
        <p className="p-4 text-ink-muted">
          {text('appShell.sync.banner.more', { count: formatNumber(hiddenCount, locale) })}
        </p>
      )}
    </>
  );
}

interface ReportButtonsProps {
  issues: SyncIssues;
  reports: SyncSheetState['reports'];
  mustReport: boolean;
}

function ReportButtons({ issues: { failed, undecided }, reports, mustReport }: ReportButtonsProps) {
  const text = useText(translateAppShellText);
  const { isOwner } = useCurrentCapabilities();
  // What nobody has sent needs no explanation to others.
  const hasRefusals = !failed.every(isLeftByColleague);
  const about = !hasRefusals
    ? 'appShell.sync.sheet.reportDescription'
    : isOwner
      ? 'appShell.sync.sheet.ownerReportDescriptionOwner'
      : 'appShell.sync.sheet.ownerReportDescriptionSeller';
  return (
    <div className="@container flex flex-col gap-2">
      {/* With large text it would take the room in which the reason is read. */}
      <p
        aria-live="polite"
        className={classNames('text-ink-muted text-small', !reports.message && '@max-[16rem]:sr-only')}
      >
        {text(reports.message ?? about)}
      </p>
      {hasRefusals && (
        <Button
          look={mustReport ? 'primary' : 'secondary'}
          disabled={reports.isBusy}
          onClick={reports.sendOwnerReport}
        >
          {text(isOwner ? 'appShell.sync.sheet.ownerReportOwner' : 'appShell.sync.sheet.ownerReportSeller')}
        </Button>
      )}
      <Button
        look={undecided.length > 0 ? 'text' : 'primary'}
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
