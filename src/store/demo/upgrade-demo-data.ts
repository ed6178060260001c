import type { AppSettings, RoleProfile } from '../../domain/records/app-settings';
import { buildCustomerSearchText } from '../../domain/records/customer-search-text';
import { type Customer, customerSchema } from '../../domain/records/customers';
import {
  type OldProduct,
  type OldVariant,
  withoutLegacySize,
} from '../../domain/records/legacy/catalogue-rows';
import type { OldCustomer } from '../../domain/records/legacy/contact-rows';
import type { OldDraftLine, OldSaleLine } from '../../domain/records/legacy/sale-rows';
import { buildDefaultContainers, buildStoreLocation } from '../../domain/records/locations';
import {
  buildProductSearchText,
  buildVariantKey,
  buildVariantSearchText,
  readVariantSizeText,
} from '../../domain/records/names';
import { paymentSchema } from '../../domain/records/payments';
import {
  type Product,
  type ProductVariant,
  productSchema,
  productVariantSchema,
} from '../../domain/records/products';
import { saleDraftSchema } from '../../domain/records/sale-drafts';
import { saleLineSchema, saleSchema } from '../../domain/records/sales';
import { posDatabase } from '../database';
import { buildDefaultRoleProfiles, buildDemoSettings } from './demo-data-set';
import { translateLegacyDemoText, translateLegacyDemoValue } from './legacy-demo-texts';

/** Brings the demo data of an earlier release up to date in place, within the caller's transaction. */
export async function upgradeDemoData(storedSettings: AppSettings | undefined): Promise<void> {
  const now = Date.now();
  await upgradeCatalogue();
  await upgradeTrade();
  if ((await posDatabase.stockLocations.count()) === 0) {
    await posDatabase.stockLocations.bulkAdd([buildStoreLocation(now), ...buildDefaultContainers(now)]);
  }
  const roleProfiles = storedSettings?.roleProfiles.map(upgradeRoleProfile) ?? buildDefaultRoleProfiles();
  await posDatabase.appSettings.put(buildDemoSettings(roleProfiles, storedSettings?.createdAt ?? now, now));
}

async function upgradeCatalogue(): Promise<void> {
  const { products, productVariants, customers } = posDatabase;
  const upgradedProducts = (await products.toArray()).map(upgradeProduct);
  const modelNames = new Map(upgradedProducts.map((product) => [product.id, product.modelName]));
  await products.bulkPut(upgradedProducts);
  await productVariants.bulkPut(
    (await productVariants.toArray()).map((variant) =>
      upgradeVariant(variant, modelNames.get(variant.productId) ?? ''),
    ),
  );
  await customers.bulkPut((await customers.toArray()).map(upgradeCustomer));
}

function upgradeProduct(product: OldProduct): Product {
  const modelName = translateLegacyDemoValue(product.modelName);
  const category = translateOptional(product.category);
  return productSchema.parse({
    ...product,
    modelName,
    category,
    notes: translateOptional(product.notes),
    searchText: buildProductSearchText(modelName, category),
  });
}

function upgradeVariant(variant: OldVariant, modelName: string): ProductVariant {
  const color = translateOptional(variant.color);
  const sizeRangeText = readVariantSizeText(variant);
  return productVariantSchema.parse({
    ...withoutLegacySize(variant),
    color,
    sizeRangeText,
    defaultUnitCost: variant.defaultUnitCost ?? variant.defaultWholesalePrice,
    searchText: buildVariantSearchText(modelName, color, sizeRangeText),
    variantKey: buildVariantKey(color, sizeRangeText),
  });
}

function upgradeCustomer(customer: OldCustomer): Customer {
  const name = translateLegacyDemoValue(customer.name);
  const shopName = translateOptional(customer.shopName);
  return customerSchema.parse({
    ...customer,
    name,
    shopName,
    searchText: buildCustomerSearchText({ name, shopName, phone: customer.phone }),
  });
}

async function upgradeTrade(): Promise<void> {
  const { sales, saleLines, payments, saleDrafts } = posDatabase;
  await sales.bulkPut(
    (await sales.toArray()).map((sale) => saleSchema.parse({ ...sale, note: translateOptional(sale.note) })),
  );
  await saleLines.bulkPut(
    (await saleLines.toArray()).map((line: OldSaleLine) =>
      saleLineSchema.parse({
        ...upgradeLine(line),
        costTotal: line.costTotal ?? 0,
        profitTotal: line.profitTotal ?? line.lineTotal,
      }),
    ),
  );
  await payments.bulkPut(
    (await payments.toArray()).map((payment) =>
      paymentSchema.parse({ ...payment, note: translateOptional(payment.note) }),
    ),
  );
  await saleDrafts.bulkPut(
    (await saleDrafts.toArray()).map((draft) =>
      saleDraftSchema.parse({
        ...draft,
        note: translateOptional(draft.note),
        lines: draft.lines.map(upgradeLine),
      }),
    ),
  );
}

function upgradeLine<Line extends OldDraftLine | OldSaleLine>(line: Line) {
  return {
    ...line,
    itemLabel: translateLegacyDemoText(line.itemLabel),
    baseUnitPrice: line.baseUnitPrice ?? line.unitPrice ?? line.finalUnitPrice ?? 0,
    finalUnitPrice: line.finalUnitPrice ?? line.baseUnitPrice ?? line.unitPrice ?? 0,
    unitDiscount: line.unitDiscount ?? 0,
  };
}

function upgradeRoleProfile(profile: RoleProfile): RoleProfile {
  return {
    id: profile.id,
    role: profile.role === 'owner' ? 'owner' : 'seller',
    label: translateLegacyDemoValue(profile.label),
  };
}

function translateOptional(text: string | null | undefined): string | null {
  return text ? translateLegacyDemoValue(text) : null;
}
