import { typedCommandPayloadSchema } from '../../domain/commands/command-payloads';
import type { LocalPendingChange } from '../../domain/commands/sync-records';
import type { CustomerDebtProjection } from '../../domain/records/projections';
import type { AuthSession } from '../../domain/records/session';
import { projectCommandChanges } from '../../store/implied-changes';
import { isKnownElsewhere } from '../../store/other-stores';
import type { ExtraPendingChange } from '../../sync/queue/mutation-store';
import type { CommandRequest } from '../../sync/queue/sync-command';
import { type Change, impliedChangesOf } from '../../sync/queue/write-change';
import { loadCustomerAccountingRows, withPurchasesElsewhere } from './accounting-rows';
import {
  awaitedCreditOffsets,
  computeCreditOffsetPlan,
  leadsToBalance,
  toCreditOffsetAllocationRecords,
} from './credit-offset-rules';
import type { AccountingRows } from './customer-ledger';

export interface CreditOffsetContext {
  /** Null in the demo, where only the rows know what a customer owes. */
  session: AuthSession | null;
  customerId: string | null;
  storeId: string | null | undefined;
  pendingChanges: readonly LocalPendingChange[];
  /** What the server's balance comes to with this change; null where it has sent none. */
  projected: CustomerDebtProjection | null;
}

/** A change of one customer's books, with the balance that it leaves him. */
export async function settledChange(
  request: CommandRequest,
  context: CreditOffsetContext,
): Promise<Pick<Change<unknown>, 'commands' | 'balances' | 'expectedRows'>> {
  const { settled, expectedRows } = await withCreditOffset(request, context);
  return { commands: [settled], balances: [context.projected], expectedRows };
}

/**
 * After every change, a customer who holds credit and owes money has the one spent on the other. When this
 * device's rows do not lead to the expected balance, it leaves the offset to the server, which sees all rows.
 */
export async function withCreditOffset<Request extends CommandRequest>(
  request: Request,
  { session, customerId, storeId = null, pendingChanges, projected }: CreditOffsetContext,
): Promise<{ settled: Request; expectedRows: ExtraPendingChange[] }> {
  const asEntered = { settled: request, expectedRows: [] };
  if (customerId === null || (session && !projected)) return asEntered;
  const changes = [...pendingChanges, ...impliedChangesOf(request)];
  const rows = await loadCustomerAccountingRows({ customerId, pendingChanges: changes });
  const plan = computeCreditOffsetPlan({ customerId, ...rows });
  if (projected && session?.user.role === 'seller' && (await isKnownElsewhere(customerId))) {
    // Only then one of the two has paid for the other.
    const hasMoreHereThanInAll =
      plan.creditBalance > projected.creditBalance || plan.outstandingBalance > projected.outstandingBalance;
    const expectedRows = hasMoreHereThanInAll
      ? await expectOffsets(customerId, rows, changes, projected)
      : [];
    return { settled: request, expectedRows };
  }
  if (plan.allocations.length === 0 || (projected && !leadsToBalance(plan, projected))) return asEntered;
  const creditOffsetAllocations = toCreditOffsetAllocationRecords({
    pairs: plan.allocations,
    sales: rows.sales,
    offsetAt: newestChangeTime(request),
    fallbackStoreId: storeId,
  });
  return { ...asEntered, settled: { ...request, payload: { ...request.payload, creditOffsetAllocations } } };
}

/**
 * What was paid in one store may be spent in another. A seller's phone only shows what comes of it: the server must not
 * take his word for money of other stores.
 */
async function expectOffsets(
  customerId: string,
  own: AccountingRows,
  changes: readonly LocalPendingChange[],
  projected: CustomerDebtProjection,
): Promise<ExtraPendingChange[]> {
  const rows = await withPurchasesElsewhere(customerId, own, changes);
  return awaitedCreditOffsets(customerId, rows, projected).map((payload) => ({
    table: 'paymentAllocations',
    recordId: payload.id,
    operation: 'upsert',
    payload,
  }));
}

/** The offset comes after everything that the change writes. */
function newestChangeTime(request: CommandRequest): number {
  const command = typedCommandPayloadSchema.parse(request);
  const changes = projectCommandChanges({ ...command, createdAt: Date.now() });
  return Math.max(...changes.map(({ changedAt }) => changedAt));
}
