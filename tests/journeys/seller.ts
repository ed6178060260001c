import {
  addVariantToSaleDraft,
  createSaleDraft,
  updateSaleDraftDetails,
} from '../../src/accounting/drafts/draft-store';
import { finalizeSale } from '../../src/accounting/finalize/finalize-sale';
import { recordCreditPayout } from '../../src/accounting/payments/credit-payouts';
import { checkCustomerCreditReturnReady } from '../../src/accounting/payments/customer-credit-gate';
import { recordSettlement } from '../../src/accounting/payments/settlements';
import { reportDays } from '../../src/accounting/report/kept-report-days';
import { movementDays } from '../../src/accounting/report/movement-days';
import { openSales } from '../../src/accounting/report/open-sales';
import { soldGoods } from '../../src/accounting/report/sold-goods';
import { describedProducts, variantSizes } from '../../src/catalog/attributes/described-products';
import { saveProductTags } from '../../src/catalog/editing/product-tags';
import { createProductWithInitialStock } from '../../src/catalog/editing/save-product';
import { customerFigures } from '../../src/customers/balances/customer-figures';
import { createCustomer } from '../../src/customers/editing/create-customer';
import { updateCustomer } from '../../src/customers/editing/update-customer';
import type { MutationStatus } from '../../src/domain/commands/sync-records';
import { toDayKey } from '../../src/domain/format/days';
import { createMapLevel } from '../../src/inventory/map/map-level';
import { saveWarehouseMapLevel } from '../../src/inventory/map/save-map-level';
import { adjustStock } from '../../src/inventory/stock/adjust-stock';
import { executeTransferDraft } from '../../src/inventory/transfer-lists/execute-transfer-draft';
import { saveTransferDraft } from '../../src/inventory/transfer-lists/save-transfer-draft';
import { loadTransferLists } from '../../src/inventory/transfer-lists/stored-drafts';
import { waitMs } from '../../src/platform/idle';
import { type CargoForm, saveCargo } from '../../src/procurement/commands/cargoes';
import { correctProcurement } from '../../src/procurement/commands/corrections';
import type { PurchaseForm } from '../../src/procurement/commands/purchase-form';
import { savePurchase, setPurchaseEstimatedArrival } from '../../src/procurement/commands/purchases';
import { receivePurchaseLine } from '../../src/procurement/commands/receipts';
import { recordPurchaseShortage } from '../../src/procurement/commands/shortages';
import { createSupplierPayment } from '../../src/procurement/commands/supplier-payments';
import { saveSupplier } from '../../src/procurement/commands/suppliers';
import {
  returnedProcurementForm,
  wasTypedInForm,
} from '../../src/procurement/purchases/sheets/returned-forms';
import { returnCart } from '../../src/sales/checkout/returned-cart';
import { resolveSessionRole } from '../../src/session/roles';
import { commandRenewals } from '../../src/shell/sync-sheet/command-renewals';
import { businessDataTables } from '../../src/store/change-writer';
import { posDatabase } from '../../src/store/database';
import { currentGoods } from '../../src/store/figures/current-goods';
import { type KeptCount, readKeptCount } from '../../src/store/figures/kept-counts';
import { lastSales } from '../../src/store/figures/last-sales';
import { lotStocks } from '../../src/store/figures/lot-stocks';
import { recentlySoldSums, soldSums } from '../../src/store/figures/sold-sums';
import { stockSums } from '../../src/store/figures/stock-sums';
import { tablesInTest } from '../../src/store/figures/tables-in-test';
import { loadLocalStockMovements } from '../../src/store/large-tables-in-test';
import { loadOverlayPendingChanges } from '../../src/store/overlay';
import type { Identified } from '../../src/store/row-journal';
import { loginWithPassword } from '../../src/sync/account/accounts';
import {
  acknowledgeManualReconciliation,
  checkOverdueMutation,
  checkServerJournalAndDiscard,
  discardFailedMutation,
} from '../../src/sync/exchange/recovery';
import { renewCommandsBy } from '../../src/sync/exchange/renewal';
import { resendRejectedMutation } from '../../src/sync/exchange/resend';
import { runSync } from '../../src/sync/exchange/run-sync';
import { sendColleaguesMutation } from '../../src/sync/queue/mutation-accounts';
import { loadUnresolvedMutations } from '../../src/sync/queue/mutation-store';
import { finalMutationStatuses, isFailed, needsDecision } from '../../src/sync/queue/mutations';
import { canResendManually, returnsToCart } from '../../src/sync/queue/situation';
import { loadAuthSession } from '../../src/sync/queue/sync-state';
import { rejectionCauseText } from '../../src/sync/status/failure-help';
import { describeMutationForDisplay, waitingOperationTexts } from '../../src/sync/status/mutation-card';
import { recoveryGuide } from '../../src/sync/status/recovery-choices';
import type { RecoveryHandlers } from '../../src/sync/status/situation-help';
import { loadUnresolvedMutationsForDisplay } from '../../src/sync/status/unresolved-mutations';
import type { RefusedEdit } from '../../src/ui/use-refused-edit';
import { randomSource } from '../random';
import { confirmStore } from './deeds/confirm-store';
import type { DeedTable } from './deeds/deed';
import { officeDeeds } from './deeds/office';
import { placeDeeds } from './deeds/places';
import { procurementDeeds } from './deeds/procurement';
import { sellingDeeds } from './deeds/selling';

