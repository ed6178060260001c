import { attributeValueLabel, attributeValuesLabel } from '../../catalog/attributes/attribute-labels';
import { translateProductAttributesText } from '../../catalog/attributes/product-attributes-texts';
import { formatCount } from '../../domain/format/numbers';
import type { UiLocale } from '../../domain/text/translate';
import type { AttributePreference, PurchaseProfile } from './purchase-profile';
import { translateRecommendationText } from './recommendation-texts';
import type { RecommendationReason } from './score-candidate';

const dayUnitForms = { ru: ['день', 'дня', 'дней'], 'uz-Latn': 'kun' } as const;

const recommendationReasonOrder: Readonly<Record<RecommendationReason['kind'], number>> = {
  cut: 0,
  fabric: 1,
  style: 2,
  details: 3,
  garmentType: 4,
  category: 5,
  price: 6,
  size: 7,
  stale: 8,
  season: 9,
};
const tagKinds: ReadonlySet<RecommendationReason['kind']> = new Set(['cut', 'fabric', 'style', 'details']);

type TranslateAttributes = Parameters<typeof attributeValueLabel>[0];

const attributesIn =
  (locale: UiLocale): TranslateAttributes =>
  (key, parameters) =>
    translateProductAttributesText(locale, key, parameters);

/** Why a product is offered, in one line. What a tag says makes its type or category needless. */
export function recommendationReasonText(
  locale: UiLocale,
  reasons: readonly RecommendationReason[],
  { withCategory = false }: { withCategory?: boolean } = {},
): string {
  const hasTagMatch = reasons.some(({ kind }) => tagKinds.has(kind));
  const showsCategory = withCategory && !hasTagMatch && reasons.some(({ kind }) => kind === 'category');
  const isSaid = ({ kind }: RecommendationReason) => {
    if (kind === 'garmentType') return !hasTagMatch && !showsCategory;
    return kind === 'category' ? showsCategory : kind !== 'price';
  };
  return reasons
    .filter(isSaid)
    .sort((left, right) => recommendationReasonOrder[left.kind] - recommendationReasonOrder[right.kind])
    .map((reason) => reasonText(locale, reason))
    .join(' · ');
}

function reasonText(locale: UiLocale, reason: RecommendationReason): string {
  switch (reason.kind) {
    case 'price':
      return '';
    case 'details':
      return reason.values.join(', ');
    case 'garmentType':
      return attributeValueLabel(attributesIn(locale), 'garmentType', reason.value);
    case 'size':
      return translateRecommendationText(locale, 'customerRecommendations.reason.size', reason);
    case 'stale': {
      if (reason.daysWithoutSales === null) {
        return translateRecommendationText(locale, 'customerRecommendations.reason.neverSold');
      }
      const days = formatCount(reason.daysWithoutSales, locale, dayUnitForms);
      return translateRecommendationText(locale, 'customerRecommendations.reason.staleDays', { days });
    }
    case 'season':
      return attributeValuesLabel(attributesIn(locale), 'season', reason.seasons);
    default:
      return reason.value;
  }
}

const shownPerKind = 2;

/** The customer's habits in a few words; null when nothing is known of them. */
export function usualPurchasesSummary(locale: UiLocale, profile: PurchaseProfile | null): string | null {
  if (profile === null) return null;
  const mostBought = (preferences: readonly AttributePreference[]) =>
    preferences.slice(0, shownPerKind).map(({ value }) => value);
  const habits = [
    ...mostBought(profile.garmentTypes).map((type) =>
      attributeValueLabel(attributesIn(locale), 'garmentType', type),
    ),
    ...mostBought(profile.cuts),
    ...mostBought(profile.fabrics),
    ...mostBought(profile.sizeRuns),
  ];
  return habits.join(', ') || null;
}
