import { afterEach, beforeEach, expect, test } from 'vitest';
import { page } from 'vitest/browser';
import {
  addVariantToSaleDraft,
  createSaleDraft,
  setSaleDraftLineQuantity,
} from '../../accounting/drafts/draft-store';
import { sampleProduct, sampleVariant } from '../../domain/commands/sample-records';
import { defaultMoneyConfig } from '../../domain/format/money';
import type { SaleDraft } from '../../domain/records/sale-drafts';
import { setPhoneDemoEnabled } from '../../platform/run-mode';
import { posDatabase } from '../../store/database';
import { clearDevice } from '../../store/test-device';
import { type RenderedView, renderInTest } from '../../ui/render-in-test';
import { emptySaleViewModel } from '../view-model/sale-view-model';
import { readUnstoredLineEdits } from '../view-model/unstored-line-edits';
import type { SaleViewLine, SaleViewModel } from '../view-model/view-model-types';
import { useLineQuantities } from './use-line-quantities';

let view: RenderedView;
let draftId: string;

beforeEach(async () => {
  setPhoneDemoEnabled(true);
  await clearDevice();
  await posDatabase.products.add(sampleProduct());
  await posDatabase.productVariants.add(sampleVariant());
  draftId = await createSaleDraft();
  await addVariantToSaleDraft({ draftId, variantId: sampleVariant().id, quantity: 2 });
});
afterEach(() => {
  view.unmount();
  localStorage.clear();
});

const storedDraft = async () => {
  const draft = await posDatabase.saleDrafts.get(draftId);
  if (!draft) throw new Error('The draft is gone.');
  return draft;
};
const storedQuantity = async () => (await storedDraft()).lines[0]?.quantity;

function Counter({ viewModel }: { viewModel: SaleViewModel }) {
  const quantities = useLineQuantities({ viewModel, locale: 'ru', moneyConfig: defaultMoneyConfig });
  const line = quantities.view.lines[0] as SaleViewLine;
  const step = (pieces: number) => () =>
    quantities.changeLineQuantity(line, (quantity) => Math.max(1, quantity + pieces));
  return (
    <>
      <output>{line.quantity}</output>
      <button type="button" onClick={step(1)}>
        +
      </button>
      <button type="button" onClick={step(-1)}>
        −
      </button>
    </>
  );
}

const screenWith = (draft: SaleDraft) => {
  const lines = draft.lines as unknown as SaleViewLine[];
  return <Counter viewModel={{ ...emptySaleViewModel('ru', defaultMoneyConfig), draft, lines }} />;
};

test.each([
  ['up', '++', 4],
  ['up and down again', '+−', 2],
  ['down to the last piece, where one tap changes nothing', '−−', 1],
])('a screen that lags behind takes no tap back: %s', async (_name, taps, aim) => {
  const states = [await storedDraft()];
  view = renderInTest(screenWith(await storedDraft()));
  const shown = page.getByRole('status');
  for (const tap of taps) {
    await page.getByRole('button', { name: tap }).click();
    await expect.poll(readUnstoredLineEdits).toEqual([]);
    states.push(await storedDraft());
  }
  expect(await storedQuantity()).toBe(aim);
  // Only now the screen gets to read the cart, and still as it was after each tap.
  for (const state of states) {
    view.rerender(screenWith(state));
    expect(shown.element().textContent).toBe(String(aim));
  }
  // From now on another window's quantity counts, whatever it is.
  await setSaleDraftLineQuantity(draftId, states[0]?.lines[0]?.id ?? '', 3);
  view.rerender(screenWith(await storedDraft()));
  expect(shown.element().textContent).toBe('3');
});
