import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest';
import { hashCommandPayload } from '../../domain/commands/payload-hash';
import { sampleProduct } from '../../domain/commands/sample-records';
import { addDaysToDayKey, toDayKey } from '../../domain/format/days';
import { defaultStoreLocationId } from '../../domain/records/locations';
import { posDatabase } from '../../store/database';
import { loadOverlayPendingChanges } from '../../store/overlay';
import { projectedStockByVariant } from '../../store/stock-balances';
import { loadStockAvailabilityProjections } from '../../store/table-readers';
import { testBusinessId, testId, testNow, testStoreId } from '../../store/test-device';
import { pullChanges } from '../../sync/exchange/pull';
import { buildSyncCommand, submitSyncCommand } from '../../sync/queue/sync-command';
import { pullPage, serve, upsert } from '../../sync/test-server';
import {
  closeShop,
  debtProjection,
  fillDraft,
  firstCustomerId,
  openShop,
  readBalance,
  readShop,
  shopVariant,
} from '../accounting-fixtures';
import {
  addVariantToSaleDraft,
  appendSaleDraftLine,
  findSaleDraft,
  setSaleDraftLinePrice,
  setSaleDraftLineQuantity,
  updateSaleDraftDetails,
} from '../drafts/draft-store';
import { writeManualDayKey } from '../drafts/manual-days';
import { recordSettlement } from '../payments/settlements';
import { openCorrectionDraft, saveCorrection } from '../voids/corrections';
import { closeFinalizedDraft, finalizeSale } from './finalize-sale';
import type { FinalizeRequest } from './prepare-finalize';

afterEach(closeShop);

const unpaid = { paymentAmountNow: 0, paymentMethod: null } satisfies Partial<FinalizeRequest>;
const inCash = (paymentAmountNow: number) => ({ paymentAmountNow, paymentMethod: 'cash' as const });
const lastCommand = async () => (await posDatabase.syncMutations.orderBy('createdAt').last())?.command;

