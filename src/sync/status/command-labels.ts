import type { SyncedTable } from '../../domain/commands/change-records';
import type { LocalPendingChange, MutationStatus } from '../../domain/commands/sync-records';
import type { UiLocale } from '../../domain/text/translate';
import { type AppShellTextKey, translateAppShellText } from './app-shell-texts';

const statusKeys: Readonly<Record<MutationStatus, AppShellTextKey>> = {
  queued: 'appShell.sync.mutation.status.queued',
  pushing: 'appShell.sync.mutation.status.pushing',
  acked_needs_pull: 'appShell.sync.mutation.status.ackedNeedsPull',
  retryable: 'appShell.sync.mutation.status.retryable',
  conflict: 'appShell.sync.mutation.status.conflict',
  rejected: 'appShell.sync.mutation.status.rejected',
  superseded: 'appShell.sync.mutation.status.superseded',
  auth_blocked: 'appShell.sync.mutation.status.authBlocked',
  confirmed: 'appShell.sync.mutation.status.confirmed',
};

/** A status that this version does not know is shown as it is stored. */
export function mutationStatusLabel(status: MutationStatus, locale: UiLocale): string {
  return Object.hasOwn(statusKeys, status) ? translateAppShellText(locale, statusKeys[status]) : status;
}

const areaKeys: Readonly<Partial<Record<SyncedTable, AppShellTextKey>>> = {
  sales: 'appShell.sync.area.sales',
  saleLines: 'appShell.sync.area.saleLines',
  saleLineLotAllocations: 'appShell.sync.area.saleLots',
  payments: 'appShell.sync.area.payments',
  paymentAllocations: 'appShell.sync.area.paymentAllocations',
  stockMovements: 'appShell.sync.area.stockMovements',
  stockLots: 'appShell.sync.area.stockLots',
  customers: 'appShell.sync.area.customers',
  products: 'appShell.sync.area.products',
  productVariants: 'appShell.sync.area.productVariants',
  suppliers: 'appShell.sync.area.suppliers',
  purchases: 'appShell.sync.area.purchases',
  purchaseLines: 'appShell.sync.area.purchaseLines',
  purchaseReceipts: 'appShell.sync.area.purchaseReceipts',
  purchaseShortages: 'appShell.sync.area.purchaseShortages',
  supplierPayments: 'appShell.sync.area.supplierPayments',
  procurementCorrections: 'appShell.sync.area.procurementCorrections',
  stockLocations: 'appShell.sync.area.stockLocations',
  warehouseMapLevels: 'appShell.sync.area.warehouseMaps',
  saleDrafts: 'appShell.sync.area.drafts',
  expenseCategories: 'appShell.sync.area.expenseCategories',
  expenses: 'appShell.sync.area.expenses',
  appSettings: 'appShell.sync.area.settings',
};

export function syncTableAreaLabel(table: SyncedTable, locale: UiLocale): string {
  return translateAppShellText(locale, areaKeys[table] ?? 'appShell.sync.area.changes');
}

export function affectedAreasText(
  pendingChanges: readonly Pick<LocalPendingChange, 'table'>[],
  locale: UiLocale,
): string | null {
  const areas = new Set(pendingChanges.map(({ table }) => syncTableAreaLabel(table, locale)));
  return [...areas].join(', ') || null;
}
