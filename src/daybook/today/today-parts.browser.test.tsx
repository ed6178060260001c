import { afterEach, expect, test } from 'vitest';
import { page } from 'vitest/browser';
import { type RenderedView, renderInTest } from '../../ui/render-in-test';
import { CorrectionAuditPanel } from './CorrectionAuditPanel';
import type { CorrectionAudit, CorrectionEdit } from './correction-audit';
import { SaleReceiptLines } from './SaleReceiptLines';
import { TodayLoadingState } from './TodayLoadingState';

let view: RenderedView;
afterEach(() => view.unmount());

const edit = (fields: Partial<CorrectionEdit>): CorrectionEdit => ({
  id: 'scarf',
  kind: 'item-removed',
  label: 'Шарф',
  beforeLabel: null,
  afterLabel: null,
  beforeTotalLabel: null,
  afterTotalLabel: null,
  ...fields,
});

const audit: CorrectionAudit = {
  editCountLabel: '2 правки',
  correctedByLabel: 'Камола',
  correctedAtLabel: '14:32',
  sourceTimeLabel: '13:10',
  sourceFinalizerLabel: null,
  edits: [
    edit({ beforeLabel: '1 шт.' }),
    edit({ id: 'note', kind: 'field', label: 'Комментарий', beforeLabel: 'до вечера', afterLabel: 'завтра' }),
  ],
  totalChanges: [],
};

test('a screen reader hears what was removed, and which value came after which', async () => {
  view = renderInTest(<CorrectionAuditPanel audit={audit} />);
  const panel = page.getByRole('region', { name: 'Что изменилось в продаже' });
  await expect.element(panel).toHaveTextContent('Убран: Шарф');
  await expect.element(panel).toHaveTextContent('Было: до вечера');
  await expect.element(panel).toHaveTextContent('Стало: завтра');
  await expect.element(panel).toHaveTextContent('Исходная продажа от 13:10 сохранена в истории');
});

test('a receipt shows a discount only together with what it was taken from', async () => {
  const receipt = { lines: [], totalLabel: '90 000 сум', discountLabel: '10 000 сум' };
  view = renderInTest(<SaleReceiptLines {...receipt} subtotalLabel={null} />);
  await expect.element(page.getByText('Итого')).toBeVisible();
  await expect.element(page.getByText('Скидка')).not.toBeInTheDocument();
  view.rerender(<SaleReceiptLines {...receipt} subtotalLabel="100 000 сум" />);
  await expect.element(page.getByText('Подытог')).toBeVisible();
  await expect.element(page.getByText(/^−10\s000/)).toBeVisible();
});

test('the loading day announces itself once', () => {
  view = renderInTest(<TodayLoadingState />);
  expect(page.getByRole('status').filter({ hasText: /./ }).elements()).toHaveLength(1);
});
