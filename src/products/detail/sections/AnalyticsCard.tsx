// Did it earn money? The profit stands in the closed card already.
import type { ProductHistory } from '../../../catalog/summary/product-history';
import { formatMoneyAmount, keepDigitGroupsTogether } from '../../../domain/format/money';
import { AmountRow } from '../../../ui/AmountRow';
import { Disclosure } from '../../../ui/Disclosure';
import { useLocale } from '../../../ui/LocaleProvider';
import { Money } from '../../../ui/Money';
import { Seam } from '../../../ui/Seam';
import { StatTile, StatTiles } from '../../../ui/StatTile';
import { useText } from '../../../ui/use-text';
import { translateProductDetailText } from '../model/detail-texts';
import type { ProductDetail } from '../model/product-detail';
import { useProductEarnings } from '../model/use-product-earnings';
import { Pieces } from './Pieces';

/** Only for somebody who may see costs. */
export function AnalyticsCard({
  detail,
  history,
}: {
  detail: ProductDetail;
  /**
   * Null until it has been read. The body then stays empty, but the badge can already show the
   * profit, because that needs only the earnings.
   */
  history: ProductHistory | null;
}) {
  const { locale } = useLocale();
  const t = useText(translateProductDetailText);
  // Read apart from the history, so either may arrive first. The body waits for both, since the
  // received pieces come from the history and the sold ones from the earnings.
  const earnings = useProductEarnings(detail.variantIds);
  // Shared by the badge and the rows, so the profit is written from the same number in both; only
  // the badge passes it on through keepDigitGroupsTogether.
  const money = (amount: number) => formatMoneyAmount(amount, locale);
  // The badge tests the earnings object and not the amount, so a profit of 0 is still shown. The
  // tone turns to 'out' only below zero: -1 is 'out', 0 is 'in'.
  return (
    <Disclosure
      title={t('mobileProductDetail.analytics.title')}
      badge={
        earnings &&
        t('mobileProductDetail.analytics.badge', { amount: keepDigitGroupsTogether(money(earnings.profit)) })
      }
      headingLevel={2}
    >
      {earnings && history && (
        <>
          <div className="px-4 pb-2">
            <AmountRow label={t('mobileProductDetail.analytics.revenue')}>
              <Money>{money(earnings.revenue)}</Money>
            </AmountRow>
            <AmountRow label={t('mobileProductDetail.analytics.cost')}>
              <Money>{money(earnings.cost)}</Money>
            </AmountRow>
            <Seam />
            <AmountRow strong label={t('mobileProductDetail.analytics.profit')}>
              <Money size="heading" tone={earnings.profit < 0 ? 'out' : 'in'}>
                {money(earnings.profit)}
              </Money>
            </AmountRow>
          </div>
          <StatTiles className="border-t border-line">
            <StatTile label={t('mobileProductDetail.analytics.received')}>
              <Pieces size="heading">{history.receivedQuantity}</Pieces>
            </StatTile>
            <StatTile label={t('mobileProductDetail.analytics.sold')}>
              <Pieces size="heading">{earnings.soldQuantity}</Pieces>
            </StatTile>
          </StatTiles>
        </>
      )}
    </Disclosure>
  );
}
