import type { RecommendationItem } from '../customers/offers/customer-recommendations';
import { useCustomerRecommendations } from '../customers/offers/use-customer-recommendations';
import { SaleRecommendationCarousel } from './offers/SaleRecommendationCarousel';
import type { SaleScreen } from './use-sale-screen';

const maxOffers = 10;

export function SaleOffers({ screen }: { screen: SaleScreen }) {
  const { adding, sheets, view } = screen;
  const customerId = view.saleType === 'wholesale' ? (view.selectedCustomer?.id ?? null) : null;
  const { items } = useCustomerRecommendations({
    customerId,
    saleProductIds: view.lines.flatMap(({ productId }) => productId ?? []),
    forSale: true,
    enabled: view.saleType !== 'return',
    limit: maxOffers,
  });
  if (items.length === 0) return null;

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
