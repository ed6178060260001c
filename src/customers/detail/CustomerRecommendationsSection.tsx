/*
 * Shows what the customer usually buys and a short list of goods to offer him. One hook delivers
 * the profile, the items and a status; the status chooses between the list and an explaining text
 * once loading is over. The list starts as a preview and can be unfolded on the spot. Those who
 * manage products also get a link to the goods in stock that still lack tags.
 */
import { useState } from 'react';
import { formatCount, formatNumber } from '../../domain/format/numbers';
import { itemUnitForms } from '../../domain/text/unit-forms';
import { useCurrentCapabilities } from '../../session/use-current-capabilities';
import { Band } from '../../ui/Band';
import { Button } from '../../ui/Button';
import { LinkRow } from '../../ui/ListRow';
import { useLocale } from '../../ui/LocaleProvider';
import { useText } from '../../ui/use-text';
import { RecommendationList } from '../offers/RecommendationList';
import { usualPurchasesSummary } from '../offers/recommendation-labels';
import { translateRecommendationText } from '../offers/recommendation-texts';
import { useCustomerRecommendations } from '../offers/use-customer-recommendations';

/**
 * Used both to cut the list and to work out how many items remain hidden, so the button's number
 * fits the preview.
 */
const recommendationPreviewCount = 3;

/** What the customer could be offered while he is on the phone. */
export function CustomerRecommendationsSection({ customerId }: { customerId: string }) {
  const { locale } = useLocale();
  const t = useText(translateRecommendationText);
  const { canManageProducts } = useCurrentCapabilities();
  const offers = useCustomerRecommendations({ customerId });
  // Kept only in this component: the list is folded again whenever the section is mounted anew.
  const [isExpanded, setExpanded] = useState(false);
  const { isLoading, status, items, untaggedInStockCount } = offers;
  // Null means there is no summary of usual purchases, and the caption falls back to the general
  // explanation.
  const usual = usualPurchasesSummary(locale, offers.profile);
  // Eight items give 5 and a button that offers five more; two items give -1 and no button. The
  // number is counted against the preview even when the list is unfolded, so the button stays
  // there to fold it again.
  const hiddenCount = items.length - recommendationPreviewCount;
  return (
    <Band
      divided
      title={t('customerRecommendations.title')}
      caption={
        usual === null
          ? t('customerRecommendations.detail')
          : t('customerRecommendations.usually', { items: usual })
      }
    >
      {isLoading ? (
        <p role="status" className="min-h-48 px-4 py-3 text-ink-muted">
          {t('customerRecommendations.loading')}
        </p>
      ) : status === 'ok' ? (
        <RecommendationList items={isExpanded ? items : items.slice(0, recommendationPreviewCount)} />
      ) : (
        <p className="px-4 py-3 text-ink-muted">{t(`customerRecommendations.status.${status}`)}</p>
      )}
      {hiddenCount > 0 && (
        <div className="px-4">
          <Button look="text" aria-expanded={isExpanded} onClick={() => setExpanded(!isExpanded)}>
            {isExpanded
              ? t('customerRecommendations.showLess')
              : t('customerRecommendations.showMore', { count: formatNumber(hiddenCount, locale) })}
          </Button>
        </div>
      )}
      {canManageProducts && !isLoading && untaggedInStockCount > 0 && (
        <LinkRow to="/products/attributes">
          <span className="flex flex-wrap items-baseline justify-between gap-x-3">
            <span className="text-small text-ink-muted">
              {t('customerRecommendations.untagged', {
                count: formatCount(untaggedInStockCount, locale, itemUnitForms),
              })}
            </span>
            <span className="ml-auto font-medium text-action-ink">
              {t('customerRecommendations.untaggedAction')}
            </span>
          </span>
        </LinkRow>
      )}
    </Band>
  );
}
