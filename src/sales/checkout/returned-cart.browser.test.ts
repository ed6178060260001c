import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import {
  closeShop,
  fillDraft,
  firstCustomerId,
  openShop,
  readBalance,
  readShop,
} from '../../accounting/accounting-fixtures';
import {
  findSaleDraft,
  setSaleDraftLinePrice,
  updateSaleDraftDetails,
} from '../../accounting/drafts/draft-store';
import { finalizeSale } from '../../accounting/finalize/finalize-sale';
import type { FinalizeRequest } from '../../accounting/finalize/prepare-finalize';
import { openCorrectionDraft, saveCorrection } from '../../accounting/voids/corrections';
import { sampleCustomer } from '../../domain/commands/sample-records';
import type { SaleDraft } from '../../domain/records/sale-drafts';
import type { SaleType } from '../../domain/records/sales';
import { posDatabase } from '../../store/database';
import { testBusinessId, testId } from '../../store/test-device';
import { discardFailedMutation } from '../../sync/exchange/recovery';
import { registerSyncRun } from '../../sync/queue/queue';
import { type CartCommand, returnsToCart } from '../../sync/queue/situation';
import { buildSyncCommand, submitSyncCommand } from '../../sync/queue/sync-command';
import { readCheckoutEntries } from '../drafts/draft-memory';
import { returnCart } from './returned-cart';

beforeEach(async () => {
  await openShop('owner');
  registerSyncRun(async () => undefined);
});
afterEach(closeShop);

const newestMutation = async () => {
  const newest = await posDatabase.syncMutations.orderBy('createdAt').last();
  if (!newest) throw new Error('Something has been sold.');
  return newest;
};

/** The server has refused what was entered last, and its own data are here again. */
async function refuseNewest(): Promise<{ id: string; command: CartCommand }> {
  const { id } = await newestMutation();
  await posDatabase.syncMutations.update(id, { status: 'rejected', authoritativeRefreshAt: Date.now() });
  const refused = await newestMutation();
  if (!returnsToCart(refused)) throw new Error('It was a cart.');
  return refused;
}

const contentsOf = ({ customerId, saleType, note, dayKey, lines, correctionSourceSaleId }: SaleDraft) => ({
  customerId,
  saleType,
  note,
  dayKey,
  lines,
  correctionSourceSaleId,
});

async function fillWholeDraft(saleType: SaleType): Promise<SaleDraft> {
  const draftId = await fillDraft({ saleType, quantity: 12 });
  await updateSaleDraftDetails({ draftId, note: 'Заберёт завтра' });
  const filled = await findSaleDraft(draftId);
  await setSaleDraftLinePrice(draftId, filled?.lines[0]?.id ?? '', 90);
  return (await findSaleDraft(draftId)) as SaleDraft;
}

test.each<[string, SaleType, Partial<FinalizeRequest>, object]>([
  [
    'a sale in part on debt',
    'wholesale',
    { paymentAmountNow: 500, purchaseDiscountAmount: 80, additionalDebtAmount: 30, paymentNote: 'Карта Али' },
    {
      paymentMode: 'partial',
      partialAmountText: '500',
      discountText: '80',
      additionalDebtText: '30',
      transferRecipient: 'Карта Али',
    },
  ],
  ['a sale on debt', 'wholesale', { paymentAmountNow: 0 }, { paymentMode: 'debt' }],
  ['a sale with an advance', 'wholesale', { paymentAmountNow: 2_000 }, { paymentMode: 'partial' }],
  [
    'a paid return',
    'return',
    { returnResolution: 'cash', refundMethod: 'card' },
    { returnResolution: 'cash', refundMethod: 'card' },
  ],
  ['a return for credit', 'return', { returnResolution: 'debt-offset' }, { returnResolution: 'debt-offset' }],
])(
  '%s that was refused stands open again as it was, and is booked once',
  async (_, saleType, request, entries) => {
    const draft = await fillWholeDraft(saleType);
    const checkout = {
      paymentAmountNow: 0,
      paymentMethod: 'transfer',
      ...request,
      draftId: draft.id,
    } as const;
    await finalizeSale(checkout);
    const booked = await readBalance();
    const { id, command } = await refuseNewest();
    vi.setSystemTime(Date.now() + 86_400_000);
    await discardFailedMutation(id, () => returnCart(command));

    expect((await readShop()).sales).toEqual([]);
    const returned = (await findSaleDraft(draft.id)) as SaleDraft;
    expect(returned.status).toBe('draft');
    expect(contentsOf(returned)).toEqual(contentsOf(draft));
    expect(readCheckoutEntries(returned)).toMatchObject(entries);
    await finalizeSale(checkout);
    expect(await readBalance()).toEqual(booked);
  },
);

