import { typedCommandPayloadSchema } from '../../domain/commands/command-payloads';
import type { LocalPendingChange } from '../../domain/commands/sync-records';
import type { CustomerDebtProjection } from '../../domain/records/projections';
import type { AuthSession } from '../../domain/records/session';
import { projectCommandChanges } from '../../store/implied-changes';
import type { CommandRequest } from '../../sync/queue/sync-command';
import { type Change, impliedChangesOf } from '../../sync/queue/write-change';
import { loadCustomerAccountingRows } from './accounting-rows';
import { computeCreditOffsetPlan, toCreditOffsetAllocationRecords } from './credit-offset-rules';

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
): Promise<Pick<Change<unknown>, 'commands' | 'balances'>> {
  return { commands: [await withCreditOffset(request, context)], balances: [context.projected] };
}

/**
 * After every change, a customer who holds credit and owes money has the one spent on the other. When this
 * device's rows do not lead to the expected balance, it leaves the offset to the server, which sees all rows.
 */
export async function withCreditOffset<Request extends CommandRequest>(
  request: Request,
  { session, customerId, storeId = null, pendingChanges, projected }: CreditOffsetContext,
): Promise<Request> {
  if (customerId === null || (session && !projected)) return request;
  const ownChanges = impliedChangesOf(request);
  const rows = await loadCustomerAccountingRows({
    customerId,
    pendingChanges: [...pendingChanges, ...ownChanges],
  });
  const { creditBalance, outstandingBalance, amount, allocations } = computeCreditOffsetPlan({
    customerId,
    ...rows,
  });
  const isExpected =
    !projected ||
    (creditBalance - amount === projected.creditBalance &&
      outstandingBalance - amount === projected.outstandingBalance);
  if (!isExpected || allocations.length === 0) return request;
  const creditOffsetAllocations = toCreditOffsetAllocationRecords({
    pairs: allocations,
    sales: rows.sales,
    offsetAt: newestChangeTime(request),
    fallbackStoreId: storeId,
  });
  return { ...request, payload: { ...request.payload, creditOffsetAllocations } };
}

/** The offset comes after everything that the change writes. */
function newestChangeTime(request: CommandRequest): number {
  const command = typedCommandPayloadSchema.parse(request);
  const changes = projectCommandChanges({ ...command, createdAt: Date.now() });
  return Math.max(...changes.map(({ changedAt }) => changedAt));
}
