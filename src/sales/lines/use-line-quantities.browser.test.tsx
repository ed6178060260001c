import { afterEach, beforeEach, expect, test } from 'vitest';
import { page } from 'vitest/browser';
import { addVariantToSaleDraft, createSaleDraft } from '../../accounting/drafts/draft-store';
import { sampleProduct, sampleVariant } from '../../domain/commands/sample-records';
import { defaultMoneyConfig } from '../../domain/format/money';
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

function Counter({ viewModel }: { viewModel: SaleViewModel }) {
  const quantities = useLineQuantities({ viewModel, locale: 'ru', moneyConfig: defaultMoneyConfig });
  const line = quantities.view.lines[0] as SaleViewLine;
  return (
    <button type="button" onClick={() => quantities.changeLineQuantity(line, (quantity) => quantity + 2)}>
      {line.quantity}
    </button>
  );
}

test('a screen that lags behind does not count back', async () => {
  const draft = await storedDraft();
  const showing = (quantity: number) => {
    const lines = draft.lines.map((line) => ({ ...line, quantity })) as unknown as SaleViewLine[];
    return (
      <Counter viewModel={{ ...emptySaleViewModel('ru', defaultMoneyConfig), draft: { ...draft }, lines }} />
    );
  };
  view = renderInTest(showing(2));
  const button = page.getByRole('button');
  await button.click();
  await button.click();
  await expect.poll(async () => (await storedDraft()).lines[0]?.quantity).toBe(6);
  await expect.poll(readUnstoredLineEdits).toEqual([]);
  view.rerender(showing(4));
  expect(button.element().textContent).toBe('6');
  view.rerender(showing(6));
  // From now on another window's quantity counts, whatever it is.
  view.rerender(showing(4));
  expect(button.element().textContent).toBe('4');
});
