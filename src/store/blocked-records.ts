import { groupBy } from '../domain/collections';
import type { MutationStatus, SyncMutation } from '../domain/commands/sync-records';
import type { SyncCommand } from '../domain/commands/wire';
import { compareTexts } from '../domain/format/collation';
import { posDatabase } from './database';
import { distinctNonEmptyStrings } from './record-lists';
import { readRowsByIndex } from './rows';

export const blockingMutationStatuses: readonly MutationStatus[] = ['conflict', 'rejected'];

/** A refused command with the ids of all records that it touches, whatever their table. */
export type MutationRecordIds = { mutation: SyncMutation; recordIds: Set<string> };

export async function loadBlockingMutations(): Promise<MutationRecordIds[]> {
  const mutations = await readRowsByIndex(posDatabase.syncMutations, 'status', blockingMutationStatuses);
  if (mutations.length === 0) return [];
  const mutationIds = mutations.map(({ id }) => id);
  const changes = await readRowsByIndex(posDatabase.localPendingChanges, 'mutationId', mutationIds);
  const changesByMutation = groupBy(changes, ({ mutationId }) => mutationId);
  return mutations.map((mutation) => ({
    mutation,
    recordIds: new Set([
      ...(changesByMutation.get(mutation.id) ?? []).map(({ recordId }) => recordId),
      ...distinctNonEmptyStrings(recordIdsInPayload(mutation.command).flat()),
    ]),
  }));
}

/** The refused commands that touch any of the records, oldest first. */
export async function findBlockingMutationsForRecords(recordIds: Iterable<string>): Promise<SyncMutation[]> {
  const wanted = [...new Set(recordIds)];
  const blocking = await loadBlockingMutations();
  return blocking
    .filter((entry) => wanted.some((id) => entry.recordIds.has(id)))
    .map(({ mutation }) => mutation)
    .sort((left, right) => left.createdAt - right.createdAt || compareTexts(left.id, right.id));
}

export async function loadBlockedRecordIds(): Promise<Set<string>> {
  const blocking = await loadBlockingMutations();
  return new Set(blocking.flatMap(({ recordIds }) => [...recordIds]));
}

type RecordIds = readonly (string | null | undefined)[];

/** Commands that an older build left behind may lack some of the lists. */
function recordIdsInPayload(command: SyncCommand): (RecordIds[number] | RecordIds)[] {
  switch (command.type) {
    case 'purchase.save':
      return [command.payload.purchase.id, idsOf(command.payload.lines), command.payload.deletedLineIds];
    case 'purchase.delete':
      return [
        command.payload.purchaseId,
        command.payload.lineIds,
        command.payload.receiptIds,
        command.payload.shortageIds,
        command.payload.correctionIds,
        idsOf(command.payload.reversalLots),
        idsOf(command.payload.reversalMovements),
      ];
    case 'purchase.archive':
    case 'purchase.set-estimated-arrival':
      return [command.payload.purchase.id];
    case 'purchase.archive-duplicate':
      return [
        command.payload.purchase.id,
        command.payload.offsetCorrections.flatMap(({ id, purchaseLineId }) => [id, purchaseLineId]),
      ];
    case 'purchase.receive':
      return [
        command.payload.purchase.id,
        command.payload.line.id,
        command.payload.receipt.id,
        command.payload.receipt.purchaseLineId,
        command.payload.cargoItem?.id,
        command.payload.product?.id,
        command.payload.variant?.id,
        command.payload.lot?.id,
        command.payload.movement?.id,
      ];
    case 'purchase.record-shortage':
      return [
        command.payload.purchase.id,
        command.payload.shortage.id,
        command.payload.shortage.purchaseLineId,
      ];
    case 'purchase.delete-shortage':
      return [command.payload.purchaseId, command.payload.purchase.id, command.payload.shortageId];
    case 'purchase.void-receipt':
      return [
        command.payload.purchase.id,
        command.payload.receipt.id,
        command.payload.receipt.purchaseLineId,
        command.payload.cargoItem?.id,
        command.payload.reversalMovement?.id,
      ];
    case 'procurement.correct':
      return [
        command.payload.purchase.id,
        command.payload.correction.id,
        command.payload.correction.purchaseLineId,
        command.payload.lot?.id,
        idsOf(command.payload.movements),
      ];
    case 'cargo.save':
      return [
        command.payload.cargo.id,
        command.payload.items.flatMap(({ id, purchaseLineId }) => [id, purchaseLineId]),
        command.payload.deletedItemIds,
      ];
    case 'cargo.delete':
      return [command.payload.cargoId, command.payload.itemIds];
    default:
      return [];
  }
}

function idsOf(records: readonly { id: string }[] | undefined): string[] {
  return records?.map(({ id }) => id) ?? [];
}
