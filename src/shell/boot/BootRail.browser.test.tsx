import { createRoot, type Root } from 'react-dom/client';
import { afterEach, beforeEach, expect, test } from 'vitest';
import { page } from 'vitest/browser';
import { LocaleProvider } from '../../ui/LocaleProvider';
import '../../ui/theme.css';
import { BootRail } from './BootRail';

let root: Root;

beforeEach(() => {
  localStorage.clear();
  root = createRoot(document.body.appendChild(document.createElement('div')));
});

afterEach(() => {
  root.unmount();
  document.body.replaceChildren();
});

function show(status: string, progressValue?: number) {
  root.render(
    <LocaleProvider surface="mobile">
      <BootRail status={status} detail={null} progressValue={progressValue} />
    </LocaleProvider>,
  );
}

const progress = page.getByRole('progressbar', { name: 'Загрузка приложения' });
const slotStates = () => [...document.querySelectorAll('li')].map((slot) => slot.dataset.state);
const empty = (count: number) => Array<string>(count).fill('empty');

test('the rail never goes back, also after a while without a known progress', async () => {
  show('a', 28);
  await expect.element(progress).toHaveAttribute('aria-valuenow', '28');
  expect(slotStates()).toEqual(['hung', 'hung', ...empty(8)]);

  show('b');
  await expect.element(progress).toHaveAttribute('aria-valuetext', 'b');
  await expect.element(progress).not.toHaveAttribute('aria-valuenow');
  expect(slotStates()).toEqual(['hung', 'hung', 'pending', ...empty(7)]);

  show('c', 20);
  await expect.element(progress).toHaveAttribute('aria-valuenow', '28');
  expect(slotStates()).toEqual(['hung', 'hung', ...empty(8)]);
});
