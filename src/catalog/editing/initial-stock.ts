import { byId } from '../../domain/collections';
import type { ProductInitialStockEntry } from '../../domain/commands/catalog-commands';
import type { Product, ProductVariant } from '../../domain/records/products';
import { buildReceivedStock } from '../../domain/records/stock';
import { assertStockValueCountable } from '../../inventory/operation-store';
import type { ProductIds } from './product-input';
import type { ColorStockMode } from './product-records';

/** For stock in total the colour is null. */
export interface ColorQuantity {
  color: string | null;
  quantity: number;
}

interface VariantQuantity {
  variantId: string;
  quantity: number;
}

/** The colours name variants that were built a moment ago from the same input. */
export function initialStockQuantitiesByVariant(
  stockMode: ColorStockMode,
  variants: readonly ProductVariant[],
  quantities: readonly ColorQuantity[],
): VariantQuantity[] {
  const entered = quantities.filter(({ quantity }) => quantity > 0);
  if (entered.length === 0) throw new Error('Укажите начальный остаток больше нуля.');
  const isByColor = stockMode === 'by-color';
  if (!isByColor && entered.length > 1) {
    throw new Error('Не удалось подготовить учетную позицию для начального остатка.');
  }
  return entered.map(({ color, quantity }) => {
    const variant = variants.find((candidate) => candidate.color === (isByColor ? color : null));
    if (!variant) throw new Error('Не удалось найти созданный цветовой вариант товара.');
    return { variantId: variant.id, quantity };
  });
}

export function buildInitialStockEntries({
  product,
  variants,
  quantities,
  locationId,
  storeId,
  lotIds = {},
  now,
}: {
  product: Product;
  variants: readonly ProductVariant[];
  quantities: readonly VariantQuantity[];
  locationId: string;
  storeId: string | null;
  lotIds?: ProductIds['lotIds'];
  now: number;
}): ProductInitialStockEntry[] {
  if (!quantities.every(({ quantity }) => Number.isSafeInteger(quantity) && quantity > 0)) {
    throw new Error('Начальный остаток должен быть целым числом больше нуля.');
  }
  if (new Set(quantities.map(({ variantId }) => variantId)).size < quantities.length) {
    throw new Error('Для одной позиции товара начальный остаток можно указать только один раз.');
  }
  const variantOf = byId(variants);
  return quantities.map(({ variantId, quantity }) => {
    const { defaultUnitCost: unitCost = 0, variantKey = '' } = variantOf.get(variantId) ?? {};
    if (unitCost <= 0) throw new Error('Для начального остатка нужна положительная себестоимость товара.');
    assertStockValueCountable(unitCost, quantity);
    const { lot, movement } = buildReceivedStock({
      storeId,
      variantId,
      locationId,
      quantity,
      unitCost,
      originRef: product.id,
      createdAt: now,
    });
    const lotId = lotIds[variantKey] ?? lot.id;
    return { lot: { ...lot, id: lotId }, movement: { ...movement, lotId } };
  });
}
