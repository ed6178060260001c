import { afterEach, expect, test, vi } from 'vitest';
import { randomSource } from '../../tests/random';
import {
  type Business,
  listOf,
  type Member,
  rowsOf,
  settleCustomers,
  writeRow,
} from '../../tests/server/business';
import type { Call } from '../../tests/server/calls';
import { applyCommand, type Journal } from '../../tests/server/commands';
import { pull } from '../../tests/server/pull';
import {
  closeShop,
  fillDraft,
  firstCustomerId,
  openShop,
  readShop,
  secondCustomerId,
  shopVariant,
  startingStock,
} from '../accounting/accounting-fixtures';
import {
  findSaleDraft,
  setSaleDraftLineQuantity,
  updateSaleDraftDetails,
} from '../accounting/drafts/draft-store';
import { finalizeSale } from '../accounting/finalize/finalize-sale';
import { recordSettlement } from '../accounting/payments/settlements';
import { openCorrectionDraft, saveCorrection } from '../accounting/voids/corrections';
import { correctDebtEntry, voidSale } from '../accounting/voids/void-mutators';
import { saveProductTags } from '../catalog/editing/product-tags';
import type { SyncedTable } from '../domain/commands/change-records';
import type { SaleFinalizePayload } from '../domain/commands/sale-commands';
import type { SyncMutation } from '../domain/commands/sync-records';
import type { SyncCommand } from '../domain/commands/wire';
import { generateUuid } from '../domain/records/ids';
import type { CustomerDebtProjection } from '../domain/records/projections';
import { setVariantActive } from '../inventory/variant-settings';
import { businessDataTables } from '../store/change-writer';
import { posDatabase } from '../store/database';
import { owedBy } from '../store/debt-projections';
import { stockBalanceByVariant } from '../store/stock-balances';
import { testBusinessId, testNow, testStoreId } from '../store/test-device';
import { discardFailedMutation } from '../sync/exchange/recovery';
import { resendRejectedMutation } from '../sync/exchange/resend';
import { runSync } from '../sync/exchange/run-sync';
import { loadUnresolvedMutations } from '../sync/queue/mutation-store';
import { awaitsGround, isFailed } from '../sync/queue/mutations';
import { registerSyncRun } from '../sync/queue/queue';
import { answerRequests } from '../sync/test-network';
import { createCustomer } from './editing/create-customer';
import { updateCustomer } from './editing/update-customer';

afterEach(closeShop);

interface Sold {
  quantity: number;
  debt: number;
  customerId: string;
}

const newestCommand = async () => (await posDatabase.syncMutations.orderBy('createdAt').last())?.command;

/** The stand-in server with the rows of this shop. It refuses each command that `isRefused` picks, for good. */
async function serveShop(isRefused: () => boolean): Promise<Business> {
  const ids = { id: testBusinessId, generation: generateUuid(), epoch: generateUuid() };
  const business: Business = { ...ids, members: [], rows: new Map(), changes: [] };
  for (const table of businessDataTables) {
    for (const row of await table.toArray()) writeRow(business, table.name as SyncedTable, row, testNow);
  }
  settleCustomers(business, [firstCustomerId, secondCustomerId], testNow);
  const journal: Journal = new Map();
  const session = { member: { role: 'owner', storeId: testStoreId } as Member };
  const call = { business, snapshots: new Map(), faults: { clockAheadMs: 0 }, session };
  const apply = (command: SyncCommand) => {
    const { commandId, deviceId, type, payloadHash } = command;
    if (!journal.has(commandId) && isRefused()) {
      const answer = { status: 'rejected', errorCode: null, errorMessage: null } as const;
      journal.set(commandId, { commandId, deviceId, type, payloadHash, ...answer });
    }
    return applyCommand(business, journal, command);
  };
  answerRequests(({ path, body }) => {
    if (path.startsWith('/api/sync/pull')) return Response.json(pull({ ...call, body } as unknown as Call));
    if (path !== '/api/sync/push') return new Response(null, { status: 404 });
    const results = (body as { commands: SyncCommand[] }).commands.map(apply);
    return Response.json({ results, latestCursor: business.changes.length });
  });
  return business;
}

