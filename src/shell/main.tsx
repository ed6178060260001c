import '../ui/theme.css';
import { StrictMode } from 'react';
import { createRoot } from 'react-dom/client';
import { LocaleProvider } from '../ui/LocaleProvider';
import { getThemeMode } from '../ui/theme-mode';
import { AppProviders } from './AppProviders';

getThemeMode();

const mount = document.getElementById('root');
if (mount === null) throw new Error('The host page has no element "root".');

createRoot(mount).render(
  <StrictMode>
    <LocaleProvider surface="mobile">
      <AppProviders />
    </LocaleProvider>
  </StrictMode>,
);
