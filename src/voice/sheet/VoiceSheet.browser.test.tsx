/*
 * Drives the voice sheet in a browser with a fake speech engine. A phrase given to `speech.say`
 * travels through the panel and the voice hooks, and the tests then look at the text on the page,
 * the calls to the mocked callbacks and whether the engine listens. Each test gets a new engine
 * and reset mocks before it renders, because the panel takes its engine from the shared `speech`
 * variable. Results arrive asynchronously, so most expectations wait or poll instead of looking
 * once.
 */
import { StrictMode } from 'react';
import { afterEach, beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { storeUiLocale } from '../../ui/locale-choice';
import { type RenderedView, renderInTest } from '../../ui/render-in-test';
import { type FakeSpeech, fakeSpeech } from '../engine/fake-speech-engine';
import { sampleVoiceRow, sampleVoiceRows } from '../sample-rows';
import { VoicePanel, type VoicePanelProps } from './VoicePanel';
import { VoiceSheet, type VoiceSheetProps } from './VoiceSheet';

/**
 * Six pieces to a pack turn «две пачки» into 12 pieces, and the negative stock has to appear as
 * «-3 штуки».
 */
const jeans = sampleVoiceRow({ label: 'Джинсы 3012', piecesPerPack: 6, storeOnHand: -3 });
/**
 * Two colours share one code, so the code alone cannot settle which is meant.
 */
const shirts = sampleVoiceRow({ label: '1085', colors: [{ label: 'Белый' }, { label: 'Графит' }] });
const rows = [...sampleVoiceRows.slice(0, 2), jeans, shirts];

let speech: FakeSpeech;
let view: RenderedView | null = null;
const onAddProduct = vi.fn<VoiceSheetProps['onAddProduct']>();
const onChangeQuantity = vi.fn<VoiceSheetProps['onChangeQuantity']>();
const onChooseManually = vi.fn();
const onClose = vi.fn();

beforeEach(() => {
  speech = fakeSpeech();
  // A reset drops recorded calls and also the answers that a test has set, so neither leaks into
  // the next test.
  for (const mock of [onAddProduct, onChangeQuantity, onChooseManually, onClose]) mock.mockReset();
  onAddProduct.mockResolvedValue();
  onChangeQuantity.mockResolvedValue();
});

afterEach(() => {
  view?.unmount();
  localStorage.clear();
});

/**
 * StrictMode mounts effects, cleans them up and mounts them again, so connecting the engine and
 * loading the panel must survive a repeat. `props` is spread last and can replace any default
 * above it.
 */
function sheet(props: Partial<VoiceSheetProps> = {}) {
  return (
    <StrictMode>
      <VoiceSheet
        rows={rows}
        isReady
        onAddProduct={onAddProduct}
        onChangeQuantity={onChangeQuantity}
        onChooseManually={onChooseManually}
        onClose={onClose}
        loadPanel={loadPanel}
        {...props}
      />
    </StrictMode>
  );
}
/**
 * Reads `speech` while rendering, so it gets the engine factory of the running test and not one
 * from module load.
 */
function HearingPanel(props: VoicePanelProps) {
  return <VoicePanel {...props} createEngine={speech.createEngine} />;
}
/**
 * Kept outside `sheet` so that its identity is stable: the sheet's loading effect depends on it
 * and would start over if a rerender brought a new function while loading.
 */
const loadPanel = async () => ({ VoicePanel: HearingPanel });

/**
 * The prompt belongs to the loaded panel, so seeing it means that loading is over. It is Russian,
 * hence the Uzbek test renders the sheet directly.
 */
async function openSheet(props?: Partial<VoiceSheetProps>) {
  view = renderInTest(sheet(props));
  await expect.element(page.getByText('Говорите код или название товара')).toBeVisible();
}
/**
 * Returns an unfinished poll; the caller adds the matcher and awaits it, since starting and
 * stopping take time.
 */
const listening = () => expect.poll(() => speech.read().isListening);

test('what is understood goes into the draft, and the sheet listens on', async () => {
  await openSheet();
  await listening().toBe(true);
  speech.say('3012 две пачки');
  await expect.element(page.getByText('Добавлено в черновик')).toBeVisible();
  // Compares the whole list of calls, so a second add would fail here. 2 packs × 6 pieces = 12.
  expect(onAddProduct.mock.calls).toEqual([[{ variantId: jeans.variantId, colorNote: null, quantity: 12 }]]);
  await expect.element(page.getByText('= 12 штук')).toBeVisible();
  await expect.element(page.getByText('-3 штуки')).toBeVisible();
  await listening().toBe(true);

  // Thanks ask for nothing: `takeUp` returns before it touches the decision, and the goods added
  // earlier stay on the screen.
  speech.say('Спасибо!');
  await expect.element(page.getByText('Спасибо!')).toBeVisible();
  await expect.element(page.getByText('= 12 штук')).toBeVisible();
});

test('a phrase that comes while the one before is being added is added after it', async () => {
  let finish = () => {};
  onAddProduct.mockImplementationOnce(
    () =>
      new Promise((resolve) => {
        finish = resolve;
      }),
  );
  await openSheet();
  speech.say('2085, 5 штук');
  await expect.poll(() => onAddProduct.mock.calls.length).toBe(1);
  // Said while the first add is pending, so `canTakeUp` is false. The segment stays the latest
  // one, because `forgetSegment` clears only the segment already handled, and it is taken up when
  // the add ends.
  speech.say('2086, 3 штуки');
  finish();
  await expect.poll(() => onAddProduct.mock.calls.map(([{ quantity }]) => quantity)).toEqual([5, 3]);
});

test('a quantity said after a pause belongs to the goods before it, once', async () => {
  await openSheet();
  const panel = page.getByText('Добавлено в черновик');
  speech.say('3012');
  await expect.element(panel).toBeVisible();
  speech.say('две пачки');
  await expect.element(page.getByText('= 12 штук')).toBeVisible();
  expect(onChangeQuantity.mock.calls).toMatchObject([[{ variantId: jeans.variantId, quantity: 12 }]]);
  // The added line now has a spoken quantity, so `findGoodsWithoutQuantity` gives null and the
  // phrase stands alone.
  speech.say('три штуки');
  const notFound = page.getByRole('heading', { name: 'Товар не найден уверенно' });
  await expect.element(notFound).toBeVisible();

  // After a phrase that nobody understood it may be meant for other goods.
  speech.say('3012');
  await expect.element(notFound).not.toBeInTheDocument();
  speech.say('алло');
  await expect.element(notFound).toBeVisible();
  // The undecided «алло» is now the current decision, so the added goods are no longer considered.
  // The five pieces are shown but stored nowhere.
  speech.say('пять штук');
  await expect.element(page.getByText('Количество: 5 штук')).toBeVisible();
  expect(onChangeQuantity).toHaveBeenCalledOnce();
});

test('a question stops the recogniser until something is chosen', async () => {
  await openSheet();
  speech.say('1085 три штуки');
  await expect.element(page.getByText('Уточните, какой товар вы имели в виду')).toBeVisible();
  // `needs-selection` runs `stop`; storing the chosen variant calls `start` again, which the last
  // line of this test waits for.
  await listening().toBe(false);
  expect(onAddProduct).not.toHaveBeenCalled();
  await page.getByRole('button', { name: /Вариант товара: Графит\. Количество: 3 штуки/ }).click();
  expect(onAddProduct.mock.calls).toMatchObject([[{ colorNote: 'Графит', quantity: 3 }]]);
  await listening().toBe(true);
});

test('packs of unknown size are not guessed', async () => {
  await openSheet();
  speech.say('2086 две пачки');
  await expect.element(page.getByText(/не указано количество штук в пачке/)).toBeVisible();
  expect(onAddProduct).not.toHaveBeenCalled();
  // The decision for 2086 was kept with `pack-missing`, so a quantity in pieces completes it
  // through `onAddProduct`, not `onChangeQuantity`.
  speech.say('десять штук');
  await expect.element(page.getByText('Добавлено в черновик')).toBeVisible();
  expect(onAddProduct.mock.calls).toMatchObject([[{ colorNote: 'Синий', quantity: 10 }]]);
});

test('a failed add says so, and the goods stay on the screen', async () => {
  onAddProduct.mockRejectedValueOnce(new Error('no such variant'));
  await openSheet();
  speech.say('2085, 5 штук');
  await expect
    .element(page.getByText('Не удалось добавить товар голосом. Попробуйте ещё раз.'))
    .toBeVisible();
  await expect.element(page.getByText('Распознанный товар')).toBeVisible();
});

// None of these outcomes adds anything, and unlike a question none of them stops the recogniser.
test.each([
  ['2085 белая', 'Запрошенного варианта нет в наличии'],
  ['2085 две-три штуки', 'Количество не распознано'],
  ['алло', 'Товар не найден уверенно'],
])('«%s»: %s', async (phrase, title) => {
  await openSheet();
  speech.say(phrase);
  await expect.element(page.getByRole('heading', { name: title })).toBeVisible();
  expect(onAddProduct).not.toHaveBeenCalled();
  await listening().toBe(true);
});

test('with large text, too, what came of each phrase is in view', async () => {
  document.documentElement.style.fontSize = '200%';
  // Runs after a failure too, so the doubled font size cannot reach other tests.
  onTestFinished(() => void document.documentElement.style.removeProperty('font-size'));
  await openSheet();
  speech.say('3012 две пачки');
  await expect.element(page.getByText('Добавлено в черновик')).toBeInViewport();
  // The second round checks that a result also comes into view when the same one was shown before.
  for (const _time of [1, 2]) {
    speech.say('2086 две пачки');
    await expect.element(page.getByText(/не указано количество штук в пачке/)).toBeInViewport();
    speech.say('алло');
    await expect.element(page.getByRole('heading', { name: 'Товар не найден уверенно' })).toBeInViewport();
  }
});

test('what is said while the goods are read waits for them', async () => {
  await openSheet({ rows: [], isReady: false });
  await expect.element(page.getByText('Загружаю товары')).toBeVisible();
  speech.say('2085, 5 штук');
  // The phrase was held while `isReady` was false. Now it is matched against the new rows, not the
  // empty list.
  view?.rerender(sheet());
  await expect.poll(() => onAddProduct.mock.calls.length).toBe(1);
});

test('an Uzbek reader starts it himself', async () => {
  storeUiLocale('uz-Latn');
  view = renderInTest(sheet());
  const start = page.getByRole('button', { name: 'Ovoz bilan kiritishni boshlash' });
  await expect.element(start).toBeEnabled();
  await listening().toBe(false);
  await start.click();
  await listening().toBe(true);
});

test('the picker opens once the microphone is closed', async () => {
  await openSheet();
  await listening().toBe(true);
  await page.getByRole('button', { name: 'Выбрать товар вручную' }).click();
  await expect.poll(() => onChooseManually.mock.calls.length).toBe(1);
  // Needs no poll: `chooseManually` awaits `stop` before it calls back.
  expect(speech.read().isListening).toBe(false);
});

test('a closed sheet hears nothing more', async () => {
  await openSheet();
  await listening().toBe(true);
  await page.getByRole('button', { name: 'Закрыть' }).click();
  // Said right after the tap on close, when `isClosing` already keeps segments from being taken
  // up.
  speech.say('2085, 5 штук');
  await expect.poll(() => onClose.mock.calls.length).toBe(1);
  expect(speech.read().isListening).toBe(false);
  expect(onAddProduct).not.toHaveBeenCalled();
});

test('nobody listens behind a locked screen', async () => {
  await openSheet();
  await listening().toBe(true);
  const visibility = vi.spyOn(document, 'visibilityState', 'get').mockReturnValue('hidden');
  document.dispatchEvent(new Event('visibilitychange'));
  await listening().toBe(false);
  // Must come before the second event, because the listener reads `visibilityState` when the event
  // fires.
  visibility.mockRestore();
  document.dispatchEvent(new Event('visibilitychange'));
  await listening().toBe(true);
});

test('without the network it offers the picker, and tries again', async () => {
  // Rejects every call, not just one: StrictMode runs the loading effect twice and ignores the
  // first result, so a single rejection would go unseen.
  const load = vi.fn(loadPanel).mockRejectedValue(new Error('offline'));
  view = renderInTest(sheet({ loadPanel: load }));
  await expect.element(page.getByText(/Голосовой ввод не загрузился/)).toBeVisible();
  load.mockImplementation(loadPanel);
  await page.getByRole('button', { name: 'Повторить попытку' }).click();
  await expect.element(page.getByText('Говорите код или название товара')).toBeVisible();
});