test.each([1, 2, 3])(
  'whatever the server refuses, all come to what was last meant (run %i)',
  async (seed) => {
    const random = randomSource(seed);
    await openShop('owner');
    registerSyncRun(async () => undefined);
    let refusedShare = 0;
    const business = await serveShop(() => random.chance(refusedShare));
    await runSync({ forceFullRefresh: true });

    const customerIds = [firstCustomerId, secondCustomerId];
    const sold = new Map<string, Sold>();
    /** As they were before they were corrected or voided. */
    const known = new Map<string, Sold>();
    const paid = new Map<string, { amount: number; customerId: string }>();
    const someone = () => random.pick(customerIds) ?? firstCustomerId;
    const onDebt = { paymentAmountNow: 0, paymentMethod: null };
    const somePieces = () => {
      const quantity = 1 + random.upTo(99);
      return { quantity, debt: quantity * shopVariant.defaultWholesalePrice, customerId: someone() };
    };
    function noteSale(saleId: string, sale: Sold): void {
      sold.set(saleId, sale);
      known.set(saleId, sale);
    }
    function takeBack(saleId: string): void {
      const before = known.get(saleId);
      if (before) sold.set(saleId, before);
    }

    const deeds = {
      async sell() {
        const sale = somePieces();
        const charge = random.pick([0, 30]) ?? 0;
        const draftId = await fillDraft(sale);
        const { saleId } = await finalizeSale({ draftId, ...onDebt, additionalDebtAmount: charge });
        noteSale(saleId, sale);
        const entered = (await newestCommand())?.payload as SaleFinalizePayload;
        const delivery = entered.additionalDebtSale;
        if (!delivery) return;
        noteSale(delivery.id, { ...sale, quantity: 0, debt: charge });
        const change = random.pick(['correct', 'undo', null] as const);
        if (change) await deeds[change](delivery.id);
      },
      async correct(saleId: string) {
        const before = sold.get(saleId);
        if (before?.quantity === 0) {
          const amount = 1 + random.upTo(60);
          const corrected = await correctDebtEntry({ saleId, amount });
          sold.delete(saleId);
          noteSale(corrected.replacementSaleId, { ...before, debt: amount });
          return;
        }
        const draftId = await openCorrectionDraft(saleId);
        const sale = somePieces();
        const [line] = (await findSaleDraft(draftId))?.lines ?? [];
        await setSaleDraftLineQuantity(draftId, line?.id ?? '', sale.quantity);
        await updateSaleDraftDetails({ draftId, customerId: sale.customerId });
        const corrected = await saveCorrection({ draftId, ...onDebt });
        sold.delete(saleId);
        noteSale(corrected.saleId, sale);
      },
      async undo(saleId: string) {
        await voidSale({ saleId, reason: 'entry-error' });
        sold.delete(saleId);
      },
      async pay() {
        const payment = { amount: 1 + random.upTo(900), customerId: someone() };
        const { amount: paymentAmount, customerId } = payment;
        const settled = await recordSettlement({ customerId, paymentAmount, paymentMethod: 'cash' });
        paid.set(settled.paymentId, payment);
      },
      async meet() {
        customerIds.push(await createCustomer({ name: `Клиент ${customerIds.length + 1}` }));
      },
    };

    /** What was refused counts no longer. */
    function forget({ command: { type, payload } }: SyncMutation): void {
      if (type === 'sale.finalize') {
        sold.delete(payload.sale.id);
        sold.delete(payload.additionalDebtSale?.id ?? '');
      }
      if (type === 'customer.add-debt') sold.delete(payload.sale.id);
      if (type === 'customer.correct-debt') {
        sold.delete(payload.replacementSale.id);
        takeBack(payload.voidRecords.originalSale.id);
      }
      if (type === 'sale.void') takeBack(payload.originalSale.id);
      if (type === 'payment.settle') paid.delete(payload.payment.id);
      if (type !== 'sale.replace') return;
      sold.delete(payload.replacementRecords.sale.id);
      takeBack(payload.sourceSaleId);
    }

    /** He gives up what was refused; only new customers he enters again. */
    async function decide(): Promise<void> {
      const failed = (await loadUnresolvedMutations()).filter(isFailed);
      const refused = failed.filter((mutation) => !awaitsGround(mutation));
      refused.forEach(forget);
      if (refused.length === failed.length) await expectAllAsMeant((await readShop()).debtProjections);
      for (const { id, command } of refused) {
        await discardFailedMutation(id);
        if (command.type !== 'customer.upsert') continue;
        await createCustomer({ name: 'Он же' }, command.payload.customer.id);
      }
    }

    async function expectAllAsMeant(debts: readonly CustomerDebtProjection[]): Promise<void> {
      const { stockMovements } = await readShop();
      const sales = [...sold.values()];
      const pieces = sales.reduce((sum, { quantity }) => sum + quantity, 0);
      expect(stockBalanceByVariant(stockMovements).get(shopVariant.id)).toBe(startingStock - pieces);
      const balances = customerIds.map((id) => owedBy(debts.find(({ customerId }) => customerId === id)));
      const meant = customerIds.map((id) => {
        const bought = sales.filter(({ customerId }) => customerId === id);
        const payments = [...paid.values()].filter(({ customerId }) => customerId === id);
        const debt = bought.reduce((sum, sale) => sum + sale.debt, 0);
        return payments.reduce((sum, { amount }) => sum - amount, debt);
      });
      expect(balances).toEqual(meant);
    }

    for (let round = 0; round < 3; round += 1) {
      for (let step = 0; step < 10; step += 1) {
        vi.setSystemTime(Date.now() + 1_000);
        const deed =
          random.pick(['sell', 'sell', 'correct', 'correct', 'undo', 'pay', 'meet'] as const) ?? 'sell';
        const saleId = random.pick([...sold.keys()]);
        // What is paid already can be neither corrected nor voided.
        if (saleId) await deeds[deed](saleId).catch(() => undefined);
        else await deeds.sell();
      }
      refusedShare = 0.3;
      await runSync({ resetRetryTimers: true });
      refusedShare = 0;
      while ((await loadUnresolvedMutations()).length > 0) {
        await decide();
        vi.setSystemTime(Date.now() + 1_000);
        await runSync({ resetRetryTimers: true });
      }
      await expectAllAsMeant((await readShop()).debtProjections);
      await expectAllAsMeant(listOf(business, 'customerDebtProjections'));
    }
  },
);

