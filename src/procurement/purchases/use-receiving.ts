// What is looked for among the goods that come and have come. The cargoes share the search.
import { useMemo, useState } from 'react';
import { groupBy } from '../../domain/collections';
import { compareRussianTexts } from '../../domain/format/collation';
import { useLocale } from '../../ui/LocaleProvider';
import { searchRows } from '../rules/search-query';
import { type AcceptedReceiptRow, acceptedReceiptRows, tracedReceipts } from './accepted-receipts';
import type { CargoOverviewRow, ProcurementOverview, TransitLineRow } from './overview/procurement-overview';

export type ReceivingView = 'transit' | 'accepted';

export interface SupplierChoice {
  supplierId: string;
  supplierName: string;
  lineCount: number;
}

export interface ReceivingChoice {
  view: ReceivingView;
  query: string;
  /** Null for all. */
  supplierId: string | null;
}

export interface Receiving extends ReceivingChoice {
  setView: (view: ReceivingView) => void;
  setQuery: (query: string) => void;
  searchedLines: readonly TransitLineRow[];
  /** Those of the chosen supplier. */
  shownLines: readonly TransitLineRow[];
  /** Whose lines were found, whoever has most of them first. */
  suppliers: readonly SupplierChoice[];
  setSupplierId: (supplierId: string | null) => void;
  receiptCount: number;
  /** Empty unless they are shown. */
  receipts: readonly AcceptedReceiptRow[];
  searchedReceipts: readonly AcceptedReceiptRow[];
  /** Those that still carry something. */
  cargoes: readonly CargoOverviewRow[];
  searchedCargoes: readonly CargoOverviewRow[];
  /** The cargoes whose items are all shown, by their ids. */
  expandedCargoIds: ReadonlySet<string>;
  toggleCargo: (cargoId: string) => void;
}

export function useReceiving(
  overview: ProcurementOverview,
  start: ReceivingChoice = { view: 'transit', query: '', supplierId: null },
): Receiving {
  const { locale } = useLocale();
  const [view, setView] = useState(start.view);
  const [query, setQuery] = useState(start.query);
  const [supplierId, setSupplierId] = useState(start.supplierId);
  const [expandedCargoIds, setExpandedCargoIds] = useState<ReadonlySet<string>>(new Set());
  const { unassignedTransitLineRows: lines, cargoRows } = overview;
  const searchedLines = useMemo(() => searchRows(lines, query), [lines, query]);
  const suppliers = useMemo(() => suppliersOf(searchedLines), [searchedLines]);
  // Thousands in a year, for a view that is seldom opened.
  const receipts = useMemo(
    () => (view === 'accepted' ? acceptedReceiptRows(overview, locale) : []),
    [view, overview, locale],
  );
  const cargoes = useMemo(
    () => cargoRows.filter(({ outstandingQuantityPieces }) => outstandingQuantityPieces > 0),
    [cargoRows],
  );
  if (supplierId !== null && !suppliers.some((supplier) => supplier.supplierId === supplierId)) {
    setSupplierId(null);
  }
  return {
    view,
    setView(next) {
      setView(next);
      setQuery('');
    },
    query,
    setQuery,
    searchedLines,
    shownLines: useMemo(
      () =>
        supplierId === null ? searchedLines : searchedLines.filter((row) => row.supplierId === supplierId),
      [searchedLines, supplierId],
    ),
    suppliers,
    supplierId,
    setSupplierId,
    receiptCount: useMemo(() => tracedReceipts(overview).length, [overview]),
    receipts,
    searchedReceipts: useMemo(() => searchRows(receipts, query), [receipts, query]),
    cargoes,
    searchedCargoes: useMemo(() => searchRows(cargoes, query), [cargoes, query]),
    expandedCargoIds,
    toggleCargo(cargoId) {
      const expanded = new Set(expandedCargoIds);
      if (!expanded.delete(cargoId)) expanded.add(cargoId);
      setExpandedCargoIds(expanded);
    },
  };
}

function suppliersOf(lines: readonly TransitLineRow[]): SupplierChoice[] {
  return [...groupBy(lines, ({ supplierId }) => supplierId)]
    .map(([supplierId, own]) => ({
      supplierId,
      supplierName: own[0]?.supplierName ?? '',
      lineCount: own.length,
    }))
    .sort((a, b) => b.lineCount - a.lineCount || compareRussianTexts(a.supplierName, b.supplierName));
}
