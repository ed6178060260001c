import { useText } from '../../../ui/use-text';
import { EstimatedArrivalSheet } from '../../arrival/EstimatedArrivalSheet';
import { SupplierSheet } from '../../supplier/SupplierSheet';
import type { ProcurementOverview } from '../overview/procurement-overview';
import { CargoSheet } from './cargo/CargoSheet';
import { NewPurchaseSheet } from './new-purchase/NewPurchaseSheet';
import { ReceiveSheet } from './receive/ReceiveSheet';
import { ShortageSheet } from './ShortageSheet';
import { SupplierPaymentSheet } from './SupplierPaymentSheet';
import { translateSheetsText } from './sheets-texts';
import type { PurchaseSheetsState } from './use-purchase-sheets';

interface PurchaseSheetsProps {
  sheets: PurchaseSheetsState;
  overview: ProcurementOverview;
}

/** Whichever sheet of the purchases screen is open. */
export function PurchaseSheets({ sheets: { openSheet, guard, close }, overview }: PurchaseSheetsProps) {
  const t = useText(translateSheetsText);
  const common = { overview, guard, onClose: close };
  switch (openSheet?.kind) {
    case 'purchase':
      return <NewPurchaseSheet {...common} />;
    case 'supplier': {
      const { supplierId } = openSheet;
      const supplier = overview.suppliers.find(({ id }) => id === supplierId) ?? null;
      return (
        (supplier || supplierId === null) && (
          <SupplierSheet supplier={supplier} guard={guard} onClose={close} />
        )
      );
    }
    case 'cargo':
      return <CargoSheet {...common} cargo={openSheet.cargo} />;
    case 'payment':
      return <SupplierPaymentSheet {...common} openedSupplier={openSheet.supplier} />;
    case 'shortage':
      return <ShortageSheet {...common} openedRow={openSheet.row} />;
    case 'arrival': {
      const { purchaseId, estimatedArrivalDayKey } = openSheet.row;
      return (
        <EstimatedArrivalSheet
          purchaseId={purchaseId}
          estimatedArrivalDayKey={estimatedArrivalDayKey}
          description={t('mobileProcurement.arrival.description')}
          guard={guard}
          onClose={close}
        />
      );
    }
    case 'receive':
      return <ReceiveSheet {...common} openedRow={openSheet.row} />;
    default:
      return null;
  }
}
