import type { CommandType } from '../../domain/commands/command-payloads';
import { type EditedRow, isRecordEdit, type RecordEdit } from '../../domain/commands/record-edits';
import type { SyncMutation } from '../../domain/commands/sync-records';
import type { SyncCommand } from '../../domain/commands/wire';
import {
  awaitsEdit,
  awaitsGround,
  duplicateSaleCode,
  isFailed,
  isLeftByColleague,
  isOverdue,
  needsManualReconciliation,
  unknownCommandCode,
} from './mutations';
import { hasHistoricalCostIssue, hasMissingCostIssue } from './server-explanations';

/** In these the same records may go out again, as a new command. */
const resendableSituations = [
  'unknown-to-server',
  'cost-history',
  'cost-missing',
  'refused-sale',
  'refused-over-newer-data',
  'refused-new-warehouse',
  'awaits-edit',
] as const;
export type ResendableSituation = (typeof resendableSituations)[number];

export type Situation =
  | ResendableSituation
  | 'caught-by-restore'
  | 'never-answered'
  | 'left-by-colleague'
  | 'awaits-ground'
  | 'already-sold'
  | 'refused-payout'
  | 'refused-void'
  | 'refused-change'
  | 'refused-purchase-change';

/** Made again over the data of today, these can go out once more: the areas must say how, or they would be refused again. */
const renewableSituations = {
  'purchase.save': 'refused-over-newer-data',
  'purchase.set-estimated-arrival': 'refused-over-newer-data',
  'purchase.receive': 'refused-over-newer-data',
  'purchase.void-receipt': 'refused-over-newer-data',
  'purchase.record-shortage': 'refused-over-newer-data',
  'purchase.delete-shortage': 'refused-over-newer-data',
  'procurement.correct': 'refused-over-newer-data',
  'warehouseMap.saveLevel': 'refused-over-newer-data',
  'location.createContainer': 'refused-new-warehouse',
} as const satisfies { readonly [Type in CommandType]?: ResendableSituation };
export type RenewableCommandType = keyof typeof renewableSituations;

export function isRenewable(type: CommandType): type is RenewableCommandType {
  return Object.hasOwn(renewableSituations, type);
}

/** With the rows that it was made over, of which only what it had changed goes out again. */
export type RenewableEdit = SyncMutation & { command: RecordEdit; basis: EditedRow[] };

/** Commands of older versions don't tell what they were made over. */
export function isRenewableEdit(mutation: SyncMutation): mutation is RenewableEdit {
  return isRecordEdit(mutation.command) && Array.isArray(mutation.basis);
}

export function isMadeAnew(mutation: SyncMutation): boolean {
  return isRenewable(mutation.command.type) || isRenewableEdit(mutation);
}

/** Refused for any other reason, it would be refused again. */
function isOutdatedEdit(mutation: SyncMutation): boolean {
  return mutation.status === 'conflict' && isRenewableEdit(mutation);
}

const formCommandTypes = [
  'purchase.save',
  'purchase.receive',
  'cargo.save',
  'product.save',
  'product.save-with-initial-stock',
  'expense.create',
  'customer.upsert',
] as const satisfies readonly CommandType[];
export type FormCommand = Extract<SyncCommand, { type: (typeof formCommandTypes)[number] }>;

/** Typed in a long form: whoever gives it up finds it there again. */
export function returnsToForm(mutation: SyncMutation): mutation is SyncMutation & { command: FormCommand } {
  const { type, baseUpdatedAt } = mutation.command;
  // Nothing of an edited product or customer takes long to enter.
  const isShort = (type === 'product.save' || type === 'customer.upsert') && (baseUpdatedAt ?? null) !== null;
  const types: readonly CommandType[] = formCommandTypes;
  return types.includes(type) && !isShort && !isLeftByColleague(mutation);
}

/** What sellers enter too: all else that is typed in a form, or made anew, is for owners. */
export function isSellersForm({ command }: SyncMutation): boolean {
  return command.type === 'customer.upsert';
}

