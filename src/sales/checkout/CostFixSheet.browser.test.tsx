import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { sampleVariant } from '../../domain/commands/sample-records';
import { defaultMoneyConfig } from '../../domain/format/money';
import { setPhoneDemoEnabled } from '../../platform/run-mode';
import { posDatabase } from '../../store/database';
import { clearDevice } from '../../store/test-device';
import { type RenderedView, renderInTest } from '../../ui/render-in-test';
import { CostFixSheet } from './CostFixSheet';
import { lineWithoutCost } from './sample-checkout';
import { useCostFix } from './use-cost-fix';

const variant = sampleVariant({ defaultUnitCost: 0 });
const line = { ...lineWithoutCost, variantId: variant.id };
const request = { paymentAmountNow: 1000, paymentMethod: 'cash' } as const;
const submitFinalize = vi.fn(async () => undefined);
const asksToLookAgain = vi.fn(() => false);
const waiting = { request, asksToLookAgain };
let view: RenderedView;

function Screen() {
  const { openCostFix, costFixSheet } = useCostFix({ submitFinalize, clearSubmissionError: () => undefined });
  return (
    <>
      <button type="button" onClick={() => openCostFix(line, waiting)}>
        Открыть
      </button>
      {costFixSheet && <CostFixSheet moneyConfig={defaultMoneyConfig} {...costFixSheet} />}
    </>
  );
}

const field = page.getByRole('textbox', { name: /Текущая себестоимость/ });
const save = page.getByRole('button', { name: 'Сохранить' });

beforeEach(async () => {
  setPhoneDemoEnabled(true);
  await clearDevice();
  await posDatabase.productVariants.add(variant);
  submitFinalize.mockClear();
  view = renderInTest(<Screen />);
  await page.getByRole('button', { name: 'Открыть' }).click();
});
afterEach(() => {
  view.unmount();
  setPhoneDemoEnabled(false);
});

test('the checkout goes on once the cost is stored, also after a double tap', async () => {
  await field.fill('70000');
  await save.dblClick();
  await expect.element(page.getByRole('dialog')).not.toBeInTheDocument();
  expect(await posDatabase.productVariants.get(variant.id)).toMatchObject({ defaultUnitCost: 70_000 });
  expect(submitFinalize.mock.calls).toEqual([[waiting]]);
});

test('a checkout that has to be looked at again waits for its own tap', async () => {
  asksToLookAgain.mockReturnValueOnce(true);
  await field.fill('70000');
  await save.click();
  await expect.element(page.getByRole('dialog')).not.toBeInTheDocument();
  expect(submitFinalize).not.toHaveBeenCalled();
});

test.each(['0', '70 000'])('"%s" is selected again to be typed over, at every try', async (text) => {
  await field.fill(text);
  for (const typed of ['5x', '']) {
    await save.click();
    await expect.element(page.getByRole('alert')).toHaveTextContent('Укажите сумму целым числом больше нуля');
    await expect.poll(() => window.getSelection()?.toString()).toBe(text);
    if (typed === '') await userEvent.keyboard('9');
  }
  await expect.element(field).toHaveValue('9');
  expect(submitFinalize).not.toHaveBeenCalled();
});

test('a failed save keeps the sum and the waiting checkout', async () => {
  await posDatabase.productVariants.clear();
  await field.fill('70000');
  await save.click();
  await expect.element(page.getByRole('alert')).toHaveTextContent('Сумма осталась в поле.');
  await expect.element(field).toHaveValue('70000');

  await posDatabase.productVariants.add(variant);
  await save.click();
  await expect.poll(() => submitFinalize.mock.calls).toEqual([[waiting]]);
});
