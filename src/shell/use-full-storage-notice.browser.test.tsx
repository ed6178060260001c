import { expect, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { createSaleDraft } from '../accounting/drafts/draft-store';
import { buildContainerLocation } from '../domain/records/locations';
import { fillStorage } from '../platform/fake-full-storage';
import { posDatabase } from '../store/database';
import { readPack, writePack } from '../store/row-packs';
import { clearDevice, testNow } from '../store/test-device';
import { writeChange } from '../sync/queue/write-change';
import { renderInTest } from '../ui/render-in-test';
import { useFullStorageNotice } from './use-full-storage-notice';

function Notice() {
  useFullStorageNotice();
  return null;
}

const stockLocation = buildContainerLocation('C9', testNow);
const change = {
  commands: [{ type: 'location.createContainer', payload: { location: stockLocation, storeId: null } }],
  result: undefined,
} as const;

test('whatever finds no space on the phone says so, and what helps', async () => {
  await clearDevice();
  const view = renderInTest(<Notice />);
  const plainWords = /^На телефоне закончилось место\. [^:]*Удалите[^:]*$/;

  const { makeRoom } = fillStorage();
  await expect(writeChange(null, async () => change)).rejects.toThrow(plainWords);
  await expect(createSaleDraft('wholesale')).rejects.toThrow(plainWords);
  await expect.element(page.getByText('На телефоне закончилось место')).toBeVisible();
  makeRoom();
  expect(await posDatabase.stockLocations.count()).toBe(0);
  view.unmount();
});

const row = { id: 'a' };
const unstorableRow = { id: () => undefined };
test.each([
  ['whole', [row]],
  ['half written', [...Array<object>(4_000).fill(row), unstorableRow]],
])(
  'on a full phone what only makes the app quicker goes first, and what somebody enters is stored: %s',
  async (_pack, rows) => {
    await clearDevice();
    const view = renderInTest(<Notice />);
    await writePack('stockMovements', 1, { rows, journal: 'j', number: 1 }).catch(() => undefined);
    const { makeRoom } = fillStorage();
    const { clear } = IDBObjectStore.prototype;
    const clearing = vi.spyOn(IDBObjectStore.prototype, 'clear').mockImplementation(function (
      this: IDBObjectStore,
    ) {
      makeRoom();
      return clear.call(this);
    });
    await writeChange(null, async () => change);
    clearing.mockRestore();
    expect(await posDatabase.stockLocations.count()).toBe(1);
    expect(await readPack('stockMovements', 1)).toBeNull();
    await expect.element(page.getByText('На телефоне закончилось место')).not.toBeInTheDocument();
    view.unmount();
  },
);
