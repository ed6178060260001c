import { expect, test } from 'vitest';
import { addToSum } from '../../src/domain/collections';
import { sampleLot, sampleMovement } from '../../src/domain/commands/sample-records';
import type { SyncedTable } from '../../src/domain/commands/wire';
import { generateUuid } from '../../src/domain/records/ids';
import { defaultStoreLocationId } from '../../src/domain/records/locations';
import { type Business, listOf, secondStoreLocationId, settleStock, writeRow } from '../server/business';
import { isSentTo } from '../server/pull';
import { startTestServer } from '../server/server';
import { balancesByHand, piecesSold } from './books';
import { openApp, openPhoneShop, type Phone } from './phones';
import { finishDay, type PhoneDeed, troubleServer, workThroughDay } from './working-day';

// PHONES_SECONDS=600 PHONES_SEED=7 npx vitest run --project journeys phones: a longer day, another course of events.
const seconds = Number(process.env.PHONES_SECONDS ?? 15);
const seed = Number(process.env.PHONES_SEED ?? 1);
const clocksAheadMs = [0, 90_000, -420_000, 7_200_000];
const startingStock = 2_000;

test(
  'whatever happens on the way, phones and server end up with the same books',
  async () => {
    const server = await startTestServer();
    const { business } = server;
    stockUp(business);
    const piecesBefore = countPieces(business);
    const shop = await openPhoneShop(server.url);
    try {
      const phones = await Promise.all(
        business.members.map((member, index) => shop.buy(member, clocksAheadMs[index] ?? 0)),
      );
      const [first] = phones;
      if (first) phones.push({ ...first, name: 'second window', page: await openApp(first.context) });
      const dayMs = seconds * 1_000;
      const [deeds] = await Promise.all([
        workThroughDay(phones, server, seed, dayMs),
        troubleServer(server, dayMs),
      ]);
      await finishDay(phones, server);

      for (const phone of phones) await checkPhone(phone, business);
      await checkSales(phones, deeds, business);
      const balances = listOf(business, 'customerDebtProjections').map(
        (row) => [row.customerId, row.outstandingBalance - row.creditBalance] as const,
      );
      expect(new Map(balances), 'balances').toEqual(balancesByHand(business));
      expect(countPieces(business), 'pieces').toEqual(piecesBefore);
    } finally {
      await shop.close();
      await server.close();
    }
  },
  (seconds + 90) * 1_000,
);

test(
  'a phone that works alone is never refused anything',
  async () => {
    const server = await startTestServer();
    stockUp(server.business);
    const shop = await openPhoneShop(server.url);
    try {
      const [member] = server.business.members;
      const phones = member ? [await shop.buy(member, 0)] : [];
      await workThroughDay(phones, server, seed, seconds * 400);
      await finishDay(phones, server);
      for (const phone of phones) {
        await checkPhone(phone, server.business);
        const { givenUp } = await phone.page.evaluate(() => window.seller.readQueue());
        expect(givenUp).toEqual([]);
      }
    } finally {
      await shop.close();
      await server.close();
    }
  },
  (seconds + 90) * 1_000,
);

function stockUp(business: Business): void {
  const now = Date.now();
  for (const { id: variantId } of listOf(business, 'productVariants')) {
    const lot = sampleLot({ id: generateUuid(), variantId });
    writeRow(business, 'stockLots', lot, now);
    for (const locationId of [defaultStoreLocationId, secondStoreLocationId]) {
      const place = { variantId, lotId: lot.id, locationId };
      const movement = sampleMovement({ id: generateUuid(), ...place, quantityDelta: startingStock });
      writeRow(business, 'stockMovements', movement, now);
    }
    settleStock(business, [variantId], now);
  }
}

/** On the shelves or with customers: trading changes nothing in it. */
function countPieces(business: Business): Map<string, number> {
  const pieces = piecesSold(business);
  for (const { variantId, quantityDelta } of listOf(business, 'stockMovements')) {
    addToSum(pieces, variantId, quantityDelta, 'Pieces');
  }
  return pieces;
}

async function checkPhone({ name, member, page }: Phone, business: Business): Promise<void> {
  const { unsettled, pendingChanges } = await page.evaluate(() => window.seller.readQueue());
  expect(unsettled, `${name}: unsettled`).toEqual([]);
  expect(pendingChanges, `${name}: changes of settled commands`).toEqual([]);
  // Open carts stay on their phone.
  const { saleDrafts: _carts, ...tables } = await page.evaluate(() => window.seller.readTables());
  for (const [table, rows] of Object.entries(tables)) {
    const known = [...(business.rows.get(table as SyncedTable) ?? [])];
    const expected = known.filter(([id]) =>
      isSentTo(member, { table: table as SyncedTable, recordId: id }, business),
    );
    expect(new Map(rows.map((row) => [row.id, row])), `${name}: ${table}`).toEqual(new Map(expected));
  }
}

/** Each sale carries a note of its own, by which it is found again. */
async function checkSales(
  phones: readonly Phone[],
  deeds: readonly PhoneDeed[],
  business: Business,
): Promise<void> {
  const queues = await Promise.all(phones.map(({ page }) => page.evaluate(() => window.seller.readQueue())));
  const givenUp = queues.flatMap(({ givenUpSales }) => givenUpSales);
  const sales = listOf(business, 'sales');
  const known = new Set([...givenUp, ...sales.map(({ note }) => note)]);
  const made = deeds.filter(
    ({ action, refusal }) => refusal === null && (action === 'sell' || action === 'takeBack'),
  );
  expect(made.length).toBeGreaterThan(0);
  expect(
    made.filter(({ note }) => !known.has(note)),
    'lost sales',
  ).toEqual([]);

  const notes = sales
    .filter(({ status, originType }) => status === 'finalized' && originType === 'sale')
    .flatMap(({ note }) => note ?? []);
  expect(
    notes.filter((note, index) => notes.indexOf(note) !== index),
    'doubled sales',
  ).toEqual([]);
}
