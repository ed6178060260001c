import { expect, test } from 'vitest';
import { addToSum, groupBy } from '../../src/domain/collections';
import type { SyncedTable } from '../../src/domain/commands/change-records';
import { sampleLot, sampleMovement } from '../../src/domain/commands/sample-records';
import { generateUuid } from '../../src/domain/records/ids';
import { type Business, listOf, settleStock, writeRow } from '../server/business';
import { asToldTo, currentRows } from '../server/pull';
import { startTestServer } from '../server/server';
import { balancesByHand, lotsOnDuplicates, piecesSold, receivedPieces, supplierBalances } from './books';
import { openApp, openPhoneShop, type Phone } from './phones';
import {
  endsWithin,
  finishDay,
  haveTroubles,
  type PhoneDeed,
  sendEveryCommand,
  unsentCommands,
  workThroughDay,
} from './working-day';

// PHONES_SECONDS=600 PHONES_SEED=7 npx vitest run --project journeys phones: a longer day, another course of events.
const seconds = Number(process.env.PHONES_SECONDS ?? 15);
const seed = Number(process.env.PHONES_SEED ?? 1);
/** In the morning and in the afternoon. */
const clocksAheadMs: readonly (readonly [number, number])[] = [
  [0, 90_000],
  [90_000, 0],
  [-420_000, 0],
  [7_200_000, -420_000],
];
const startingStock = 2_000;

test(
  'whatever happens on the way, phones and server end up with the same books',
  async () => {
    const server = await startTestServer();
    const { business } = server;
    stockUp(business);
    const piecesBefore = countTradedPieces(business);
    const shop = await openPhoneShop(server.url);
    try {
      const noon = Date.now() + seconds * 500;
      const phones = await Promise.all(
        business.members.map((member, index) => {
          const [aheadMs, aheadLaterMs] = clocksAheadMs[index] ?? [0, 0];
          return shop.buy(member, { aheadMs, aheadLaterMs, changesAt: noon });
        }),
      );
      const [first] = phones;
      if (first) phones.push({ ...first, name: 'second window', page: await openApp(first.context) });
      const dayMs = seconds * 1_000;
      const deeds = await endsWithin(2 * dayMs + 240_000, phones, async () => {
        const [done] = await Promise.all([
          workThroughDay(phones, server, seed, dayMs),
          haveTroubles(server, shop, dayMs),
        ]);
        await finishDay(phones, server, dayMs);
        return done;
      });

      for (const phone of phones) await checkPhone(phone, business);
      await checkNotes(phones, deeds, business);
      checkBooks(business);
      expect(countTradedPieces(business), 'pieces').toEqual(piecesBefore);
      const unsent = unsentCommands(server);
      if (unsent.length > 0) console.info(`Not sent this time: ${unsent.join(', ')}`);
    } finally {
      await shop.close();
      await server.close();
    }
  },
  (2 * seconds + 300) * 1_000,
);

