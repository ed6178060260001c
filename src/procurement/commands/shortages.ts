// Pieces that will not come. They are not owed for.

import type { LocalPendingChange } from '../../domain/commands/sync-records';
import type { DayKey } from '../../domain/format/days';
import { generateUuid } from '../../domain/records/ids';
import { normalizeOptionalText } from '../../domain/records/names';
import { purchaseShortageSchema } from '../../domain/records/procurement';
import type { Writer } from '../../session/begin-write';
import { isNotVoided } from '../../store/record-lists';
import { loadRecordsWhere } from '../../store/table-readers';
import type { RenewCommand } from '../../sync/exchange/renewal';
import { writeChange } from '../../sync/queue/write-change';
import { lineOpenQuantity, lineUnassignedQuantity } from '../rules/line-quantities';
import { dayKeyToNoonUtc, nextActionTimestamp } from '../rules/moments';
import { refusal } from '../rules/refusal-texts';
import { isArchivedPurchase } from '../rules/statuses';
import { assertPositiveInt32 } from '../rules/whole-quantities';
import { requireProcurementOwner } from './procurement-owner';
import {
  assertNoneInDoubt,
  bookedMeanwhile,
  bookedSoFar,
  changedPurchase,
  requirePurchaseBundle,
  requirePurchaseLine,
} from './purchase-bundle';

export interface PurchaseShortageInput {
  purchaseId: string;
  purchaseLineId: string;
  quantityPieces: number;
  dayKey: DayKey;
  note: string | null;
}

export async function recordPurchaseShortage(input: PurchaseShortageInput): Promise<string> {
  const writer = await requireProcurementOwner();
  assertPositiveInt32(input.quantityPieces, 'shortage.noQuantity');
  return writeChange(writer.session, async (pendingChanges) => {
    const { basis, ...command } = await shortageCommand(input, writer, pendingChanges);
    await assertNoneInDoubt(basis);
    return { commands: [command], basis, result: command.payload.shortage.id };
  });
}

export const renewShortage: RenewCommand<'purchase.record-shortage'> = async (refused, pendingChanges) => {
  const writer = await requireProcurementOwner();
  const { shortage: made } = refused.payload;
  const { shortages } = await requirePurchaseBundle(made.purchaseId, pendingChanges);
  if (bookedMeanwhile(shortages, made, refused).length > 0) {
    throw refusal('purchase.bookedMeanwhile');
  }
  const { payload, ...command } = await shortageCommand(made, writer, pendingChanges);
  return { ...command, payload: { ...payload, shortage: { ...payload.shortage, id: made.id } } };
};

async function shortageCommand(
  input: PurchaseShortageInput,
  { businessId }: Writer,
  pendingChanges: readonly LocalPendingChange[],
) {
  const bundle = await requirePurchaseBundle(input.purchaseId, pendingChanges);
  const { purchase } = bundle;
  if (isArchivedPurchase(purchase)) {
    throw refusal('shortage.archived');
  }
  const line = requirePurchaseLine(bundle, input.purchaseLineId);
  if (input.quantityPieces > lineOpenQuantity({ line, ...bundle })) {
    throw refusal('shortage.aboveRest');
  }
  if (input.quantityPieces > lineUnassignedQuantity({ line, ...bundle })) {
    throw refusal('shortage.cargoFirst');
  }

  const createdAt = nextActionTimestamp('Shortage timestamp', purchase.updatedAt);
  const shortage = purchaseShortageSchema.parse({
    ...input,
    id: generateUuid(),
    businessId,
    shortageAt: dayKeyToNoonUtc(input.dayKey),
    note: normalizeOptionalText(input.note),
    createdAt,
    voidedAt: null,
  });
  const after = { ...bundle, shortages: [...bundle.shortages, shortage] };
  return {
    type: 'purchase.record-shortage',
    payload: { purchase: changedPurchase(after, createdAt), shortage },
    baseUpdatedAt: purchase.updatedAt,
    basis: bookedSoFar(bundle.shortages, line),
  } as const;
}

/** It stays in the books, as void. */
export async function deletePurchaseShortage(shortageId: string): Promise<void> {
  const { session } = await requireProcurementOwner();
  return writeChange(session, async (pendingChanges) => {
    const { basis, ...command } = await shortageDeletion(shortageId, pendingChanges);
    return { commands: [command], basis, result: undefined };
  });
}

export const renewShortageDeletion: RenewCommand<'purchase.delete-shortage'> = async (
  { payload },
  pendingChanges,
) => {
  await requireProcurementOwner();
  return shortageDeletion(payload.shortageId, pendingChanges);
};

async function shortageDeletion(shortageId: string, pendingChanges: readonly LocalPendingChange[]) {
  const [shortage] = await loadRecordsWhere('purchaseShortages', 'id', [shortageId], pendingChanges);
  if (!shortage) throw refusal('shortage.gone');
  if (!isNotVoided(shortage)) throw refusal('shortage.repeated');
  const bundle = await requirePurchaseBundle(shortage.purchaseId, pendingChanges);
  const { purchase } = bundle;
  const deletedAt = nextActionTimestamp('Shortage timestamp', purchase.updatedAt, shortage.createdAt);
  const after = { ...bundle, shortages: bundle.shortages.filter(({ id }) => id !== shortageId) };
  return {
    type: 'purchase.delete-shortage',
    payload: {
      shortageId,
      purchaseId: purchase.id,
      purchase: changedPurchase(after, deletedAt),
      deletedAt,
    },
    baseUpdatedAt: purchase.updatedAt,
    basis: shortage,
  } as const;
}
