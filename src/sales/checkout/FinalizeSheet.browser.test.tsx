import { useState } from 'react';
import { afterEach, beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { closeShop, fillDraft, openShop, shopVariant } from '../../accounting/accounting-fixtures';
import { newSaleDraft } from '../../accounting/drafts/draft-rules';
import { finalizeSale } from '../../accounting/finalize/finalize-sale';
import type { SaleDraft } from '../../domain/records/sale-drafts';
import { setPhoneDemoEnabled } from '../../platform/run-mode';
import { type RenderedView, renderInTest } from '../../ui/render-in-test';
import { keepCheckoutEntries } from '../drafts/draft-memory';
import { emptySaleViewModel } from '../view-model/sale-view-model';
import { FinalizeSheet } from './FinalizeSheet';
import { startingEntries } from './finalize-sheet-model';
import type { CheckoutDraft, WaitingCheckout } from './finalize-sheet-types';
import {
  lineWithoutCost,
  sampleCheckoutDraft,
  sampleCorrection,
  sampleCustomer,
  sampleViewLine,
} from './sample-checkout';
import type { Finalize } from './use-finalize';

const submitFinalize = vi.fn();
const openCostFix = vi.fn();
const printDraftReceipt = vi.fn();
let view: RenderedView | undefined;

/** Like the page: it keeps whether the last try failed. */
function Checkout({ draft, checkout }: { draft: SaleDraft; checkout: Partial<CheckoutDraft> }) {
  const [hasFailed, setFailed] = useState(false);
  const { moneyConfig, canFixCost, lines, ...sale } = sampleCheckoutDraft(checkout);
  const finalize: Partial<Finalize> = {
    canFixCost,
    isSubmitting: false,
    errorMessage: null,
    hasSubmissionError: hasFailed,
    clearSubmissionError: () => setFailed(false),
    openCostFix,
    submitFinalize: async ({ request }) => {
      submitFinalize(request);
      setFailed(true);
    },
    printDraftReceipt,
  };
  return (
    <FinalizeSheet
      finalize={finalize as Finalize}
      draft={draft}
      viewModel={{ ...emptySaleViewModel('ru', moneyConfig), ...sale, lines: [...lines] }}
      moneyConfig={moneyConfig}
    />
  );
}

const openSheet = (checkout: Partial<CheckoutDraft> = {}) => {
  // Each draft remembers what was entered at its checkout.
  const draft = newSaleDraft('wholesale', null, 1);
  view = renderInTest(<Checkout draft={draft} checkout={checkout} />);
};
const button = (name: string) => page.getByRole('button', { name, exact: true });
const payPart = async (amount: string) => {
  await page.getByText('Часть', { exact: true }).click();
  await page.getByRole('textbox', { name: 'Получено сейчас' }).fill(amount);
};

/** Nobody books what he has not had the time to read. */
async function readMessage() {
  await expect.element(page.getByRole('alert')).toHaveTextContent('сумма или клиент изменились');
  const soon = performance.now() + 2_000;
  vi.spyOn(performance, 'now').mockReturnValue(soon);
  onTestFinished(() => void vi.restoreAllMocks());
}

beforeEach(() => {
  setPhoneDemoEnabled(true);
  vi.clearAllMocks();
});
afterEach(() => {
  view?.unmount();
  setPhoneDemoEnabled(false);
});

test('a part is paid: the rest shows as debt, and a failed try keeps what was typed', async () => {
  openSheet();
  await page.getByText('Часть', { exact: true }).click();
  const amount = page.getByRole('textbox', { name: 'Получено сейчас' });
  await expect.element(amount).toHaveFocus();
  await amount.fill('400');
  await expect
    .element(page.getByRole('status').filter({ hasText: 'Останется в долг' }))
    .toHaveTextContent('600');

  await button('Провести').click();
  await expect.element(page.getByRole('alert')).toHaveTextContent('Продажу не удалось оформить.');
  await expect.element(amount).toHaveValue('400');
  await button('Попробовать снова').click();
  expect(submitFinalize.mock.calls).toHaveLength(2);
  expect(submitFinalize).toHaveBeenLastCalledWith(expect.objectContaining({ paymentAmountNow: 400 }));
});

test('what was chosen for one customer does not count for the next, who shows only a moment later', async () => {
  const draft = { ...newSaleDraft('wholesale', null, 1), customerId: 'first' };
  keepCheckoutEntries(draft, { ...startingEntries(null), paymentMode: 'debt' });
  view = renderInTest(<Checkout draft={draft} checkout={{ selectedCustomer: sampleCustomer() }} />);
  await expect.element(button('В долг')).toBeVisible();
  view.rerender(
    <Checkout
      draft={{ ...draft, customerId: 'next' }}
      checkout={{ selectedCustomer: { ...sampleCustomer(), id: 'next' } }}
    />,
  );
  await button('Оплатить').click();
  await readMessage();
  await button('Попробовать снова').click();
  expect(submitFinalize).toHaveBeenLastCalledWith(expect.objectContaining({ paymentAmountNow: 1_000 }));
});

test('a sum that changes while the money is counted is told before it is booked', async () => {
  const draft = newSaleDraft('wholesale', null, 1);
  const checkoutOf = (balance: number) => (
    <Checkout draft={draft} checkout={{ selectedCustomer: sampleCustomer(balance) }} />
  );
  view = renderInTest(checkoutOf(-400));
  await expect.element(page.getByText('К оплате').last()).toBeVisible();
  view.rerender(checkoutOf(0));
  await button('Оплатить').click();
  // The other half of a double tap.
  await button('Попробовать снова').click();
  expect(submitFinalize).not.toHaveBeenCalled();
  await readMessage();
  await button('Попробовать снова').click();
  expect(submitFinalize).toHaveBeenLastCalledWith(expect.objectContaining({ paymentAmountNow: 1_000 }));
});

test('what changes of a customer without changing the sum costs nobody a second tap', async () => {
  const draft = newSaleDraft('wholesale', null, 1);
  view = renderInTest(<Checkout draft={draft} checkout={{ selectedCustomer: sampleCustomer() }} />);
  await expect.element(button('Оплатить')).toBeVisible();
  view.rerender(<Checkout draft={draft} checkout={{ selectedCustomer: sampleCustomer(700) }} />);
  await button('Оплатить').click();
  expect(submitFinalize).toHaveBeenLastCalledWith(expect.objectContaining({ paymentAmountNow: 1_000 }));
});

test('what was entered before a customer was chosen stays when he is', async () => {
  const draft = newSaleDraft('wholesale', null, 1);
  keepCheckoutEntries(draft, { ...startingEntries(null), paymentMode: 'debt', discountText: '100' });
  const selectedCustomer = sampleCustomer();
  view = renderInTest(
    <Checkout draft={{ ...draft, customerId: selectedCustomer.id }} checkout={{ selectedCustomer }} />,
  );
  await button('В долг').click();
  const entered = { paymentAmountNow: 0, purchaseDiscountAmount: 100 };
  expect(submitFinalize).toHaveBeenLastCalledWith(expect.objectContaining(entered));
});

test('however much is sold, a small phone shows at once how it is paid', async () => {
  onTestFinished(() => page.viewport(390, 844));
  await page.viewport(360, 640);
  const ids = Array.from({ length: 12 }, (_, index) => String(index));
  const lines = ids.map((id) => sampleViewLine({ id, variantId: id }));
  openSheet({ lines });
  await expect.element(page.getByText('Долг', { exact: true })).toBeInViewport({ ratio: 1 });
});

test('an amount written with spaces between its digits is taken, and not marked as a mistake', async () => {
  openSheet();
  await payPart('1 000');
  await button('Оплатить').click();
  expect(submitFinalize).toHaveBeenLastCalledWith(expect.objectContaining({ paymentAmountNow: 1_000 }));
  const amount = page.getByRole('textbox', { name: 'Получено сейчас' });
  await expect.element(amount).not.toHaveFocus();
  await expect.element(amount).not.toHaveAttribute('aria-invalid');
});

test('an amount that needs a customer is explained once, at its field', async () => {
  openSheet({ selectedCustomer: null });
  await payPart('1001');
  const explanation = page.getByText('Чтобы сохранить переплату как кредит клиента');
  await expect.element(explanation).toBeVisible();
  expect(explanation.elements()).toHaveLength(1);
  await expect.element(button('Провести')).toBeDisabled();
});

test('a missing cost leads from the button to the first line that needs it, and a sum that changes there is told', async () => {
  const lines = [sampleViewLine({ id: 'a' }), { ...lineWithoutCost, id: 'b' }];
  const draft = newSaleDraft('wholesale', null, 1);
  const checkoutOf = (balance: number) => (
    <Checkout
      draft={draft}
      checkout={{ lines, canFixCost: true, selectedCustomer: sampleCustomer(balance) }}
    />
  );
  view = renderInTest(checkoutOf(0));
  await button('Исправить и продолжить').click();
  const request = expect.objectContaining({ paymentAmountNow: 2000 });
  expect(openCostFix).toHaveBeenCalledWith(lines[1], expect.objectContaining({ request }));
  expect(submitFinalize).not.toHaveBeenCalled();
  const waiting: WaitingCheckout | undefined = openCostFix.mock.lastCall?.[1];
  expect(waiting?.asksToLookAgain()).toBe(false);
  view.rerender(checkoutOf(-500));
  await expect.element(page.getByText('Доступный кредит 500')).toBeVisible();
  expect(waiting?.asksToLookAgain()).toBe(true);
  await expect.element(page.getByRole('alert')).toBeVisible();
});

test('a cost can not be entered while another field is unreadable', async () => {
  openSheet({ lines: [lineWithoutCost], canFixCost: true });
  await page.getByRole('textbox', { name: 'Сумма скидки' }).fill('5o');
  await button('Указать себестоимость').click();
  await expect.element(page.getByText('Не удалось подготовить оформление.')).toBeVisible();
  expect(openCostFix).not.toHaveBeenCalled();
});

test('every blocked print window is announced until one opens', async () => {
  openSheet();
  printDraftReceipt
    .mockReturnValueOnce(false)
    .mockImplementationOnce(() => {
      throw new Error();
    })
    .mockReturnValueOnce(true);
  const alert = page.getByRole('alert');
  await button('Печать / PDF').click();
  await expect.element(alert).toBeInTheDocument();
  const first = alert.element();
  await button('Печать / PDF').click();
  await expect.poll(() => first.isConnected).toBe(false);
  await expect.element(alert).toHaveTextContent('Не удалось открыть окно печати.');
  await button('Печать / PDF').click();
  await expect.element(alert).not.toBeInTheDocument();
  expect(printDraftReceipt).toHaveBeenLastCalledWith({
    subtotalLabel: '1 000 сум',
    discountLabel: null,
    totalLabel: '1 000 сум',
  });
});

test('whoever gives a sale to another customer reads that its delivery stays with the first', async () => {
  await openShop('demo');
  const sold = { draftId: await fillDraft({ quantity: 1 }), paymentAmountNow: 0, paymentMethod: null };
  const { saleId } = await finalizeSale({ ...sold, additionalDebtAmount: 15_000 });
  const draft = { ...newSaleDraft('wholesale', null, 1), correctionSourceSaleId: saleId };
  const checkoutFor = (sourceCustomerId: string) => (
    <Checkout draft={draft} checkout={{ correction: sampleCorrection({ sourceCustomerId }) }} />
  );
  view = renderInTest(checkoutFor('another'));
  const notice = page.getByText(/^Doziv на 15.000 сум останется за прежним клиентом/);
  await expect.element(notice).toBeVisible();
  view.rerender(checkoutFor('customer'));
  await expect.element(notice).not.toBeInTheDocument();
  closeShop();
});

test('whoever takes off a sale what came back as a return reads that it is back already', async () => {
  await openShop('demo');
  const money = { paymentAmountNow: 0, paymentMethod: null };
  const { saleId } = await finalizeSale({ draftId: await fillDraft({ quantity: 10 }), ...money });
  vi.setSystemTime(Date.now() + 1);
  const returnId = await fillDraft({ saleType: 'return', quantity: 4 });
  await finalizeSale({ draftId: returnId, ...money, refundMethod: 'cash' });
  const draft = { ...newSaleDraft('wholesale', null, 1), correctionSourceSaleId: saleId };
  const correctedTo = (quantity: number) => {
    const lines = [sampleViewLine({ variantId: shopVariant.id, quantity })];
    return <Checkout draft={draft} checkout={{ lines, correction: sampleCorrection() }} />;
  };
  view = renderInTest(correctedTo(6));
  const notice = page.getByText(/уже вернули 4 шт\. такого товара/);
  await expect.element(notice).toBeInViewport();
  view.rerender(correctedTo(10));
  await expect.element(notice).not.toBeInTheDocument();
  closeShop();
});
