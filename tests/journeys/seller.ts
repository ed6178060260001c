import {
  addVariantToSaleDraft,
  createSaleDraft,
  setSaleDraftLinePrice,
  setSaleDraftLineQuantity,
  updateSaleDraftDetails,
} from '../../src/accounting/drafts/draft-store';
import { finalizeSale } from '../../src/accounting/finalize/finalize-sale';
import { isDebtEntrySale } from '../../src/accounting/ledger/reversal-links';
import { recordCreditPayout, voidCreditPayout } from '../../src/accounting/payments/credit-payouts';
import { voidSettlement } from '../../src/accounting/payments/settlement-voids';
import { recordSettlement } from '../../src/accounting/payments/settlements';
import { openCorrectionDraft, saveCorrection } from '../../src/accounting/voids/corrections';
import { correctDebtEntry, voidSale } from '../../src/accounting/voids/void-mutators';
import { addCustomerDebt } from '../../src/customers/editing/add-customer-debt';
import { buildCustomerRecord, createCustomer } from '../../src/customers/editing/create-customer';
import { deleteCustomer } from '../../src/customers/editing/delete-customer';
import type { MutationStatus, SyncMutation } from '../../src/domain/commands/sync-records';
import { executeTransferDraft } from '../../src/inventory/transfer-lists/execute-transfer-draft';
import { saveTransferDraft } from '../../src/inventory/transfer-lists/save-transfer-draft';
import { loadTransferLists } from '../../src/inventory/transfer-lists/stored-drafts';
import { setVariantUnitCost } from '../../src/inventory/variant-settings';
import { businessDataTables } from '../../src/store/change-writer';
import { posDatabase } from '../../src/store/database';
import { computeCurrentStoreContext, saveSelectedStoreContext } from '../../src/store/store-context';
import {
  loadLocalCustomers,
  loadLocalPayments,
  loadLocalProductVariants,
  loadLocalSales,
  loadLocalStockLocations,
  loadLocalStores,
} from '../../src/store/table-readers';
import { loginWithPassword } from '../../src/sync/account/accounts';
import {
  acknowledgeManualReconciliation,
  canResendManually,
  discardFailedMutation,
  resendRejectedMutation,
} from '../../src/sync/exchange/recovery';
import { runSync } from '../../src/sync/exchange/run-sync';
import { finalMutationStatuses, isFailed, needsManualReconciliation } from '../../src/sync/queue/mutations';
import { buildSyncCommand, requireAuthSession, submitSyncCommand } from '../../src/sync/queue/sync-command';
import { loadAuthSession } from '../../src/sync/queue/sync-state';
import { type Random, randomSource } from '../random';

// Runs on the page of a phone: does what a seller's taps would do, with the app's own operations.

