import { generateUuid } from '../../domain/records/ids';
import { defaultStoreLocationId, type StockLocation } from '../../domain/records/locations';
import { normalizeOptionalText } from '../../domain/records/names';
import { beginWrite } from '../../session/begin-write';
import { loadVariantStock } from '../../store/figures/variant-stock';
import { loadLocalStockLocations, loadLocalStores } from '../../store/table-readers';
import { writeChange } from '../../sync/queue/write-change';
import { requireStockOperationStore } from '../operation-store';
import { stockRefusal } from '../stock-refusals';
import { mergeTransferLinesByVariant, type TransferredGoods } from './transfer-lines';
import { buildRoutedTransferMovements } from './transfer-movements';

interface TransferRoute {
  fromLocationId: string;
  toLocationId: string;
  note: string | null;
}

export function transferStockItem({
  variantId,
  quantity,
  ...route
}: TransferRoute & TransferredGoods): Promise<void> {
  return transferStock({ ...route, lines: [{ variantId, quantity }] });
}

/** Moves goods at once, without a list to walk by. */
export async function transferStock({
  lines,
  fromLocationId,
  toLocationId,
  note,
}: TransferRoute & { lines: readonly TransferredGoods[] }): Promise<void> {
  const { session, storeContext } = await beginWrite('canDirectTransferInventory');
  const goods = mergeTransferLinesByVariant(lines);
  return writeChange(session, async (pendingChanges) => {
    const variantIds = goods.map(({ variantId }) => variantId);
    const [{ variants, ...stock }, locations, stores] = await Promise.all([
      loadVariantStock(variantIds, pendingChanges),
      loadLocalStockLocations(pendingChanges),
      loadLocalStores(pendingChanges),
    ]);
    if (variants.length < goods.length) throw new Error('Позиция товара не найдена.');
    assertTransferLocationsActive([fromLocationId, toLocationId], locations);

    const initiatingStoreId = requireStockOperationStore(storeContext, stores);
    const movements = buildRoutedTransferMovements({
      ...stock,
      lines: goods.map((line) => ({ ...line, fromLocationId, toLocationId })),
      transferGroupId: generateUuid(),
      stores,
      initiatingStoreId,
      note: normalizeOptionalText(note),
      now: Date.now(),
    });
    return {
      commands: [{ type: 'inventory.transfer', payload: { initiatingStoreId, movements } }],
      result: undefined,
    };
  });
}

/** The shop's own place is there even while no row of it is stored. */
export function assertTransferLocationsActive(
  locationIds: readonly string[],
  locations: readonly Pick<StockLocation, 'id' | 'isActive'>[],
): void {
  const activeById = new Map(locations.map(({ id, isActive }) => [id, isActive]));
  if (!locationIds.every((id) => activeById.get(id) ?? id === defaultStoreLocationId)) {
    throw stockRefusal('placeClosed');
  }
}
