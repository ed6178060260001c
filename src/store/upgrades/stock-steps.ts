import type { Transaction } from 'dexie';
import { generateUuid } from '../../domain/records/ids';
import { type OldVariant, upgradeLegacyVariant } from '../../domain/records/legacy/catalogue-rows';
import {
  type OldDraftLine,
  type OldSaleLine,
  upgradeDraftLinePrices,
  upgradeSaleLineCosts,
} from '../../domain/records/legacy/sale-rows';
import {
  buildLegacyImportLot,
  type OldStockMovement,
  onHandAfterMovements,
  upgradeLegacyStockMovement,
} from '../../domain/records/legacy/stock-rows';
import {
  buildDefaultContainers,
  buildStoreLocation,
  type StockLocation,
} from '../../domain/records/locations';
import type { Product, ProductVariant } from '../../domain/records/products';
import type { SaleLine, SaleLineLotAllocation } from '../../domain/records/sales';
import type { StockLot } from '../../domain/records/stock';

export async function rebuildStockMovements(
  transaction: Transaction,
  lotIdOf: (movement: OldStockMovement) => string | null | undefined,
): Promise<void> {
  const table = transaction.table<OldStockMovement, string>('stockMovements');
  const movements = await table.toArray();
  const onHandAfter = onHandAfterMovements(movements);
  await table.bulkPut(
    movements.map((movement) =>
      upgradeLegacyStockMovement(
        { ...movement, lotId: lotIdOf(movement) },
        onHandAfter.get(movement.id) ?? 0,
      ),
    ),
  );
}

/** Stock was one number per variant; from here on it lies in lots of one unit cost, at a location. */
export async function openStockLots(transaction: Transaction): Promise<void> {
  const now = Date.now();
  await addBuiltInLocations(transaction, now);
  const variants = await rebuildVariants(transaction);
  const unitCosts = new Map(variants.map((variant) => [variant.id, variant.defaultUnitCost]));
  await rebuildDraftLines(transaction);
  const saleLines = await rebuildSaleLines(transaction, unitCosts);

  const lots = variants.map((variant) => buildLegacyImportLot(variant.id, variant.defaultUnitCost, now));
  const lotByVariant = new Map(lots.map((lot) => [lot.variantId, lot]));
  await transaction.table<StockLot, string>('stockLots').bulkAdd(lots);
  await rebuildStockMovements(
    transaction,
    (movement) => movement.lotId ?? lotByVariant.get(movement.variantId)?.id,
  );
  await transaction
    .table<SaleLineLotAllocation, string>('saleLineLotAllocations')
    .bulkAdd(saleLines.flatMap((line) => allocateWholeLine(line, lotByVariant.get(line.variantId), now)));
}

async function addBuiltInLocations(transaction: Transaction, now: number): Promise<void> {
  const locations = transaction.table<StockLocation, string>('stockLocations');
  if ((await locations.count()) > 0) return;
  await locations.bulkAdd([buildStoreLocation(now), ...buildDefaultContainers(now)]);
}

async function rebuildVariants(transaction: Transaction): Promise<ProductVariant[]> {
  const products = await transaction.table<Product, string>('products').toArray();
  const modelNames = new Map(products.map((product) => [product.id, product.modelName]));
  const table = transaction.table<OldVariant, string>('productVariants');
  const variants = (await table.toArray()).map((variant) =>
    upgradeLegacyVariant(variant, modelNames.get(variant.productId) ?? ''),
  );
  await table.bulkPut(variants);
  return variants;
}

async function rebuildDraftLines(transaction: Transaction): Promise<void> {
  const table = transaction.table<{ id: string; lines: OldDraftLine[] }, string>('saleDrafts');
  const drafts = await table.toArray();
  await table.bulkPut(drafts.map((draft) => ({ ...draft, lines: draft.lines.map(upgradeDraftLinePrices) })));
}

async function rebuildSaleLines(
  transaction: Transaction,
  unitCosts: ReadonlyMap<string, number>,
): Promise<SaleLine[]> {
  const table = transaction.table<OldSaleLine, string>('saleLines');
  const saleLines = (await table.toArray()).map((line) => upgradeSaleLineCosts(line, unitCosts));
  await table.bulkPut(saleLines);
  return saleLines;
}

function allocateWholeLine(line: SaleLine, lot: StockLot | undefined, now: number): SaleLineLotAllocation[] {
  if (!lot) return [];
  return [
    {
      id: generateUuid(),
      storeId: null,
      saleLineId: line.id,
      lotId: lot.id,
      quantity: line.quantity,
      unitCost: lot.unitCost,
      costTotal: line.costTotal,
      createdAt: now,
    },
  ];
}
