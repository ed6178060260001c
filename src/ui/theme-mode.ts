// Light or dark: the stored choice, else the device's own, kept for the run of the app.
import { useSyncExternalStore } from 'react';
import { persistentStore } from '../platform/key-value-store';

export type ThemeMode = 'light' | 'dark';

export const themeModeStorageKey = 'quillet:theme-mode';
export const themeColors: Record<ThemeMode, string> = { light: '#af6f2d', dark: '#09111f' };

let currentMode: ThemeMode | null = null;
const listeners = new Set<() => void>();

export function getThemeMode(): ThemeMode {
  if (typeof window === 'undefined') return 'light';
  if (currentMode === null) {
    currentMode = readStoredThemeMode() ?? systemThemeMode();
    applyThemeMode(currentMode);
  }
  return currentMode;
}

export function setThemeMode(mode: ThemeMode): void {
  if (mode === getThemeMode()) return;
  currentMode = mode;
  applyThemeMode(mode);
  storeThemeMode(mode);
  for (const listener of listeners) listener();
}

export function subscribeThemeMode(listener: () => void): () => void {
  listeners.add(listener);
  return () => listeners.delete(listener);
}

export interface ThemeModeControls {
  themeMode: ThemeMode;
  setThemeMode: (mode: ThemeMode) => void;
  toggleThemeMode: () => void;
}

export function useThemeModeControls(): ThemeModeControls {
  const themeMode = useSyncExternalStore(subscribeThemeMode, getThemeMode, () => 'light' as const);
  return {
    themeMode,
    setThemeMode,
    toggleThemeMode: () => setThemeMode(themeMode === 'dark' ? 'light' : 'dark'),
  };
}

export function readStoredThemeMode(): ThemeMode | null {
  const stored = persistentStore.read(themeModeStorageKey);
  return stored === 'dark' || stored === 'light' ? stored : null;
}

export function systemThemeMode(): ThemeMode {
  if (typeof window === 'undefined' || typeof window.matchMedia !== 'function') return 'light';
  return window.matchMedia('(prefers-color-scheme: dark)').matches ? 'dark' : 'light';
}

/** A refused write costs only the memory of the choice. */
function storeThemeMode(mode: ThemeMode): void {
  persistentStore.write(themeModeStorageKey, mode);
}

export function applyThemeMode(mode: ThemeMode): void {
  if (typeof document === 'undefined') return;
  const root = document.documentElement;
  root.dataset.theme = mode;
  root.style.colorScheme = mode;
  document.querySelector('meta[name="theme-color"]')?.setAttribute('content', themeColors[mode]);
}