test('what two phones have changed of the same goods and customers all stays', async () => {
  await openShop('owner');
  registerSyncRun(async () => undefined);
  const business = await serveShop(() => false);
  await runSync({ forceFullRefresh: true });

  const { productId } = shopVariant;
  const opened = { seasons: [], garmentType: 'jacket', sizeRuns: [], tags: [] } as const;
  const season = { ...opened, seasons: ['winter'] } as const;
  await saveProductTags(productId, { ...season, opened });
  await saveProductTags(productId, { ...season, tags: ['cut:трубы', 'fabric:флис'], opened: season });
  const form = { name: 'Клиент 1', shopName: '', phone: '' };
  await updateCustomer(firstCustomerId, { ...form, shopName: 'Чорсу 12', opened: form });
  await updateCustomer(secondCustomerId, { ...form, name: 'Клиент 2', phone: '90 777' });

  const changeElsewhere = (table: 'products' | 'productVariants' | 'customers', id: string, row: object) => {
    const stored = rowsOf(business, table).get(id);
    writeRow(business, table, { ...stored, id, ...row, updatedAt: testNow + 1 }, testNow);
  };
  changeElsewhere('products', productId, {
    ...{ modelName: 'Парка', seasons: ['demi'], garmentType: 'puffer' },
    ...{ tags: ['cut:slim', 'details:замок'], tagsConfirmedAt: testNow },
  });
  changeElsewhere('productVariants', shopVariant.id, { defaultWholesalePrice: 130 });
  changeElsewhere('customers', firstCustomerId, { phone: '90 123' });
  changeElsewhere('customers', secondCustomerId, { deletedAt: testNow });
  await runSync();

  const refused = (await loadUnresolvedMutations()).filter(isFailed);
  expect(refused.map(({ command }) => command.type)).toEqual([
    'product.save',
    'customer.upsert',
    'customer.upsert',
  ]);
  const [tags, shop, phone] = refused.map(({ id }) => id) as [string, string, string];
  await resendRejectedMutation(tags);
  await resendRejectedMutation(shop);
  await expect(resendRejectedMutation(phone)).rejects.toThrow('Этой записи уже нет');
  await discardFailedMutation(phone);
  await runSync();
  expect(await loadUnresolvedMutations()).toEqual([]);
  expect(rowsOf(business, 'products').get(productId)).toMatchObject({
    modelName: 'Парка',
    seasons: ['winter', 'demi'],
    garmentType: 'puffer',
    tags: ['cut:трубы', 'fabric:флис', 'details:замок'],
  });
  expect(rowsOf(business, 'productVariants').get(shopVariant.id)).toMatchObject({
    defaultWholesalePrice: 130,
    searchText: expect.stringContaining('парка'),
  });
  expect(rowsOf(business, 'customers').get(firstCustomerId)).toMatchObject({
    shopName: 'Чорсу 12',
    phone: '90 123',
  });
});