describe.each(['demo', 'owner'] as const)('%s', (mode) => {
  beforeEach(() => openShop(mode));

  test('credit pays first, then money; what is too much becomes credit', async () => {
    await recordSettlement({ customerId: firstCustomerId, paymentAmount: 300, paymentMethod: 'card' });
    const { saleId } = await finalizeSale({ draftId: await fillDraft({ quantity: 10 }), ...inCash(900) });
    const { sales, payments, paymentAllocations } = await readShop();
    expect(sales.find(({ id }) => id === saleId)).toMatchObject({ paidTotal: 1_000, debtRemaining: 0 });
    expect(payments.map(({ amount }) => amount).sort()).toEqual([300, 900]);
    expect(paymentAllocations.map(({ amount }) => amount).sort()).toEqual([300, 700]);
    expect(await readBalance()).toEqual({ debt: 0, credit: 200 });
  });

  test('money for a sale that a discount made free stays with the customer', async () => {
    const draftId = await fillDraft({ quantity: 5 });
    await finalizeSale({ draftId, ...inCash(500), purchaseDiscountAmount: 500 });
    expect(await readBalance()).toEqual({ debt: 0, credit: 500 });
  });

  test('a cart from before midnight is sold on the new day, unless its day was chosen', async () => {
    const dayBefore = addDaysToDayKey(toDayKey(testNow), -1);
    const openedBefore = async () => {
      const draftId = await fillDraft();
      await posDatabase.saleDrafts.update(draftId, {
        dayKey: dayBefore,
        createdAt: testNow - 24 * 3_600_000,
      });
      return draftId;
    };
    await finalizeSale({ draftId: await openedBefore(), ...unpaid });
    const chosen = await openedBefore();
    writeManualDayKey(chosen, dayBefore);
    await finalizeSale({ draftId: chosen, ...unpaid, additionalDebtAmount: 1 });
    const days = (await readShop()).sales.map(({ dayKey }) => dayKey);
    expect(days.sort()).toEqual([dayBefore, dayBefore, toDayKey(testNow)]);
  });

  test('a debt without goods comes with the sale, in its own record', async () => {
    const result = await finalizeSale({
      draftId: await fillDraft(),
      ...unpaid,
      additionalDebtAmount: 150,
    });
    expect(result).toMatchObject({ outstandingAmount: 250, customerCreditAmount: 0 });
    const added = (await readShop()).sales.find(({ id }) => id !== result.saleId);
    expect(added).toMatchObject({ note: 'Doziv', originType: 'opening-balance', total: 150 });
    expect(await readBalance()).toEqual({ debt: 250, credit: 0 });
  });

  test('the lots pay with their own cost, and returned goods come back as new ones', async () => {
    const draftId = await fillDraft({ quantity: 4_999 });
    const [line] = (await posDatabase.saleDrafts.get(draftId))?.lines ?? [];
    if (!line) throw new Error('The draft has a line.');
    await appendSaleDraftLine(draftId, { ...line, id: testId(80), quantity: 3 });
    await finalizeSale({ draftId, ...unpaid });
    await finalizeSale({ draftId: await fillDraft({ saleType: 'return' }), ...unpaid, refundMethod: 'cash' });

    const { saleLines, stockMovements } = await readShop();
    const costs = new Map(
      saleLines.map(({ quantity, costTotal, profitTotal }) => [quantity, [costTotal, profitTotal]]),
    );
    expect(costs).toEqual(
      new Map([
        [4_999, [299_940, 199_960]],
        [3, [200, 100]],
        [1, [60, -40]],
      ]),
    );
    const taken = stockMovements.filter(({ refSaleId }) => refSaleId !== null);
    expect(taken.map(({ quantityDelta }) => quantityDelta).sort((a, b) => a - b)).toEqual([
      -4_999, -2, -1, 1,
    ]);
    expect(taken.every(({ lotId }) => lotId !== null)).toBe(true);
  });

  test('the goods stay in the order in which they were entered, also when the sale is corrected', async () => {
    const draftId = await fillDraft();
    const entered = [1, 2, 3, 4, 5, 6];
    for (const quantity of entered.slice(1)) {
      await addVariantToSaleDraft({ draftId, variantId: shopVariant.id, quantity, forceNewLine: true });
    }
    const { saleId } = await finalizeSale({ draftId, ...unpaid });
    expect((await readShop()).saleLines.map(({ quantity }) => quantity)).toEqual(entered);
    const correction = await findSaleDraft(await openCorrectionDraft(saleId));
    expect(correction?.lines.map(({ quantity }) => quantity)).toEqual(entered);
  });

  test('a refused sale leaves the draft open and nothing written', async () => {
    await finalizeSale({ draftId: await fillDraft(), ...unpaid });
    const before = await readShop();
    const draftId = await fillDraft();
    const refused = (request: Partial<FinalizeRequest>) =>
      expect(finalizeSale({ draftId, ...unpaid, ...request })).rejects;

    await refused({}).toThrow(
      'Такая продажа для этого клиента уже оформлена сегодня в 17:00. Совпадают клиент, сумма и товары.',
    );
    await refused({ additionalDebtAmount: -1 }).toThrow(
      'Доплата к долгу должна быть целым числом и не меньше нуля.',
    );
    await updateSaleDraftDetails({ draftId, saleType: 'retail' });
    await refused({ ...inCash(100), additionalDebtAmount: 1 }).toThrow(
      'Для доплаты к долгу нужна обычная продажа с выбранным клиентом.',
    );
    await posDatabase.productVariants.delete(shopVariant.id);
    await refused({}).toThrow('Один или несколько вариантов из черновика уже не существуют.');
    expect(await readShop()).toEqual(before);
    expect((await posDatabase.saleDrafts.get(draftId))?.status).toBe('draft');
  });

  test('who takes the same again gets it as the refusal says, for the same sum', async () => {
    const again = async (request: Partial<FinalizeRequest>, finalUnitPrice?: number) => {
      const draftId = await fillDraft();
      const lineId = (await findSaleDraft(draftId))?.lines[0]?.id ?? '';
      if (finalUnitPrice) await setSaleDraftLinePrice(draftId, lineId, finalUnitPrice);
      return finalizeSale({ draftId, ...unpaid, ...request });
    };
    await again({});
    await expect(again({})).rejects.toThrow('поднимите цену ещё на шаг и прибавьте разницу к скидке');
    await again({ purchaseDiscountAmount: 5 }, 105);
    expect((await readShop()).sales.map(({ total }) => total)).toEqual([100, 100]);
  });

  test('a draft is finalized once, however fast the taps come', async () => {
    const draftId = await fillDraft();
    const taps = await Promise.allSettled([1, 2].map(() => finalizeSale({ draftId, ...unpaid })));
    expect(taps.map(({ status }) => status).sort()).toEqual(['fulfilled', 'rejected']);
    expect((await readShop()).sales).toHaveLength(1);
  });

  test('goods whose product was merged into another meanwhile are sold as that one', async () => {
    const draftId = await fillDraft({ quantity: 3 });
    const main = { ...shopVariant, id: testId(65), productId: testId(64) };
    await posDatabase.products.add(sampleProduct({ id: main.productId, modelName: 'Куртка 2' }));
    await posDatabase.productVariants.bulkPut([main, { ...shopVariant, mergedIntoVariantId: main.id }]);
    await posDatabase.stockLots.toCollection().modify({ variantId: main.id });
    await posDatabase.stockMovements.toCollection().modify({ variantId: main.id });

    await addVariantToSaleDraft({ draftId, variantId: main.id });
    await finalizeSale({ draftId, ...unpaid });
    expect((await readShop()).saleLines).toMatchObject([
      { variantId: main.id, itemLabel: 'Куртка 2', quantity: 4 },
    ]);
  });

  test('a hidden customer buys nothing', async () => {
    const draftId = await fillDraft();
    await posDatabase.customers.update(firstCustomerId, { deletedAt: 1 });
    await expect(finalizeSale({ draftId, ...unpaid })).rejects.toThrow(
      'Выбранный клиент уже скрыт. Выберите другого клиента или уберите привязку.',
    );
  });
});

