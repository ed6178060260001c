import { afterEach, expect, test } from 'vitest';
import { type RenderedView, renderInTest } from './render-in-test';
import { Stepper } from './Stepper';

let view: RenderedView;
afterEach(() => view.unmount());

function renderCounter() {
  const counted = { steps: 0 };
  const idle = { label: 'Меньше', onClick: () => undefined };
  view = renderInTest(
    <Stepper decrease={idle} increase={{ label: 'Больше', onClick: () => (counted.steps += 1) }}>
      12 шт.
    </Stepper>,
  );
  const button = document.querySelector<HTMLElement>('[aria-label="Больше"]');
  if (!button) throw new Error('The button is missing.');
  return { counted, button };
}

const pause = (ms: number) => new Promise((resolve) => setTimeout(resolve, ms));

function press(button: HTMLElement) {
  const { left, top } = button.getBoundingClientRect();
  const place = { clientX: left + 9, clientY: top + 9, bubbles: true, pointerId: 5, pointerType: 'touch' };
  const send = (type: string) => button.dispatchEvent(new PointerEvent(type, place));
  send('pointerdown');
  return send;
}

test('a held button goes on counting, and letting go is not one step more', async () => {
  const { counted, button } = renderCounter();
  const send = press(button);
  await pause(900);
  send('pointerup');
  const { steps } = counted;
  expect(steps).toBeGreaterThan(1);
  send('click');
  await pause(400);
  expect(counted.steps).toBe(steps);

  press(button)('pointerup');
  send('click');
  expect(counted.steps).toBe(steps + 1);
});

test.each<[reason: string, interrupt: (button: HTMLElement, send: (type: string) => void) => void]>([
  ['the page scrolls with the finger', (_button, send) => send('pointercancel')],
  ['the finger slips off', (_button, send) => send('pointerout')],
  ['the button moves away under it', (button) => button.style.setProperty('translate', '0 200px')],
  ['the button is gone', () => view.rerender(null)],
])('it stops when %s', async (_reason, interrupt) => {
  const { counted, button } = renderCounter();
  const send = press(button);
  await pause(400);
  expect(counted.steps).toBe(1);
  interrupt(button, send);
  await pause(500);
  expect(counted.steps).toBe(1);
});

test('the space bar and Enter count at the same pace', async () => {
  const { counted, button } = renderCounter();
  for (const key of [' ', 'Enter']) {
    const send = (type: string, repeat = false) =>
      button.dispatchEvent(new KeyboardEvent(type, { key, repeat, bubbles: true, cancelable: true }));
    counted.steps = 0;
    button.focus();
    send('keydown');
    await pause(400);
    expect(send('keydown', true)).toBe(false);
    expect(send('keyup')).toBe(false);
    await pause(400);
    expect(counted.steps).toBe(1);
  }
});
