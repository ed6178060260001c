// The catalogue: found by a few letters, with a glance at where the pieces lie.
import { useState } from 'react';
import { useNavigate } from 'react-router';
import { StorageLocationsSheet } from '../../inventory/warehouses/StorageLocationsSheet';
import { useCurrentCapabilities } from '../../session/use-current-capabilities';
import { Band } from '../../ui/Band';
import { ListLoadingState } from '../../ui/loading';
import { PageFrame } from '../../ui/PageFrame';
import { useAskedForm } from '../../ui/use-asked-form';
import { useText } from '../../ui/use-text';
import { newProductsFormName } from '../new-product/use-unsaved-products';
import { CatalogList } from './CatalogList';
import { EmptyCatalog } from './EmptyCatalog';
import { NewProduct } from './NewProduct';
import { ProductFiltersSheet } from './ProductFiltersSheet';
import { ProductsToolbar } from './ProductsToolbar';
import { translateProductsText } from './product-list-texts';
import { StockAlertsSheet } from './StockAlertsSheet';
import { TransferListsSheet } from './TransferListsSheet';
import { useCatalogView } from './use-catalog-view';
import { useListChoice } from './use-list-choice';
import { useListReturn } from './use-list-return';
import { useProductCatalogData } from './use-product-catalog-data';
import { useTransferLists } from './use-transfer-lists';
import { useVariantArchive } from './use-variant-archive';

type OpenSheet = 'filters' | 'storage' | 'transfer' | 'stock-alerts' | 'new-product';

export function ProductsPage() {
  const text = useText(translateProductsText);
  const capabilities = useCurrentCapabilities();
  const { canManageProducts, canViewCosts } = capabilities;
  const navigate = useNavigate();
  const [openSheet, setOpenSheet] = useState<OpenSheet | null>(null);
  const choice = useListChoice();
  const isArchive = choice.statusFilter === 'archived';
  // Among the filters he may choose the archive: then it is there.
  const goods = useProductCatalogData(isArchive || openSheet === 'filters');
  const catalog = isArchive && !goods?.hasArchive ? null : goods;
  const { query, setQuery, queryString, ...listReturn } = useListReturn(catalog !== null);
  const view = useCatalogView(catalog, choice, query);
  const archive = useVariantArchive();
  const transferLists = useTransferLists(catalog);
  useAskedForm((name) => {
    if (name !== newProductsFormName) return false;
    setOpenSheet('new-product');
    return true;
  });

  const { outOfStockVariants = [], lowStockVariants = [] } = catalog?.stockAlerts ?? {};
  const toProduct = {
    detailSearch: queryString,
    returnState: listReturn.returnState,
    onOpen: listReturn.rememberOnTap,
  };

  return (
    <>
      <PageFrame
        header={
          <ProductsToolbar
            isLoading={catalog === null}
            productCount={view.listing?.rows.length ?? 0}
            totalOnHand={view.listing?.totalOnHand ?? 0}
            query={query}
            onQueryChange={setQuery}
            catalogFilterSummary={view.filterSummary}
            isFiltered={isArchive || view.selectedLocationIds !== null}
            onOpenCatalogFilters={() => setOpenSheet('filters')}
            sortOption={choice.sortOption}
            onSortOptionChange={choice.setSortOption}
            outOfStockCount={outOfStockVariants.length}
            lowStockCount={lowStockVariants.length}
            onOpenStockAlerts={() => setOpenSheet('stock-alerts')}
            {...capabilities}
            untaggedCount={catalog?.untaggedCount ?? null}
            isTransferDisabled={transferLists?.isTransferDisabled ?? false}
            onOpenTransfer={() => setOpenSheet('transfer')}
            onOpenStorage={() => setOpenSheet('storage')}
            onAddProduct={() => setOpenSheet('new-product')}
          />
        }
        data={view.listing ?? undefined}
        loading={
          <ListLoadingState
            title={text('mobileProducts.screen.loading.title')}
            detail={text('mobileProducts.screen.loading.detail')}
          />
        }
        empty={
          view.listing?.rows.length === 0 && (
            <EmptyCatalog
              query={query}
              isArchive={isArchive}
              hasLocationFilter={view.selectedLocationIds !== null}
              onChangeFilters={() => setOpenSheet('filters')}
              onAddProduct={canManageProducts ? () => setOpenSheet('new-product') : undefined}
            />
          )
        }
      >
        {({ rows }) => (
          <Band aria-label={text('mobileProducts.screen.catalogHeading')}>
            <CatalogList
              {...toProduct}
              view={view}
              rows={rows}
              resetKey={[queryString, query.trim()].join('\n')}
              canViewCosts={canViewCosts}
            />
          </Band>
        )}
      </PageFrame>
      {openSheet === 'filters' && (
        <ProductFiltersSheet
          catalogFilter={choice.statusFilter}
          locationOptions={view.locationOptions}
          selectedLocationIds={view.selectedLocationIds}
          onApply={(status, locationIds) => {
            choice.setFilters(status, locationIds);
            setOpenSheet(null);
          }}
          onClose={() => setOpenSheet(null)}
        />
      )}
      {openSheet === 'storage' && capabilities.canViewInventoryLocations && (
        <StorageLocationsSheet
          canManage={capabilities.canCreateInventoryLocations}
          onClose={() => setOpenSheet(null)}
        />
      )}
      {openSheet === 'transfer' && capabilities.canTransferInventory && catalog && transferLists && (
        <TransferListsSheet catalog={catalog} lists={transferLists} onClose={() => setOpenSheet(null)} />
      )}
      {openSheet === 'stock-alerts' && (
        <StockAlertsSheet
          {...toProduct}
          outOfStock={outOfStockVariants}
          lowStock={lowStockVariants}
          canManageProducts={canManageProducts}
          archive={archive}
          onClose={() => {
            archive.forgetFailure();
            setOpenSheet(null);
          }}
        />
      )}
      {openSheet === 'new-product' && canManageProducts && catalog && (
        <NewProduct
          places={catalog.places}
          onClose={() => setOpenSheet(null)}
          onCreated={(productId) => {
            listReturn.remember();
            navigate(
              { pathname: `/products/${productId}`, search: queryString },
              { state: listReturn.returnState },
            );
          }}
        />
      )}
    </>
  );
}
