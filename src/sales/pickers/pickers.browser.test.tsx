import { afterEach, expect, test, vi } from 'vitest';
import type { VariantPickerRow } from '../../catalog/variant-picker-rows';
import type { CustomerPickerRow } from '../../customers/balances/customer-picker-rows';
import { type RenderedView, renderInTest } from '../../ui/render-in-test';
import { CustomerPickerSheet } from './CustomerPickerSheet';
import { PackEntrySheet } from './PackEntrySheet';
import {
  type CustomerPickerSheetProps,
  emptyCustomerCreateForm,
  type VariantPickerSheetProps,
} from './picker-types';
import { VariantPickerSheet } from './VariantPickerSheet';

let view: RenderedView;
afterEach(() => view.unmount());

const buttons = () => [...document.querySelectorAll<HTMLButtonElement>('[role=dialog] button')];
const button = (name: string) => {
  const found = buttons().find((each) => (each.ariaLabel ?? each.textContent ?? '').includes(name));
  if (!found)
    throw new Error(
      `no button "${name}" among ${buttons().map((each) => each.ariaLabel ?? each.textContent)}`,
    );
  return found;
};

const customerRow = (name: string): CustomerPickerRow => ({
  id: name,
  name,
  subtitle: null,
  photoId: null,
  outstandingBalance: 0,
  outstandingLabel: 'Без долга',
  availableCredit: 0,
});

const customerSheet = (props: Partial<CustomerPickerSheetProps>) => (
  <CustomerPickerSheet
    mode="search"
    query=""
    rows={['Азиз', 'Дилноза'].map(customerRow)}
    isReady
    selectedCustomerId={null}
    canViewCustomerBalances
    createForm={emptyCustomerCreateForm}
    isSaving={false}
    errorMessage={null}
    onClose={vi.fn()}
    onQueryChange={vi.fn()}
    onSelect={vi.fn()}
    onStartCreate={vi.fn()}
    onCancelCreate={vi.fn()}
    onCreateFormChange={vi.fn()}
    onCreateSubmit={vi.fn()}
    {...props}
  />
);

test('a second tap does not choose another customer, and after a failure he can be tapped again', async () => {
  let reportFailure = () => {};
  const onSelect = vi.fn(
    () =>
      new Promise<void>((resolve) => {
        reportFailure = resolve;
      }),
  );
  view = renderInTest(customerSheet({ onSelect }));
  await vi.waitFor(() => button('Азиз, Без долга').click(), 10_000);
  await expect.poll(() => button('Азиз').ariaPressed).toBe('true');
  button('Дилноза').click();
  expect(onSelect.mock.calls).toEqual([['Азиз']]);

  reportFailure();
  await expect.poll(() => button('Азиз').ariaPressed).toBe('false');
  button('Дилноза').click();
  expect(onSelect).toHaveBeenLastCalledWith('Дилноза');
});

test('whoever is not found can be created under the name that was typed', async () => {
  const onStartCreate = vi.fn();
  view = renderInTest(customerSheet({ rows: [], query: 'Шахло ', onStartCreate }));
  expect(document.body.textContent).toContain('По запросу «Шахло» клиент не найден.');
  button('Создать нового клиента').click();
  expect(onStartCreate).toHaveBeenCalledWith('Шахло ');
});

const variantRow = (
  index: number,
  colorOptions: VariantPickerRow['colorOptions'] = [],
): VariantPickerRow => ({
  variantId: `v${index}`,
  productLabel: `Модель ${index}`,
  categoryLabel: null,
  colorsLabel: null,
  sizeRangeText: null,
  wholesalePriceLabel: '100 сум',
  retailPriceLabel: '120 сум',
  piecesPerPack: 12,
  defaultUnitCostLabel: '60 сум',
  storeOnHand: 5,
  warehouseOnHand: 0,
  stockSyncTrust: null,
  colorOptions,
});

const variantSheet = (props: Partial<VariantPickerSheetProps>) => (
  <VariantPickerSheet
    saleType="wholesale"
    variantQuery=""
    rows={[]}
    isReady
    isAddingVariant={false}
    canViewCosts={false}
    canManageProducts={false}
    errorKind={null}
    onVariantQueryChange={vi.fn()}
    onAddVariant={vi.fn()}
    onClose={vi.fn()}
    {...props}
  />
);

test('of a whole catalogue only what can be seen is drawn, and the end can be reached', async () => {
  const rows = Array.from({ length: 3_000 }, (_, index) => variantRow(index));
  const onAddVariant = vi.fn();
  view = renderInTest(variantSheet({ rows, onAddVariant }));
  await vi.waitFor(() => button('«Модель 0»').click(), 10_000);
  expect(onAddVariant).toHaveBeenCalledWith({ variantId: 'v0', colorNote: null });
  expect(buttons().length).toBeLessThan(40);

  const scroller = document.querySelector('[data-mobile-sheet-scroll]');
  await vi.waitFor(() => {
    scroller?.scrollTo({ top: scroller.scrollHeight });
    button('«Модель 2999»');
  }, 10_000);
  // Another search begins at its best match.
  view.rerender(variantSheet({ rows: rows.slice(0, 2_000), variantQuery: 'мод' }));
  await vi.waitFor(() => button('«Модель 0»'), 10_000);
});

test('a colour that is sold out can be read but not tapped, and nothing can be while one is added', async () => {
  const option = (label: string, isAvailable: boolean) => ({
    id: label,
    label,
    usesNoColorFallback: false,
    variantId: label,
    colorNote: label,
    storeOnHand: isAvailable ? 5 : 0,
    warehouseOnHand: 0,
    piecesPerPack: null,
    isTrackedStock: true,
    isAvailable,
  });
  const rows = [variantRow(1, [option('Синий', false), option('Белый', true)])];
  view = renderInTest(variantSheet({ rows }));
  await expect.poll(() => button('«Синий» недоступен: остаток закончился').disabled).toBe(true);
  expect(button('«Белый». Пачка не указана, добавится 1 штука').disabled).toBe(false);

  view.rerender(variantSheet({ rows, isAddingVariant: true }));
  await expect.poll(() => button('«Белый»').closest('[inert]')).not.toBeNull();
  view.rerender(variantSheet({ rows, errorKind: 'add-failed' }));
  await expect.poll(() => document.activeElement?.getAttribute('type')).toBe('search');
  expect(document.querySelector('[role=alert]')?.textContent).toContain('Товар не добавлен');
});

test('once the pack is stored only adding is left, and the focus stands on it', async () => {
  const onSubmit = vi.fn();
  view = renderInTest(
    <PackEntrySheet
      operationKind="sale"
      value="12"
      errorKind="draft-add-failed"
      isPackPersisted
      isSaving={false}
      onValueChange={vi.fn()}
      onSubmit={onSubmit}
      onClose={vi.fn()}
    />,
  );
  await expect.poll(() => document.activeElement).toBe(button('Добавить товар'));
  expect(document.querySelector<HTMLInputElement>('[role=dialog] input')?.disabled).toBe(true);
  button('Добавить товар').click();
  expect(onSubmit).toHaveBeenCalledOnce();
});
