// More goods for the same customer, or to go with the same goods: each is in the cart with one tap.
import type { RecommendationItem } from '../../customers/offers/customer-recommendations';
import { recommendationReasonText } from '../../customers/offers/recommendation-labels';
import { translateRecommendationText } from '../../customers/offers/recommendation-texts';
import { formatNumber } from '../../domain/format/numbers';
import { Alert } from '../../ui/Alert';
import { Band } from '../../ui/Band';
import { IconButton } from '../../ui/IconButton';
import { ChevronRightIcon, PlusIcon } from '../../ui/icons';
import { useLocale } from '../../ui/LocaleProvider';
import { ScrollRow } from '../../ui/ScrollRow';
import { useText } from '../../ui/use-text';
import { translateSalesText } from '../texts/sales-texts';

export interface SaleRecommendationCarouselProps {
  /** What the offers follow from. */
  basis: 'customer' | 'sale';
  /**
   * Drawn in the order given, with productId as the React key, so a product may appear once at
   * most. Nothing here checks for an empty list: the band and its title would still be drawn.
   */
  items: readonly RecommendationItem[];
  /**
   * Disables the buttons of the whole row, not just the tapped one, so no second offer can be
   * added while the first is still on its way.
   */
  isAddingVariant: boolean;
  hasAddFailed: boolean;
  /**
   * Called with the whole item for both kinds of button. The receiver has to look at saleSelection
   * itself to tell a direct add from a choice that must be made first.
   */
  onAdd: (item: RecommendationItem) => void;
}

/**
 * Keeps no state of its own: the running add and its failure come in as props, and a tap only
 * reports the item upwards. The failure text stands below the row and names no product.
 */
export function SaleRecommendationCarousel({
  basis,
  items,
  isAddingVariant,
  hasAddFailed,
  onAdd,
}: SaleRecommendationCarouselProps) {
  const { locale } = useLocale();
  const text = useText(translateRecommendationText);
  // The first title belongs to offers that follow from the customer, the second to those that
  // follow from the goods in the sale.
  const title = basis === 'customer' ? 'title' : 'carousel.basketTitle';
  return (
    <Band title={text(`customerRecommendations.${title}`)}>
      <ScrollRow className="snap-x pb-3">
        <ul className="flex divide-x divide-line">
          {items.map((item) => {
            const { productId, modelName, onHand, reasons, colorsLabel, saleSelection } = item;
            // Without a colours label there is no colour to ask for, so the spoken text asks for
            // the size instead.
            const choice = colorsLabel === null ? 'chooseSizeAria' : 'chooseColorAria';
            // An item with a saleSelection can go straight into the sale and gets the plus; one
            // without it gets the chevron and a "choose" text. A product in two colours with no
            // selection, for example, ends up as chooseColorAria.
            const label = saleSelection ? 'addAria' : choice;
            return (
              <li key={productId} className="flex w-60 shrink-0 snap-start items-start gap-2 pr-1 pl-4">
                <div className="min-w-0 flex-1">
                  <p className="line-clamp-2 font-semibold wrap-anywhere">{modelName}</p>
                  <p className="text-small text-success">
                    {text('customerRecommendations.stock', { count: formatNumber(onHand, locale) })}
                  </p>
                  <p className="text-small text-ink-muted wrap-anywhere">
                    {recommendationReasonText(locale, reasons, { withCategory: true })}
                  </p>
                </div>
                <IconButton
                  label={text(`customerRecommendations.sale.${label}`, { product: modelName })}
                  disabled={isAddingVariant}
                  onClick={() => onAdd(item)}
                  className="bg-sunken text-action-ink"
                >
                  {saleSelection ? <PlusIcon className="size-5" /> : <ChevronRightIcon className="size-5" />}
                </IconButton>
              </li>
            );
          })}
        </ul>
      </ScrollRow>
      {hasAddFailed && (
        <Alert className="mx-4 mb-3">
          {translateSalesText(locale, 'sales.variantPicker.error.addFailed')}
        </Alert>
      )}
    </Band>
  );
}
