import '../ui/theme.css';
import { posDatabase } from '../store/database';
import { ignoreTapsThroughSheets } from '../ui/double-taps';
import { getThemeMode } from '../ui/theme-mode';
import { AppProviders } from './AppProviders';
import { mountApp } from './mount-app';

// It opens while React gets ready; whether it does is told by the session.
posDatabase.open().catch(() => undefined);
getThemeMode();
ignoreTapsThroughSheets();

const mount = document.getElementById('root');
if (mount === null) throw new Error('The host page has no element "root".');

mountApp(mount, <AppProviders />);