/** Refused after its maker has become a seller, it is the owner's to make again. */
export function isOwnersWork(mutation: SyncMutation): boolean {
  const isRefused =
    isFailed(mutation) && !needsManualReconciliation(mutation) && !isLeftByColleague(mutation);
  const isMadeByOwners =
    isRenewable(mutation.command.type) ||
    isRecordEdit(mutation.command) ||
    (returnsToForm(mutation) && !isSellersForm(mutation));
  return isRefused && isMadeByOwners;
}

/** While one of these is undecided, its purchase takes no other change. */
const purchaseChange = /^(purchase|procurement|cargo)\./;

/** What has become of a command that needs a decision. All that is said and offered for it follows from this. */
export function situationOf(mutation: SyncMutation): Situation {
  if (needsManualReconciliation(mutation)) return 'caught-by-restore';
  if (isOverdue(mutation)) return 'never-answered';
  if (isLeftByColleague(mutation)) return 'left-by-colleague';
  if (awaitsEdit(mutation)) return 'awaits-edit';
  if (awaitsGround(mutation)) return 'awaits-ground';
  if (mutation.lastErrorCode === unknownCommandCode) return 'unknown-to-server';
  if (isCart(mutation)) return situationOfSale(mutation);
  if (isOutdatedEdit(mutation)) return 'refused-over-newer-data';
  const { type } = mutation.command;
  if (type === 'payment.credit-payout' && mutation.status === 'conflict') return 'refused-payout';
  if (isSaleVoid(mutation)) return 'refused-void';
  if (isRenewable(type) && editedRecordKey(mutation) === null) return renewableSituations[type];
  return purchaseChange.test(type) ? 'refused-purchase-change' : 'refused-change';
}

function situationOfSale(mutation: SyncMutation): Situation {
  if (mutation.lastErrorCode === duplicateSaleCode) return 'already-sold';
  if (hasHistoricalCostIssue(mutation)) return 'cost-history';
  return hasMissingCostIssue(mutation) ? 'cost-missing' : 'refused-sale';
}

export const cargoKeyPrefix = 'cargo:';

/**
 * The purchase or cargo that is corrected in its form once it is refused: somebody else has changed the same, or has
 * loaded the goods elsewhere. A new purchase nobody can have changed, only its supplier: no reason to type twenty lines
 * again.
 */
export function editedRecordKey({ command }: SyncMutation): string | null {
  const { type, payload, baseUpdatedAt } = command;
  if (type === 'cargo.save') return `${cargoKeyPrefix}${payload.cargo.id}`;
  return type === 'purchase.save' && (baseUpdatedAt ?? null) !== null
    ? `purchase:${payload.purchase.id}`
    : null;
}

/** Both are corrected in the same form. */
export function isLaterEdit(mutation: SyncMutation, refused: SyncMutation): boolean {
  const key = editedRecordKey(refused);
  return key !== null && editedRecordKey(mutation) === key && mutation.createdAt > refused.createdAt;
}

/** Where it can't be voided any more, its goods may still come back as a return. Returns and debts have no such way. */
function isSaleVoid({ command: { type, payload } }: SyncMutation): boolean {
  if (type !== 'sale.void') return false;
  const { originType, saleType } = payload.originalSale;
  return originType === 'sale' && saleType !== 'return';
}

export type CartCommand = Extract<SyncCommand, { type: 'sale.finalize' | 'sale.replace' }>;
export type CartMutation = SyncMutation & { command: CartCommand };

export function isCart(mutation: SyncMutation): mutation is CartMutation {
  return mutation.command.type === 'sale.finalize' || mutation.command.type === 'sale.replace';
}

/**
 * With one thing changed the server may take it, so it can stand again as the open cart that it was. Whom it waits for
 * may have been entered anew as another customer.
 */
export function returnsToCart(mutation: SyncMutation): mutation is CartMutation {
  return isCart(mutation) && ['refused-sale', 'awaits-ground'].includes(situationOf(mutation));
}

export function canResendManually(mutation: SyncMutation): boolean {
  const situations: readonly Situation[] = resendableSituations;
  return isFailed(mutation) && situations.includes(situationOf(mutation));
}
