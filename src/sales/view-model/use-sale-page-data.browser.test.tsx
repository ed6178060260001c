import { afterEach, beforeEach, expect, test } from 'vitest';
import {
  addVariantToSaleDraft,
  createSaleDraft,
  removeSaleDraft,
  updateSaleDraftDetails,
} from '../../accounting/drafts/draft-store';
import { createCustomer } from '../../customers/editing/create-customer';
import { sampleMovement, sampleProduct, sampleVariant } from '../../domain/commands/sample-records';
import { toDayKey } from '../../domain/format/days';
import { defaultMoneyConfig } from '../../domain/format/money';
import { buildStoreLocation, defaultStoreLocationId } from '../../domain/records/locations';
import { setPhoneDemoEnabled } from '../../platform/run-mode';
import { posDatabase } from '../../store/database';
import { clearDevice } from '../../store/test-device';
import { type RenderedView, renderInTest } from '../../ui/render-in-test';
import { type SalePageData, type SalePageDataRequest, useSalePageData } from './use-sale-page-data';

const variant = sampleVariant();
let view: RenderedView;
let results: SalePageData[];
const latest = () => results.at(-1);

function Probe(request: Partial<SalePageDataRequest>) {
  results.push(
    useSalePageData({
      draftId: null,
      customerQuery: '',
      variantQuery: '',
      includeCustomerPickerRows: false,
      includeVariantPickerRows: false,
      deferCostResolutionToServer: false,
      locale: 'ru',
      moneyConfig: defaultMoneyConfig,
      today: toDayKey(Date.now()),
      ...request,
    }),
  );
  return null;
}

beforeEach(async () => {
  setPhoneDemoEnabled(true);
  await clearDevice();
  await posDatabase.stockLocations.add(buildStoreLocation());
  await posDatabase.products.add(sampleProduct());
  await posDatabase.productVariants.add(variant);
  await posDatabase.stockMovements.add(
    sampleMovement({ storeId: null, locationId: defaultStoreLocationId, quantityDelta: 7 }),
  );
  results = [];
});
afterEach(() => {
  view.unmount();
  setPhoneDemoEnabled(false);
});

test('the draft on screen follows every edit, and gives way to the latest one when it is gone', async () => {
  const [first, second] = [await createSaleDraft(), await createSaleDraft('retail')];
  view = renderInTest(<Probe draftId={first} />);
  expect(latest()).toMatchObject({ isReady: false, isDraftSelectionReady: false, latestDraftId: null });
  await expect.poll(() => latest()?.isDraftSelectionReady).toBe(true);
  expect(latest()?.viewModel).toMatchObject({ draft: { id: first }, lines: [], variantPickerRows: [] });

  await addVariantToSaleDraft({ draftId: first, variantId: variant.id, quantity: 8 });
  await expect.poll(() => latest()?.viewModel.lines).toHaveLength(1);
  expect(latest()?.viewModel.lines[0]).toMatchObject({
    storeOnHand: 7,
    stockWarningLabel: 'Количество больше остатка в магазине.',
  });

  await removeSaleDraft(first);
  await expect.poll(() => latest()?.viewModel.draft?.id).toBe(second);
  expect(latest()).toMatchObject({ isDraftSelectionReady: true, latestDraftId: second });
});

test('a result for another draft never passes for the one that is asked for', async () => {
  const [first, second] = [await createSaleDraft(), await createSaleDraft('retail')];
  view = renderInTest(<Probe draftId={first} />);
  await expect.poll(() => latest()?.isDraftSelectionReady).toBe(true);
  view.rerender(<Probe draftId={second} />);
  expect(latest()).toMatchObject({ isReady: true, isDraftSelectionReady: false });
  await expect.poll(() => latest()?.isDraftSelectionReady).toBe(true);
  expect(latest()?.viewModel).toMatchObject({ draft: { id: second }, saleType: 'retail' });
});

test('the pickers are read when they open and searched without losing the chosen customer', async () => {
  const draftId = await createSaleDraft();
  const customerId = await createCustomer({ name: 'Азиз' });
  await createCustomer({ name: 'Дилноза' });
  await updateSaleDraftDetails({ draftId, customerId });
  view = renderInTest(<Probe draftId={draftId} />);
  await expect.poll(() => latest()?.viewModel.selectedCustomer?.name).toBe('Азиз');
  expect(latest()).toMatchObject({ isCustomerPickerReady: false, isVariantPickerReady: false });

  const open = { draftId, includeCustomerPickerRows: true, includeVariantPickerRows: true };
  view.rerender(<Probe {...open} />);
  expect(latest()).toMatchObject({ isCustomerPickerReady: false });
  await expect.poll(latest).toMatchObject({ isCustomerPickerReady: true, isVariantPickerReady: true });
  expect(latest()?.viewModel.customerPickerRows).toHaveLength(2);
  expect(latest()?.viewModel.variantPickerRows).toMatchObject([{ variantId: variant.id, storeOnHand: 7 }]);

  view.rerender(<Probe {...open} customerQuery="дил" variantQuery="пальто" />);
  expect(latest()?.viewModel).toMatchObject({
    customerPickerRows: [{ name: 'Дилноза' }],
    variantPickerRows: [],
    selectedCustomer: { id: customerId },
  });
});