test(
  'a phone that works alone sends every command there is, and is never refused anything',
  async () => {
    const server = await startTestServer();
    stockUp(server.business);
    const shop = await openPhoneShop(server.url);
    try {
      const [member] = server.business.members;
      const phones = member ? [await shop.buy(member)] : [];
      await workThroughDay(phones, server, seed, seconds * 400);
      for (const phone of phones) await sendEveryCommand(phone, server, seed);
      await finishDay(phones, server, seconds * 400);
      expect(unsentCommands(server), 'commands without a deed that sends them').toEqual([]);
      checkBooks(server.business);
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
  (2 * seconds + 900) * 1_000,
);

function stockUp(business: Business): void {
  const now = Date.now();
  for (const { id: variantId } of listOf(business, 'productVariants')) {
    const lot = sampleLot({ id: generateUuid(), variantId });
    writeRow(business, 'stockLots', lot, now);
    for (const { id: storeId, primaryStockLocationId: locationId } of listOf(business, 'stores')) {
      const place = { storeId, variantId, lotId: lot.id, locationId };
      const movement = sampleMovement({ id: generateUuid(), ...place, quantityDelta: startingStock });
      writeRow(business, 'stockMovements', movement, now);
    }
    settleStock(business, [variantId], now);
  }
}

/** On the shelves or with customers, apart from what was received, counted or merged: trading changes nothing in it. */
function countTradedPieces(business: Business): Map<string, number> {
  const pieces = piecesSold(business);
  const notTraded = ['receive', 'adjustment', 'merge-in', 'merge-out'];
  for (const { variantId, quantityDelta, movementType } of listOf(business, 'stockMovements')) {
    if (!notTraded.includes(movementType)) addToSum(pieces, variantId, quantityDelta, 'Pieces');
  }
  return new Map([...pieces].filter(([, count]) => count !== 0));
}

function checkBooks(business: Business): void {
  const balances = listOf(business, 'customerDebtProjections').map(
    (row) => [row.customerId, row.outstandingBalance - row.creditBalance] as const,
  );
  expect(new Map(balances), 'balances').toEqual(balancesByHand(business));
  const suppliers = supplierBalances(business);
  expect(suppliers.map(({ shown }) => shown)).toEqual(suppliers.map(({ byHand }) => byHand));
  const received = receivedPieces(business);
  expect(received.map(({ moved }) => moved)).toEqual(received.map(({ booked }) => booked));
  expect(lotsOnDuplicates(business), 'pieces that nobody can sell').toEqual([]);
}

async function checkPhone({ name, member, page }: Phone, business: Business): Promise<void> {
  const { unsettled, syncError, pendingChanges } = await page.evaluate(() => window.seller.readQueue());
  const left = unsettled.map(
    ({ command, status, lastErrorMessage }) => `${command.type} ${status} ${lastErrorMessage ?? ''}`,
  );
  expect(left, `${name}: unsettled, ${syncError}`).toEqual([]);
  expect(pendingChanges, `${name}: changes of settled commands`).toEqual([]);
  const kept = await page.evaluate(() => window.seller.readFigures());
  expect(kept, `${name}: figures`).toEqual(await page.evaluate(() => window.seller.countFigures()));
  // Open carts stay on their phone.
  const { saleDrafts: _carts, ...tables } = await page.evaluate(() => window.seller.readTables());
  const told = groupBy(
    currentRows(business).flatMap((change) => asToldTo(member, change, business) ?? []),
    ({ table }) => table,
  );
  for (const [table, rows] of Object.entries(tables)) {
    const expected = told.get(table as SyncedTable) ?? [];
    const shown = rows.filter((row) => !isTakenBack(table, row)).map((row) => [row.id, row] as const);
    expect(new Map(shown), `${name}: ${table}`).toEqual(
      new Map(expected.map(({ recordId, payload }) => [recordId, payload])),
    );
  }
}

/** What the server has deleted may stay on a phone as void. */
function isTakenBack(table: string, row: object): boolean {
  const staysAsVoid = ['purchaseShortages', 'expenses'].includes(table);
  return staysAsVoid && 'voidedAt' in row && row.voidedAt !== null;
}

/** Whoever signs a record with a note of his own finds it again, once. */
async function checkNotes(
  phones: readonly Phone[],
  deeds: readonly PhoneDeed[],
  business: Business,
): Promise<void> {
  const signed = deeds.filter(({ isSigned }) => isSigned).map(({ note }) => note);
  expect(signed.length).toBeGreaterThan(0);
  const givenUp = await Promise.all(
    phones.map(({ page }) => page.evaluate((notes) => window.seller.findGivenUp(notes), signed)),
  );
  const history = JSON.stringify(business.changes);
  const known = new Set(givenUp.flat());
  const lost = deeds.filter(
    ({ isSigned, note }) => isSigned && !known.has(note) && !history.includes(`"${note}"`),
  );
  expect(lost, 'lost').toEqual([]);

  const found = signedRecords(business);
  expect(
    found.filter((record, index) => found.indexOf(record) !== index),
    'doubled',
  ).toEqual([]);
}

function signedRecords(business: Business): string[] {
  const tables = [
    'purchases',
    'purchaseReceipts',
    'purchaseShortages',
    'procurementCorrections',
    'supplierPayments',
    'expenses',
  ] as const;
  const sales = listOf(business, 'sales').filter(
    ({ status, originType }) => status === 'finalized' && originType === 'sale',
  );
  const signed = (table: string, rows: readonly { note: string | null }[]) =>
    rows.flatMap(({ note }) => (note && / \d+$/.test(note) ? [`${table}: ${note}`] : []));
  return [...signed('sales', sales), ...tables.flatMap((table) => signed(table, listOf(business, table)))];
}
