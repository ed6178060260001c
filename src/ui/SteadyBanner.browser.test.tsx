import { afterEach, beforeEach, describe, expect, test } from 'vitest';
import { type RenderedView, renderInTest } from './render-in-test';
import { SteadyBanner } from './SteadyBanner';

let view: RenderedView | undefined;
afterEach(() => view?.unmount());

function Page({ hasBanner, path = '/sales/new' }: { hasBanner: boolean; path?: string }) {
  return (
    <div style={{ minHeight: 'max(100dvh, var(--kept-height, 0px))' }}>
      <SteadyBanner page={path}>
        {hasBanner && <div style={{ height: 58 }}>Продажа не сохранилась</div>}
      </SteadyBanner>
      <button type="button" style={{ display: 'block', marginTop: 300 }}>
        +
      </button>
      <div style={{ height: 300 }} />
    </div>
  );
}
const buttonTop = () => Math.round(document.querySelector('button')?.getBoundingClientRect().top ?? 0);

test.each([0, 40])('a banner comes and goes without moving the page, scrolled by %i', async (scrolledBy) => {
  view = renderInTest(<Page hasBanner={false} />);
  // A page this short could not be scrolled by itself.
  document.body.style.paddingBottom = `${scrolledBy + 300}px`;
  window.scrollTo(0, scrolledBy);
  const before = buttonTop();
  for (const hasBanner of [true, false, true]) {
    view.rerender(<Page hasBanner={hasBanner} />);
    expect(buttonTop()).toBe(before);
    await new Promise((resolve) => setTimeout(resolve, 100));
    expect(buttonTop()).toBe(before);
  }
  document.body.style.paddingBottom = '';
});

describe('at the top the place of a banner that went stays', () => {
  let before: number;
  beforeEach(() => {
    view = renderInTest(<Page hasBanner />);
    window.scrollTo(0, 0);
    before = buttonTop();
    view.rerender(<Page hasBanner={false} />);
    expect(buttonTop()).toBe(before);
  });

  test('until another page opens', () => {
    view?.rerender(<Page hasBanner={false} path="/" />);
    expect(buttonTop()).toBe(before - 58);
  });

  test('until it is scrolled out of sight', async () => {
    document.body.style.paddingBottom = '600px';
    window.scrollTo(0, 100);
    await expect.poll(() => window.scrollY).toBe(42);
    expect(buttonTop()).toBe(before - 100);
    document.body.style.paddingBottom = '';
  });
});
