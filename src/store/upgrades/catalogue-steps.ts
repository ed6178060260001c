import type { Transaction } from 'dexie';
import {
  mergeVariantColorsIntoProduct,
  type OldProduct,
  type OldVariant,
  upgradeLegacyVariant,
  upgradeProductSearchText,
  upgradeProductV2,
  upgradeVariantSearchText,
} from '../../domain/records/legacy/catalogue-rows';
import {
  type OldCustomer,
  type OldSupplier,
  upgradeCustomerSearchText,
  upgradeSupplierSearchText,
} from '../../domain/records/legacy/contact-rows';
import { rebuildStockMovements } from './stock-steps';

export async function rebuildCatalogue(transaction: Transaction): Promise<void> {
  const products = transaction.table<OldProduct, string>('products');
  const variants = transaction.table<OldVariant, string>('productVariants');

  const upgradedProducts = (await products.toArray()).map(upgradeProductV2);
  const modelNames = new Map(upgradedProducts.map((product) => [product.id, product.modelName]));
  await products.bulkPut(upgradedProducts);
  await variants.bulkPut(
    (await variants.toArray()).map((variant) =>
      upgradeLegacyVariant(variant, modelNames.get(variant.productId) ?? ''),
    ),
  );
  await rebuildStockMovements(transaction, (movement) => movement.lotId);
}

export async function collectProductColors(transaction: Transaction): Promise<void> {
  const products = transaction.table<OldProduct, string>('products');
  const variants = await transaction.table<OldVariant, string>('productVariants').toArray();
  await products.bulkPut(
    (await products.toArray()).map((product) => mergeVariantColorsIntoProduct(product, variants)),
  );
}

export async function fillSearchTexts(transaction: Transaction): Promise<void> {
  const products = transaction.table<OldProduct, string>('products');
  const variants = transaction.table<OldVariant, string>('productVariants');
  const customers = transaction.table<OldCustomer, string>('customers');
  const suppliers = transaction.table<OldSupplier, string>('suppliers');

  const upgradedProducts = (await products.toArray()).map(upgradeProductSearchText);
  const productsById = new Map(upgradedProducts.map((product) => [product.id, product]));
  await products.bulkPut(upgradedProducts);
  await variants.bulkPut(
    (await variants.toArray()).map((variant) =>
      upgradeVariantSearchText(variant, productsById.get(variant.productId) ?? null),
    ),
  );
  await customers.bulkPut((await customers.toArray()).map(upgradeCustomerSearchText));
  await suppliers.bulkPut((await suppliers.toArray()).map(upgradeSupplierSearchText));
}
