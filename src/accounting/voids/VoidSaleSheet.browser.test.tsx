import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { samplePayment, samplePaymentAllocation, sampleSale } from '../../domain/commands/sample-records';
import type { UiLocale } from '../../domain/text/translate';
import { setPhoneDemoEnabled } from '../../platform/run-mode';
import { posDatabase } from '../../store/database';
import { clearDevice } from '../../store/test-device';
import { storeUiLocale } from '../../ui/locale-choice';
import { type RenderedView, renderInTest } from '../../ui/render-in-test';
import { VoidSaleSheet } from './VoidSaleSheet';

const debtEntry = sampleSale({
  originType: 'opening-balance',
  subtotal: 500,
  total: 500,
  debtRemaining: 500,
});
const onConfirm = vi.fn(async () => undefined);
let view: RenderedView | undefined;

function openSheet({
  locale = 'ru',
  errorMessage = null,
}: {
  locale?: UiLocale;
  errorMessage?: string | null;
} = {}) {
  storeUiLocale(locale);
  const sheet = (message: string | null) => (
    <VoidSaleSheet
      saleId={debtEntry.id}
      customerLabel="Азиз ака"
      saleDateLabel="22 декабря"
      isSubmitting={false}
      errorMessage={message}
      onClose={() => undefined}
      onConfirm={onConfirm}
    />
  );
  view = renderInTest(sheet(errorMessage));
}

beforeEach(async () => {
  setPhoneDemoEnabled(true);
  await clearDevice();
  await posDatabase.sales.add(debtEntry);
  onConfirm.mockReset();
});
afterEach(() => {
  view?.unmount();
  storeUiLocale('ru');
  setPhoneDemoEnabled(false);
});

test('a debt entry is taken back with a reason and a note', async () => {
  openSheet();
  const confirm = page.getByRole('button', { name: 'Отменить долг' });
  await expect.element(page.getByText('Дубль записи')).toBeVisible();
  expect(page.getByRole('radio').elements()).toHaveLength(3);
  await expect.element(confirm).toBeDisabled();

  await page.getByText('Дубль записи').click();
  await page.getByRole('textbox', { name: 'Заметка' }).fill(`  ${'а'.repeat(300)}`);
  await confirm.click();
  expect(onConfirm).toHaveBeenCalledWith({
    saleId: debtEntry.id,
    reason: 'duplicate-sale',
    note: 'а'.repeat(238),
  });
});

test('a payment that comes in while the sheet is open shows in it', async () => {
  openSheet();
  await expect.element(page.getByText('Уже оплачено')).toBeVisible();
  await posDatabase.payments.add(samplePayment({ amount: 300 }));
  await posDatabase.paymentAllocations.add(samplePaymentAllocation({ amount: 300 }));
  await expect.element(page.getByText('Уже оплаченные 300 сум останутся у клиента авансом.')).toBeVisible();
});

test('what is voided already stays so, whatever is chosen', async () => {
  await posDatabase.sales.update(debtEntry.id, { status: 'voided' });
  openSheet();
  await page.getByText('Дубль записи').click();
  await expect.element(page.getByText('Эта продажа уже аннулирована.')).toBeVisible();
  await expect.element(page.getByRole('button', { name: 'Отменить долг' })).toBeDisabled();
});

test('a failed void keeps the choice; in Uzbek the Russian reason is folded away', async () => {
  onConfirm.mockRejectedValue(new Error('Нет связи.'));
  openSheet({ locale: 'uz-Latn' });
  await page.getByText('Boshqa').click();
  await page.getByRole('button', { name: 'Qarzni bekor qilish' }).click();
  await expect.element(page.getByRole('alert')).toHaveTextContent('Yozuvni bekor qilib boʻlmadi.');
  await expect.element(page.getByText('Нет связи.')).not.toBeVisible();
  await page.getByText('Texnik maʻlumot').click();
  await expect.element(page.getByText('Нет связи.')).toBeVisible();
  await expect.element(page.getByRole('radio', { name: 'Boshqa' })).toBeChecked();
});
