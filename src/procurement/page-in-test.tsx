// One screen of the purchases at its address, as a signed-in user of the role opens it from the products.
import type { ComponentType } from 'react';
import { createMemoryRouter, RouterProvider } from 'react-router';
import { SessionInTest } from '../session/session-in-test';
import { testSession } from '../store/test-device';
import { renderInTest } from '../ui/render-in-test';

export function openPageInTest(
  { path, Component }: { path: string; Component: ComponentType },
  address: string,
  role: 'owner' | 'seller',
) {
  const router = createMemoryRouter(
    [
      { path, Component },
      { path: '*', element: null },
    ],
    { initialEntries: ['/products', address] },
  );
  const view = renderInTest(
    <SessionInTest session={{ session: testSession({ role }) }}>
      <RouterProvider router={router} />
    </SessionInTest>,
  );
  return { router, view };
}
