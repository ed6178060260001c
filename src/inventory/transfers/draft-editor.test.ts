import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { TransferDraft } from '../../domain/records/transfer-drafts';
import { testId } from '../../store/test-device';
import { buildCompletedTransferDraft, buildTransferDraftRecord } from '../transfer-lists/draft-records';
import type { TransferDraftSave } from '../transfer-lists/save-transfer-draft';
import { createDraftEditor, isUnsaved } from './draft-editor';
import { addToTransferDraft, blankTransferDraftForm, removeTransferDraftLine } from './transfer-form';

const [warehouse, shop] = [testId(1), testId(2)];
const goods = (number: number) => ({ variantId: testId(100 + number), fromLocationId: warehouse });

const line = { ...goods(2), toLocationId: shop, quantity: 3 };

/** One list, as all phones see it. */
function openStore() {
  let stored: TransferDraft | null = null;
  let failure: Error | null = null;
  const store = {
    saves: 0,
    latencyMs: 10,
    get quantities() {
      return stored?.lines.map(({ quantity }) => quantity).sort((left, right) => left - right);
    },
    get stored() {
      return stored;
    },
    failWith: (error: Error | null) => {
      failure = error;
    },
    load: () => Promise.resolve(stored),
    carryOver() {
      if (!stored) throw new Error('It was saved.');
      const booking = { now: Date.now(), transferGroupId: testId(8), completer: null };
      stored = buildCompletedTransferDraft(stored, booking);
    },
    async save(input: TransferDraftSave) {
      await new Promise((done) => setTimeout(done, store.latencyMs));
      if (failure) throw failure;
      const known = stored?.id === input.id ? stored : null;
      if (known?.status === 'completed') throw new Error('Список закрыт.');
      store.saves += 1;
      stored = buildTransferDraftRecord({ stored: known, input, storeId: null, now: Date.now() });
      const { ...draft } = stored;
      await new Promise((done) => setTimeout(done, store.latencyMs));
      return draft;
    },
  };
  return store;
}

beforeEach(() => vi.useFakeTimers());
afterEach(() => vi.useRealTimers());

function openEditor() {
  const store = openStore();
  const editor = createDraftEditor(store, blankTransferDraftForm({ title: '', toLocationId: shop }));
  const add = (number: number, quantity: number) =>
    editor.change((form) => addToTransferDraft(form, goods(number), quantity));
  const lines = () => editor.getState().form.lines.map(({ quantity }) => quantity);
  async function keepFirstLine() {
    add(1, 5);
    await vi.runAllTimersAsync();
    if (!store.stored) throw new Error('It was saved.');
    return store.stored;
  }
  return { store, editor, add, lines, keepFirstLine };
}

test('a list is stored with its first line, and a burst of taps costs one further save', async () => {
  const { store, editor, add } = openEditor();
  editor.change((form) => ({ ...form, title: 'Утро' }));
  await vi.runAllTimersAsync();
  expect(store.saves).toBe(0);

  for (let number = 1; number <= 20; number++) add(number, number);
  await vi.runAllTimersAsync();
  expect(store.saves).toBe(2);
  expect(store.quantities).toHaveLength(20);
  expect(editor.getState()).toMatchObject({ status: 'saved', version: store.stored?.updatedAt });
});

test('what another phone adds stays, whatever is typed here meanwhile', async () => {
  const { store, editor, lines, keepFirstLine } = openEditor();
  const stored = await keepFirstLine();
  const elsewhere = store.save({ ...stored, opened: stored, lines: [...stored.lines, line] });
  editor.change((form) => ({ ...form, note: 'к обеду ' }), 450);
  await vi.runAllTimersAsync();
  await elsewhere;
  expect(store.stored).toMatchObject({ note: 'к обеду' });
  expect(store.quantities).toEqual([3, 5]);
  expect(lines()).toEqual([5, 3]);
  expect(editor.getState().form.note).toBe('к обеду ');
  expect(isUnsaved(editor.getState())).toBe(false);
});

test('what another phone puts on top of the list is nothing that was typed here', async () => {
  const { store, editor, lines, keepFirstLine } = openEditor();
  const stored = await keepFirstLine();
  await Promise.all([
    store.save({ ...stored, opened: stored, lines: [line, ...stored.lines] }),
    vi.runAllTimersAsync(),
  ]);
  await editor.follow();
  expect(lines()).toHaveLength(2);
  expect(isUnsaved(editor.getState())).toBe(false);
});

test('a line that goes while its save is under way does not come back', async () => {
  const { store, editor, add, lines } = openEditor();
  add(1, 5);
  await vi.runAllTimersAsync();
  add(2, 7);
  await vi.advanceTimersByTimeAsync(store.latencyMs + 1);
  expect(store.quantities).toEqual([5, 7]);
  const following = editor.follow();
  const [added] = editor.getState().form.lines;
  editor.change((form) => removeTransferDraftLine(form, added?.id ?? ''));
  await vi.runAllTimersAsync();
  await following;
  expect([lines(), store.quantities]).toEqual([[5], [5]]);
});

test('a list that was emptied still knows where to go when it is opened again', async () => {
  const { store, editor, add } = openEditor();
  add(1, 5);
  editor.change((form) => ({ ...form, lines: [] }));
  await vi.runAllTimersAsync();
  if (!store.stored) throw new Error('It was saved.');
  editor.open(store.stored, shop);
  add(2, 7);
  await vi.runAllTimersAsync();
  expect(store.stored.lines).toMatchObject([{ toLocationId: shop, quantity: 7 }]);
});

test('goods that are added while another phone carries the list over become a list of their own', async () => {
  const { store, editor, add, lines } = openEditor();
  add(1, 5);
  await vi.runAllTimersAsync();
  const carriedOver = editor.getState().form.id;
  store.carryOver();
  add(2, 7);
  const following = editor.follow();
  await vi.runAllTimersAsync();
  await following;
  expect([lines(), store.quantities]).toEqual([[7], [7]]);
  expect(store.stored?.id).not.toBe(carriedOver);
  expect(editor.getState()).toMatchObject({ status: 'saved', failure: null, hasLostList: true });
  add(3, 1);
  expect(editor.getState().hasLostList).toBe(false);
});

test('a failed save keeps what was typed until it gets through', async () => {
  const { store, editor, add, lines } = openEditor();
  store.failWith(new Error('Память заполнена.'));
  add(1, 5);
  await vi.runAllTimersAsync();
  expect(editor.getState()).toMatchObject({
    status: 'error',
    failure: { error: { message: 'Память заполнена.' } },
  });
  store.failWith(null);
  const flushed = editor.flush();
  await vi.runAllTimersAsync();
  expect(await flushed).toBe(true);
  expect([lines(), store.quantities]).toEqual([[5], [5]]);
});

test('refused lines are a list of their own once they are saved, and stay where they were until then', async () => {
  const store = openStore();
  const inputs: TransferDraftSave[] = [];
  const save = (input: TransferDraftSave) => {
    inputs.push(input);
    return store.save(input);
  };
  const blank = blankTransferDraftForm({ title: 'Утро', toLocationId: shop });
  const editor = createDraftEditor({ ...store, save }, blank);
  editor.openRefused(addToTransferDraft(blank, goods(1), 5), testId(9));
  await vi.runAllTimersAsync();
  expect([inputs.length, isUnsaved(editor.getState())]).toEqual([0, true]);
  const flushed = editor.flush();
  await vi.runAllTimersAsync();
  await flushed;
  expect(inputs).toMatchObject([{ insteadOfListId: testId(9), lines: [{ quantity: 5 }] }]);
});
