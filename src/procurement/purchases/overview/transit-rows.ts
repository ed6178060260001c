// What still waits to be received: of each line what lies in no cargo, and what each cargo carries.
import { groupBy } from '../../../domain/collections';
import { compareLocalizedLabels, compareTexts } from '../../../domain/format/collation';
import type { DayKey } from '../../../domain/format/days';
import { addSafeIntegers, multiplySafeIntegers, sumSafeIntegers } from '../../../domain/format/integers';
import type {
  ProcurementCargo,
  ProcurementCargoItem,
  Purchase,
  PurchaseLine,
} from '../../../domain/records/procurement';
import { labelForCargoKind } from '../../../domain/text/labels';
import type { UiLocale } from '../../../domain/text/translate';
import { type CatalogueMerges, mergedLinksOf } from '../../commands/catalogue-merges';
import {
  cargoItemReceivedQuantity,
  lineOpenQuantity,
  lineReceivedQuantity,
  lineShortageQuantity,
  lineTravellingQuantity,
  lineUnassignedQuantity,
} from '../../rules/line-quantities';
import { searchTextOf } from '../../rules/search-query';
import { isArchivedPurchase, isOpenLineStatus } from '../../rules/statuses';
import type { BookIndex } from './book-index';
import type { CargoOverviewRow, ProcurementRecords, TransitLineRow } from './procurement-overview';

/** What keeps a line from being received. */
export interface Obstacles {
  /** The ids of all records that a refused change touches. */
  blockedRecordIds: ReadonlySet<string>;
  /** Without those that only wait for an edit to be saved. */
  idsBlockedForEdits: ReadonlySet<string>;
  merges: CatalogueMerges;
}

interface TransitInput {
  records: ProcurementRecords;
  books: BookIndex;
  obstacles: Obstacles;
  locale: UiLocale;
}

export function transitLineRows({ records, books, obstacles, locale }: TransitInput): TransitLineRow[] {
  return records.purchaseLines
    .flatMap((line): TransitLineRow[] => {
      const purchase = currentPurchaseOf(line, books);
      const status = books.statusOf(line.id);
      if (!purchase || !isOpenLineStatus(status)) return [];
      const ofLine = { purchaseLineId: line.id, ...books.historyOf(line.id) };
      const unassignedQuantityPieces = lineUnassignedQuantity({
        line,
        ...ofLine,
        cargoItems: books.cargoItemsOf(line.id),
      });
      return [
        {
          ...lineFacts(purchase, line, books, obstacles),
          receiveSource: 'unassigned',
          cargoId: null,
          cargoItemId: null,
          cargoKind: null,
          cargoLabel: null,
          estimatedArrivalDayKey: purchase.estimatedArrivalDayKey,
          receivedQuantityPieces: lineReceivedQuantity(ofLine),
          shortageQuantityPieces: lineShortageQuantity(ofLine),
          unassignedQuantityPieces,
          unassignedAmountLocal: multiplySafeIntegers(
            line.orderedUnitPriceLocal,
            unassignedQuantityPieces,
            'Unassigned purchase amount',
          ),
          remainingQuantityPieces: Math.max(lineOpenQuantity({ line, ...ofLine }), 0),
          cargoQuantityPieces: 0,
          status,
          hasBlockingSyncIssue: isBlocked(obstacles.blockedRecordIds, purchase.id, line.id),
        },
      ];
    })
    .sort(
      (a, b) =>
        compareArrivals(a, b) ??
        (compareTexts(a.orderedDayKey, b.orderedDayKey) ||
          compareGoods(a, b, locale, ({ purchaseLineId }) => purchaseLineId)),
    );
}

/** Only cargoes that say something: what they carry, or anything that was written down about them. */
export function cargoOverviewRows({ records, books, obstacles, locale }: TransitInput): CargoOverviewRow[] {
  const itemsOf = groupBy(records.procurementCargoItems, ({ cargoId }) => cargoId);
  return records.procurementCargoes
    .flatMap((cargo): CargoOverviewRow[] => {
      const stored = itemsOf.get(cargo.id) ?? [];
      const items = stored
        .flatMap((item) => cargoItemRow(cargo, item, books, obstacles) ?? [])
        .sort((a, b) => compareGoods(a, b, locale, ({ cargoItemId }) => cargoItemId ?? ''));
      const isShown = items.length > 0 || (stored.length === 0 && isDescribed(cargo));
      return isShown ? [cargoRow(cargo, items, obstacles, locale)] : [];
    })
    .sort((a, b) => compareArrivals(a, b) ?? compareTexts(a.cargoId, b.cargoId));
}

function isDescribed({ label, note, totalCostUsd, estimatedArrivalDayKey }: ProcurementCargo): boolean {
  return Boolean(label || note || totalCostUsd > 0 || estimatedArrivalDayKey);
}

