import { type AppSettings, appSettingsSchema, type RoleProfile } from '../../domain/records/app-settings';
import type { Customer } from '../../domain/records/customers';
import { generateUuid } from '../../domain/records/ids';
import {
  buildDefaultContainers,
  buildStoreLocation,
  type StockLocation,
} from '../../domain/records/locations';
import type { Payment, PaymentAllocation } from '../../domain/records/payments';
import type { Product, ProductVariant } from '../../domain/records/products';
import type { SaleDraft } from '../../domain/records/sale-drafts';
import type { Sale, SaleLine, SaleLineLotAllocation } from '../../domain/records/sales';
import type { StockLot, StockMovement } from '../../domain/records/stock';
import { buildDemoCatalogue, buildDemoCustomers } from './demo-catalogue';
import { demoMoments } from './demo-moments';
import { buildDemoMovements } from './demo-movements';
import { buildDemoPurchases, type DemoPurchases } from './demo-purchases';
import { buildDemoDraft, buildDemoTrade } from './demo-trade';
import { demoSeedVersion } from './demo-version';

export interface DemoDataSet extends DemoPurchases {
  products: Product[];
  productVariants: ProductVariant[];
  customers: Customer[];
  stockLocations: StockLocation[];
  stockLots: StockLot[];
  saleDrafts: SaleDraft[];
  sales: Sale[];
  saleLines: SaleLine[];
  saleLineLotAllocations: SaleLineLotAllocation[];
  payments: Payment[];
  paymentAllocations: PaymentAllocation[];
  stockMovements: StockMovement[];
  appSettings: AppSettings;
}

/** Two days in the life of a small shop, ending now. */
export function buildDemoDataSet(now = Date.now()): DemoDataSet {
  const moments = demoMoments(now);
  const catalogue = buildDemoCatalogue(moments);
  const customers = buildDemoCustomers(moments);
  const trade = buildDemoTrade(catalogue, customers, moments);
  const stockMovements = buildDemoMovements(catalogue, trade, moments);
  return {
    products: Object.values(catalogue.products),
    productVariants: Object.values(catalogue.variants),
    customers: Object.values(customers),
    stockLocations: [buildStoreLocation(moments.twoDaysAgo), ...buildDefaultContainers(moments.twoDaysAgo)],
    stockLots: Object.values(catalogue.lots),
    saleDrafts: [buildDemoDraft(catalogue, customers, moments)],
    sales: [trade.wholesale, trade.retail],
    saleLines: trade.saleLines,
    saleLineLotAllocations: trade.saleLineLotAllocations,
    payments: trade.payments,
    paymentAllocations: trade.paymentAllocations,
    stockMovements,
    ...buildDemoPurchases(catalogue, stockMovements, moments),
    appSettings: buildDemoSettings(buildDefaultRoleProfiles(), moments.twoDaysAgo, now),
  };
}

export function buildDemoSettings(
  roleProfiles: RoleProfile[],
  createdAt: number,
  updatedAt: number,
): AppSettings {
  return appSettingsSchema.parse({
    id: 'app',
    seedVersion: demoSeedVersion,
    roleProfiles,
    createdAt,
    updatedAt,
  });
}

export function buildDefaultRoleProfiles(): RoleProfile[] {
  return [
    { id: generateUuid(), role: 'owner', label: 'Профиль владельца' },
    { id: generateUuid(), role: 'seller', label: 'Профиль продавца' },
  ];
}
