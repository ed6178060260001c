import { afterEach, beforeEach, expect, test } from 'vitest';
import { page } from 'vitest/browser';
import { defaultMoneyConfig } from '../../domain/format/money';
import { type RenderedView, renderInTest } from '../../ui/render-in-test';
import { LinePriceEditor } from './LinePriceEditor';

let view: RenderedView;
afterEach(() => view.unmount());

let stored: number[];
beforeEach(() => {
  stored = [];
});

/** The cart as it was stored with the given price, the first being that of nobody's tap. */
const editor = (unitPrice: number, updatedAt: number) => (
  <LinePriceEditor
    directInput={false}
    lineLabel="Куртка"
    unitPrice={unitPrice}
    shownCart={() => ({ updatedAt })}
    locale="ru"
    moneyConfig={defaultMoneyConfig}
    onSave={async (price) => stored.push(price)}
    onBlockingChange={() => undefined}
  />
);
const increase = page.getByRole('button', { name: /^Увеличить цену/ });
const decrease = page.getByRole('button', { name: /^Уменьшить цену/ });

test('a screen that lags behind takes no tap on the price back', async () => {
  view = renderInTest(editor(100_000, 0));
  await increase.click();
  await increase.click();
  await decrease.click();
  // Only now the taps reach the screen.
  for (const [price, updatedAt] of [
    [105_000, 1],
    [110_000, 2],
  ] as const) {
    view.rerender(editor(price, updatedAt));
    await expect.element(page.getByText(/^Цена: 105.000/)).toBeInTheDocument();
  }
  await decrease.click();
  expect(stored).toEqual([105_000, 110_000, 105_000, 100_000]);
  view.rerender(editor(100_000, 4));

  // Another window may ask for what was a step here: its price counts at once.
  view.rerender(editor(105_000, 5));
  await expect.element(page.getByText(/^Цена: 105.000/)).toBeInTheDocument();
  await increase.click();
  expect(stored.at(-1)).toBe(110_000);
});
