import { afterAll, beforeAll, expect, test } from 'vitest';
import { defaultStoreLocationId as shopId } from '../../src/domain/records/locations';
import type { TransferDraft } from '../../src/domain/records/transfer-drafts';
import { listOf, onHand, rowsOf } from '../server/business';
import { startTestServer, type TestServer } from '../server/server';
import { buySignedInPhone, openPhoneShop, type Phone, type PhoneShop, setConnected, sync } from './phones';

let server: TestServer;
let shop: PhoneShop;
beforeAll(async () => {
  server = await startTestServer();
  shop = await openPhoneShop(server.url);
});
afterAll(async () => {
  await shop?.close();
  await server?.close();
});

const buyPhone = (username: string) => buySignedInPhone(shop, server.business, username);
const readLists = ({ page }: Phone) => page.evaluate(() => window.seller.loadTransferLists());
const readQueue = ({ page }: Phone) => page.evaluate(() => window.seller.readQueue());

/** Goods that lie in a warehouse, for a list that brings them to the shop. */
function stockedLine(quantity: number) {
  const { business } = server;
  const warehouses = listOf(business, 'stockLocations').filter(({ kind }) => kind === 'warehouse-container');
  for (const { id: fromLocationId } of warehouses) {
    const variant = listOf(business, 'productVariants').find(
      ({ id }) => onHand(business, id, fromLocationId) >= quantity,
    );
    if (variant) return { variantId: variant.id, fromLocationId, toLocationId: shopId, quantity };
  }
  throw new Error('No warehouse has that much.');
}

test('a seller without a connection carries goods over and sells them; the server finds the lots', async () => {
  const phone = await buyPhone('dilnoza');
  const line = stockedLine(10);
  const before = onHand(server.business, line.variantId, shopId);
  await setConnected(phone, false);
  await phone.page.evaluate(
    async ({ line, pieces }) => {
      const { saveTransferDraft, executeTransferDraft, sellPieces } = window.seller;
      const draft = await saveTransferDraft({ lines: [{ ...line, status: 'picked' }] });
      await executeTransferDraft({ ...draft, shownUpdatedAt: draft.updatedAt });
      await sellPieces(line.variantId, pieces);
    },
    { line, pieces: before + 3 },
  );
  await setConnected(phone, true);
  await sync(phone);
  expect((await readQueue(phone)).unsettled).toEqual([]);
  expect(onHand(server.business, line.variantId, shopId)).toBe(7);
  const [done] = listOf(server.business, 'transferDrafts');
  const moved = listOf(server.business, 'stockMovements').filter(
    ({ transferGroupId }) => transferGroupId === done?.completedTransferGroupId,
  );
  expect(moved.map(({ quantityDelta, lotId }) => [quantityDelta, lotId !== null])).toEqual([
    [-10, true],
    [10, true],
  ]);
});

test('thirty lines that the server refuses become a list of their own', async () => {
  const [first, second] = [await buyPhone('madina'), await buyPhone('rustam')];
  const line = stockedLine(0);
  const add = ({ page }: Phone, listId: string, times: number) =>
    page.evaluate(
      async ({ line, listId, times }) => {
        for (let time = 0; time < times; time++) {
          const { drafts } = await window.seller.loadTransferLists();
          const opened = drafts.find(({ id }) => id === listId);
          if (!opened) throw new Error('The list is here.');
          await window.seller.saveTransferDraft({ ...opened, opened, lines: [...opened.lines, line] });
        }
      },
      { line: { ...line, quantity: 1 }, listId, times },
    );
  const list = await first.page.evaluate((input) => window.seller.saveTransferDraft(input), {
    title: 'Утро',
    lines: [{ ...line, quantity: 1 }],
  });
  await sync(first);
  await sync(second);

  // The connection breaks while the first line is on its way: the others wait behind it, and are refused with it.
  const push = '**/api/sync/push';
  await setConnected(first, false, push);
  await add(first, list.id, 1);
  await expect.poll(async () => (await readQueue(first)).unsettled).toMatchObject([{ attemptCount: 1 }]);
  await setConnected(first, false);
  await add(first, list.id, 29);
  await add(second, list.id, 1);
  await sync(second);
  await setConnected(first, true);
  await setConnected(first, true, push);
  await sync(first);

  const { drafts, refusedDrafts } = await readLists(first);
  const lineCounts = (lists: readonly TransferDraft[]) =>
    lists.filter(({ title }) => title === 'Утро').map(({ lines }) => lines.length);
  expect([lineCounts(drafts), lineCounts(refusedDrafts)]).toEqual([[2], [30]]);

  const [left] = refusedDrafts;
  await first.page.evaluate(
    ({ title, lines, insteadOfListId }) => window.seller.saveTransferDraft({ title, lines, insteadOfListId }),
    { title: left?.title ?? '', lines: left?.lines ?? [], insteadOfListId: list.id },
  );
  await sync(first);
  expect(lineCounts([...rowsOf(server.business, 'transferDrafts').values()])).toEqual([2, 30]);
  expect((await readLists(first)).refusedDrafts).toEqual([]);
  expect((await readQueue(first)).unsettled).toEqual([]);
});
