import type { MouseEvent } from 'react';
import { useLocale } from '../../ui/LocaleProvider';
import { useMediaQuery } from '../../ui/use-media-query';
import { type MeasuredRows, VirtualRows } from '../../ui/VirtualRows';
import type { CatalogRow } from '../rows/catalog-rows';
import { ProductCatalogCard } from './ProductCatalogCard';
import type { CatalogView } from './use-catalog-view';

/** Whoever comes back from a product finds the list at the same row. */
const measuredCards: MeasuredRows = { rows: [] };

export interface CatalogListProps {
  view: CatalogView;
  rows: readonly CatalogRow[];
  /** Another value starts the list from its top again. */
  resetKey: string;
  canViewCosts: boolean;
  detailSearch: string;
  returnState: object;
  onOpen: (event: MouseEvent) => void;
}

export function CatalogList({ view, rows, resetKey, ...card }: CatalogListProps) {
  const { locale } = useLocale();
  const isWide = useMediaQuery('(min-width: 760px)');
  const { listing, selectedLocationIds, locationLabel, stockGroups, currentStoreGroupId } = view;
  return (
    <VirtualRows
      items={rows}
      keyOf={({ id }) => id}
      estimateHeight={() => cardFrameHeight + stockGroups.length * stockLineHeight}
      resetKey={resetKey}
      columns={isWide ? 2 : 1}
      measured={measuredCards}
    >
      {(row) => (
        <ProductCatalogCard
          {...card}
          row={row}
          selectedLocationOnHand={listing?.selectedOnHand?.get(row.id) ?? null}
          locationSelectionLabel={selectedLocationIds && locationLabel}
          stockGroups={stockGroups}
          currentStoreGroupId={currentStoreGroupId}
          locale={locale}
        />
      )}
    </VirtualRows>
  );
}

const cardFrameHeight = 57;
const stockLineHeight = 20;
