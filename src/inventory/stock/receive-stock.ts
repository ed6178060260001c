import type { LocalPendingChange } from '../../domain/commands/sync-records';
import { normalizeOptionalText } from '../../domain/records/names';
import { buildReceivedStock } from '../../domain/records/stock';
import { beginWrite, type Writer } from '../../session/begin-write';
import { requireCapability } from '../../session/write-guard';
import { loadRecordsWhere } from '../../store/table-readers';
import type { CommandRequest } from '../../sync/queue/sync-command';
import { impliedChangesOf, writeChange } from '../../sync/queue/write-change';
import { assertPositiveUnitCost, assertStockValueCountable } from '../operation-store';
import { buildUniqueContainerLocation } from './location-mutators';
import { loadOperationPlace } from './operation-place';

interface ReceivedGoods {
  variantId: string;
  quantity: number;
  note: string | null;
}

interface Receipt extends ReceivedGoods {
  /** Null for the current store's own place. */
  locationId: string | null;
}

export async function receiveStock(receipt: Receipt): Promise<void> {
  const writer = await beginWrite('canReceiveInventory');
  return writeChange(writer.session, async (pendingChanges) => ({
    commands: await prepareReceipt(receipt, writer, pendingChanges),
    result: undefined,
  }));
}

/** The warehouse and its first goods are stored together or not at all; answers with the id of the warehouse. */
export async function receiveIntoNewContainer({
  containerLabel,
  ...goods
}: ReceivedGoods & { containerLabel: string }): Promise<string> {
  const writer = await beginWrite('canCreateInventoryLocations');
  await requireCapability('canReceiveInventory');
  return writeChange(writer.session, async (pendingChanges) => {
    const location = await buildUniqueContainerLocation(containerLabel, pendingChanges);
    const creation: CommandRequest = {
      type: 'location.createContainer',
      payload: { location, storeId: writer.storeId },
    };
    const receipt = await prepareReceipt({ ...goods, locationId: location.id }, writer, [
      ...pendingChanges,
      ...impliedChangesOf(creation),
    ]);
    return { commands: [creation, ...receipt], result: location.id };
  });
}

async function prepareReceipt(
  { variantId, quantity, ...receipt }: Receipt,
  writer: Writer,
  pendingChanges: readonly LocalPendingChange[],
): Promise<CommandRequest[]> {
  if (!Number.isSafeInteger(quantity) || quantity <= 0) {
    throw new Error('Количество для прихода должно быть целым числом больше нуля.');
  }
  const [variant] = await loadRecordsWhere('productVariants', 'id', [variantId], pendingChanges);
  if (!variant) throw new Error('Позиция товара не найдена.');
  if (!variant.isActive) throw new Error('Нельзя оформить приход по неактивной позиции.');

  const { defaultUnitCost: unitCost } = variant;
  assertPositiveUnitCost(unitCost, 'receive');
  assertStockValueCountable(unitCost, quantity);
  const { locationId, storeId, placeCommands } = await loadOperationPlace(
    receipt.locationId,
    writer,
    pendingChanges,
  );
  const { lot, movement } = buildReceivedStock({
    storeId,
    variantId,
    locationId,
    quantity,
    unitCost,
    note: normalizeOptionalText(receipt.note),
    createdAt: Date.now(),
  });
  return [
    ...placeCommands,
    {
      type: 'inventory.receive',
      payload: { variant, lot, movement },
      baseUpdatedAt: variant.updatedAt,
    },
  ];
}
