import { BellIcon } from 'lucide-react';
import type { ReactNode } from 'react';
import { Link } from 'react-router';
import { useCurrentCapabilities } from '../../session/use-current-capabilities';
import { translateAppShellText } from '../../sync/status/app-shell-texts';
import { SlidersIcon, TrendLineIcon } from '../../ui/icons';
import { useLocale } from '../../ui/LocaleProvider';
import { classNames, topBandButtonStyle, topBandIconStyle } from '../../ui/styles';
import { useText } from '../../ui/use-text';
import { usePwaUpdate } from '../../update/PwaUpdateProvider';
import { useApkUpdateContext } from '../../update/package/ApkUpdateProvider';
import { UpdateButton } from '../../update/screens/UpdateButton';
import { translateUpdateText } from '../../update/update-texts';
import { productWordmark } from '../boot/boot-texts';

export const settingsAddress = (isOwner: boolean) => (isOwner ? '/settings?view=settings' : '/settings');

/** The row that stays at the top while the page scrolls. */
export function AppHeader({ syncButton }: { syncButton: ReactNode }) {
  const { locale } = useLocale();
  const text = useText(translateAppShellText);
  const { canViewReports, isOwner } = useCurrentCapabilities();
  const { hasReleaseNotes, isReleaseNotesOpen, openReleaseNotes } = useApkUpdateContext();
  const releaseNotesLabel = translateUpdateText(locale, 'update.highlightsTitle');

  return (
    <header className="sticky top-0 z-30 bg-band pt-[env(safe-area-inset-top)] text-on-band">
      <div className="flex min-h-[56px] items-center pr-1 pl-4">
        <div className="flex items-center gap-2 max-[374px]:hidden">
          <img src="/pwa-512.png" alt="" className="size-[min(1.75rem,7.2vw)]" />
          <span className="font-semibold text-[length:min(1.25rem,5.2vw)] lowercase leading-[1.2]">
            {productWordmark}
          </span>
        </div>
        {syncButton}
        <div className="ml-auto flex items-center">
          <HeaderUpdateButton />
          {hasReleaseNotes && (
            <button
              type="button"
              aria-label={releaseNotesLabel}
              title={releaseNotesLabel}
              aria-expanded={isReleaseNotesOpen}
              onClick={openReleaseNotes}
              className={topBandButtonStyle}
            >
              <BellIcon aria-hidden="true" className={topBandIconStyle} />
            </button>
          )}
          <HeaderLink to={settingsAddress(isOwner)} label={text('appShell.header.settings')}>
            <SlidersIcon className={topBandIconStyle} />
          </HeaderLink>
          {canViewReports && (
            <HeaderLink
              to="/settings"
              label={text('appShell.header.reports')}
              tourId="mobile-owner-cabinet-link"
            >
              <TrendLineIcon className={topBandIconStyle} />
            </HeaderLink>
          )}
        </div>
      </div>
    </header>
  );
}

interface HeaderLinkProps {
  to: string;
  label: string;
  tourId?: string;
  children: ReactNode;
}

function HeaderLink({ to, label, tourId, children }: HeaderLinkProps) {
  return (
    <Link to={to} aria-label={label} title={label} data-tour={tourId} className={topBandButtonStyle}>
      {children}
    </Link>
  );
}

const dotColors = { red: 'bg-sync-problem', amber: 'bg-sync-waiting', green: 'bg-sync-ok' };

interface SyncStatusButtonProps {
  label: string;
  color: keyof typeof dotColors;
  onOpen: () => void;
}

export function SyncStatusButton({ label, color, onOpen }: SyncStatusButtonProps) {
  return (
    <button
      type="button"
      aria-label={label}
      title={label}
      data-tour="mobile-sync-status"
      onClick={onOpen}
      className={classNames(topBandButtonStyle, 'min-[375px]:ml-1 max-[374px]:-ml-2')}
    >
      <span className="flex size-[26px] items-center justify-center rounded-full bg-sync-disc">
        <span className={classNames('size-[10px] rounded-full', dotColors[color])} />
      </span>
    </button>
  );
}

/** A package for the phone goes before a newer page. */
function HeaderUpdateButton() {
  const apk = useApkUpdateContext();
  const web = usePwaUpdate();
  const needRefresh = apk.available || web.needRefresh || web.isUpdating || web.updateErrorCode !== null;
  if (apk.available) {
    return (
      <UpdateButton
        needRefresh={needRefresh}
        updateTarget="apk"
        onUpdate={apk.startUpdate}
        isUpdating={apk.downloading}
        updatePhase={apk.updatePhase}
        progress={apk.downloadProgress}
        hasError={apk.updateError !== null || apk.updateErrorCode !== null}
        errorCode={apk.updateErrorCode}
        manualDownloadUrl={apk.manualDownloadUrl}
      />
    );
  }
  return (
    <UpdateButton
      needRefresh={needRefresh}
      updateTarget="web"
      onUpdate={web.update}
      isUpdating={web.isUpdating}
      updatePhase="idle"
      progress={null}
      hasError={web.updateErrorCode !== null}
      errorCode={web.updateErrorCode}
      manualDownloadUrl={null}
    />
  );
}
