import '../ui/theme.css';
import { posDatabase } from '../store/database';
import { loadOverlayPendingChanges } from '../store/overlay';
import { ignoreTapsOnNewcomers } from '../ui/double-taps';
import { keepTappedInPlace } from '../ui/steady-page';
import { getThemeMode } from '../ui/theme-mode';
import { AppProviders } from './AppProviders';
import { mountApp } from './mount-app';

// It opens while React gets ready, and so does what waits to be sent, which can be much after a day without a
// connection. Whether it does is told by the session.
posDatabase
  .open()
  .then(() => loadOverlayPendingChanges())
  .catch(() => undefined);
getThemeMode();
ignoreTapsOnNewcomers();
keepTappedInPlace();

const mount = document.getElementById('root');
if (mount === null) throw new Error('The host page has no element "root".');

mountApp(mount, <AppProviders />);
