import { expect, test, vi } from 'vitest';
import type { CommandType } from '../../domain/commands/command-payloads';
import { addDaysToDayKey } from '../../domain/format/days';
import { localizedValidationMessage } from '../../domain/text/validation-texts';
import { savePurchase, setPurchaseEstimatedArrival } from '../../procurement/commands/purchases';
import { voidPurchaseReceipt } from '../../procurement/commands/receipt-voids';
import {
  lineInput,
  locationId,
  openProcurementShop,
  order,
  readBooks,
  receive,
  supplierId,
  today,
} from '../../procurement/commands/shop-fixtures';
import { deletePurchaseShortage, recordPurchaseShortage } from '../../procurement/commands/shortages';
import { testCargoItem } from '../../procurement/procurement-fixtures';
import { dayKeyToNoonUtc } from '../../procurement/rules/moments';
import { posDatabase } from '../../store/database';
import { loadOverlayPendingChanges } from '../../store/overlay';
import { testId } from '../../store/test-device';
import { releaseWhatHasGround } from '../../sync/exchange/held-commands';
import { discardFailedMutation } from '../../sync/exchange/recovery';
import { type RenewCommand, renewCommandsBy } from '../../sync/exchange/renewal';
import { loadUnresolvedMutations, pendingChangesOf } from '../../sync/queue/mutation-store';
import { isRenewable } from '../../sync/queue/situation';
import { commandRenewals } from './command-renewals';

type OrderedLine = Awaited<ReturnType<typeof order>>;

/** Each change is refused, and meanwhile somebody else has done the same, or what it needs is gone. */
const overtaken: [string, string, (line: OrderedLine) => Promise<unknown>][] = [
  [
    'Эта приёмка уже аннулирована.',
    'Bu qabul allaqachon bekor qilingan.',
    async (line) => voidPurchaseReceipt(await receive(line, 5)),
  ],
  [
    'Эта недостача уже аннулирована.',
    'Bu kamomad allaqachon bekor qilingan.',
    async (line) => {
      const shortage = { ...line, quantityPieces: 5, dayKey: today(), note: null };
      await deletePurchaseShortage(await recordPurchaseShortage(shortage));
    },
  ],
  [
    'Закупка не найдена.',
    'Xarid topilmadi.',
    async ({ purchaseId }) => {
      await setPurchaseEstimatedArrival({ purchaseId, estimatedArrivalDayKey: today() });
      await posDatabase.localPendingChanges.clear();
    },
  ],
  [
    'Выбранная локация недоступна.',
    'Tanlangan joy mavjud emas.',
    async (line) => {
      await receive(line, 5);
      await posDatabase.stockLocations.update(locationId, { isActive: false });
    },
  ],
  [
    'Сначала выберите текущий магазин для складской операции.',
    'Ombor amali uchun avval joriy doʻkonni tanlang.',
    async (line) => {
      await receive(line, 5);
      await posDatabase.stores.clear();
    },
  ],
];

test.each(overtaken)(
  'whoever sends again what no longer fits reads «%s» or «%s»',
  async (ru, uz, overtake) => {
    await openProcurementShop('owner');
    await overtake(await order());
    const refused = (await posDatabase.syncMutations.orderBy('createdAt').last())?.command;
    if (!refused || !isRenewable(refused.type)) throw new Error('It is made anew.');
    const renew = commandRenewals[refused.type] as RenewCommand<CommandType>;
    const failure = await renew(refused, await loadOverlayPendingChanges()).catch((error: unknown) => error);
    expect(localizedValidationMessage(failure, 'ru', '')).toBe(ru);
    expect(localizedValidationMessage(failure, 'uz-Latn', '')).toBe(uz);
  },
);