test('a seller leaves lots, costs and the customer’s credit to the server', async () => {
  await openShop('seller');
  await posDatabase.customerDebtProjections.put(debtProjection(firstCustomerId, { creditBalance: 80 }));
  const draftId = await fillDraft();
  const draft = await posDatabase.saleDrafts.get(draftId);
  vi.setSystemTime(testNow + 5);
  await finalizeSale({ draftId, ...inCash(5) });

  const command = await lastCommand();
  expect(command).toMatchObject({
    type: 'sale.finalize',
    baseUpdatedAt: draft?.updatedAt,
    payload: {
      inventoryResolution: 'server',
      customerCreditResolution: 'server',
      sale: { storeId: testStoreId, paidTotal: 85, debtRemaining: 15, finalizedByRole: 'seller' },
      saleLines: [{ costTotal: 0, profitTotal: 100 }],
      saleLineLotAllocations: [],
      stockMovements: [{ lotId: null, quantityDelta: -1 }],
      paymentAllocations: [{ amount: 5 }],
    },
  });
  expect(command?.payload).not.toHaveProperty('deferredCustomerCredit');
  expect(command && hashCommandPayload(command)).toBe(command?.payloadHash);
  const { debtProjections } = await readShop();
  expect(debtProjections.find(({ customerId }) => customerId === firstCustomerId)).toMatchObject({
    outstandingBalance: 15,
    creditBalance: 0,
  });
  await expect(setSaleDraftLineQuantity(draftId, draft?.lines[0]?.id ?? '', 2)).rejects.toThrow(
    'Этот черновик уже оформлен и больше не редактируется.',
  );

  const tooMuch = await fillDraft({ quantity: 10_000 });
  await expect(finalizeSale({ draftId: tooMuch, ...unpaid })).rejects.toThrow(
    'В магазине не хватает остатка по позициям: Куртка.',
  );
});