test('a refused sale keeps the day on which its goods went, also when it waits in its cart overnight', async () => {
  const draft = await fillWholeDraft('wholesale');
  const checkout = { draftId: draft.id, paymentAmountNow: 0, paymentMethod: null };
  await finalizeSale(checkout);
  const { id, command } = await refuseNewest();
  await discardFailedMutation(id, () => returnCart(command));
  vi.setSystemTime(Date.now() + 86_400_000);
  await finalizeSale(checkout);
  expect((await readShop()).sales).toMatchObject([{ dayKey: draft.dayKey }]);
});

test('what was sold to a refused newcomer stands open again for another customer', async () => {
  const newcomer = sampleCustomer({ id: testId(77) });
  const payload = { customer: newcomer };
  await submitSyncCommand({ command: await buildSyncCommand({ type: 'customer.upsert', payload }) });
  const { id: newcomersId } = await newestMutation();
  const draftId = await fillDraft({ customerId: newcomer.id, quantity: 2 });
  await finalizeSale({ draftId, paymentAmountNow: 0, paymentMethod: null });
  const refusal = { status: 'rejected', authoritativeRefreshAt: Date.now() } as const;
  await posDatabase.syncMutations.update(newcomersId, refusal);
  await discardFailedMutation(newcomersId);

  const held = await newestMutation();
  if (!returnsToCart(held)) throw new Error('It was a cart.');
  await discardFailedMutation(held.id, () => returnCart(held.command));
  expect((await findSaleDraft(draftId))?.customerId).toBeNull();
  await updateSaleDraftDetails({ draftId, customerId: firstCustomerId });
  await finalizeSale({ draftId, paymentAmountNow: 0, paymentMethod: null });
  expect(await readBalance(firstCustomerId)).toEqual({ debt: 200, credit: 0 });
});

test('a refused correction stands open again over its sale, which is as the server has it', async () => {
  const draftId = await fillDraft({ quantity: 12 });
  const { saleId } = await finalizeSale({ draftId, paymentAmountNow: 0, paymentMethod: null });
  const correctionId = await openCorrectionDraft(saleId);
  await updateSaleDraftDetails({ draftId: correctionId, note: 'Без одной' });
  const correction = (await findSaleDraft(correctionId)) as SaleDraft;
  const checkout = { draftId: correctionId, paymentAmountNow: 200, paymentMethod: 'cash' } as const;
  await saveCorrection(checkout);
  const { id, command } = await refuseNewest();
  await discardFailedMutation(id, () => returnCart(command));

  expect((await readShop()).sales).toMatchObject([{ id: saleId, status: 'finalized' }]);
  expect(contentsOf((await findSaleDraft(correctionId)) as SaleDraft)).toEqual(contentsOf(correction));
  await saveCorrection(checkout);
  expect(await readBalance(firstCustomerId)).toEqual({ debt: 1_000, credit: 0 });
});

test('the sale stays with the refused ones when its cart can not be stored', async () => {
  const draftId = await fillDraft();
  await finalizeSale({ draftId, paymentAmountNow: 0, paymentMethod: null });
  const { id, command } = await refuseNewest();
  const fail = async () => {
    await returnCart(command);
    throw new Error('Нет места.');
  };
  await expect(discardFailedMutation(id, fail)).rejects.toThrow('Нет места.');
  expect((await newestMutation()).status).toBe('rejected');
  expect((await findSaleDraft(draftId))?.status).toBe('finalized');
});

test('a seller who has been moved finds his cart where he works now', async () => {
  const draftId = await fillDraft();
  await finalizeSale({ draftId, paymentAmountNow: 0, paymentMethod: null });
  const { id, command } = await refuseNewest();
  await posDatabase.syncState.update('sync', {
    visibilityIdentity: {
      role: 'seller',
      userId: testId(2),
      businessId: testBusinessId,
      membershipId: testId(5),
      assignedStoreId: testId(90),
      primaryStockLocationId: null,
      activeStoreIds: [testId(90)],
      locationAccess: [],
    },
  });
  await discardFailedMutation(id, () => returnCart(command));
  expect(await findSaleDraft(draftId)).toMatchObject({ status: 'draft', storeId: testId(90) });
});
