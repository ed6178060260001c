import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { createToastList, type ToastList, type ToastOptions, type ToastTone } from './toast-list';

let list: ToastList;
beforeEach(() => {
  vi.useFakeTimers();
  list = createToastList();
});
afterEach(() => vi.useRealTimers());

const states = () => list.current().map(({ id, state }) => `${id} ${state}`);
const action = { label: 'Отменить', onClick: () => undefined };

test('at most two stay open, the oldest gives way', () => {
  for (const id of ['a', 'b', 'c']) list.show('success', id, { id });
  expect(states()).toEqual(['a closing', 'b open', 'c open']);
  vi.advanceTimersByTime(160);
  expect(states()).toEqual(['b open', 'c open']);
});

test.each<[ToastTone, ToastOptions, number]>([
  ['success', {}, 3200],
  ['info', {}, 3600],
  ['error', {}, 5200],
  ['error', { action }, 6000],
  ['success', { action, durationMs: 1000 }, 1000],
])('a notice (%s, %o) lives %i ms', (tone, options, lifetime) => {
  list.show(tone, 'Готово', { ...options, id: 'a' });
  vi.advanceTimersByTime(lifetime - 1);
  expect(states()).toEqual(['a open']);
  vi.advanceTimersByTime(1);
  expect(states()).toEqual(['a closing']);
  vi.advanceTimersByTime(160);
  expect(states()).toEqual([]);
});

test('without a lifetime a notice waits to be dismissed', () => {
  const id = list.show('info', 'Загрузка', { durationMs: 0 });
  vi.advanceTimersByTime(1_000_000);
  expect(list.current()).toHaveLength(1);
  list.dismiss(id);
  vi.advanceTimersByTime(160);
  expect(list.current()).toHaveLength(0);
});

test('the same id replaces a notice at once, also a closing one, and its old timers are gone', () => {
  list.show('info', 'Раз', { id: 'a' });
  list.dismiss('a');
  list.show('error', 'Два', { id: 'a' });
  vi.advanceTimersByTime(5199);
  expect(list.current()).toMatchObject([{ title: 'Два', state: 'open' }]);
});
