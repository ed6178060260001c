// Opens the widget page of the development build, /kit.html.
import { StrictMode } from 'react';
import { createRoot } from 'react-dom/client';
import { MemoryRouter } from 'react-router';
import { LocaleProvider } from '../LocaleProvider';
import '../theme.css';
import { getThemeMode } from '../theme-mode';
import { ToastProvider } from '../toasts';
import { KitPage } from './KitPage';

getThemeMode();
const root = document.getElementById('root');
if (root === null) throw new Error('kit.html has no element "root"');
createRoot(root).render(
  <StrictMode>
    <LocaleProvider surface="mobile">
      <ToastProvider>
        <MemoryRouter>
          <KitPage />
        </MemoryRouter>
      </ToastProvider>
    </LocaleProvider>
  </StrictMode>,
);