test('what was typed when a refused purchase was entered anew holds over its older edits', async () => {
  await openProcurementShop('owner');
  renewCommandsBy(async () => commandRenewals);
  const otherSupplierId = testId(199);
  const supplier = await posDatabase.suppliers.get(supplierId);
  if (supplier) await posDatabase.suppliers.add({ ...supplier, id: otherSupplierId });

  const purchaseId = testId(200);
  const head = { supplierId, mode: 'operational', orderedDayKey: today(), note: null } as const;
  const typedLine = (place: number, orderedQuantityPieces: number) =>
    lineInput({ id: testId(200 + place), modelName: `Товар ${place}`, orderedQuantityPieces });
  const [shirts, coats, belts] = [typedLine(1, 10), typedLine(2, 10), typedLine(3, 10)];
  const purchase = { ...head, lines: [shirts, coats, belts] };
  const edit = async (typed: Partial<typeof purchase>) => {
    vi.setSystemTime(Date.now() + 1_000);
    await savePurchase({ ...purchase, ...typed, purchaseId });
  };

  await savePurchase({ ...purchase, newPurchaseId: purchaseId });
  const [refused] = await posDatabase.syncMutations.toArray();
  await edit({ lines: [typedLine(1, 12), typedLine(2, 12), belts] });
  await edit({ lines: [typedLine(1, 15), typedLine(2, 15), belts, typedLine(4, 7)] });
  const refusal = { status: 'rejected', lastErrorCode: 'x', authoritativeRefreshAt: 1 } as const;
  await posDatabase.syncMutations.update(refused?.id ?? '', refusal);
  await discardFailedMutation(refused?.id ?? '', () => undefined);

  vi.setSystemTime(Date.now() + 1_000);
  const anew = { ...head, supplierId: otherSupplierId, lines: [typedLine(1, 12), coats] };
  await savePurchase({ ...anew, newPurchaseId: purchaseId });
  const { purchases, lines } = await readBooks();
  await posDatabase.purchases.bulkPut(purchases);
  await posDatabase.purchaseLines.bulkPut(lines);
  await posDatabase.syncMutations.where('status').equals('queued').delete();
  expect(await releaseWhatHasGround(await loadUnresolvedMutations())).toBe(true);

  const books = await readBooks();
  expect(books.purchases).toMatchObject([{ supplierId: otherSupplierId }]);
  expect(books.lines.map((line) => [line.modelName, line.orderedQuantityPieces])).toEqual([
    ['Товар 1', 12],
    ['Товар 2', 15],
    ['Товар 4', 7],
  ]);
});

/** The server has all that waits. */
async function takeAll() {
  for (const mutation of await loadUnresolvedMutations()) {
    for (const { table, payload } of pendingChangesOf(mutation)) await posDatabase.table(table).put(payload);
  }
  await posDatabase.syncMutations.clear();
  await posDatabase.localPendingChanges.clear();
}

test('what waits for a refused receipt goes out over the purchase of today, and is not received twice', async () => {
  await openProcurementShop('owner');
  renewCommandsBy(async () => commandRenewals);
  const head = { supplierId, mode: 'operational', orderedDayKey: today(), note: null } as const;
  const colours = ['Красный', 'Чёрный', 'Синий'].map((color) => lineInput({ color }));
  const purchaseId = await savePurchase({ ...head, lines: colours });
  await takeAll();
  const { lines } = await readBooks();

  const elsewhere = Date.now() + 1_000;
  vi.setSystemTime(elsewhere + 1_000);
  for (const { id } of lines) await receive({ purchaseId, purchaseLineId: id }, 5);
  const [red] = await loadUnresolvedMutations();
  if (red?.command.type !== 'purchase.receive') throw new Error('The receipts wait for the server.');
  const { receipt } = red.command.payload;
  for (const [place, line] of [lines[0], lines[2]].entries()) {
    const other = { id: testId(300 + place), purchaseLineId: line?.id ?? '', createdAt: elsewhere };
    await posDatabase.purchaseReceipts.add({ ...receipt, ...other });
  }
  await posDatabase.purchases.update(purchaseId, { updatedAt: elsewhere });
  const refusal = { status: 'conflict', lastErrorCode: 'x', authoritativeRefreshAt: 1 } as const;
  await posDatabase.syncMutations.update(red.id, refusal);
  await discardFailedMutation(red.id, () => undefined);

  const [renewed, repeated] = await loadUnresolvedMutations();
  expect(renewed?.command).toMatchObject({ type: 'purchase.receive', baseUpdatedAt: elsewhere });
  if (repeated?.command.type !== 'purchase.receive') throw new Error('It waits to be asked about.');
  const { payload, baseUpdatedAt } = repeated.command;
  const made = { payload, baseUpdatedAt, basis: repeated.basis };
  await expect(commandRenewals['purchase.receive'](made, [])).rejects.toThrow('уже приняли: 5 шт.');
  const ofOlderVersion = commandRenewals['purchase.receive']({ payload, baseUpdatedAt }, []);
  await expect(ofOlderVersion).rejects.toThrow('уже приняли: 5 шт.');
});

