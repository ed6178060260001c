import { afterEach, expect, test } from 'vitest';
import { page } from 'vitest/browser';
import { BottomSheet } from './BottomSheet';
import { type RenderedView, renderInTest } from './render-in-test';
import { VirtualRows } from './VirtualRows';

let view: RenderedView;
afterEach(() => {
  view.unmount();
  window.scrollTo(0, 0);
});

const numbers = Array.from({ length: 3_000 }, (_, index) => index);

/** A page with 300 px over its list. */
function list(resetKey = '') {
  return (
    <>
      <div style={{ height: 300 }} />
      <VirtualRows items={numbers} keyOf={String} estimateHeight={() => 50} resetKey={resetKey}>
        {(number) => <div style={{ height: 50 }}>Товар {number}</div>}
      </VirtualRows>
    </>
  );
}
const row = (number: number) => page.getByText(`Товар ${number}`, { exact: true });
const drawnRows = () => document.querySelectorAll('li').length;

test('a list on a page scrolls with the page and draws what is in sight', async () => {
  view = renderInTest(list());
  await expect.element(row(0)).toBeVisible();
  expect(drawnRows()).toBeLessThan(40);

  window.scrollTo(0, 300 + 2_000 * 50);
  await expect.element(row(2_000)).toBeVisible();
  await expect.poll(() => Math.round(row(2_000).element().getBoundingClientRect().top)).toBe(0);
  expect(drawnRows()).toBeLessThan(40);
});

test('a list that comes back to a scrolled page leaves it where it is', async () => {
  view = renderInTest(<div style={{ height: 200_000 }} />);
  window.scrollTo(0, 50_300);
  view.rerender(list());
  await expect.element(row(1_000)).toBeInTheDocument();
  expect(window.scrollY).toBe(50_300);
});

test('another search begins at the top of the list, and moves nothing while that is in sight', async () => {
  view = renderInTest(list());
  window.scrollTo(0, 100);
  view.rerender(list('джинсы'));
  await new Promise(requestAnimationFrame);
  expect(window.scrollY).toBe(100);

  window.scrollTo(0, 50_000);
  await expect.element(row(1_000)).toBeVisible();
  view.rerender(list('рубашки'));
  await expect.element(row(0)).toBeVisible();
  expect(row(0).element().getBoundingClientRect().top).toBeGreaterThan(100);
});

test('in a sheet over a scrolled page a list begins at its top', async () => {
  view = renderInTest(<div style={{ height: 20_000 }} />);
  window.scrollTo(0, 5_000);
  view.rerender(
    <>
      <div style={{ height: 20_000 }} />
      <BottomSheet fullScreen title="Добавить товар" onClose={() => undefined}>
        {list()}
      </BottomSheet>
    </>,
  );
  await expect.element(row(0)).toBeInViewport();
  await new Promise((resolve) => setTimeout(resolve, 400));
  await expect.element(row(0)).toBeInViewport();
});

test('in a sheet the search stays where it is while its list begins in sight', async () => {
  const sheet = (query: string) => (
    <BottomSheet fullScreen title="Карта склада" onClose={() => undefined}>
      {list(query)}
    </BottomSheet>
  );
  view = renderInTest(sheet(''));
  await expect.element(row(0)).toBeInViewport();
  const body = document.querySelector('[data-mobile-sheet-scroll]') as HTMLElement;
  body.scrollTop = 150;
  // Rows that are measured only now may still move it.
  await new Promise((resolve) => setTimeout(resolve, 100));
  const place = body.scrollTop;
  expect(place).toBeGreaterThan(100);
  view.rerender(sheet('25'));
  expect(body.scrollTop).toBe(place);

  body.scrollTop = 50_000;
  await expect.element(row(1_000)).toBeVisible();
  view.rerender(sheet('2512'));
  await expect.element(row(0)).toBeInViewport({ ratio: 0.9 });
});
