import { isNotVoided } from '../../../store/record-lists';
import { Button } from '../../../ui/Button';
import { useLocale } from '../../../ui/LocaleProvider';
import { useText } from '../../../ui/use-text';
import { receiptSourceLabel, supplierNameOf } from '../../ui/labels';
import { ProcurementReceiptSheet } from '../../ui/ProcurementReceiptSheet';
import type { PurchaseDetailView } from '../model/purchase-detail';
import { translatePurchaseDetailText } from '../model/purchase-detail-texts';

interface ReceiptSheetProps {
  view: PurchaseDetailView;
  receiptId: string;
  onVoid: () => void;
  onClose: () => void;
}

/** Draws nothing once the receipt is gone. */
export function ReceiptSheet({ view, receiptId, onVoid, onClose }: ReceiptSheetProps) {
  const { locale } = useLocale();
  const t = useText(translatePurchaseDetailText);
  const receipt = view.bundle.receipts.find(({ id }) => id === receiptId);
  const line = view.bundle.lines.find(({ id }) => id === receipt?.purchaseLineId);
  if (!receipt || !line) return null;
  const cargoItem = view.bundle.cargoItems.find(({ id }) => id === receipt.cargoItemId);
  const cargo = view.cargoes.find(({ id }) => id === cargoItem?.cargoId);
  return (
    <ProcurementReceiptSheet
      receipt={receipt}
      line={line}
      supplierName={supplierNameOf(view.supplier, locale)}
      supplierCurrency={view.supplierCurrency}
      sourceLabel={receiptSourceLabel(receipt, cargo, locale)}
      locationLabel={view.locationLabels.get(receipt.locationId ?? '') ?? null}
      onClose={onClose}
      action={
        isNotVoided(receipt) && (
          <Button look="secondary" isDanger disabled={view.isSyncBlocked} onClick={onVoid}>
            {t('mobilePurchaseDetail.receipt.void')}
          </Button>
        )
      }
    />
  );
}
