import { useState } from 'react';
import { createBrowserRouter, RouterProvider, useLocation } from 'react-router';
import { expect, onTestFinished, test } from 'vitest';
import { page } from 'vitest/browser';
import { BottomSheet } from '../../ui/BottomSheet';
import { renderInTest } from '../../ui/render-in-test';
import { keepPageUnderSheets } from './browser-back';

function Screen() {
  const { pathname } = useLocation();
  const [isOpen, setOpen] = useState(false);
  return (
    <>
      <output>{pathname}</output>
      <button type="button" onClick={() => setOpen(true)}>
        Оплата
      </button>
      {isOpen && <BottomSheet title="Оплата" onClose={() => setOpen(false)} />}
    </>
  );
}

test("the browser's back closes the sheet on top, and leaves the page only without one", async () => {
  const { pathname: start } = window.location;
  keepPageUnderSheets();
  const router = createBrowserRouter([{ path: '*', Component: Screen }]);
  const view = renderInTest(<RouterProvider router={router} />);
  onTestFinished(() => {
    view.unmount();
    router.dispose();
  });
  // Before the first entry there is only what the browser showed before the app.
  expect(window.history.state.idx).toBe(0);
  await page.getByRole('button', { name: 'Оплата' }).click();
  await expect.element(page.getByRole('dialog')).toBeVisible();
  expect(window.history.state.idx).toBe(1);
  window.history.back();
  await expect.element(page.getByRole('dialog')).not.toBeInTheDocument();

  await router.navigate('/customers');
  for (const _visit of [1, 2]) {
    await page.getByRole('button', { name: 'Оплата' }).click();
    await expect.element(page.getByRole('dialog')).toBeVisible();
    window.history.back();
    await expect.element(page.getByRole('dialog')).not.toBeInTheDocument();
    expect(window.location.pathname).toBe('/customers');
    await expect.element(page.getByRole('status')).toHaveTextContent('/customers');
  }
  window.history.back();
  await expect.element(page.getByRole('status')).toHaveTextContent(start);
});
