import { useText } from '../../ui/use-text';
import { EstimatedArrivalSheet } from '../arrival/EstimatedArrivalSheet';
import { translatePurchaseDetailText } from './model/purchase-detail-texts';
import type { PurchasePartProps, PurchaseSheet } from './model/purchase-sheet';
import { ArchiveSheet } from './sheets/ArchiveSheet';
import { ConfirmActionSheet } from './sheets/ConfirmActionSheet';
import { CorrectionSheet } from './sheets/CorrectionSheet';
import { PurchaseEditSheet } from './sheets/PurchaseEditSheet';
import { ReceiptSheet } from './sheets/ReceiptSheet';

interface PurchaseDetailSheetsProps extends PurchasePartProps {
  sheet: PurchaseSheet;
  onClose: () => void;
}

/** The sheet that is open; it keeps what was typed while the purchase changes under it. */
export function PurchaseDetailSheets({ view, sheet, onOpen, onClose }: PurchaseDetailSheetsProps) {
  const t = useText(translatePurchaseDetailText);
  const { purchase } = view.bundle;
  const syncRefusal = view.isSyncBlocked ? t('mobilePurchaseDetail.delete.sync') : null;
  const common = { view, syncRefusal, onClose };
  switch (sheet.name) {
    case 'edit':
      return <PurchaseEditSheet {...common} syncRefusal={view.isEditBlocked ? syncRefusal : null} />;
    case 'arrival':
      return (
        <EstimatedArrivalSheet
          purchaseId={purchase.id}
          estimatedArrivalDayKey={purchase.estimatedArrivalDayKey}
          refusal={syncRefusal}
          onClose={onClose}
        />
      );
    case 'archive':
      return <ArchiveSheet {...common} />;
    case 'correction': {
      const row = view.lineRows.find(({ line }) => line.id === sheet.lineId);
      return row ? <CorrectionSheet {...common} row={row} /> : null;
    }
    case 'receipt':
      return (
        <ReceiptSheet
          view={view}
          receiptId={sheet.receiptId}
          onVoid={() => onOpen({ name: 'confirm', target: { kind: 'receipt', receiptId: sheet.receiptId } })}
          onClose={onClose}
        />
      );
    case 'confirm':
      return <ConfirmActionSheet {...common} target={sheet.target} />;
  }
}
