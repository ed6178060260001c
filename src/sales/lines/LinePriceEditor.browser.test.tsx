import { afterEach, expect, test } from 'vitest';
import { page } from 'vitest/browser';
import { defaultMoneyConfig } from '../../domain/format/money';
import { type RenderedView, renderInTest } from '../../ui/render-in-test';
import { LinePriceEditor } from './LinePriceEditor';

let view: RenderedView;
afterEach(() => view.unmount());

let stored: number[] = [];
const editor = (unitPrice: number) => (
  <LinePriceEditor
    directInput={false}
    lineLabel="Куртка"
    unitPrice={unitPrice}
    locale="ru"
    moneyConfig={defaultMoneyConfig}
    onSave={async (price) => {
      stored.push(price);
    }}
    onBlockingChange={() => undefined}
  />
);
const increase = page.getByRole('button', { name: /^Увеличить цену/ });
const decrease = page.getByRole('button', { name: /^Уменьшить цену/ });

test('a screen that lags behind takes no tap on the price back', async () => {
  stored = [];
  view = renderInTest(editor(100_000));
  await increase.click();
  await increase.click();
  view.rerender(editor(105_000));
  await expect.element(page.getByText(/^Цена: 110.000/)).toBeInTheDocument();
  await increase.click();
  expect(stored).toEqual([105_000, 110_000, 115_000]);

  // Somebody else's price counts all the same.
  view.rerender(editor(115_000));
  view.rerender(editor(90_000));
  await increase.click();
  expect(stored.at(-1)).toBe(95_000);
});

test('a price that was raised too far and lowered goes on from there', async () => {
  stored = [];
  view = renderInTest(editor(100_000));
  await increase.click();
  await increase.click();
  await decrease.click();
  // Only now the first taps reach the screen.
  view.rerender(editor(105_000));
  view.rerender(editor(110_000));
  await decrease.click();
  expect(stored).toEqual([105_000, 110_000, 105_000, 100_000]);

  // Another window may ask for what was a step here: its price stays.
  await expect.element(page.getByText(/^Цена: 100.000/)).toBeInTheDocument();
  view.rerender(editor(105_000));
  await expect.element(page.getByText(/^Цена: 105.000/)).toBeInTheDocument();
});
