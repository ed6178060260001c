import { type ReactNode, StrictMode } from 'react';
import { createRoot } from 'react-dom/client';
import { LocaleProvider } from '../ui/LocaleProvider';
import { BootScreen } from './BootScreen';

/** Screens have error views of their own; a failure around them would otherwise leave an empty page. */
export function mountApp(container: HTMLElement, app: ReactNode): void {
  const root = createRoot(container, {
    onUncaughtError: (error) => {
      reportError(error);
      show(<BootScreen diagnostic={error instanceof Error ? error.message : String(error)} />);
    },
  });
  const show = (view: ReactNode) =>
    root.render(
      <StrictMode>
        <LocaleProvider surface="mobile">{view}</LocaleProvider>
      </StrictMode>,
    );
  show(app);
}
