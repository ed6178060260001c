import { groupBy } from '../../domain/collections';
import { compareLocalizedLabels, compareTexts } from '../../domain/format/collation';
import { sumMoneyAmounts, sumSignedMoneyAmounts } from '../../domain/format/money';
import { formatCount } from '../../domain/format/numbers';
import { normalizeSearchText } from '../../domain/records/names';
import type { Sale, SaleLine } from '../../domain/records/sales';
import type { UiLocale } from '../../domain/text/translate';
import { type FinalizerFields, formatFinalizedBy, type StaffNameDirectory } from '../ledger/finalizer';
import { realizedSaleProfit } from './realized-profit';
import { type ReportTextOptions, reportMoneyLabel } from './report-labels';
import type { SellerRow } from './report-rows';
import { translateReportText } from './report-texts';
import { receiptCountForms } from './report-unit-forms';

export interface SellerSum {
  key: string;
  /** He is named as on his newest sale. */
  newest: FinalizerFields & Pick<Sale, 'finalizedAt'>;
  salesCount: number;
  grossSalesTotal: number;
  profitTotal: number;
}

export function sumSellers(
  goodsSales: readonly Sale[],
  linesBySale: ReadonlyMap<string, readonly SaleLine[]>,
): SellerSum[] {
  return addSellers(
    goodsSales.map((sale) => ({
      key: sellerKeyOf(sale),
      newest: finalizerOf(sale),
      salesCount: 1,
      grossSalesTotal: sale.total,
      profitTotal: realizedSaleProfit({ sale, lines: linesBySale.get(sale.id) ?? [] }),
    })),
  );
}

/** In the order of the keys. */
export function addSellers(sums: readonly SellerSum[]): SellerSum[] {
  const bySeller = [...groupBy(sums, ({ key }) => key)].sort(([left], [right]) => compareTexts(left, right));
  return bySeller.map(([key, ofSeller]) => ({
    key,
    newest: ofSeller.map(({ newest }) => newest).reduce(newestOf),
    salesCount: ofSeller.reduce((count, { salesCount }) => count + salesCount, 0),
    grossSalesTotal: sumMoneyAmounts(ofSeller.map(({ grossSalesTotal }) => grossSalesTotal)),
    profitTotal: sumSignedMoneyAmounts(ofSeller.map(({ profitTotal }) => profitTotal)),
  }));
}

/** Who sold how much. */
export function buildSellerRows(
  sellers: readonly SellerSum[],
  staffNames: StaffNameDirectory,
  options: ReportTextOptions,
): SellerRow[] {
  const { locale } = options;
  return sellers
    .map(
      ({ key, newest, salesCount, grossSalesTotal, profitTotal }): SellerRow => ({
        key,
        sellerLabel: sellerLabelOf(newest, staffNames, locale),
        salesCount,
        salesCountLabel: formatCount(salesCount, locale, receiptCountForms),
        grossSalesTotal,
        grossSalesLabel: reportMoneyLabel(grossSalesTotal, options),
        profitTotal,
        profitLabel: reportMoneyLabel(profitTotal, options),
      }),
    )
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

function newestOf(newest: SellerSum['newest'], next: SellerSum['newest']): SellerSum['newest'] {
  return newest.finalizedAt >= next.finalizedAt ? newest : next;
}

function finalizerOf(sale: Sale): SellerSum['newest'] {
  const { finalizedAt, finalizedByUserId, finalizedByMembershipId, finalizedByUsername, finalizedByRole } =
    sale;
  return { finalizedAt, finalizedByUserId, finalizedByMembershipId, finalizedByUsername, finalizedByRole };
}

function sellerLabelOf(sale: FinalizerFields, staffNames: StaffNameDirectory, locale: UiLocale): string {
  return sale.finalizedByUsername
    ? formatFinalizedBy(sale, staffNames, locale)
    : translateReportText(locale, 'mobileReports.sellers.unknown');
}
