import { afterEach, expect, test } from 'vitest';
import { page } from 'vitest/browser';
import { testNow } from '../../store/test-device';
import { type RenderedView, renderInTest } from '../../ui/render-in-test';
import { testPurchaseLine, testReceipt } from '../procurement-fixtures';
import { ProcurementReceiptSheet } from './ProcurementReceiptSheet';

let view: RenderedView;
afterEach(() => view.unmount());

test('a voided receipt says so, and leaves what can be done to its caller', async () => {
  view = renderInTest(
    <ProcurementReceiptSheet
      receipt={testReceipt({ voidedAt: testNow, note: 'Одна пачка вскрыта', finalUnitCostUzs: 25_000 })}
      line={testPurchaseLine()}
      supplierName="Ли Вэй"
      supplierCurrency="CNY"
      sourceLabel="Мешок 7"
      locationLabel="C1"
      action={<button type="button">К закупу</button>}
      onClose={() => undefined}
    />,
  );
  const sheet = page.getByRole('dialog', { name: 'Приём: 2512 Классик' });
  await expect.element(sheet.getByText('Ли Вэй · 22.12.2026')).toBeVisible();
  await expect.element(sheet.getByText('Аннулировано')).toBeVisible();
  await expect.element(sheet.getByText('Мешок 7')).toBeVisible();
  await expect.element(sheet.getByRole('button', { name: 'К закупу' })).toBeVisible();
});
