import { translateShellText } from '../domain/text/shell-texts';
import { defaultUiLocale, supportedUiLocales, type UiLocale } from '../domain/text/translate';
import { persistentStore } from '../platform/key-value-store';

export const uiLocaleStorageKey = 'quillet:ui-locale';

/** The phone's app and the desk's browser window carry different titles. */
export type AppSurface = 'mobile' | 'desktop';

export function normalizeUiLocale(value: unknown): UiLocale {
  return supportedUiLocales.find((locale) => locale === value) ?? defaultUiLocale;
}

export function readStoredUiLocale(): UiLocale {
  return normalizeUiLocale(persistentStore.read(uiLocaleStorageKey));
}

export function storeUiLocale(locale: UiLocale): boolean {
  return persistentStore.write(uiLocaleStorageKey, locale);
}

export function applyLocaleToDocument(
  locale: UiLocale,
  { targetDocument = globalThis.document, title }: { targetDocument?: Document; title?: string } = {},
): void {
  if (!targetDocument) return;
  targetDocument.documentElement.lang = locale;
  targetDocument.documentElement.dataset.uiLocale = locale;
  const manifest = targetDocument.querySelector<HTMLLinkElement>('link[data-ui-locale-manifest]');
  const manifestAddress = manifest?.getAttribute(`data-href-${locale}`);
  if (manifest && manifestAddress) manifest.setAttribute('href', manifestAddress);
  if (title !== undefined) targetDocument.title = title;
}

export function documentTitleFor(locale: UiLocale, surface: AppSurface): string {
  return translateShellText(locale, surface === 'mobile' ? 'document.mobileTitle' : 'document.desktopTitle');
}

export function localeOptionLabel(locale: UiLocale): string {
  return translateShellText(locale, `locale.option.${locale}`);
}

export function localeChangedAnnouncement(locale: UiLocale): string {
  return translateShellText(locale, 'locale.changed', { language: localeOptionLabel(locale) });
}
