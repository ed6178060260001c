import { useState } from 'react';
import { useStoreConfirmation } from '../../catalog/list/use-store-confirmation';
import type { ProductHistory } from '../../catalog/summary/product-history';
import { isRemoteSyncEnabled } from '../../platform/run-mode';
import { useCurrentCapabilities } from '../../session/use-current-capabilities';
import { useLocale } from '../../ui/LocaleProvider';
import { ProductTagsCard } from '../tags/ProductTagsCard';
import { type DoneTransfer, TransferNotice } from './actions/TransferNotice';
import { useDuplicateMerge } from './actions/use-duplicate-merge';
import { useVariantRestoring } from './actions/use-variant-restoring';
import type { WaysFromProduct } from './actions/use-ways-from-product';
import type { ProductDetail } from './model/product-detail';
import { useCanDeleteProduct } from './model/use-can-delete';
import { AnalyticsCard } from './sections/AnalyticsCard';
import { LocationsBand } from './sections/LocationsBand';
import { ManagementCard } from './sections/ManagementCard';
import { MovementsBand } from './sections/MovementsBand';
import { OverviewCard } from './sections/OverviewCard';
import { ProductHero } from './sections/ProductHero';
import { StockNotices } from './sections/StockNotices';
import { VariantsBand } from './sections/VariantsBand';
import { AdjustStockSheet } from './sheets/AdjustStockSheet';
import { DuplicatePickerSheet } from './sheets/DuplicatePickerSheet';
import { EditProductSheet } from './sheets/EditProductSheet';
import { ReceiveStockSheet } from './sheets/ReceiveStockSheet';
import { RemoveProductSheet } from './sheets/RemoveProductSheet';
import { stockChoicesOf } from './sheets/stock-choices';
import { TransferStockSheet } from './sheets/TransferStockSheet';

type ProductSheet = 'edit' | 'receive' | 'transfer' | 'adjust' | 'remove';

interface ProductScreenProps {
  detail: ProductDetail;
  /** Null until it has been read. */
  history: ProductHistory | null;
  ways: WaysFromProduct;
}

export function ProductScreen({ detail, history, ways }: ProductScreenProps) {
  const { locale } = useLocale();
  const { canManageProducts, canViewCosts } = useCurrentCapabilities();
  const [sheet, setSheet] = useState<ProductSheet | null>(null);
  const [doneTransfer, setDoneTransfer] = useState<DoneTransfer | null>(null);
  const { restoringIds, restore } = useVariantRestoring();
  const store = useStoreConfirmation(detail.places);
  const { summary } = detail;
  const canDelete = useCanDeleteProduct(summary.product.id);
  const { merge, picker } = useDuplicateMerge(summary.product, ways.toHeir);

  const canManage = canManageProducts && !summary.isArchived;
  const closeSheet = () => setSheet(null);
  const stockSheet = { choices: stockChoicesOf(detail, locale), store, onClose: closeSheet };

  return (
    <>
      {doneTransfer && <TransferNotice transfer={doneTransfer} onOver={() => setDoneTransfer(null)} />}
      <div className="grid grid-cols-1 items-start gap-x-2 lg:grid-cols-[minmax(0,1.4fr)_minmax(320px,1fr)]">
        <div>
          <ProductHero
            detail={detail}
            onBack={ways.toList}
            onEdit={() => setSheet('edit')}
            onReceive={() => setSheet('receive')}
            onTransfer={() => {
              setDoneTransfer(null);
              setSheet('transfer');
            }}
            onAdjust={() => setSheet('adjust')}
          />
          <StockNotices detail={detail} />
          <VariantsBand
            detail={detail}
            restoringIds={restoringIds}
            onRestore={canManageProducts ? restore : undefined}
          />
          <LocationsBand detail={detail} />
          <OverviewCard detail={detail} />
        </div>
        <div>
          <ProductTagsCard product={summary.product} canEdit={canManage} />
          {canViewCosts && <AnalyticsCard detail={detail} history={history} />}
          {history && (
            <>
              <MovementsBand history={history} />
              {canManage && (
                <ManagementCard
                  merge={merge}
                  removal={
                    isRemoteSyncEnabled() ? undefined : { canDelete, onRemove: () => setSheet('remove') }
                  }
                />
              )}
            </>
          )}
        </div>
      </div>

      {sheet === 'edit' && canManageProducts && <EditProductSheet summary={summary} onClose={closeSheet} />}
      {sheet === 'receive' && <ReceiveStockSheet {...stockSheet} />}
      {sheet === 'adjust' && <AdjustStockSheet {...stockSheet} />}
      {sheet === 'transfer' && <TransferStockSheet {...stockSheet} onTransferred={setDoneTransfer} />}
      {sheet === 'remove' && (
        <RemoveProductSheet
          product={summary.product}
          canDelete={canDelete}
          onClose={closeSheet}
          onRemoved={ways.toList}
        />
      )}
      {picker && <DuplicatePickerSheet picker={picker} />}
    </>
  );
}