test('goods that a return brings back are for sale again, also when another phone has changed their price', async () => {
  await openShop('owner');
  registerSyncRun(async () => undefined);
  const business = await serveShop(() => false);
  const draftId = await fillDraft({ saleType: 'return' });
  await setVariantActive(shopVariant.id, false);
  await runSync({ forceFullRefresh: true });

  const byCash = { paymentAmountNow: 0, paymentMethod: null, refundMethod: 'cash' } as const;
  await finalizeSale({ draftId, ...byCash });
  const stored = { ...rowsOf(business, 'productVariants').get(shopVariant.id), id: shopVariant.id };
  const priced = { ...stored, defaultRetailPrice: 130, updatedAt: testNow + 60_000 };
  writeRow(business, 'productVariants', priced, testNow);
  await runSync();
  const refusals = await loadUnresolvedMutations();
  expect(refusals.map(({ command }) => command.type)).toEqual(['sku.setActive']);
  await resendRejectedMutation(refusals[0]?.id ?? '');
  await runSync();
  expect(await loadUnresolvedMutations()).toEqual([]);
  expect(rowsOf(business, 'productVariants').get(shopVariant.id)).toMatchObject({
    isActive: true,
    defaultRetailPrice: 130,
  });
});

test('an edit goes out without the one before it, which was given up', async () => {
  await openShop('owner');
  registerSyncRun(async () => undefined);
  const business = await serveShop(() => false);
  await runSync({ forceFullRefresh: true });

  const form = { name: 'Клиент 1', shopName: '', phone: '' };
  const withPhone = { ...form, phone: '90 123' };
  await updateCustomer(firstCustomerId, { ...withPhone, opened: form });
  await updateCustomer(firstCustomerId, { ...withPhone, shopName: 'Чорсу 12', opened: withPhone });
  const stored = { ...rowsOf(business, 'customers').get(firstCustomerId), id: firstCustomerId };
  writeRow(business, 'customers', { ...stored, name: 'Азиз ака', updatedAt: testNow + 1 }, testNow);
  await runSync();
  const refused = (await loadUnresolvedMutations()).find(isFailed);
  await discardFailedMutation(refused?.id ?? '');
  await runSync();
  expect(await loadUnresolvedMutations()).toEqual([]);
  expect(rowsOf(business, 'customers').get(firstCustomerId)).toMatchObject({
    name: 'Азиз ака',
    phone: null,
    shopName: 'Чорсу 12',
  });
});

test('all edits of a new customer reach him, however often he was refused and entered anew', async () => {
  await openShop('owner');
  registerSyncRun(async () => undefined);
  let isRefused = false;
  const business = await serveShop(() => isRefused);
  await runSync({ forceFullRefresh: true });

  const form = { name: 'Азиз', shopName: '', phone: '' };
  const customerId = await createCustomer(form);
  for (const edit of [{ name: 'Азиз ака' }, { phone: '90 123' }]) {
    await updateCustomer(customerId, { ...form, ...edit, opened: form });
    isRefused = true;
    await runSync();
    isRefused = false;
    const refused = (await loadUnresolvedMutations()).find(
      (mutation) => isFailed(mutation) && !awaitsGround(mutation),
    );
    await discardFailedMutation(refused?.id ?? '');
    await createCustomer(form, customerId);
  }
  await updateCustomer(customerId, { ...form, shopName: 'Чорсу 12', opened: form });
  await runSync();
  expect(await loadUnresolvedMutations()).toEqual([]);
  expect(rowsOf(business, 'customers').get(customerId)).toMatchObject({
    name: 'Азиз ака',
    phone: '90 123',
    shopName: 'Чорсу 12',
  });
});
