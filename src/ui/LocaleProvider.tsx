import {
  createContext,
  type ReactNode,
  useCallback,
  useContext,
  useEffect,
  useMemo,
  useRef,
  useState,
} from 'react';
import { type ShellTextKey, translateShellText } from '../domain/text/shell-texts';
import type { TranslationParameters, UiLocale } from '../domain/text/translate';
import { subscribeToOtherWindows } from '../platform/key-value-store';
import {
  type AppSurface,
  applyLocaleToDocument,
  documentTitleFor,
  localeChangedAnnouncement,
  readStoredUiLocale,
  storeUiLocale,
  uiLocaleStorageKey,
} from './locale-choice';

export interface LocaleContextValue {
  locale: UiLocale;
  setLocale: (locale: UiLocale) => void;
  t: (key: ShellTextKey, parameters?: TranslationParameters) => string;
}

export const localeContext = createContext<LocaleContextValue | null>(null);

export function useLocale(): LocaleContextValue {
  const value = useContext(localeContext);
  if (value === null) throw new Error('useLocale must be used within LocaleProvider');
  return value;
}

export function useOptionalLocale(): LocaleContextValue | null {
  return useContext(localeContext);
}

export function LocaleProvider({ children, surface }: { children: ReactNode; surface: AppSurface }) {
  const [locale, setDisplayedLocale] = useState(readStoredUiLocale);
  const [announcement, setAnnouncement] = useState('');
  // Two choices may follow each other before the first is drawn, so the newest is kept beside the state.
  const currentLocale = useRef(locale);

  const publish = useCallback(() => {
    applyLocaleToDocument(currentLocale.current, { title: documentTitleFor(currentLocale.current, surface) });
    storeUiLocale(currentLocale.current);
  }, [surface]);

  const setLocale = useCallback(
    (next: UiLocale) => {
      if (next === currentLocale.current) return;
      currentLocale.current = next;
      publish();
      setDisplayedLocale(next);
      setAnnouncement(localeChangedAnnouncement(next));
    },
    [publish],
  );

  useEffect(publish, [publish]);

  useEffect(
    () =>
      subscribeToOtherWindows((key) => {
        if (key === uiLocaleStorageKey || key === null) setLocale(readStoredUiLocale());
      }),
    [setLocale],
  );

  const value = useMemo<LocaleContextValue>(
    () => ({ locale, setLocale, t: (key, parameters) => translateShellText(locale, key, parameters) }),
    [locale, setLocale],
  );

  return (
    <localeContext.Provider value={value}>
      {children}
      <div className="sr-only" aria-live="polite" aria-atomic="true">
        {announcement}
      </div>
    </localeContext.Provider>
  );
}
