import { formatNumber } from '../../domain/format/numbers';
import { FactText } from '../../ui/FactText';
import { LinkRow, RowLine } from '../../ui/ListRow';
import { useLocale } from '../../ui/LocaleProvider';
import type { RecommendationItem } from './customer-recommendations';
import { recommendationReasonText } from './recommendation-labels';
import { translateRecommendationText } from './recommendation-texts';

/** What to offer a customer, each leading to the product itself. */
export function RecommendationList({ items }: { items: readonly RecommendationItem[] }) {
  const { locale } = useLocale();
  return (
    <ul className="divide-y divide-line">
      {items.map(({ productId, modelName, onHand, category, colorsLabel, reasons }) => {
        const count = formatNumber(onHand, locale);
        const facts = [category, colorsLabel].filter(Boolean).join(' · ');
        return (
          <li key={productId}>
            <LinkRow to={`/products/${productId}`}>
              <RowLine end={translateRecommendationText(locale, 'customerRecommendations.stock', { count })}>
                <span className="wrap-anywhere">{modelName}</span>
              </RowLine>
              {facts && (
                <RowLine quiet>
                  <FactText>{facts}</FactText>
                </RowLine>
              )}
              <RowLine quiet>
                <FactText>{recommendationReasonText(locale, reasons)}</FactText>
              </RowLine>
            </LinkRow>
          </li>
        );
      })}
    </ul>
  );
}
