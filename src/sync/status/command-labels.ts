import type { CommandType } from '../../domain/commands/command-payloads';
import type { LocalPendingChange, MutationStatus } from '../../domain/commands/sync-records';
import type { SyncCommand, SyncedTable } from '../../domain/commands/wire';
import { formatNumber } from '../../domain/format/numbers';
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

const commandKeys: Readonly<Record<CommandType, AppShellTextKey>> = {
  'sale.finalize': 'appShell.sync.command.sale',
  'sale.void': 'appShell.sync.command.saleVoid',
  'sale.replace': 'appShell.sync.command.saleCorrection',
  'sale.correct-customer': 'appShell.sync.command.saleCorrection',
  'sale.correct-line-variant': 'appShell.sync.command.saleCorrection',
  'sale.correct-lines': 'appShell.sync.command.saleCorrection',
  'payment.settle': 'appShell.sync.command.debtSettlement',
  'payment.void-settlement': 'appShell.sync.command.settlementVoid',
  'payment.credit-payout': 'appShell.sync.command.creditPayout',
  'payment.void-credit-payout': 'appShell.sync.command.creditPayoutVoid',
  'customer.add-debt': 'appShell.sync.command.debtAdd',
  'customer.correct-debt': 'appShell.sync.command.debtCorrection',
  'customer.upsert': 'appShell.sync.command.customerChange',
  'customer.delete': 'appShell.sync.command.customerChange',
  'product.save': 'appShell.sync.command.productChange',
  'product.save-with-initial-stock': 'appShell.sync.command.productChange',
  'product.upsert': 'appShell.sync.command.productChange',
  'product.delete': 'appShell.sync.command.productChange',
  'sku.upsert': 'appShell.sync.command.productChange',
  'sku.setActive': 'appShell.sync.command.productChange',
  'supplier.upsert': 'appShell.sync.command.supplierChange',
  'purchase.save': 'appShell.sync.command.purchase',
  'purchase.delete': 'appShell.sync.command.purchaseDelete',
  'purchase.archive': 'appShell.sync.command.purchaseArchive',
  'purchase.archive-duplicate': 'appShell.sync.command.purchaseDuplicate',
  'purchase.receive': 'appShell.sync.command.purchaseReceive',
  'purchase.record-shortage': 'appShell.sync.command.purchaseShortage',
  'procurement.correct': 'appShell.sync.command.procurementCorrection',
  'supplierPayment.create': 'appShell.sync.command.supplierPayment',
  'supplierPayment.reverse': 'appShell.sync.command.supplierPaymentReverse',
  'inventory.receive': 'appShell.sync.command.inventoryReceive',
  'inventory.transfer': 'appShell.sync.command.inventoryTransfer',
  'inventory.adjust': 'appShell.sync.command.inventoryAdjust',
  'location.createContainer': 'appShell.sync.command.locationChange',
  'location.update': 'appShell.sync.command.locationChange',
  'location.setActive': 'appShell.sync.command.locationChange',
  'location.delete': 'appShell.sync.command.locationChange',
  'settings.update-seasons': 'appShell.sync.command.settingsChange',
  'settings.update-tag-options': 'appShell.sync.command.settingsChange',
  'warehouseMap.saveLevel': 'appShell.sync.command.warehouseMap',
  'warehouseMap.deleteLevel': 'appShell.sync.command.warehouseMap',
  'expenseCategory.upsert': 'appShell.sync.command.expenseCategory',
  'expense.create': 'appShell.sync.command.expense',
  'expense.delete': 'appShell.sync.command.expenseDelete',
  'draft.upsert': 'appShell.sync.command.draft',
  'draft.delete': 'appShell.sync.command.draft',
  'product.merge': 'appShell.sync.command.change',
  'cargo.save': 'appShell.sync.command.change',
  'cargo.delete': 'appShell.sync.command.change',
  'purchase.delete-shortage': 'appShell.sync.command.change',
  'purchase.void-receipt': 'appShell.sync.command.change',
  'purchase.set-estimated-arrival': 'appShell.sync.command.change',
  'transferDraft.upsert': 'appShell.sync.command.change',
  'transferDraft.delete': 'appShell.sync.command.change',
  'transferDraft.execute': 'appShell.sync.command.change',
};

export function commandTypeLabel(command: SyncCommand, locale: UiLocale): string {
  return translateAppShellText(locale, commandKeyOf(command));
}

function commandKeyOf({ type, payload }: SyncCommand): AppShellTextKey {
  if (type === 'sale.finalize' && payload.sale.saleType === 'return') return 'appShell.sync.command.return';
  if (type === 'sale.void' && payload.originalSale.originType === 'opening-balance') {
    return 'appShell.sync.command.debtVoid';
  }
  return commandKeys[type] ?? 'appShell.sync.command.change';
}

/** How much a command is about, in pieces or in lines; null where that says nothing. */
export function commandQuantityContext({ type, payload }: SyncCommand, locale: UiLocale): string | null {
  const items = (lines: readonly unknown[]) =>
    translateAppShellText(locale, 'appShell.sync.context.items', {
      count: formatNumber(lines.length, locale),
    });
  switch (type) {
    case 'product.save-with-initial-stock':
      return piecesText(sumOf(payload.initialStock.map(({ movement }) => movement.quantityDelta)), locale);
    case 'purchase.receive':
      return `${payload.line.modelName} · ${piecesText(payload.receipt.receivedQuantityPieces, locale)}`;
    case 'inventory.receive':
      return piecesText(Math.abs(payload.movement.quantityDelta), locale);
    case 'inventory.adjust':
      return piecesText(sumOf(payload.movements.map(({ quantityDelta }) => Math.abs(quantityDelta))), locale);
    case 'sale.finalize':
      return items(payload.saleLines);
    case 'sale.replace':
      return items(payload.replacementRecords.saleLines);
    default:
      return null;
  }
}

const sumOf = (quantities: readonly number[]) => quantities.reduce((sum, quantity) => sum + quantity, 0);

export function piecesText(count: number, locale: UiLocale): string {
  return translateAppShellText(locale, 'appShell.sync.context.pieces', {
    count: formatNumber(count, locale),
  });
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
