import '../ui/theme.css';
import { waitMs, whenIdle } from '../platform/idle';
import { isRemoteSyncEnabled } from '../platform/run-mode';
import { capabilitiesForRole, resolveSessionRole } from '../session/roles';
import { readStartData } from '../session/start-data';
import { posDatabase } from '../store/database';
import { countLargeStatesIn } from '../store/kept-states';
import { keepTypedOnDisk } from '../store/typed-on-disk';
import { renewCommandsBy } from '../sync/exchange/renewal';
import { endTypingWithDone } from '../ui/done-key';
import { ignoreTapsOnNewcomers } from '../ui/double-taps';
import { keepTappedInPlace } from '../ui/steady-page';
import { getThemeMode } from '../ui/theme-mode';
import { AppProviders } from './AppProviders';
import { countingThread } from './count-apart';
import { mountApp } from './mount-app';
import { prepareFirstScreen } from './routes';

const patienceMs = 1_000;
const latestOfferMs = 10_000;

posDatabase.open().catch(() => undefined);
const typedIsBack = keepTypedOnDisk();
countLargeStatesIn(countingThread);
renewCommandsBy(async () => (await import('./sync-sheet/command-renewals')).commandRenewals);
getThemeMode();
ignoreTapsOnNewcomers();
keepTappedInPlace();
endTypingWithDone();

const mount = document.getElementById('root');
if (mount === null) throw new Error('The host page has no element "root".');

void openApp(mount);

/** Drawn once, with all that it needs; what takes longer than a moment is waited for before the user's eyes. */
async function openApp(root: HTMLElement): Promise<void> {
  const patience = waitMs(patienceMs);
  const start = await Promise.race([readStartData().catch(() => undefined), patience]);
  await Promise.race([typedIsBack, patience]);
  if (start?.isTillOpen) {
    const { defaultRoute } = capabilitiesForRole(resolveSessionRole(start.session, isRemoteSyncEnabled()));
    await Promise.race([prepareFirstScreen(defaultRoute, start).catch(() => undefined), patience]);
  }
  mountApp(root, <AppProviders start={start ?? undefined} />);
  whenIdle(offerInstallation, latestOfferMs);
}

/** As soon as the browser knows the app's name and icons, it draws them: not before the first screen. */
function offerInstallation(): void {
  const manifest = document.createElement('link');
  manifest.rel = 'manifest';
  manifest.href = '/manifest.webmanifest';
  document.head.append(manifest);
}
