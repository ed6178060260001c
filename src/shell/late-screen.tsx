import { type ComponentType, useEffect, useEffectEvent, useState } from 'react';
import { type RouteObject, useNavigationType } from 'react-router';
import { importOrReload } from '../platform/reload-page';
import { ListLoadingState } from '../ui/loading';
import { PageContainer } from '../ui/PageContainer';
import { useText } from '../ui/use-text';
import { translateBootText } from './boot/boot-texts';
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
  const text = useText(translateBootText);
  const [Screen, setScreen] = useState<ComponentType | 'asked' | 'missing'>('asked');
  const navigationType = useNavigationType();

  async function ask(loadAnew: () => ReturnType<LoadScreen>) {
    const component = await loadAnew().then(
      ({ Component }) => Component,
      () => null,
    );
    setScreen(() => component ?? 'missing');
  }
  const askThoroughly = () => ask(() => importOrReload(load));

  // A page that has just been loaded would only be loaded again and again.
  const open = useEffectEvent(() => (navigationType === 'POP' ? ask(load) : askThoroughly()));
  // biome-ignore lint/correctness/useExhaustiveDependencies: another screen is the reason to ask
  useEffect(() => void open(), [load]);

  if (Screen === 'asked') {
    return (
      <PageContainer>
        <ListLoadingState title={text('boot.screenError.retrying')} />
      </PageContainer>
    );
  }
  return Screen === 'missing' ? <ScreenErrorView retry={askThoroughly} /> : <Screen />;
}