function cargoRow(
  cargo: ProcurementCargo,
  items: readonly TransitLineRow[],
  obstacles: Obstacles,
  locale: UiLocale,
): CargoOverviewRow {
  const { idsBlockedForEdits } = obstacles;
  const outstandingQuantityPieces = sumSafeIntegers(
    items.map((item) => item.remainingQuantityPieces),
    'Outstanding cargo quantity',
  );
  const receivedQuantityPieces = sumSafeIntegers(
    items.map((item) => item.receivedQuantityPieces),
    'Received cargo quantity',
  );
  return {
    cargoId: cargo.id,
    cargoKind: cargo.cargoKind,
    cargoLabel: cargo.label,
    estimatedArrivalDayKey: cargo.estimatedArrivalDayKey,
    totalCostUsd: cargo.totalCostUsd,
    note: cargo.note,
    items,
    purchaseCount: new Set(items.map(({ purchaseId }) => purchaseId)).size,
    itemCount: items.length,
    receivedQuantityPieces,
    outstandingQuantityPieces,
    status: outstandingQuantityPieces === 0 ? 'received' : openStatus(receivedQuantityPieces),
    hasBlockingSyncIssue:
      idsBlockedForEdits.has(cargo.id) ||
      items.some((item) =>
        isBlocked(idsBlockedForEdits, item.purchaseId, item.purchaseLineId, item.cargoItemId),
      ),
    searchText: searchTextOf([
      cargo.label,
      labelForCargoKind(cargo.cargoKind, locale),
      ...items.map(({ modelName, supplierName }) => `${modelName} ${supplierName}`),
    ]),
  };
}

function cargoItemRow(
  cargo: ProcurementCargo,
  item: ProcurementCargoItem,
  books: BookIndex,
  obstacles: Obstacles,
): TransitLineRow | null {
  const line = books.lineById.get(item.purchaseLineId);
  const purchase = line && currentPurchaseOf(line, books);
  if (!purchase) return null;
  const history = books.historyOf(line.id);
  const receipts = books.receiptsFrom(item.id);
  const receivedQuantityPieces = cargoItemReceivedQuantity({ cargoItemId: item.id, receipts });
  const remainingQuantityPieces = lineTravellingQuantity({ line, cargoItems: [item], ...history });
  return {
    ...lineFacts(purchase, line, books, obstacles),
    receiveSource: 'cargo',
    cargoId: cargo.id,
    cargoItemId: item.id,
    cargoKind: cargo.cargoKind,
    cargoLabel: cargo.label,
    estimatedArrivalDayKey: cargo.estimatedArrivalDayKey,
    receivedQuantityPieces,
    shortageQuantityPieces: lineShortageQuantity({ purchaseLineId: line.id, ...history }),
    unassignedQuantityPieces: 0,
    unassignedAmountLocal: 0,
    remainingQuantityPieces,
    cargoQuantityPieces: addSafeIntegers(
      remainingQuantityPieces,
      receivedQuantityPieces,
      'Cargo item quantity',
    ),
    status: openStatus(receivedQuantityPieces),
    hasBlockingSyncIssue: isBlocked(obstacles.blockedRecordIds, purchase.id, line.id, item.id),
  };
}

function lineFacts(purchase: Purchase, line: PurchaseLine, books: BookIndex, obstacles: Obstacles) {
  const { name: supplierName, currency: supplierCurrency } = books.supplierOf(purchase);
  const { modelName, category, color, sizeRangeText, linkedProductId, linkedVariantId } = line;
  const { hasMergedProduct, hasMergedVariant } = mergedLinksOf(line, obstacles.merges);
  return {
    purchaseId: purchase.id,
    purchaseLineId: line.id,
    supplierId: purchase.supplierId,
    supplierName,
    supplierCurrency,
    purchaseMode: purchase.mode,
    orderedDayKey: purchase.orderedDayKey,
    modelName,
    category,
    color,
    sizeRangeText,
    piecesPerPack: line.piecesPerPack,
    orderedQuantityPieces: line.orderedQuantityPieces,
    orderedUnitPriceLocal: line.orderedUnitPriceLocal,
    linkedProductId,
    linkedVariantId,
    hasMergedCatalogLink: hasMergedProduct || hasMergedVariant,
    searchText: searchTextOf([modelName, category, color, sizeRangeText, supplierName]),
  };
}

function currentPurchaseOf({ purchaseId }: PurchaseLine, books: BookIndex): Purchase | undefined {
  const purchase = books.purchaseById.get(purchaseId);
  return purchase && !isArchivedPurchase(purchase) ? purchase : undefined;
}

const openStatus = (received: number) => (received > 0 ? 'partial' : 'pending');

function isBlocked(blockedIds: ReadonlySet<string | null>, ...ids: (string | null)[]): boolean {
  return ids.some((id) => blockedIds.has(id));
}

interface Expected {
  estimatedArrivalDayKey: DayKey | null;
}

/** The earlier day first, and what has a day before what has none. Null when neither has one. */
function compareArrivals(
  { estimatedArrivalDayKey: a }: Expected,
  { estimatedArrivalDayKey: b }: Expected,
): number | null {
  if (a && b) return compareTexts(a, b);
  if (a || b) return a ? -1 : 1;
  return null;
}

function compareGoods(
  a: TransitLineRow,
  b: TransitLineRow,
  locale: UiLocale,
  stableKeyOf: (row: TransitLineRow) => string,
): number {
  return compareLocalizedLabels({
    left: `${a.supplierName} ${a.modelName}`,
    right: `${b.supplierName} ${b.modelName}`,
    leftStableKey: stableKeyOf(a),
    rightStableKey: stableKeyOf(b),
    locale,
  });
}
