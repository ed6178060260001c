import { type ComponentType, useEffect, useState } from 'react';
import type { RouteObject } from 'react-router';
import { reloadWhenReachable } from '../platform/reload-page';
import { ScreenErrorView } from './ScreenErrorView';

type LoadScreen = () => Promise<{ Component?: ComponentType | null }>;

/** The router asks for a screen's code once and keeps a failure for good: such a screen asks again itself. */
export function askAgainForScreen(route: RouteObject): RouteObject {
  const { lazy } = route;
  if (typeof lazy !== 'function') return route;
  const load = lazy as LoadScreen;
  return { ...route, lazy: () => load().catch(() => ({ element: <LateScreen load={load} /> })) };
}

function LateScreen({ load }: { load: LoadScreen }) {
  const [Screen, setScreen] = useState<ComponentType | 'asked' | 'missing'>('asked');

  useEffect(() => {
    loadComponent(load).then((component) => setScreen(() => component ?? 'missing'));
  }, [load]);

  async function retry() {
    const component = await loadComponent(load);
    if (component) setScreen(() => component);
    // What cannot be had although the app is there belongs to a build that is gone.
    else await reloadWhenReachable();
  }

  if (Screen === 'asked') return null;
  return Screen === 'missing' ? <ScreenErrorView retry={retry} /> : <Screen />;
}

const loadComponent = (load: LoadScreen) =>
  load().then(
    ({ Component }) => Component ?? null,
    () => null,
  );
