import { useState } from 'react';
import type { RecommendationItem } from '../customers/offers/customer-recommendations';
import { useCustomerRecommendations } from '../customers/offers/use-customer-recommendations';
import { SaleRecommendationCarousel } from './offers/SaleRecommendationCarousel';
import type { SaleScreen } from './use-sale-screen';

const maxOffers = 10;

export function SaleOffers({ screen }: { screen: SaleScreen }) {
  const { adding, sheets, view } = screen;
  const customerId = view.saleType === 'wholesale' ? (view.selectedCustomer?.id ?? null) : null;
  const { items, isLoading } = useCustomerRecommendations({
    customerId,
    saleProductIds: view.lines.flatMap(({ productId }) => productId ?? []),
    forSale: true,
    enabled: view.saleType !== 'return',
    limit: maxOffers,
  });
  const lineCount = view.lines.length;
  if (items.length === 0) return lineCount > 0 && <OffersRoom key={lineCount} isLoading={isLoading} />;

  function add({ modelName, saleSelection }: RecommendationItem) {
    if (!saleSelection) return adding.openVariantPicker(modelName);
    const { piecesPerPack, ...selection } = saleSelection;
    void adding.addVariantSelection(selection, piecesPerPack);
  }
  return (
    <SaleRecommendationCarousel
      basis={customerId === null ? 'sale' : 'customer'}
      items={items}
      isAddingVariant={adding.isAddingVariant}
      hasAddFailed={adding.variantFailure !== null && !sheets.isVariantSheetOpen}
      onAdd={add}
    />
  );
}

/**
 * Offers come a moment after the goods that they go with. With their room the new line rises high enough for them to
 * come into sight, not behind the total. Where none come, the room stays until the next line: nothing may drop under
 * the finger.
 */
function OffersRoom({ isLoading }: { isLoading: boolean }) {
  const [isKept, setKept] = useState(isLoading);
  if (isLoading && !isKept) setKept(true);
  return isKept && <div className="h-42" />;
}