const actions = {
  sell: async (random: Random, note: string) => {
    const draftId = await fillCart(random, note, 'wholesale');
    await finalizeSale({
      draftId,
      paymentAmountNow: random.pick([0, 10_000, 5_000_000]) ?? 0,
      paymentMethod: 'cash',
      additionalDebtAmount: random.pick([0, 0, 15_000]) ?? 0,
    });
  },
  takeBack: async (random: Random, note: string) => {
    const draftId = await fillCart(random, note, 'return');
    await finalizeSale({
      draftId,
      paymentAmountNow: 0,
      paymentMethod: null,
      returnResolution: random.pick(['cash', 'debt-offset']) ?? 'cash',
      refundMethod: 'cash',
    });
  },
  collect: async (random: Random) => {
    const customerId = await anyCustomer(random);
    const paymentAmount = 1_000 * (1 + random.upTo(300));
    await recordSettlement({ customerId, paymentAmount, paymentMethod: 'card' });
  },
  payOut: async (random: Random) => {
    const customerId = await anyCustomer(random);
    await recordCreditPayout({ customerId, amount: 1_000 * (1 + random.upTo(20)), method: 'cash' });
  },
  voidSale: async (random: Random) => {
    await voidSale({ saleId: await anyStandingSale(random), reason: 'entry-error' });
  },
  voidPayment: async (random: Random) => {
    const kinds = ['settlement', 'credit-payout'];
    const payment = random.pick((await loadLocalPayments()).filter(({ kind }) => kinds.includes(kind)));
    if (!payment) return;
    await (payment.kind === 'settlement' ? voidSettlement(payment.id) : voidCreditPayout(payment.id));
  },
  addDebt: async (random: Random) => {
    await addCustomerDebt({ customerId: await anyCustomer(random), amount: 1_000 * (1 + random.upTo(200)) });
  },
  correctDebt: async (random: Random) => {
    const debts = (await loadLocalSales()).filter(
      (sale) => sale.status === 'finalized' && isDebtEntrySale(sale),
    );
    const saleId = random.pick(debts)?.id;
    if (saleId) await correctDebtEntry({ saleId, amount: 1_000 * (1 + random.upTo(200)) });
  },
  hideCustomer: async (random: Random) => {
    await deleteCustomer(await anyCustomer(random));
  },
  correct: async (random: Random) => {
    const draftId = await openCorrectionDraft(await anyStandingSale(random));
    const line = (await posDatabase.saleDrafts.get(draftId))?.lines[0];
    await setSaleDraftLineQuantity(draftId, line?.id ?? '', 1 + random.upTo(5));
    await saveCorrection({ draftId, paymentAmountNow: 0, paymentMethod: null });
  },
  meetCustomer: (_random: Random, note: string) => createCustomer({ name: note }),
  editCustomer: async (random: Random, note: string) => {
    const expectedSession = await requireAuthSession();
    const existing = random.pick(await loadLocalCustomers());
    if (!existing) return;
    const customer = buildCustomerRecord({ input: { name: note }, existing, now: Date.now() });
    const request = {
      type: 'customer.upsert',
      payload: { customer },
      baseUpdatedAt: existing.updatedAt,
    } as const;
    await submitSyncCommand({ command: await buildSyncCommand(request), expectedSession });
  },
  carryOver: async (random: Random, note: string) => {
    const open = (await loadTransferLists()).drafts.filter(({ status }) => status === 'draft');
    const known = random.chance(0.5) ? random.pick(open) : undefined;
    const line = {
      variantId: await anyVariant(random),
      quantity: 1 + random.upTo(5),
      ...(await anyRoute(random)),
    };
    const draft = await saveTransferDraft({
      ...(known ? { id: known.id, opened: known } : { title: note }),
      lines: [...(known?.lines ?? []), line],
    });
    if (random.chance(0.4)) return;
    const lines = draft.lines.map((planned) => ({ ...planned, status: 'picked' as const }));
    await executeTransferDraft({ ...draft, lines, shownUpdatedAt: draft.updatedAt });
  },
  setCost: async (random: Random) => {
    await setVariantUnitCost(await anyVariant(random), 1_000 * (1 + random.upTo(50)));
  },
};

export interface Deed {
  action: keyof typeof actions;
  /** Why the app refused. */
  refusal: string | null;
}

const habits: readonly Deed['action'][] = [
  ...(Object.keys(actions) as Deed['action'][]),
  'sell',
  'sell',
  'sell',
  'takeBack',
];

export async function act(seed: number, note: string): Promise<Deed> {
  const random = randomSource(seed);
  const action = random.pick(habits) ?? 'sell';
  try {
    await actions[action](random, note);
    return { action, refusal: null };
  } catch (error) {
    return { action, refusal: String(error) };
  }
}

async function fillCart(random: Random, note: string, saleType: 'wholesale' | 'return'): Promise<string> {
  const draftId = await createSaleDraft(saleType);
  const quantity = 1 + random.upTo(4);
  await addVariantToSaleDraft({ draftId, variantId: await anyVariant(random), quantity });
  const line = (await posDatabase.saleDrafts.get(draftId))?.lines[0];
  // A price of its own keeps two sales of a day from being taken for one.
  await setSaleDraftLinePrice(draftId, line?.id ?? '', 50_000 + random.upTo(100_000));
  await updateSaleDraftDetails({ draftId, customerId: await anyCustomer(random), note });
  return draftId;
}

async function anyVariant(random: Random): Promise<string> {
  return random.pick((await loadLocalProductVariants()).filter(({ isActive }) => isActive))?.id ?? '';
}

