import { expect, test } from 'vitest';
import { page } from 'vitest/browser';
import { createSaleDraft } from '../accounting/drafts/draft-store';
import { buildContainerLocation } from '../domain/records/locations';
import { fillStorage } from '../platform/fake-full-storage';
import { posDatabase } from '../store/database';
import { clearDevice, testNow } from '../store/test-device';
import { writeChange } from '../sync/queue/write-change';
import { renderInTest } from '../ui/render-in-test';
import { useFullStorageNotice } from './use-full-storage-notice';

function Notice() {
  useFullStorageNotice();
  return null;
}

test('whatever finds no space on the phone says so, and what helps', async () => {
  await clearDevice();
  const view = renderInTest(<Notice />);
  const stockLocation = buildContainerLocation('C9', testNow);
  const change = {
    commands: [{ type: 'location.createContainer', payload: { location: stockLocation, storeId: null } }],
    result: undefined,
  } as const;
  const plainWords = /^На телефоне закончилось место\. [^:]*Удалите[^:]*$/;

  const { makeRoom } = fillStorage();
  await expect(writeChange(null, async () => change)).rejects.toThrow(plainWords);
  await expect(createSaleDraft('wholesale')).rejects.toThrow(plainWords);
  await expect.element(page.getByText('На телефоне закончилось место')).toBeVisible();
  makeRoom();
  expect(await posDatabase.stockLocations.count()).toBe(0);
  view.unmount();
});
