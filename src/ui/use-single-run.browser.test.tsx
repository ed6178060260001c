import { afterEach, expect, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { Button } from './Button';
import { type RenderedView, renderInTest } from './render-in-test';
import { useSingleRun } from './use-single-run';

let view: RenderedView;
afterEach(() => view.unmount());

function Saving({ save, patienceMs }: { save: () => Promise<void>; patienceMs?: number }) {
  const { isRunning, run } = useSingleRun(patienceMs);
  return (
    <Button aria-pressed={isRunning} onClick={() => void run(save).catch(() => undefined)}>
      Сохранить
    </Button>
  );
}

test('two taps in the same moment save once, and a failed save can be tried again', async () => {
  const ends: ((failure: Error) => void)[] = [];
  const save = vi.fn(() => new Promise<void>((_, fail) => ends.push(fail)));
  view = renderInTest(<Saving save={save} />);
  const button = page.getByRole('button', { name: 'Сохранить' });
  const press = () => (button.element() as HTMLElement).click();

  press();
  press();
  await expect.element(button).toHaveAttribute('aria-pressed', 'true');
  expect(save).toHaveBeenCalledTimes(1);

  ends[0]?.(new Error('offline'));
  await expect.element(button).toHaveAttribute('aria-pressed', 'false');
  press();
  expect(save).toHaveBeenCalledTimes(2);
});

test('a short action never shows as running, a long one does, and neither runs twice', async () => {
  const ends: (() => void)[] = [];
  const save = vi.fn(() => new Promise<void>((end) => ends.push(end)));
  view = renderInTest(<Saving save={save} patienceMs={100} />);
  const button = page.getByRole('button', { name: 'Сохранить' });
  const press = () => (button.element() as HTMLElement).click();

  press();
  ends[0]?.();
  await new Promise((resolve) => setTimeout(resolve, 200));
  await expect.element(button).toHaveAttribute('aria-pressed', 'false');

  press();
  press();
  expect(save).toHaveBeenCalledTimes(2);
  await expect.element(button).toHaveAttribute('aria-pressed', 'true');
  ends[1]?.();
  await expect.element(button).toHaveAttribute('aria-pressed', 'false');
});