const cargoItemId = testId(400);
const bookings = {
  receipt: (line: OrderedLine) => receive(line, 5),
  'receipt from a cargo': (line: OrderedLine) => receive(line, 5, { cargoItemId }),
  shortage: (line: OrderedLine) =>
    recordPurchaseShortage({ ...line, quantityPieces: 5, dayKey: today(), note: null }),
};

test.each([
  ['receipt', 'receipt', 'уже приняли: 5 шт.'],
  ['receipt', 'receipt from a cargo', 'уже приняли: 5 шт.'],
  ['receipt from a cargo', 'receipt', 'уже приняли: 5 шт.'],
  ['shortage', 'shortage', 'уже есть другая запись'],
] as const)(
  'where the server refuses to take a %s back, the %s that was made in its place is asked about',
  async (first, second, question) => {
    await openProcurementShop('owner');
    renewCommandsBy(async () => commandRenewals);
    const line = await order();
    await takeAll();
    const cargoItem = { id: cargoItemId, purchaseLineId: line.purchaseLineId, allocatedQuantityPieces: 10 };
    await posDatabase.procurementCargoItems.add(testCargoItem(cargoItem));
    const bookedId = await bookings[first](line);
    await takeAll();
    const { updatedAt } = (await posDatabase.purchases.get(line.purchaseId)) ?? {};

    vi.setSystemTime(Date.now() + 1_000);
    await (first === 'shortage' ? deletePurchaseShortage : voidPurchaseReceipt)(bookedId);
    await bookings[second](line);
    const [takingBack] = await loadUnresolvedMutations();
    if (!takingBack) throw new Error('It waits for the server.');
    const refusal = { status: 'rejected', lastErrorCode: 'x', authoritativeRefreshAt: 1 } as const;
    await posDatabase.syncMutations.update(takingBack.id, refusal);
    // Nor can more be booked before it is decided.
    await expect(bookings[second](line)).rejects.toThrow('не принял отмену');
    await discardFailedMutation(takingBack.id);

    const [anew] = await loadUnresolvedMutations();
    if (!anew || !isRenewable(anew.command.type)) throw new Error('It is made anew.');
    // Over the purchase of today the server would take it, and nobody would be asked.
    expect(anew.command.baseUpdatedAt).not.toBe(updatedAt);
    const renew = commandRenewals[anew.command.type] as RenewCommand<CommandType>;
    const made = { ...anew.command, basis: anew.basis };
    await expect(renew(made, [])).rejects.toThrow(question);
    // Had it been taken back, there would be nothing to ask.
    const { baseUpdatedAt } = made;
    await expect(renew(made, pendingChangesOf(takingBack))).resolves.toMatchObject({ baseUpdatedAt });
  },
);

