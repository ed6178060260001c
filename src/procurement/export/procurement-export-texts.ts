import type { PurchaseMode, SupplierRegion } from '../../domain/records/procurement';
import { translatorOf } from '../../domain/text/translate';
import type { PurchaseStatus } from '../rules/statuses';
import { procurementExportMessagesRu } from './procurement-export-texts.ru';
import { procurementExportMessagesUzLatn } from './procurement-export-texts.uz';

export type ProcurementExportTextKey = keyof typeof procurementExportMessagesRu;

export const translateProcurementExportText = translatorOf({
  ru: procurementExportMessagesRu,
  'uz-Latn': procurementExportMessagesUzLatn,
});

export const exportPurchaseModeKeys: Readonly<Record<PurchaseMode, ProcurementExportTextKey>> = {
  historical: 'procurementExport.purchases.mode.historical',
  operational: 'procurementExport.purchases.mode.operational',
};

export const exportPurchaseStatusKeys: Readonly<Record<PurchaseStatus, ProcurementExportTextKey>> = {
  'in-transit': 'procurementExport.purchases.status.inTransit',
  'partially-received': 'procurementExport.purchases.status.partiallyReceived',
  closed: 'procurementExport.purchases.status.closed',
};

export const exportTransitStatusKeys = {
  pending: 'procurementExport.transit.status.pending',
  partial: 'procurementExport.transit.status.partial',
} as const;

export const exportRegionKeys: Readonly<Record<SupplierRegion, ProcurementExportTextKey>> = {
  china: 'procurementExport.suppliers.region.china',
  bishkek: 'procurementExport.suppliers.region.bishkek',
};
