import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { testId } from '../../store/test-device';
import { type RenderedView, renderInTest } from '../../ui/render-in-test';
import { refused } from '../test-refusals';
import { SyncProblemBanner } from './SyncProblemBanner';
import { SyncRecoveryPanel } from './SyncRecoveryPanel';

const [first, second] = [refused({ id: testId(11) }), refused({ id: testId(12) })];
const handlers = {
  onAcknowledge: vi.fn(),
  onDiscard: vi.fn(),
  onCancel: vi.fn(),
  onRecoverFromServer: vi.fn(),
  onRetry: vi.fn(),
  onSend: vi.fn(),
  onCheck: vi.fn(),
  onReopen: vi.fn(),
};
const button = (name: string | RegExp) => page.getByRole('button', { name, exact: true });
const panel = (recoveringMutationId: string | null = null, error: string | null = null) => (
  <SyncRecoveryPanel
    mutations={[first, second]}
    viewer="seller"
    canAcknowledgeManualReconciliation={false}
    recoveringMutationId={recoveringMutationId}
    error={error}
    {...handlers}
  />
);

let view: RenderedView;
beforeEach(() => {
  view = renderInTest(panel());
});
afterEach(() => {
  view.unmount();
  vi.clearAllMocks();
});

test('asks before it cancels a sale, about one sale at a time', async () => {
  await button('Отменить продажу').first().click();
  await button('Отменить продажу').click();
  await expect.element(button('Да, отменить')).toBeVisible();
  await button('Не отменять').click();
  expect(handlers.onCancel).not.toHaveBeenCalled();

  await button('Отменить продажу').last().click();
  await button('Да, отменить').click();
  expect(handlers.onCancel.mock.calls).toEqual([[second.id]]);
});

test('shows what runs and takes no other tap until it ends', async () => {
  await button('Отменить продажу').first().click();
  await button('Да, отменить').click();
  view.rerender(panel(first.id));

  await expect.element(button('Отменяем…')).toHaveAttribute('aria-busy', 'true');
  await button('Отменяем…').click();
  expect(handlers.onCancel).toHaveBeenCalledTimes(1);
  const open = button(/./)
    .elements()
    .filter((element) => !element.matches(':disabled'));
  expect(open.map((element) => element.getAttribute('aria-busy'))).toEqual(['true']);

  view.rerender(panel(null, 'Проверьте интернет и повторите.'));
  await expect.element(page.getByRole('alert')).toHaveTextContent('Проверьте интернет');
  await expect.element(button('Да, отменить')).toBeEnabled();
});

test('a panel opened anew still shows that its command is at work', async () => {
  view.rerender(panel(second.id));
  await expect.element(button('Восстанавливаем данные…')).toBeVisible();
  await expect.element(button('Обновить данные и повторить')).toBeDisabled();
});

test('the banner tells the newest refusal and leads to the rest', async () => {
  const onOpen = vi.fn();
  view.rerender(<SyncProblemBanner mutations={[first, second]} onOpen={onOpen} />);
  const banner = page.getByRole('button');
  await expect
    .element(banner)
    .toHaveTextContent(/^Не сохранились продажи: 2Футболка ×2 · 500.000 сум · .* · ещё 1$/);
  await banner.click();
  expect(onOpen).toHaveBeenCalledOnce();
  view.rerender(<SyncProblemBanner mutations={[]} onOpen={onOpen} />);
  expect(banner.elements()).toEqual([]);
});
