import { createMemoryRouter, RouterProvider } from 'react-router';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { addVariantToSaleDraft, createSaleDraft } from '../accounting/drafts/draft-store';
import { sampleMovement, sampleProduct, sampleVariant } from '../domain/commands/sample-records';
import { buildStoreLocation, defaultStoreLocationId } from '../domain/records/locations';
import { startFakeNativeShell } from '../platform/fake-native-shell';
import { setPhoneDemoEnabled } from '../platform/run-mode';
import { posDatabase } from '../store/database';
import { clearDevice } from '../store/test-device';
import { type RenderedView, renderInTest } from '../ui/render-in-test';

const recogniser = {
  getAvailability: () => ({ available: true, supportStatus: 'supported' }),
  downloadLanguageModel: () => undefined,
  startListening: vi.fn(),
  stopListening: vi.fn(),
};
const shell = startFakeNativeShell({ NativeSpeech: recogniser });
const { SalesNewPage } = await import('./SalesNewPage');

const variant = sampleVariant({ color: 'Чёрный', piecesPerPack: 6 });
const button = (name: string | RegExp) => page.getByRole('button', { name });
const lineQuantities = async () =>
  (await posDatabase.saleDrafts.toArray()).flatMap(({ lines }) => lines.map(({ quantity }) => quantity));

let view: RenderedView | undefined;

beforeEach(async () => {
  recogniser.stopListening.mockReset();
  recogniser.startListening.mockReset().mockImplementation(() => {
    shell.emit('NativeSpeech', 'statusChange', { state: 'listening' });
    return {};
  });
  setPhoneDemoEnabled(true);
  await clearDevice();
  await posDatabase.stockLocations.add(buildStoreLocation());
  await posDatabase.products.add(sampleProduct({ modelName: '2085 Вельвет' }));
  await posDatabase.productVariants.add(variant);
  await posDatabase.stockMovements.add(
    sampleMovement({ storeId: null, locationId: defaultStoreLocationId, quantityDelta: 70 }),
  );
});
afterEach(() => {
  view?.unmount();
  view = undefined;
  localStorage.clear();
});

async function openVoiceInput() {
  if (view === undefined) {
    const router = createMemoryRouter([{ path: '/', Component: SalesNewPage }]);
    view = renderInTest(<RouterProvider router={router} />);
  }
  await button('Открыть голосовой ввод товара').click();
  await expect.element(page.getByText('Слушаю')).toBeVisible();
}
const say = (text: string) => shell.emit('NativeSpeech', 'finalResult', { text, alternatives: [text] });

test('what is said becomes a line of its own', async () => {
  const draftId = await createSaleDraft();
  await addVariantToSaleDraft({ draftId, variantId: variant.id, colorNote: 'Чёрный', quantity: 1 });
  await openVoiceInput();
  say('2085 чёрная две пачки');
  await expect.element(page.getByText('Добавлено в черновик')).toBeVisible();
  expect(await lineQuantities()).toEqual([1, 12]);
});

test('the first goods of a sale can be named aloud, and the next ones after them', async () => {
  await openVoiceInput();
  say('2085 пять штук');
  await expect.poll(lineQuantities).toEqual([5]);
  await expect.element(page.getByText('Слушаю')).toBeVisible();
  say('2085 пачка');
  await expect.poll(lineQuantities).toEqual([5, 6]);
  say('2085');
  await expect.poll(lineQuantities).toEqual([5, 6, 1]);
  say('восемь штук');
  await expect.poll(lineQuantities).toEqual([5, 6, 8]);
});

test('the picker opens though the phone does not answer, and the sheet listens again', async () => {
  recogniser.stopListening.mockReturnValue(new Promise(() => undefined));
  await openVoiceInput();
  await button('Выбрать товар вручную').click();
  await expect
    .element(page.getByRole('dialog', { name: 'Добавить товар' }), { timeout: 3_000 })
    .toBeVisible();
  await button('Закрыть').click();
  await openVoiceInput();
});
