import type { CostIssueReason } from '../../accounting/finalize/sale-cost-issues';
import { readNumber } from '../../domain/format/typed-numbers';
import type { SaleType } from '../../domain/records/sales';
import type { UiLocale } from '../../domain/text/translate';
import { type SalesTextKey, translateSalesText } from '../texts/sales-texts';

export function draftSaleTypeLabel(saleType: SaleType, locale: UiLocale): string {
  return translateSalesText(locale, `sales.type.${saleType}`);
}

const costIssueTextKeys = {
  'missing-default-unit-cost': 'sales.new.line.costIssue.missingDefaultUnitCost',
  'legacy-zero-cost-lots': 'sales.new.line.costIssue.legacyZeroCostLots',
} as const satisfies Record<CostIssueReason, SalesTextKey>;

export function costIssueReasonText(reason: CostIssueReason, locale: UiLocale): string {
  return translateSalesText(locale, costIssueTextKeys[reason]);
}

export function lineCostIssueText(
  locale: UiLocale,
  { costIssueReason }: { costIssueReason: CostIssueReason | null },
): string | null {
  return costIssueReason === null ? null : costIssueReasonText(costIssueReason, locale);
}

export function parsePackSizeInput(text: string): number | null {
  return readNumber(text, 'positiveWhole').value;
}

/** What one tap in the picker adds: a pack; null where the pack size has to be asked for first. */
export function packSizeForEntry({
  piecesPerPack,
  canManageProducts,
}: {
  piecesPerPack: number | null;
  canManageProducts: boolean;
}): number | null {
  return piecesPerPack ?? (canManageProducts ? null : 1);
}
