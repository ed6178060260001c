import '../ui/theme.css';
import { ignoreTapsThroughSheets } from '../ui/double-taps';
import { getThemeMode } from '../ui/theme-mode';
import { AppProviders } from './AppProviders';
import { mountApp } from './mount-app';

getThemeMode();
ignoreTapsThroughSheets();

const mount = document.getElementById('root');
if (mount === null) throw new Error('The host page has no element "root".');

mountApp(mount, <AppProviders />);
