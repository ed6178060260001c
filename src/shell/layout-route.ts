import type { RouteObject } from 'react-router';
import { AppLayout } from './AppLayout';
import { askAgainForScreen } from './late-screen';
import { RouteLoadingFallback } from './RouteLoadingFallback';
import { ScreenErrorView } from './ScreenErrorView';

/** A screen that fails, or whose code cannot be fetched, gives way alone: header and navigation stay. */
export function screensInLayout(screens: RouteObject[]): RouteObject {
  return {
    path: '/',
    Component: AppLayout,
    ErrorBoundary: ScreenErrorView,
    HydrateFallback: RouteLoadingFallback,
    children: [{ ErrorBoundary: ScreenErrorView, children: screens.map(askAgainForScreen) }],
  };
}