/** Between the own store and a warehouse, either way. */
async function anyRoute(random: Random) {
  const storeId = await confirmStore();
  const store = (await loadLocalStores()).find(({ id }) => id === storeId);
  const warehouses = (await loadLocalStockLocations()).filter(({ kind }) => kind === 'warehouse-container');
  const ends = [store?.primaryStockLocationId ?? '', random.pick(warehouses)?.id ?? ''];
  const [fromLocationId = '', toLocationId = ''] = random.chance(0.5) ? ends : ends.reverse();
  return { fromLocationId, toLocationId };
}

async function anyCustomer(random: Random): Promise<string> {
  return random.pick(await loadLocalCustomers())?.id ?? '';
}

async function anyStandingSale(random: Random): Promise<string> {
  return random.pick((await loadLocalSales()).filter(({ status }) => status === 'finalized'))?.id ?? '';
}

export async function isSignedIn(): Promise<boolean> {
  return (await loadAuthSession()) !== null;
}

export async function signIn(email: string, password: string): Promise<void> {
  await loginWithPassword(email, password);
}

/** One run of the app's own clock; whatever comes of it is in the sync state. */
export async function sync(): Promise<void> {
  await runSync({ resetRetryTimers: true }).catch(() => undefined);
}

/** What a seller does with refused operations in the evening: sales go out once more, the rest is given up. */
export async function clearRefusals(): Promise<void> {
  const mutations = await posDatabase.syncMutations.orderBy('createdAt').toArray();
  const givenUp = mutations.filter(({ status }) => status === 'superseded').map(saleIdOf);
  for (const mutation of mutations.filter(isFailed)) {
    const isFirstTime = !givenUp.includes(saleIdOf(mutation));
    const resolve = needsManualReconciliation(mutation)
      ? acknowledgeManualReconciliation
      : isFirstTime && canResendManually(mutation)
        ? resendRejectedMutation
        : discardFailedMutation;
    await resolve(mutation.id).catch(() => undefined);
  }
}

function saleIdOf({ command }: SyncMutation): string | null {
  return command.type === 'sale.finalize' ? command.payload.sale.id : null;
}

export async function readQueue() {
  const [mutations, pendingChanges, state] = await Promise.all([
    posDatabase.syncMutations.toArray(),
    posDatabase.localPendingChanges.toArray(),
    posDatabase.syncState.get('sync'),
  ]);
  const saleNoteOf = ({ command }: SyncMutation) =>
    command.type === 'sale.finalize' ? command.payload.sale.note : null;
  const withStatus = (wanted: MutationStatus) => mutations.filter(({ status }) => status === wanted);
  const confirmedSales = new Set(withStatus('confirmed').map(saleNoteOf));
  return {
    unsettled: mutations.filter(({ status }) => !finalMutationStatuses.includes(status)),
    // What was never sent has only made way for the next save of the same record.
    givenUp: withStatus('superseded').filter(({ attemptCount }) => attemptCount > 0),
    givenUpSales: withStatus('superseded')
      .map(saleNoteOf)
      .filter((note) => !confirmedSales.has(note)),
    pendingChanges,
    lastCursor: state?.lastCursor ?? 0,
  };
}

export async function readTables(): Promise<Record<string, { id: string }[]>> {
  const entries = businessDataTables.map(async (table) => [table.name, await table.toArray()] as const);
  return Object.fromEntries(await Promise.all(entries));
}

/** An owner of several stores has to say in which one he is. */
export async function confirmStore(): Promise<string> {
  const context = await computeCurrentStoreContext();
  if (!context?.storeId) throw new Error('There is no store.');
  await saveSelectedStoreContext(await requireAuthSession(), context.deviceId, context.storeId);
  return context.storeId;
}

/** For what is tried step by step. */
export { executeTransferDraft, loadTransferLists, saveTransferDraft };

export async function sellPieces(variantId: string, quantity: number): Promise<void> {
  const draftId = await createSaleDraft('retail');
  await addVariantToSaleDraft({ draftId, variantId, quantity });
  const line = (await posDatabase.saleDrafts.get(draftId))?.lines[0];
  const paymentAmountNow = quantity * (line?.finalUnitPrice ?? 0);
  await finalizeSale({ draftId, paymentAmountNow, paymentMethod: 'cash' });
}
