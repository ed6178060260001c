import { afterEach, expect, test } from 'vitest';
import { page } from 'vitest/browser';
import { defaultMoneyConfig } from '../../domain/format/money';
import { type RenderedView, renderInTest } from '../../ui/render-in-test';
import { LinePriceEditor } from './LinePriceEditor';

let view: RenderedView;
afterEach(() => view.unmount());

test('a screen that lags behind takes no tap on the price back', async () => {
  const stored: number[] = [];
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
  view = renderInTest(editor(100_000));
  const increase = page.getByRole('button', { name: /^Увеличить цену/ });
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
