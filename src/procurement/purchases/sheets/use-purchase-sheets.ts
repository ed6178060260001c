import { useState } from 'react';
import { type SingleRun, useSingleRun } from '../../../ui/use-single-run';
import type {
  CargoOverviewRow,
  ProcurementOverview,
  SupplierOverviewRow,
  TransitLineRow,
} from '../overview/procurement-overview';
import { cargoEditName, newCargoFormName } from './cargo/cargo-form';
import { newPurchaseFormName } from './new-purchase/new-purchase-form';
import { receiptFormName, receiptFormPrefix } from './receive/receive-form';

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
  /** The one with the form of this name, as soon as nothing holds on to its records. */
  openForm: (name: string, overview: ProcurementOverview) => boolean;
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
    openForm(name, overview) {
      const sheet = sheetOfForm(name, overview);
      if (sheet) setOpenSheet(sheet);
      return sheet !== null;
    },
    close: () => setOpenSheet(null),
  };
}

/** Another phone has received the goods of this form meanwhile, or put them elsewhere. */
export function isReceiptWithoutGoods(name: string, overview: ProcurementOverview): boolean {
  return name.startsWith(receiptFormPrefix) && !findReceiptRow(name, overview);
}

function sheetOfForm(name: string, overview: ProcurementOverview): OpenPurchaseSheet | null {
  if (name === newPurchaseFormName) return { kind: 'purchase' };
  if (name === newCargoFormName) return { kind: 'cargo', cargo: null };
  const cargo = overview.cargoRows.find(({ cargoId }) => cargoEditName(cargoId) === name);
  if (cargo) return cargo.hasBlockingSyncIssue ? null : { kind: 'cargo', cargo };
  const row = findReceiptRow(name, overview);
  return row && !row.hasBlockingSyncIssue && !row.hasMergedCatalogLink ? { kind: 'receive', row } : null;
}

function findReceiptRow(name: string, overview: ProcurementOverview): TransitLineRow | undefined {
  const rows = [...overview.unassignedTransitLineRows, ...overview.cargoRows.flatMap(({ items }) => items)];
  return rows.find((row) => receiptFormName(row) === name);
}