// Runs on the page of a phone: does what its owner's taps would do, with the app's own operations.

renewCommandsBy(async () => commandRenewals);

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

let lastDeed = '';

/**
 * Without a wish it does what is done every day, each thing as often as in life. All phones then take the same few
 * customers, goods and purchases, and get in each other's way.
 */
export async function act(seed: number, note: string, wish?: string): Promise<Deed> {
  const anything = randomSource(seed);
  const random = wish
    ? anything
    : { ...anything, pick: <Item>(items: readonly Item[]) => anything.pick(items.slice(0, 4)) };
  const action = wish ?? anything.pick(habits) ?? '';
  lastDeed = action;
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

/** Taps one of the buttons that he has on each card that waits for a decision. */
export async function answerCards(seed: number): Promise<void> {
  const random = randomSource(seed);
  const isOwner = resolveSessionRole(await loadAuthSession(), true) === 'owner';
  const rights = {
    viewer: isOwner ? 'owner' : 'seller',
    canAcknowledgeManualReconciliation: isOwner,
  } as const;
  for (const card of (await loadUnresolvedMutationsForDisplay(false)).filter(needsDecision)) {
    const { choice, cartChoice, confirmedChoice } = recoveryGuide(card, 'ru', rights);
    const offered = [choice, cartChoice, confirmedChoice].filter((button) => button !== null);
    const handler = random.pick(offered)?.handler;
    if (handler) await recoveries[handler](card.id).catch(() => undefined);
  }
}

const recoveries: Record<keyof RecoveryHandlers, (mutationId: string) => Promise<void>> = {
  onAcknowledge: acknowledgeManualReconciliation,
  onCancel: giveUp,
  onCheck: checkOverdueMutation,
  onDiscard: giveUp,
  onRecoverFromServer: checkServerJournalAndDiscard,
  onReopen: reopenCart,
  onRetry: resendRejectedMutation,
  onSend: sendColleaguesMutation,
};

/** An edited purchase or cargo stands in its form again, and he saves it as it is. */
async function giveUp(mutationId: string): Promise<void> {
  const refused = (await loadUnresolvedMutations()).find(({ id }) => id === mutationId);
  const returned = refused && wasTypedInForm(refused) ? await returnedProcurementForm(refused) : null;
  await discardFailedMutation(mutationId, () => undefined);
  const { typed, opened } = (returned?.form ?? {}) as RefusedEdit<PurchaseForm & CargoForm>;
  if (!refused || !typed || !opened) return;
  const { type, payload } = refused.command;
  if (type === 'purchase.save') await savePurchase({ ...typed, opened, purchaseId: payload.purchase.id });
  if (type === 'cargo.save') await saveCargo({ ...typed, opened, cargoId: payload.cargo.id });
}

async function reopenCart(mutationId: string): Promise<void> {
  const refused = (await loadUnresolvedMutations()).find(({ id }) => id === mutationId);
  if (!refused || !returnsToCart(refused)) throw new Error(`${mutationId} has no cart.`);
  await discardFailedMutation(mutationId, async () => {
    await returnCart(refused.command);
  });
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

/** For a day that does not end. What it waits for may be the database itself. */
export async function tellState() {
  const queue = readQueue().then(({ unsettled }) =>
    unsettled.map(({ command, status }) => `${command.type} ${status}`),
  );
  return {
    lastDeed,
    locks: await navigator.locks.query(),
    queue: await Promise.race([queue, waitMs(3_000).then(() => 'no answer')]),
  };
}

/** Those of the notes that stand only in commands which were given up. What went out anew has to arrive. */
export async function findGivenUp(notes: readonly string[]): Promise<string[]> {
  const mutations = (await posDatabase.syncMutations.toArray()).filter(
    ({ lastErrorMessage }) => !lastErrorMessage?.startsWith('Повторно отправлено'),
  );
  const textOf = (wanted: MutationStatus) =>
    JSON.stringify(mutations.filter(({ status }) => status === wanted).map(({ command }) => command));
  const [givenUp, confirmed] = [textOf('superseded'), textOf('confirmed')];
  return notes.filter((note) => givenUp.includes(`"${note}"`) && !confirmed.includes(`"${note}"`));
}

export async function readTables(): Promise<Record<string, { id: string }[]>> {
  const entries = businessDataTables.map(async (table) => [table.name, await table.toArray()] as const);
  return Object.fromEntries(await Promise.all(entries));
}

const keptCounts = () =>
  [
    ...[currentGoods, describedProducts, variantSizes, stockSums, lotStocks],
    ...[soldSums, recentlySoldSums(toDayKey(Date.now())), lastSales, soldGoods],
    ...[customerFigures(false), customerFigures(true), openSales, reportDays, movementDays],
  ] as readonly unknown[] as readonly KeptCount<Identified>[];

/** What is kept on disk from page to page, and corrected by each change. */
export async function readFigures(): Promise<Record<string, readonly Identified[]>> {
  const pendingChanges = await loadOverlayPendingChanges();
  const read = async (count: KeptCount<Identified>) =>
    [count.name, await readKeptCount(count, pendingChanges)] as const;
  return Object.fromEntries(await Promise.all(keptCounts().map(read)));
}

/** The same, added up from all rows. */
export async function countFigures(): Promise<Record<string, readonly Identified[]>> {
  const tables = tablesInTest(await readTables());
  const counted = keptCounts().map(async (count) => [count.name, await count.countAll(tables)] as const);
  return Object.fromEntries(await Promise.all(counted));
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
      reason: rejectionCauseText(mutation, 'ru'),
      waiting: waitingOperationTexts(mutation, 'ru'),
    };
  });
}

/** For what is tried step by step. */
export {
  adjustStock,
  checkCustomerCreditReturnReady,
  confirmStore,
  correctProcurement,
  createCustomer,
  createMapLevel,
  createProductWithInitialStock,
  createSupplierPayment,
  discardFailedMutation,
  executeTransferDraft,
  loadTransferLists,
  receivePurchaseLine,
  recordCreditPayout,
  recordPurchaseShortage,
  recordSettlement,
  resendRejectedMutation as resend,
  saveProductTags,
  savePurchase,
  saveSupplier,
  saveTransferDraft,
  saveWarehouseMapLevel,
  setPurchaseEstimatedArrival,
  updateCustomer,
};

export async function sellOnCredit(variantId: string, customerId: string): Promise<void> {
  const draftId = await createSaleDraft('wholesale');
  await addVariantToSaleDraft({ draftId, variantId, quantity: 1 });
  await updateSaleDraftDetails({ draftId, customerId });
  await finalizeSale({ draftId, paymentAmountNow: 0, paymentMethod: null });
}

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
