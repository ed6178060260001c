// What the purchases screen and its sheets read: the books of the purchases, and the rows that are derived from them.
// Prices, totals and balances in a supplier's currency and in dollars are scaled by 10,000.
import type { DayKey } from '../../../domain/format/days';
import type { StockLocation } from '../../../domain/records/locations';
import type {
  CargoKind,
  ProcurementCargo,
  ProcurementCargoItem,
  ProcurementCorrection,
  Purchase,
  PurchaseLine,
  PurchaseMode,
  PurchaseReceipt,
  PurchaseShortage,
  Supplier,
  SupplierCurrency,
  SupplierPayment,
  SupplierRegion,
} from '../../../domain/records/procurement';
import type { PurchaseStatus } from '../../rules/statuses';

/** Every record as the user sees it, with what waits to be sent. */
export interface ProcurementRecords {
  suppliers: readonly Supplier[];
  procurementCargoes: readonly ProcurementCargo[];
  procurementCargoItems: readonly ProcurementCargoItem[];
  purchases: readonly Purchase[];
  purchaseLines: readonly PurchaseLine[];
  /** Void ones too. */
  purchaseReceipts: readonly PurchaseReceipt[];
  /** Without the void ones. */
  purchaseShortages: readonly PurchaseShortage[];
  supplierPayments: readonly SupplierPayment[];
  procurementCorrections: readonly ProcurementCorrection[];
}

export interface ProcurementOverview extends ProcurementRecords {
  /** A store's own place goes by the name of the store. */
  stockLocations: readonly StockLocation[];
  /** The newest order first; archived ones too. */
  purchaseRows: readonly PurchaseOverviewRow[];
  /** The lines that still wait for pieces, the earliest arrival first. */
  transitLineRows: readonly TransitLineRow[];
  /** Those of them with pieces that lie in no cargo. */
  unassignedTransitLineRows: readonly TransitLineRow[];
  cargoRows: readonly CargoOverviewRow[];
  /** The active suppliers, whom we owe most first. */
  supplierRows: readonly SupplierOverviewRow[];
  /** What is owed in each currency, the largest first; what suppliers owe us takes nothing off. */
  debtTotals: readonly { currency: SupplierCurrency; amount: number }[];
}

export interface PurchaseOverviewRow {
  purchaseId: string;
  supplierId: string;
  supplierName: string;
  /** The first two lines. */
  items: readonly { id: string; label: string; orderedQuantityPieces: number }[];
  hiddenItemCount: number;
  orderedTotalLocal: number;
  currency: SupplierCurrency;
  searchText: string;
  orderedDayKey: DayKey;
  mode: PurchaseMode;
  status: PurchaseStatus;
  lineCount: number;
  receivedLineCount: number;
  note: string | null;
  archivedAt: number | null;
  archiveReason: string | null;
}

/** Pieces that wait to be received: what of a line lies in no cargo, or what a cargo carries of it. */
export interface TransitLineRow {
  purchaseId: string;
  purchaseLineId: string;
  receiveSource: 'unassigned' | 'cargo';
  /** These four are null outside a cargo. */
  cargoId: string | null;
  cargoItemId: string | null;
  cargoKind: CargoKind | null;
  cargoLabel: string | null;
  supplierId: string;
  supplierName: string;
  supplierCurrency: SupplierCurrency;
  purchaseMode: PurchaseMode;
  orderedDayKey: DayKey;
  /** Of the cargo, or of the purchase. */
  estimatedArrivalDayKey: DayKey | null;
  modelName: string;
  category: string | null;
  color: string | null;
  sizeRangeText: string | null;
  piecesPerPack: number;
  orderedQuantityPieces: number;
  orderedUnitPriceLocal: number;
  /** From this cargo, or of the whole line. */
  receivedQuantityPieces: number;
  shortageQuantityPieces: number;
  /** Always 0 in a cargo. */
  unassignedQuantityPieces: number;
  /** What these were ordered for. */
  unassignedAmountLocal: number;
  /** What the cargo still carries, or what the order still waits for. */
  remainingQuantityPieces: number;
  /** What was put into the cargo: what it still carries and what has come from it. 0 outside a cargo. */
  cargoQuantityPieces: number;
  status: 'pending' | 'partial';
  linkedProductId: string | null;
  linkedVariantId: string | null;
  /** A refused change holds on to it: nothing may be received before that is settled. */
  hasBlockingSyncIssue: boolean;
  /** Its product or its variant has become part of another. */
  hasMergedCatalogLink: boolean;
  searchText: string;
}

export interface CargoOverviewRow {
  cargoId: string;
  cargoKind: CargoKind;
  cargoLabel: string | null;
  estimatedArrivalDayKey: DayKey | null;
  totalCostUsd: number;
  note: string | null;
  items: readonly TransitLineRow[];
  purchaseCount: number;
  itemCount: number;
  receivedQuantityPieces: number;
  outstandingQuantityPieces: number;
  status: 'pending' | 'partial' | 'received';
  /** A refused change holds on to it: it can't be edited before that is settled. */
  hasBlockingSyncIssue: boolean;
  searchText: string;
}

export interface SupplierOverviewRow {
  supplierId: string;
  supplierName: string;
  currency: SupplierCurrency;
  region: SupplierRegion;
  /** Above 0 we owe him, below 0 he owes us. */
  balanceLocal: number;
  openPurchaseCount: number;
}
