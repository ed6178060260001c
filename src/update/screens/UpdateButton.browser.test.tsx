/*
 * Checks in a browser that a notice put away stays away through mere progress and comes back with
 * a new phase.
 */
import { expect, onTestFinished, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { renderInTest } from '../../ui/render-in-test';
import { UpdateButton, type UpdateButtonProps } from './UpdateButton';

/**
 * A running download at 42 percent; the test changes single props of it.
 */
const downloading: UpdateButtonProps = {
  needRefresh: true,
  updateTarget: 'apk',
  onUpdate: vi.fn(),
  isUpdating: true,
  updatePhase: 'downloading',
  progress: 42,
  hasError: false,
  errorCode: null,
  manualDownloadUrl: null,
};
const close = page.getByRole('button', { name: 'Закрыть' });

test('whoever sells during the download puts its notice away, and is told when he is needed', async () => {
  const view = renderInTest(<UpdateButton {...downloading} />);
  onTestFinished(view.unmount);
  await expect.element(page.getByRole('progressbar')).toHaveAttribute('aria-valuenow', '42');
  await close.click();
  // Rerendering keeps the component's state, and the phase is still downloading, so 43 in place of
  // 42 must not bring the notice back.
  view.rerender(<UpdateButton {...downloading} progress={43} />);
  await expect.element(page.getByRole('progressbar')).not.toBeInTheDocument();

  view.rerender(<UpdateButton {...downloading} updatePhase="awaiting-permission" />);
  await expect.element(page.getByText('Нужно разрешение Android')).toBeVisible();
});