test('a seller sells what the server counts; without a connection it is gone from the shown stock, once', async () => {
  await openShop('seller');
  const counted = (quantityOnHand: number) => ({
    id: testId(95),
    businessId: testBusinessId,
    storeId: testStoreId,
    locationId: defaultStoreLocationId,
    variantId: shopVariant.id,
    quantityOnHand,
    opaqueLotKey: null,
    updatedAt: 1,
  });
  const shownStock = async (variantIds?: string[]) =>
    projectedStockByVariant(
      await loadStockAvailabilityProjections(await loadOverlayPendingChanges(), variantIds),
    ).get(shopVariant.id);
  await posDatabase.stockAvailabilityProjections.put(counted(5));
  // The pieces were brought by somebody whose movements he never gets.
  await posDatabase.stockMovements.clear();
  const sell = async (quantity: number) =>
    finalizeSale({ draftId: await fillDraft({ quantity }), ...unpaid });
  const { saleId } = await sell(4);
  await expect(sell(2)).rejects.toThrow('В магазине не хватает остатка по позициям: Куртка.');
  const draftId = await openCorrectionDraft(saleId);
  await setSaleDraftLineQuantity(draftId, (await findSaleDraft(draftId))?.lines[0]?.id ?? '', 3);
  await saveCorrection({ draftId, ...unpaid });
  expect([await shownStock(), await shownStock([shopVariant.id])]).toEqual([2, 2]);

  await posDatabase.syncMutations.toCollection().modify({ status: 'acked_needs_pull', answeredCursor: 9 });
  serve({ pull: () => pullPage({ changes: [upsert('stockAvailabilityProjections', counted(2))] }) });
  await pullChanges();
  expect(await shownStock()).toBe(2);
});

test('a draft from before there were stores is sold in the store that shows it', async () => {
  await openShop('owner');
  const draftId = await fillDraft();
  await posDatabase.saleDrafts.update(draftId, { storeId: null });
  await finalizeSale({ draftId, ...unpaid });
  expect(await lastCommand()).toMatchObject({ payload: { finalizedDraft: { storeId: testStoreId } } });
});

test('what another window puts into the draft meanwhile is not lost', async () => {
  await openShop('owner');
  const draftId = await fillDraft();
  const draft = await posDatabase.saleDrafts.get(draftId);
  if (!draft) throw new Error('The draft is there.');
  const { run } = closeFinalizedDraft({ finalizedDraft: { ...draft, status: 'finalized' } }, draft);
  vi.setSystemTime(testNow + 5);
  await addVariantToSaleDraft({ draftId, variantId: shopVariant.id });
  await expect(run()).rejects.toThrow(
    'Черновик изменился, пока его оформляли. Проверьте его и оформите ещё раз.',
  );
  expect(await posDatabase.saleDrafts.get(draftId)).toMatchObject({
    status: 'draft',
    lines: [{ quantity: 2 }],
  });
});

test.each(['owner', 'seller'] as const)(
  'the new customer of an offline %s owes what its rows say, before the server has heard of him',
  async (role) => {
    await openShop(role);
    const customer = await posDatabase.customers.get(firstCustomerId);
    if (!customer) throw new Error('The customer is there.');
    await posDatabase.customers.clear();
    await posDatabase.customerDebtProjections.clear();
    const payload = { customer: { ...customer, searchText: 'клиент' } };
    await submitSyncCommand({ command: await buildSyncCommand({ type: 'customer.upsert', payload }) });

    await recordSettlement({ customerId: customer.id, paymentAmount: 100, paymentMethod: 'cash' });
    const { outstandingAmount } = await finalizeSale({
      draftId: await fillDraft({ quantity: 3 }),
      ...unpaid,
    });
    expect(outstandingAmount).toBe(200);
    const { debtProjections } = await readShop();
    expect(debtProjections).toMatchObject([{ outstandingBalance: 200, creditBalance: 0 }]);
  },
);

test('only a customer whom the server knows waits for its balance', async () => {
  await openShop('owner');
  await posDatabase.customerDebtProjections.clear();
  await finalizeSale({ draftId: await fillDraft(), ...unpaid });
  expect((await readShop()).debtProjections).toEqual([]);
});
