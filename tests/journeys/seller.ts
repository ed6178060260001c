import { addVariantToSaleDraft, createSaleDraft } from '../../src/accounting/drafts/draft-store';
import { finalizeSale } from '../../src/accounting/finalize/finalize-sale';
import { recordCreditPayout } from '../../src/accounting/payments/credit-payouts';
import { recordSettlement } from '../../src/accounting/payments/settlements';
import type { MutationStatus, SyncMutation } from '../../src/domain/commands/sync-records';
import { createMapLevel } from '../../src/inventory/map/map-level';
import { saveWarehouseMapLevel } from '../../src/inventory/map/save-map-level';
import { adjustStock } from '../../src/inventory/stock/adjust-stock';
import { executeTransferDraft } from '../../src/inventory/transfer-lists/execute-transfer-draft';
import { saveTransferDraft } from '../../src/inventory/transfer-lists/save-transfer-draft';
import { loadTransferLists } from '../../src/inventory/transfer-lists/stored-drafts';
import { savePurchase, setPurchaseEstimatedArrival } from '../../src/procurement/commands/purchases';
import { receivePurchaseLine } from '../../src/procurement/commands/receipts';
import { createSupplierPayment } from '../../src/procurement/commands/supplier-payments';
import { saveSupplier } from '../../src/procurement/commands/suppliers';
import { commandRenewals } from '../../src/shell/sync-sheet/command-renewals';
import { businessDataTables } from '../../src/store/change-writer';
import { posDatabase } from '../../src/store/database';
import { loadLocalStockMovements } from '../../src/store/large-tables-in-test';
import { loginWithPassword } from '../../src/sync/account/accounts';
import { acknowledgeManualReconciliation, discardFailedMutation } from '../../src/sync/exchange/recovery';
import { resendRejectedMutation } from '../../src/sync/exchange/resend';
import { runSync } from '../../src/sync/exchange/run-sync';
import { finalMutationStatuses, isFailed, needsManualReconciliation } from '../../src/sync/queue/mutations';
import { canResendManually } from '../../src/sync/queue/situation';
import { loadAuthSession } from '../../src/sync/queue/sync-state';
import { describeMutationForDisplay, waitingOperationTexts } from '../../src/sync/status/mutation-card';
import { loadUnresolvedMutationsForDisplay } from '../../src/sync/status/unresolved-mutations';
import { randomSource } from '../random';
import { confirmStore } from './deeds/confirm-store';
import type { DeedTable } from './deeds/deed';
import { officeDeeds } from './deeds/office';
import { placeDeeds } from './deeds/places';
import { procurementDeeds } from './deeds/procurement';
import { sellingDeeds } from './deeds/selling';

// Runs on the page of a phone: does what its owner's taps would do, with the app's own operations.

const deeds: DeedTable = { ...sellingDeeds, ...procurementDeeds, ...placeDeeds, ...officeDeeds };
const habits = Object.entries(deeds).flatMap(([name, [weight]]) => Array<string>(weight).fill(name));

export interface Deed {
  action: string;
  /** Why the app refused. */
  refusal: string | null;
  /** The books hold a record with the deed's note now. */
  isSigned: boolean;
}

export const deedNames = Object.keys(deeds);

/** Without a wish it does what is done every day, each thing as often as in life. */
export async function act(seed: number, note: string, wish?: string): Promise<Deed> {
  const random = randomSource(seed);
  const action = wish ?? random.pick(habits) ?? '';
  try {
    const signed = await deeds[action]?.[1](random, note);
    return { action, refusal: null, isSigned: signed === note };
  } catch (error) {
    return { action, refusal: String(error), isSigned: false };
  }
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
        ? resend
        : discardFailedMutation;
    await resolve(mutation.id).catch(() => undefined);
  }
}

function resend(mutationId: string): Promise<void> {
  return resendRejectedMutation(mutationId, commandRenewals);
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
  return {
    unsettled: mutations.filter(({ status }) => !finalMutationStatuses.includes(status)),
    syncError: state?.errorMessage ?? null,
    // What was never sent has only made way for the next save of the same record.
    givenUp: mutations.filter(({ status, attemptCount }) => status === 'superseded' && attemptCount > 0),
    pendingChanges,
    lastCursor: state?.lastCursor ?? 0,
  };
}

/** Those of the notes that stand only in commands which were given up. */
export async function findGivenUp(notes: readonly string[]): Promise<string[]> {
  const mutations = await posDatabase.syncMutations.toArray();
  const textOf = (wanted: MutationStatus) =>
    JSON.stringify(mutations.filter(({ status }) => status === wanted).map(({ command }) => command));
  const [givenUp, confirmed] = [textOf('superseded'), textOf('confirmed')];
  return notes.filter((note) => givenUp.includes(`"${note}"`) && !confirmed.includes(`"${note}"`));
}

export async function readTables(): Promise<Record<string, { id: string }[]>> {
  const entries = businessDataTables.map(async (table) => [table.name, await table.toArray()] as const);
  return Object.fromEntries(await Promise.all(entries));
}

/** What still has a way to the server, or was refused and waits for the data of today. */
export async function countUnsent(): Promise<number> {
  const unresolved = await loadUnresolvedMutationsForDisplay(false);
  const settled = unresolved.filter((mutation) => isFailed(mutation) && mutation.authoritativeRefreshAt);
  const stuck = new Set(settled.flatMap(({ id, waiting }) => [id, ...waiting.map((behind) => behind.id)]));
  return unresolved.filter(({ id }) => !stuck.has(id)).length;
}

/** What the cards of the refused operations say, the oldest first. */
export async function readRefusals() {
  const refused = (await loadUnresolvedMutationsForDisplay(false)).filter(isFailed).reverse();
  return refused.map((mutation) => {
    const { heading, totalLabel, customerLabel, itemLabels } = describeMutationForDisplay(mutation, 'ru');
    return {
      id: mutation.id,
      canBeSentAgain: canResendManually(mutation),
      card: [heading, totalLabel, customerLabel, ...itemLabels].filter((text) => text !== null),
      waiting: waitingOperationTexts(mutation, 'ru'),
    };
  });
}

/** For what is tried step by step. */
export {
  adjustStock,
  confirmStore,
  createMapLevel,
  createSupplierPayment,
  discardFailedMutation,
  executeTransferDraft,
  loadTransferLists,
  receivePurchaseLine,
  recordCreditPayout,
  recordSettlement,
  resend,
  savePurchase,
  saveSupplier,
  saveTransferDraft,
  saveWarehouseMapLevel,
  setPurchaseEstimatedArrival,
};

export async function sellPieces(variantId: string, quantity: number): Promise<void> {
  const draftId = await createSaleDraft('retail');
  await addVariantToSaleDraft({ draftId, variantId, quantity });
  const line = (await posDatabase.saleDrafts.get(draftId))?.lines[0];
  const paymentAmountNow = quantity * (line?.finalUnitPrice ?? 0);
  await finalizeSale({ draftId, paymentAmountNow, paymentMethod: 'cash' });
}

/** Of the goods that came last. */
export async function sellNewest(quantity: number): Promise<void> {
  const movements = await loadLocalStockMovements();
  const newest = movements.toSorted((left, right) => right.createdAt - left.createdAt)[0];
  if (newest) await sellPieces(newest.variantId, quantity);
}
