import { useMemo } from 'react';
import { TransferDraftSheet } from '../../inventory/transfers/TransferDraftSheet';
import { transferSheetInputs } from '../../inventory/transfers/transfer-sheet-inputs';
import { useCurrentCapabilities } from '../../session/use-current-capabilities';
import { loadBusinessStaffProfiles } from '../../store/table-readers';
import { useLiveQuery } from '../../ui/use-live-query';
import type { ProductCatalogData } from '../rows/product-catalog-data';
import { useStoreConfirmation } from './use-store-confirmation';
import { type ProductTransferLists, useLineLabels } from './use-transfer-lists';

interface TransferListsSheetProps {
  catalog: ProductCatalogData;
  lists: ProductTransferLists;
  onClose: () => void;
}

export function TransferListsSheet({ catalog, lists, onClose }: TransferListsSheetProps) {
  const { isOwner, canManageProducts, canCreateInventoryLocations } = useCurrentCapabilities();
  const confirmation = useStoreConfirmation(catalog.places);
  const staffProfiles = useLiveQuery(() => loadBusinessStaffProfiles(), [], []);
  const { transferGoods, places } = catalog;
  const { sources } = lists;
  const rows = transferGoods.rows();
  const lineLabels = useLineLabels(lists, transferGoods.lineLabels());
  const inputs = useMemo(() => transferSheetInputs({ ...sources, rows }), [sources, rows]);
  return (
    <TransferDraftSheet
      {...inputs}
      {...confirmation}
      refusedDrafts={lists.refusedDrafts}
      historyStores={isOwner ? places.stores : null}
      historyStaffProfiles={staffProfiles}
      rows={rows}
      lineLabels={lineLabels}
      canManageProductPack={canManageProducts}
      canEditMapCells={canCreateInventoryLocations}
      sellerStoreLocationId={isOwner ? null : sources.currentStoreLocationId}
      onClose={onClose}
    />
  );
}
