import { afterEach, describe, expect, test, vi } from 'vitest';
import { owedToSuppliers } from '../../tests/journeys/books';
import { type Random, randomSource } from '../../tests/random';
import { type Business, createBusiness, listOf, writeRow } from '../../tests/server/business';
import { applyCommand } from '../../tests/server/commands';
import { posDatabase } from '../store/database';
import { isNotVoided } from '../store/record-lists';
import { testNow } from '../store/test-device';
import { sortMutationsByCreation } from '../sync/queue/mutations';
import { closeDevice, type DeviceMode } from '../sync/test-modes';
import { saveCargo } from './commands/cargoes';
import { archivePurchase } from './commands/purchase-archive';
import { purchaseFieldsOf } from './commands/purchase-form';
import { deletePurchase, savePurchase } from './commands/purchases';
import { voidPurchaseReceipt } from './commands/receipt-voids';
import {
  correct,
  lineInput,
  openProcurementShop,
  order,
  readBooks,
  receive,
  shopProduct,
  shopVariant,
  supplierId,
  today,
} from './commands/shop-fixtures';
import { deletePurchaseShortage, recordPurchaseShortage } from './commands/shortages';
import { createSupplierPayment, reverseSupplierPayment } from './commands/supplier-payments';
import { supplierLedger } from './ledger/supplier-ledger';
import { sumLedgerAmounts } from './rules/amounts';
import { lineOpenQuantity, lineReceivedQuantity } from './rules/line-quantities';
import { purchaseStatus } from './rules/statuses';

afterEach(closeDevice);

type Books = Awaited<ReturnType<typeof readBooks>>;
/** Corrections take the oldest pieces first: these go before any that a receipt brought. */
const oldPieces = 100;

const sum = (numbers: readonly number[]) => numbers.reduce((total, number) => total + number, 0);

function checkEverything(step: string, books: Books): void {
  const [supplier] = books.suppliers;
  if (!supplier) throw new Error('He is there from the start.');
  expect(sumLedgerAmounts(supplierLedger({ supplier, ...books })), `${step}: balance`).toBe(
    owedToSuppliers(books),
  );

  const received = sum(
    books.lines.map(({ id }) => {
      const pieces = lineReceivedQuantity({ purchaseLineId: id, ...books });
      expect(pieces, `${step}: received`).toBeGreaterThanOrEqual(0);
      return pieces;
    }),
  );
  expect(books.onHand.get(shopVariant.id), `${step}: stock`).toBe(oldPieces + received);
  expect(sum([...books.lotBalances.values()]), `${step}: lots`).toBe(oldPieces + received);
  expect(Math.min(...books.lotBalances.values()), `${step}: every lot`).toBeGreaterThanOrEqual(0);

  for (const purchase of books.purchases) {
    const isClosed = purchaseStatus({ purchase, ...books }) === 'closed';
    expect(purchase.closedAt !== null, `${step}: closed`).toBe(isClosed);
  }
}

const lineOf = ({ id, purchaseId }: Books['lines'][number]) => ({ purchaseId, purchaseLineId: id });
const entry = () => ({ dayKey: today(), note: null });

