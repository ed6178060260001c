import { groupBy } from '../../domain/collections';
import { compareLocalizedLabels } from '../../domain/format/collation';
import { sumMoneyAmounts } from '../../domain/format/money';
import { formatCount } from '../../domain/format/numbers';
import { normalizeSearchText } from '../../domain/records/names';
import type { Sale, SaleLine } from '../../domain/records/sales';
import type { UiLocale } from '../../domain/text/translate';
import { formatFinalizedBy, type StaffNameDirectory } from '../ledger/finalizer';
import { realizedProfitTotal } from './realized-profit';
import { type ReportTextOptions, reportMoneyLabel } from './report-labels';
import type { SellerRow } from './report-rows';
import { translateReportText } from './report-texts';
import { receiptCountForms } from './report-unit-forms';

/** Who sold how much. A seller is named as on his newest sale. */
export function summarizeSellers({
  goodsSales,
  linesBySale,
  staffNames,
  options,
}: {
  goodsSales: readonly Sale[];
  linesBySale: ReadonlyMap<string, readonly SaleLine[]>;
  staffNames: StaffNameDirectory;
  options: ReportTextOptions;
}): SellerRow[] {
  const { locale } = options;
  return [...groupBy(goodsSales, sellerKeyOf)]
    .map(([key, sales]): SellerRow => {
      const grossSalesTotal = sumMoneyAmounts(sales.map(({ total }) => total));
      const profitTotal = realizedProfitTotal({ sales, linesBySale });
      return {
        key,
        sellerLabel: sellerLabelOf(newestOf(sales), staffNames, locale),
        salesCount: sales.length,
        salesCountLabel: formatCount(sales.length, locale, receiptCountForms),
        grossSalesTotal,
        grossSalesLabel: reportMoneyLabel(grossSalesTotal, options),
        profitTotal,
        profitLabel: reportMoneyLabel(profitTotal, options),
      };
    })
    .sort(
      (left, right) =>
        right.grossSalesTotal - left.grossSalesTotal ||
        compareLocalizedLabels({
          left: left.sellerLabel,
          right: right.sellerLabel,
          leftStableKey: left.key,
          rightStableKey: right.key,
          locale,
        }),
    );
}

function sellerKeyOf({ finalizedByUserId, finalizedByMembershipId, finalizedByUsername }: Sale): string {
  if (finalizedByUserId) return `user:${finalizedByUserId}`;
  if (finalizedByMembershipId) return `membership:${finalizedByMembershipId}`;
  return finalizedByUsername ? `username:${normalizeSearchText(finalizedByUsername)}` : 'unknown';
}

function newestOf(sales: readonly Sale[]): Sale | undefined {
  return sales.reduce<Sale | undefined>(
    (newest, sale) => (newest && newest.finalizedAt >= sale.finalizedAt ? newest : sale),
    undefined,
  );
}

function sellerLabelOf(sale: Sale | undefined, staffNames: StaffNameDirectory, locale: UiLocale): string {
  return sale?.finalizedByUsername
    ? formatFinalizedBy(sale, staffNames, locale)
    : translateReportText(locale, 'mobileReports.sellers.unknown');
}
