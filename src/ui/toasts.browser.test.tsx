import { flushSync } from 'react-dom';
import { createRoot } from 'react-dom/client';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { dragInTest, type RenderedView, renderInTest } from './render-in-test';
import { type ToastInterface, useToast } from './toasts';

let toast: ToastInterface;
let view: RenderedView;

function Screen() {
  toast = useToast();
  return null;
}

beforeEach(() => {
  vi.spyOn(Element.prototype, 'setPointerCapture').mockImplementation(() => undefined);
  view = renderInTest(<Screen />);
});
afterEach(() => {
  view.unmount();
  vi.restoreAllMocks();
});

test('an error interrupts a screen reader, other notices wait their turn', async () => {
  toast.error('Чек не отправлен');
  toast.success('Оплата записана');
  await expect.element(page.getByRole('alert')).toHaveTextContent('Чек не отправлен');
  await expect
    .element(page.getByRole('region', { name: 'Уведомления' }).getByRole('status'))
    .toHaveTextContent('Оплата записана');
});

test('the action dismisses the notice and then runs', async () => {
  const onClick = vi.fn();
  toast.info('Товар убран', { action: { label: 'Отменить', onClick } });
  await page.getByRole('button', { name: 'Отменить' }).click();
  expect(onClick).toHaveBeenCalledTimes(1);
  await expect.element(page.getByText('Товар убран')).not.toBeInTheDocument();
});

test.each([
  { name: 'a tap', steps: [], end: 'pointerup', leaves: true },
  { name: 'a cancelled press', steps: [], end: 'pointercancel', leaves: false },
  { name: '60 px sideways', steps: [{ x: -60 }], end: 'pointerup', leaves: false },
  { name: '80 px sideways', steps: [{ x: -80 }], end: 'pointercancel', leaves: true },
  { name: '50 px down', steps: [{ y: 50 }], end: 'pointerup', leaves: true },
  {
    name: '90 px up, after a step aside',
    steps: [{ x: 5 }, { x: 5, y: -90 }],
    end: 'pointerup',
    leaves: false,
  },
] as const)('$name sends a notice away: $leaves', async ({ steps, end, leaves }) => {
  flushSync(() => toast.info('Готово', { durationMs: 0 }));
  const notice = page.getByText('Готово').element().closest('[role="status"]') as HTMLElement;
  await dragInTest(notice, steps, end);
  if (leaves) return expect.poll(() => notice.isConnected).toBe(false);
  await new Promise((resolve) => setTimeout(resolve, 250));
  expect(notice.isConnected).toBe(true);
  expect([notice.style.translate, notice.style.opacity]).toEqual(['', '']);
});

test('outside the provider nothing is shown and nothing breaks', () => {
  const root = createRoot(document.createElement('div'));
  flushSync(() => root.render(<Screen />));
  expect(toast.success('Готово')).toBe('');
  root.unmount();
});

test('over an open keyboard a notice leaves the middle of the screen to what is typed', async () => {
  await page.viewport(360, 330);
  flushSync(() => toast.success('Оплата записана', { description: 'Осталось долга 500 000 сум.' }));
  expect(page.getByText('Оплата записана').element().getBoundingClientRect().bottom).toBeLessThan(72);
});
