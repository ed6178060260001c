// One screen at its address, as a signed-in user of the role opens it from the products.
import type { ComponentType } from 'react';
import { createMemoryRouter, RouterProvider } from 'react-router';
import { testSession } from '../store/test-device';
import { type RenderedView, renderInTest } from '../ui/render-in-test';
import { SessionInTest } from './session-in-test';

let view: RenderedView | undefined;

export function openPageInTest(
  { path, Component }: { path: string; Component: ComponentType },
  address: string,
  role: 'owner' | 'seller' = 'owner',
) {
  const router = createMemoryRouter(
    [
      { path, Component },
      { path: '*', element: null },
    ],
    { initialEntries: ['/products', address] },
  );
  view = renderInTest(
    <SessionInTest session={{ session: testSession({ role }) }}>
      <RouterProvider router={router} />
    </SessionInTest>,
  );
  return router;
}

export function closePageInTest() {
  view?.unmount();
}
