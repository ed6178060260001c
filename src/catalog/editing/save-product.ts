import type { LocalPendingChange } from '../../domain/commands/sync-records';
import type { FormInput } from '../../domain/form-changes';
import { TranslatedError } from '../../domain/text/validation-texts';
import { findStockOperationLocation, requireStockOperationStore } from '../../inventory/operation-store';
import { beginWrite } from '../../session/begin-write';
import { requireCapability } from '../../session/write-guard';
import { loadLocalStockLocations, loadLocalStores, loadRecordsWhere } from '../../store/table-readers';
import { writeChange } from '../../sync/queue/write-change';
import {
  buildInitialStockEntries,
  type ColorQuantity,
  initialStockQuantitiesByVariant,
} from './initial-stock';
import { mergeTypedProduct, type ProductInput, productInputOf } from './product-input';
import {
  applyProductEdit,
  buildProductWithAccountingVariant,
  buildProductWithColorVariants,
  type ColorStockMode,
  type ProductRecords,
} from './product-records';
import { loadEditableProduct, productSaveCommand } from './stored-product';

export interface ProductCreationResult {
  productId: string;
}

/** Its stock is kept in total; answers with the product's id. */
export async function createProduct(input: ProductInput): Promise<string> {
  return (await saveNewProduct(input, buildProductWithAccountingVariant)).productId;
}

export function createProductWithColorVariants(input: ProductInput): Promise<ProductCreationResult> {
  return saveNewProduct(input, buildProductWithColorVariants);
}

async function saveNewProduct(
  input: ProductInput,
  build: (input: ProductInput, now: number) => ProductRecords,
): Promise<ProductCreationResult> {
  const { session } = await beginWrite('canManageProducts');
  const records = build(input, Date.now());
  return writeChange(session, async (pendingChanges) => {
    await assertNotSaved(records, pendingChanges);
    return {
      commands: [{ type: 'product.save', payload: { ...records, baseVariantUpdatedAts: {} } }],
      result: { productId: records.product.id },
    };
  });
}

/** A form may come back, because the battery died right after its save. */
async function assertNotSaved(
  { product }: ProductRecords,
  pendingChanges: readonly LocalPendingChange[],
): Promise<void> {
  const [saved] = await loadRecordsWhere('products', 'id', [product.id], pendingChanges);
  if (!saved) return;
  const texts = {
    ru: `Товар «${saved.modelName}» уже сохранён из этой формы и есть в каталоге.`,
    'uz-Latn': `«${saved.modelName}» tovari shu formadan saqlangan va katalogda bor.`,
  };
  throw new TranslatedError((locale) => texts[locale]);
}

/** The goods are on the shelf already: product, lots and pieces are in the books together or not at all. */
export async function createProductWithInitialStock({
  productInput,
  stockMode,
  locationId,
  quantities,
}: {
  productInput: ProductInput;
  stockMode: ColorStockMode;
  /** Null for the current store's own place. */
  locationId: string | null;
  quantities: readonly ColorQuantity[];
}): Promise<ProductCreationResult> {
  const { session, storeContext: currentStoreContext } = await beginWrite('canManageProducts');
  await requireCapability('canReceiveInventory');
  const now = Date.now();
  const build = stockMode === 'by-color' ? buildProductWithColorVariants : buildProductWithAccountingVariant;
  const records = build(productInput, now);
  const quantitiesByVariant = initialStockQuantitiesByVariant(stockMode, records.variants, quantities);

  return writeChange(session, async (pendingChanges) => {
    await assertNotSaved(records, pendingChanges);
    const [locations, stores] = await Promise.all([
      loadLocalStockLocations(pendingChanges),
      loadLocalStores(pendingChanges),
    ]);
    const location = findStockOperationLocation({ locationId, locations, stores, currentStoreContext });
    if (!location) throw new Error('Локация для начального остатка недоступна.');
    const initialStock = buildInitialStockEntries({
      ...records,
      quantities: quantitiesByVariant,
      locationId: location.id,
      storeId: requireStockOperationStore(currentStoreContext, stores),
      lotIds: productInput.ids?.lotIds,
      now,
    });
    const isNewLocation = !locations.includes(location);
    return {
      commands: [
        ...(isNewLocation ? [{ type: 'location.update', payload: { location } } as const] : []),
        {
          type: 'product.save-with-initial-stock',
          payload: { ...records, baseVariantUpdatedAts: {}, initialStock },
        },
      ],
      result: { productId: records.product.id },
    };
  });
}

export async function updateProduct(
  productId: string,
  { opened, ...typed }: FormInput<ProductInput>,
): Promise<void> {
  const { session } = await beginWrite('canManageProducts');
  return writeChange(session, async (pendingChanges) => {
    const stored = await loadEditableProduct(productId, pendingChanges);
    const input = mergeTypedProduct({
      typed,
      opened,
      stored: productInputOf(stored.product, stored.variants),
    });
    return {
      commands: [productSaveCommand(stored, applyProductEdit(stored, input, Date.now()))],
      basis: [stored.product, ...stored.variants],
      result: undefined,
    };
  });
}