test.each([
  { daysOffline: 1, elsewhere: 7, retyped: [5, 4, 3], left: 1 },
  // Two of them turn out to be the same pieces.
  { daysOffline: 0, elsewhere: 12, retyped: [5], left: 3 },
])(
  'of the receipts of a cargo of which another phone took $elsewhere, $retyped are typed again',
  async ({ daysOffline, elsewhere, retyped, left }) => {
    await openProcurementShop('owner');
    renewCommandsBy(async () => commandRenewals);
    const line = await order();
    await takeAll();
    const cargoItem = testCargoItem({ purchaseLineId: line.purchaseLineId, allocatedQuantityPieces: 20 });
    await posDatabase.procurementCargoItems.add(cargoItem);
    const take = (pieces: number, receivedDayKey = today()) => {
      vi.setSystemTime(Date.now() + 1_000);
      return receive(line, pieces, { cargoItemId: cargoItem.id, receivedDayKey });
    };

    for (const pieces of [5, 4, 3]) await take(pieces, addDaysToDayKey(today(), -daysOffline));
    const [first] = await loadUnresolvedMutations();
    if (first?.command.type !== 'purchase.receive') throw new Error('The receipts wait for the server.');
    const updatedAt = Date.now() + 1_000;
    const { receipt } = first.command.payload;
    const other = {
      id: testId(300),
      receivedQuantityPieces: elsewhere,
      receivedAt: dayKeyToNoonUtc(today()),
    };
    await posDatabase.purchaseReceipts.add({ ...receipt, ...other });
    await posDatabase.procurementCargoItems.update(cargoItem.id, { allocatedQuantityPieces: 20 - elsewhere });
    await posDatabase.purchases.update(line.purchaseId, { updatedAt });
    await posDatabase.productVariants.update(receipt.variantId ?? '', { updatedAt });

    for (const pieces of [5, 4, 3]) {
      const [refused] = await loadUnresolvedMutations();
      // Over the purchase of today the server would take it, and nobody would be asked.
      expect(refused?.command.baseUpdatedAt).not.toBe(updatedAt);
      // The first had set it, over the one that another phone still has.
      const { wholesalePriceUzs } = receipt;
      expect(refused?.command.payload).toMatchObject({ receipt: { wholesalePriceUzs } });
      const refusal = { status: 'conflict', lastErrorCode: 'x', authoritativeRefreshAt: 1 } as const;
      await posDatabase.syncMutations.update(refused?.id ?? '', refusal);
      await discardFailedMutation(refused?.id ?? '', () => undefined);
      if (retyped.includes(pieces)) await take(pieces);
    }
    expect((await readBooks()).cargoItems).toMatchObject([{ allocatedQuantityPieces: left }]);
  },
);

test('two deliveries of a purchase that was entered anew go out one after the other over what it is then', async () => {
  await openProcurementShop('owner');
  renewCommandsBy(async () => commandRenewals);
  const [purchaseId, purchaseLineId] = [testId(200), testId(201)];
  const enter = () => {
    vi.setSystemTime(Date.now() + 1_000);
    const lines = [lineInput({ id: purchaseLineId, modelName: 'Куртка' })];
    const head = { supplierId, mode: 'operational', orderedDayKey: today(), note: null } as const;
    return savePurchase({ ...head, lines, newPurchaseId: purchaseId });
  };
  /** As the server does, which refuses what was made over an older purchase. */
  const takeQueued = async () => {
    for (const mutation of await loadUnresolvedMutations()) {
      if (mutation.status !== 'queued') continue;
      const purchase = await posDatabase.purchases.get(purchaseId);
      expect(mutation.command.baseUpdatedAt).toBe(purchase?.updatedAt ?? null);
      for (const { table, payload } of pendingChangesOf(mutation))
        await posDatabase.table(table).put(payload);
      await posDatabase.syncMutations.delete(mutation.id);
      await posDatabase.localPendingChanges.where('mutationId').equals(mutation.id).delete();
    }
  };

  await enter();
  for (const pieces of [5, 3]) await receive({ purchaseId, purchaseLineId }, pieces);
  const [refused] = await loadUnresolvedMutations();
  const refusal = { status: 'rejected', lastErrorCode: 'x', authoritativeRefreshAt: 1 } as const;
  await posDatabase.syncMutations.update(refused?.id ?? '', refusal);
  await discardFailedMutation(refused?.id ?? '', () => undefined);
  await enter();
  await takeQueued();
  while (await releaseWhatHasGround(await loadUnresolvedMutations())) await takeQueued();

  expect(await loadUnresolvedMutations()).toEqual([]);
  const { receipts, onHand } = await readBooks();
  expect(receipts.map(({ receivedQuantityPieces }) => receivedQuantityPieces)).toEqual([5, 3]);
  expect(onHand.get(receipts[0]?.variantId ?? '')).toBe(8);
});
