import { useState } from 'react';
import { type SingleRun, useSingleRun } from '../../../ui/use-single-run';
import type { CargoOverviewRow, SupplierOverviewRow, TransitLineRow } from '../overview/procurement-overview';

/** What each sheet is open on; they rise one at a time. */
export type OpenPurchaseSheet =
  | { kind: 'purchase' }
  /** Null for a new one, as for the cargo. */
  | { kind: 'supplier'; supplierId: string | null }
  | { kind: 'cargo'; cargo: CargoOverviewRow | null }
  | { kind: 'payment'; supplier: SupplierOverviewRow }
  | { kind: 'shortage' | 'arrival' | 'receive'; row: TransitLineRow };

export interface PurchaseSheetsState {
  openSheet: OpenPurchaseSheet | null;
  /** Whatever sheet saves, no other does meanwhile. */
  guard: SingleRun;
  openPurchase: () => void;
  openSupplier: (supplierId?: string) => void;
  openCargo: (cargo?: CargoOverviewRow) => void;
  openPayment: (supplier: SupplierOverviewRow) => void;
  openShortage: (row: TransitLineRow) => void;
  openArrival: (row: TransitLineRow) => void;
  openReceive: (row: TransitLineRow) => void;
  close: () => void;
}

/** The sheets of the purchases screen. What a refused change holds on to opens none. */
export function usePurchaseSheets(): PurchaseSheetsState {
  const guard = useSingleRun();
  const [openSheet, setOpenSheet] = useState<OpenPurchaseSheet | null>(null);

  function openOn(kind: 'shortage' | 'arrival' | 'receive', row: TransitLineRow) {
    if (!row.hasBlockingSyncIssue) setOpenSheet({ kind, row });
  }

  return {
    openSheet,
    guard,
    openPurchase: () => setOpenSheet({ kind: 'purchase' }),
    openSupplier: (supplierId) => setOpenSheet({ kind: 'supplier', supplierId: supplierId ?? null }),
    openCargo(cargo) {
      if (!cargo?.hasBlockingSyncIssue) setOpenSheet({ kind: 'cargo', cargo: cargo ?? null });
    },
    openPayment: (supplier) => setOpenSheet({ kind: 'payment', supplier }),
    openShortage: (row) => openOn('shortage', row),
    openArrival: (row) => openOn('arrival', row),
    openReceive(row) {
      if (!row.hasMergedCatalogLink) openOn('receive', row);
    },
    close: () => setOpenSheet(null),
  };
}