/** `earlier` is what a form that has been open for a while still shows. */
const actions: ((random: Random, books: Books, earlier: Books) => Promise<unknown>)[] = [
  async (random, { lines }) => {
    // With two lines each of them goes through much.
    if (lines.length > 1) return;
    await order({ linkedProductId: shopProduct.id, orderedQuantityPieces: 1 + random.upTo(30) });
  },
  async (random, { lines, cargoItems }) => {
    const line = random.pick(lines);
    const item = cargoItems.find(({ purchaseLineId }) => purchaseLineId === line?.id);
    const cargoItemId = item && random.chance(0.7) ? item.id : null;
    if (line) await receive(lineOf(line), 1 + random.upTo(20), { cargoItemId });
  },
  async (random, { lines, ...history }) => {
    const line = random.pick(lines);
    const open = line ? Math.max(1, lineOpenQuantity({ line, ...history })) : 0;
    if (line) await receive(lineOf(line), open + random.upTo(5));
  },
  async (random, { receipts }) => {
    const receipt = random.pick(receipts);
    if (receipt) await voidPurchaseReceipt(receipt.id);
  },
  async (random, { lines }) => {
    const line = random.pick(lines);
    const quantityPieces = 1 + random.upTo(8);
    if (line) await recordPurchaseShortage({ ...lineOf(line), ...entry(), quantityPieces });
  },
  async (random, { shortages }) => {
    const shortage = random.pick(shortages);
    if (shortage) await deletePurchaseShortage(shortage.id);
  },
  async (random, { lines }) => {
    const line = random.pick(lines);
    const quantityDeltaPieces = random.upTo(12) - 8;
    const amountLocalDelta = random.pick([0, 0, -5_000, 7_500]) ?? 0;
    if (line) await correct(lineOf(line), { quantityDeltaPieces, amountLocalDelta });
  },
  async (random, { lines, cargoItems }) => {
    const line = random.pick(lines);
    const item = random.pick(cargoItems);
    const allocatedQuantityPieces = random.upTo(12);
    const target = item && random.chance(0.5) ? { cargoId: item.cargoId } : {};
    const items = item && target.cargoId ? [{ id: item.id, purchaseLineId: item.purchaseLineId }] : [];
    const added = line && items.length === 0 ? [{ purchaseLineId: line.id }] : items;
    await saveCargo({
      ...target,
      cargoKind: 'bag',
      label: null,
      estimatedArrivalDayKey: null,
      totalCostUsd: 0,
      note: null,
      items: added.map((wanted) => ({ ...wanted, allocatedQuantityPieces })),
    });
  },
  (random) => createSupplierPayment({ supplierId, ...entry(), amountLocal: 1 + random.upTo(900_000) }),
  async (random, { payments }) => {
    const payment = random.pick(payments);
    if (payment) await reverseSupplierPayment({ paymentId: payment.id, ...entry() });
  },
  async (random, { purchases }) => {
    const purchase = random.pick(purchases);
    const offsetSupplierBalance = random.chance(0.5);
    if (purchase && random.chance(0.3))
      await archivePurchase(purchase.id, 'Дубль', { offsetSupplierBalance });
  },
  async (random, { purchases }) => {
    const purchase = random.pick(purchases);
    if (purchase) await deletePurchase(purchase.id);
  },
  async (random, _books, earlier) => {
    const purchase = random.pick(earlier.purchases);
    if (!purchase) return;
    const shown = earlier.lines.filter(({ purchaseId }) => purchaseId === purchase.id);
    const opened = purchaseFieldsOf(purchase, shown);
    const [first, ...others] = opened.lines;
    const added = lineInput({ linkedProductId: shopProduct.id, orderedQuantityPieces: 1 + random.upTo(9) });
    const edited = first && { ...first, orderedQuantityPieces: 1 + random.upTo(40) };
    const lines = random.pick([[...opened.lines, added], others, edited ? [edited, ...others] : []]) ?? [];
    await savePurchase({ ...opened, purchaseId: purchase.id, opened, lines });
  },
];

/** The server gets every command in its order, and has to end with what the phone shows. */
async function checkServer(start: Books, shown: Books): Promise<void> {
  const business: Business = { ...createBusiness(testNow), rows: new Map(), changes: [] };
  const rowsAtStart = {
    suppliers: start.suppliers,
    products: start.products,
    productVariants: start.variants,
    stockLots: start.lots,
    stockMovements: start.stockMovements,
  };
  for (const [table, rows] of Object.entries(rowsAtStart)) {
    for (const row of rows) writeRow(business, table as keyof typeof rowsAtStart, row, testNow);
  }
  const journal = new Map();
  for (const { command } of sortMutationsByCreation(await posDatabase.syncMutations.toArray())) {
    expect(applyCommand(business, journal, command), command.type).toMatchObject({ status: 'applied' });
  }
  const byId = (rows: readonly { id: string }[]) => new Map(rows.map((row) => [row.id, row]));
  const kept = (rows: Books['shortages']) => byId(rows.filter(isNotVoided));
  expect(byId(listOf(business, 'purchases'))).toEqual(byId(shown.purchases));
  expect(byId(listOf(business, 'purchaseLines'))).toEqual(byId(shown.lines));
  expect(byId(listOf(business, 'purchaseReceipts'))).toEqual(byId(shown.receipts));
  expect(kept(listOf(business, 'purchaseShortages'))).toEqual(kept(shown.shortages));
  expect(byId(listOf(business, 'procurementCargoItems'))).toEqual(byId(shown.cargoItems));
  expect(byId(listOf(business, 'stockMovements'))).toEqual(byId(shown.stockMovements));
}

describe.each<{ mode: DeviceMode; seeds: number }>([
  { mode: 'demo', seeds: 6 },
  { mode: 'owner', seeds: 3 },
])('$mode', ({ mode, seeds }) => {
  test('after every step of a random week stock, lots, received pieces and balances are what the records say', async () => {
    const done = new Set<number>();
    for (let seed = 1; seed <= seeds; seed += 1) {
      await openProcurementShop(mode, oldPieces);
      const random = randomSource(seed);
      const start = await readBooks();
      let books = start;
      let earlier = start;
      let now = testNow;
      for (let step = 0; step < 50; step += 1) {
        now += random.upTo(3 * 3_600_000);
        // The clock of the phone is now and then set back.
        vi.setSystemTime(now - (random.chance(0.2) ? 600_000 : 0));
        const index = random.upTo(actions.length);
        if (random.chance(0.3)) earlier = books;
        const refusal = await actions[index]?.(random, books, earlier).then(
          () => done.add(index) && null,
          (error: Error) => error.message,
        );
        books = await readBooks();
        checkEverything(`seed ${seed}, step ${step}, action ${index} ${refusal ?? ''}`, books);
      }
      if (mode === 'owner') await checkServer(start, books);
    }
    expect(done.size, 'every kind of change went through').toBe(actions.length);
  }, 180_000);
});
