import { afterEach, expect, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { Button } from './Button';
import { type RenderedView, renderInTest } from './render-in-test';
import { useSingleRun } from './use-single-run';

let view: RenderedView;
afterEach(() => view.unmount());

function Saving({ save }: { save: () => Promise<void> }) {
  const { isRunning, run } = useSingleRun();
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
