import { afterEach, expect, test, vi } from 'vitest';
import { userEvent } from 'vitest/browser';
import type { VariantPickerRow } from '../../catalog/variant-picker-rows';
import type { CustomerPickerRow } from '../../customers/balances/customer-picker-rows';
import { capabilitiesForRole } from '../../session/roles';
import { type RenderedView, renderInTest } from '../../ui/render-in-test';
import type { LineAdding } from '../lines/use-line-adding';
import type { SalePageSheetState } from '../screen/use-sale-page-sheet-state';
import { emptySaleViewModel } from '../view-model/sale-view-model';
import type { SalePageData } from '../view-model/use-sale-page-data';
import type { SaleViewModel } from '../view-model/view-model-types';
import { CustomerPickerSheet } from './CustomerPickerSheet';
import { PackEntrySheet } from './PackEntrySheet';
import { type DraftCustomer, emptyCustomerCreateForm } from './use-draft-customer';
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

/** The sheets take whole hooks; each test gives what it is about. */
const partOf = <Hook,>(fields: Partial<Hook>) => fields as Hook;
const capabilities = capabilitiesForRole('seller');
const dataOf = (rows: Partial<SaleViewModel>) =>
  partOf<SalePageData>({
    isCustomerPickerReady: true,
    isVariantPickerReady: true,
    viewModel: { ...emptySaleViewModel(), ...rows },
  });

const customerRow = (name: string): CustomerPickerRow => ({
  id: name,
  name,
  subtitle: null,
  photoId: null,
  outstandingBalance: 0,
  outstandingLabel: 'Без долга',
  availableCredit: 0,
});

const customerSheet = (
  customer: Partial<DraftCustomer>,
  names = ['Азиз', 'Дилноза'],
  customerQuery = '',
  customerSheetMode: SalePageSheetState['customerSheetMode'] = 'search',
) => (
  <CustomerPickerSheet
    customer={partOf<DraftCustomer>({ failure: null, createForm: emptyCustomerCreateForm, ...customer })}
    sheets={partOf<SalePageSheetState>({ customerSheetMode, customerQuery })}
    data={dataOf({ customerPickerRows: names.map(customerRow) })}
    capabilities={capabilities}
  />
);

test('a second tap does not choose another customer, and after a failure he can be tapped again', async () => {
  let reportFailure = () => {};
  const setDraftCustomer = vi.fn(
    () =>
      new Promise<void>((resolve) => {
        reportFailure = resolve;
      }),
  );
  view = renderInTest(customerSheet({ setDraftCustomer }));
  await vi.waitFor(() => button('Азиз, Без долга').click(), 10_000);
  await expect.poll(() => button('Азиз').ariaPressed).toBe('true');
  button('Дилноза').click();
  expect(setDraftCustomer.mock.calls).toEqual([['Азиз']]);

  reportFailure();
  await expect.poll(() => button('Азиз').ariaPressed).toBe('false');
  button('Дилноза').click();
  expect(setDraftCustomer).toHaveBeenLastCalledWith('Дилноза');
});

test('whoever is not found can be created under the name that was typed', async () => {
  const startCreate = vi.fn();
  view = renderInTest(customerSheet({ startCreate }, [], 'Шахло '));
  expect(document.body.textContent).toContain('По запросу «Шахло» клиент не найден.');
  button('Создать нового клиента').click();
  expect(startCreate).toHaveBeenCalledWith('Шахло ');
});

test('“back” leads from a new customer to the list, as his form’s own button does', async () => {
  const [cancelCreate, closeCustomerPicker] = [vi.fn(), vi.fn()];
  view = renderInTest(customerSheet({ cancelCreate, closeCustomerPicker }, [], '', 'create'));
  await userEvent.keyboard('{Escape}');
  expect(cancelCreate).toHaveBeenCalledOnce();
  expect(closeCustomerPicker).not.toHaveBeenCalled();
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

const variantSheet = (
  variantPickerRows: VariantPickerRow[],
  adding: Partial<LineAdding> = {},
  variantQuery = '',
) => (
  <VariantPickerSheet
    adding={partOf<LineAdding>({ isAddingVariant: false, variantFailure: null, ...adding })}
    sheets={partOf<SalePageSheetState>({ variantQuery })}
    data={dataOf({ variantPickerRows })}
    capabilities={capabilities}
  />
);

test('of a whole catalogue only what can be seen is drawn, and the end can be reached', async () => {
  const rows = Array.from({ length: 3_000 }, (_, index) => variantRow(index));
  const addVariantSelection = vi.fn();
  view = renderInTest(variantSheet(rows, { addVariantSelection }));
  await vi.waitFor(() => button('«Модель 0»').click(), 10_000);
  expect(addVariantSelection).toHaveBeenCalledWith({ variantId: 'v0', colorNote: null });
  expect(buttons().length).toBeLessThan(40);

  const scroller = document.querySelector('[data-mobile-sheet-scroll]');
  await vi.waitFor(() => {
    scroller?.scrollTo({ top: scroller.scrollHeight });
    button('«Модель 2999»');
  }, 10_000);
  // Another search begins at its best match.
  view.rerender(variantSheet(rows.slice(0, 2_000), {}, 'мод'));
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
  view = renderInTest(variantSheet(rows));
  await expect.poll(() => button('«Синий» недоступен: остаток закончился').disabled).toBe(true);
  expect(button('«Белый». Пачка не указана, добавится 1 штука').disabled).toBe(false);

  view.rerender(variantSheet(rows, { isAddingVariant: true }));
  await expect.poll(() => button('«Белый»').closest('[inert]')).not.toBeNull();
  view.rerender(variantSheet(rows, { variantFailure: 'add-failed' }));
  await expect.poll(() => document.activeElement?.getAttribute('type')).toBe('search');
  expect(document.querySelector('[role=alert]')?.textContent).toContain('Товар не добавлен');
});

test('once the pack is stored only adding is left, and the focus stands on it', async () => {
  const submitPackEntry = vi.fn();
  const selection = { variantId: 'v1', colorNote: null };
  view = renderInTest(
    <PackEntrySheet
      adding={partOf<LineAdding>({ isAddingVariant: false, submitPackEntry })}
      entry={{ selection, text: '12', errorKind: 'draft-add-failed', isPackPersisted: true }}
      isReturn={false}
    />,
  );
  await expect.poll(() => document.activeElement).toBe(button('Добавить товар'));
  expect(document.querySelector<HTMLInputElement>('[role=dialog] input')?.disabled).toBe(true);
  button('Добавить товар').click();
  expect(submitPackEntry).toHaveBeenCalledOnce();
});
