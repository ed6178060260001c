import { afterEach, expect, test } from 'vitest';
import { type RenderedView, renderInTest } from './render-in-test';
import { TextLimitHint } from './TextLimitHint';

let view: RenderedView;
afterEach(() => view.unmount());

function field(length: number, maxLength = 100, hint = true) {
  const value = 'я'.repeat(length);
  return (
    <div>
      <input aria-describedby="price-note" value={value} readOnly />
      {hint && <TextLimitHint value={value} maxLength={maxLength} />}
    </div>
  );
}

const announced = () => document.querySelector('[role="status"][aria-atomic="true"]')?.textContent ?? null;

test('speaks on coming near the limit, on reaching it and beyond it', async () => {
  view = renderInTest(field(79));
  expect(announced()).toBeNull();
  for (const [length, words] of [
    [80, 'Осталось 20 символов.'],
    [81, null],
    [100, 'Достигнут лимит: 100 символов.'],
    [101, 'Лимит превышен на 1 символ.'],
    [102, 'Лимит превышен на 2 символа.'],
    [100, 'Достигнут лимит: 100 символов.'],
  ] as const) {
    view.rerender(field(length));
    await expect.poll(announced).toBe(words);
  }
});

test.each([
  { length: 479, maxLength: 500, text: 'Остался 21 символ.' },
  { length: 489, maxLength: 500, text: 'Осталось 11 символов.' },
  { length: 475, maxLength: 500, text: null },
])('$length of $maxLength says $text', async ({ length, maxLength, text }) => {
  view = renderInTest(field(length, maxLength));
  await expect.poll(announced).toBe(text);
});

test('describes its field beside what others wrote there, and takes only its own words back', () => {
  view = renderInTest(field(1));
  const input = document.querySelector('input');
  const ids = input?.getAttribute('aria-describedby')?.split(' ') ?? [];
  expect(ids[0]).toBe('price-note');
  expect(document.getElementById(ids[1] ?? '')?.textContent).toBe('Максимум 100 символов.');
  view.rerender(field(1, 100, false));
  expect(input?.getAttribute('aria-describedby')).toBe('price-note');
});
