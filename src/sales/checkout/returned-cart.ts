// What the server has refused to sell, as the open cart that it was.
import { withDraftLines } from '../../accounting/drafts/draft-rules';
import { writeManualDayKey } from '../../accounting/drafts/manual-days';
import { sumAmounts } from '../../accounting/ledger/customer-ledger';
import type { SaleFinalizePayload } from '../../domain/commands/sale-commands';
import { toMoneyInputText } from '../../domain/format/money';
import type { SaleDraft } from '../../domain/records/sale-drafts';
import { posDatabase } from '../../store/database';
import { loadOverlayPendingChanges } from '../../store/overlay';
import { loadRecordsWhere } from '../../store/table-readers';
import { inReachableStore } from '../../sync/exchange/sent-carts';
import type { CartCommand } from '../../sync/queue/situation';
import { readSyncState } from '../../sync/queue/sync-state';
import { type CheckoutEntries, keepCheckoutEntries } from '../drafts/draft-memory';
import { summarizeCorrectionSource } from '../view-model/correction-summary';
import { startingEntries } from './finalize-sheet-model';

/** Runs in the transaction that gives the command up. Its goods went on its day, whenever it is sold again. */
export async function returnCart({ type, payload }: CartCommand): Promise<SaleDraft> {
  const sold = type === 'sale.replace' ? payload.replacementRecords : payload;
  const { finalizedDraft } = sold;
  const customerId = await knownCustomerId(finalizedDraft);
  const opened = withDraftLines(
    { ...finalizedDraft, customerId, status: 'draft' },
    finalizedDraft.lines,
    Date.now(),
  );
  const draft = inReachableStore(opened, (await readSyncState())?.visibilityIdentity ?? null);
  writeManualDayKey(draft.id, draft.dayKey);
  keepCheckoutEntries(draft, checkoutEntriesOf(sold));
  await posDatabase.saleDrafts.put(draft);
  return draft;
}

/** None, so that another can be chosen, when the server has refused him too. */
async function knownCustomerId({ customerId }: SaleDraft): Promise<string | null> {
  const pendingChanges = await loadOverlayPendingChanges();
  const [customer] = await loadRecordsWhere('customers', 'id', [customerId ?? ''], pendingChanges);
  return customer?.id ?? null;
}

/** As they were typed at the checkout. */
function checkoutEntriesOf({
  sale,
  saleLines,
  payment,
  paymentAllocations,
  additionalDebtSale,
}: SaleFinalizePayload): CheckoutEntries {
  const payments = payment ? [payment] : [];
  const entries = startingEntries(
    summarizeCorrectionSource({ sale, saleLines, payments, paymentAllocations }),
  );
  const spent = sumAmounts(paymentAllocations.filter(({ paymentId }) => paymentId === payment?.id));
  const isOverpaid = payment?.kind === 'sale-time' && payment.amount > spent;
  const isOffset = payment?.kind === 'return-debt-offset';
  return {
    ...entries,
    paymentMode: isOverpaid ? 'partial' : entries.paymentMode,
    returnResolution: isOffset ? 'debt-offset' : 'cash',
    refundMethod: payment?.kind === 'return-cash' ? payment.method : 'cash',
    transferRecipient: payment?.note ?? '',
    additionalDebtText: toMoneyInputText(additionalDebtSale?.total),
  };
}
