import type { CommandType } from '../../src/domain/commands/command-payloads';
import type { SyncCommand } from '../../src/domain/commands/wire';
import type { UserRole } from '../../src/domain/records/app-settings';
import { type Business, rowsOf } from './business';
import { Refusal } from './refusal';

const commandsOfSellers: readonly CommandType[] = [
  'sale.finalize',
  'sale.void',
  'sale.replace',
  'customer.upsert',
  'customer.add-debt',
  'customer.correct-debt',
  'payment.settle',
  'payment.credit-payout',
  'transferDraft.upsert',
  'transferDraft.delete',
  'transferDraft.execute',
];

/** Whoever was an owner when he entered something may be a seller by the time it arrives. */
export function checkRights(business: Business, command: SyncCommand, role: UserRole): void {
  if (role === 'owner') return;
  const changesCustomer =
    command.type === 'customer.upsert' && rowsOf(business, 'customers').has(command.payload.customer.id);
  if (changesCustomer || !commandsOfSellers.includes(command.type)) {
    throw new Refusal('rejected', 'forbidden', 'Это может только владелец.');
  }
}
