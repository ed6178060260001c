import { useState } from 'react';
import { afterEach, expect, test } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { type RenderedView, renderInTest } from './render-in-test';
import { TabStrip, type TabStripProps } from './TabStrip';

let view: RenderedView;
afterEach(() => view.unmount());

function Tabs({
  start,
  count,
  look,
}: { start: number; count: number } & Pick<TabStripProps<string>, 'look'>) {
  const [value, setValue] = useState(String(start));
  const tabs = Array.from({ length: count }, (_, index) => ({
    value: String(index),
    label: `Очень длинный раздел ${index}`,
  }));
  return <TabStrip label="Разделы" look={look} tabs={tabs} value={value} onChange={setValue} />;
}

const chosen = () => page.getByRole('tab', { selected: true }).element();
const strip = () => page.getByRole('tablist').element();

test.each([
  ['strip', 1, 'ArrowRight', 2],
  ['strip', 5, 'ArrowRight', 0],
  ['strip', 0, 'ArrowLeft', 5],
  ['strip', 3, 'Home', 0],
  ['strip', 3, 'End', 5],
  ['strip', 3, 'ArrowDown', 3],
  ['grid', 3, 'ArrowDown', 4],
  ['grid', 0, 'ArrowUp', 5],
] as const)('%s: from tab %i the key %s leads to %i', async (look, start, key, end) => {
  view = renderInTest(<Tabs look={look} start={start} count={6} />);
  await userEvent.tab();
  await userEvent.keyboard(`{${key}}`);
  await expect.poll(() => document.activeElement?.textContent).toBe(`Очень длинный раздел ${end}`);
  expect(chosen()).toBe(document.activeElement);
});

test('the chosen tab is in sight, and the strip fades where it goes on', async () => {
  view = renderInTest(<Tabs start={5} count={6} />);
  const edges = () => {
    const style = getComputedStyle(strip());
    return [style.getPropertyValue('--fade-start'), style.getPropertyValue('--fade-end')];
  };
  const isInSight = () => {
    const tab = chosen().getBoundingClientRect();
    return tab.left >= 0 && tab.right <= window.innerWidth;
  };
  expect(isInSight()).toBe(true);
  await expect.poll(edges).toEqual(['24px', '0px']);

  await userEvent.tab();
  await userEvent.keyboard('{ArrowLeft}{ArrowLeft}');
  await expect.poll(isInSight).toBe(true);
  await expect.poll(edges).toEqual(['24px', '24px']);
  await userEvent.keyboard('{Home}');
  await expect.poll(edges).toEqual(['0px', '24px']);
});

test('a strip that fits has no fades', async () => {
  view = renderInTest(<Tabs start={0} count={1} />);
  await new Promise(requestAnimationFrame);
  expect(getComputedStyle(strip()).getPropertyValue('--fade-end')).toBe('0px');
});
