import type { SellerRow } from '../../../accounting/report/report-rows';
import { keepDigitGroupsTogether } from '../../../domain/format/money';
import { formatCount } from '../../../domain/format/numbers';
import { Band } from '../../../ui/Band';
import { RowLine } from '../../../ui/ListRow';
import { useLocale } from '../../../ui/LocaleProvider';
import { Money } from '../../../ui/Money';
import { ShareBar } from '../../../ui/ShareBar';
import { useText } from '../../../ui/use-text';
import { sellerCountForms } from '../texts/count-forms';
import { translateReportsText } from '../texts/reports-texts';

/** The least that a bar shows of a store or seller, so that he is not taken for missing. */
export const leastShare = 0.02;

/** One seller alone has nobody to be compared with. */
export function SellersSection({ rows }: { rows: readonly SellerRow[] }) {
  const { locale } = useLocale();
  const t = useText(translateReportsText);
  if (rows.length < 2) return null;
  const best = Math.max(1, ...rows.map(({ grossSalesTotal }) => grossSalesTotal));
  return (
    <Band title={t('mobileReports.sellers.title')} note={formatCount(rows.length, locale, sellerCountForms)}>
      <ol className="pb-1">
        {rows.map((row) => (
          <li key={row.key} className="px-4 pb-3">
            <RowLine end={<Money>{row.grossSalesLabel}</Money>}>{row.sellerLabel}</RowLine>
            <RowLine quiet>
              {row.salesCountLabel} ·{' '}
              {t('mobileReports.sellers.profit', { amount: keepDigitGroupsTogether(row.profitLabel) })}
            </RowLine>
            <ShareBar
              className="mt-1"
              parts={[{ color: 'action', share: Math.max(row.grossSalesTotal / best, leastShare) }]}
            />
          </li>
        ))}
      </ol>
    </Band>
  );
}
