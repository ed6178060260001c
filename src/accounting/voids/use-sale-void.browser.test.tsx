import { afterEach, expect, test } from 'vitest';
import { type RenderedView, renderInTest } from '../../ui/render-in-test';
import { closeShop, fillDraft, openShop, readShop } from '../accounting-fixtures';
import { finalizeSale } from '../finalize/finalize-sale';
import { useSaleVoid } from './use-sale-void';

let voiding: ReturnType<typeof useSaleVoid> | undefined;
function Voids() {
  voiding = useSaleVoid(
    (id) => ({ id, isReturn: false }),
    () => ({ failure: 'Нет', success: 'Да' }),
  );
  return voiding.sale?.id ?? null;
}

let view: RenderedView | undefined;
afterEach(() => {
  view?.unmount();
  closeShop();
});

test('a void that ends late leaves the sheet that was opened for another sale', async () => {
  await openShop('demo');
  const sell = async (quantity: number) => {
    const draftId = await fillDraft({ quantity });
    return (await finalizeSale({ draftId, paymentAmountNow: 0, paymentMethod: null })).saleId;
  };
  const [first, second] = [await sell(1), await sell(2)];
  view = renderInTest(<Voids />);
  voiding?.ask(first);
  await expect.poll(() => voiding?.sale?.id).toBe(first);
  const done = voiding?.sheet?.onConfirm({ saleId: first, reason: 'other', note: null });
  voiding?.ask(second);
  await done;
  expect((await readShop()).sales.find(({ id }) => id === first)?.status).toBe('voided');
  await new Promise((resolve) => setTimeout(resolve, 50));
  expect(voiding?.sale?.id).toBe(second);
});
