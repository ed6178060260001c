// The goods that a receipt is written for, as they are now: another phone may have received some of them meanwhile.
import type { DayKey } from '../../../../domain/format/days';
import { isNotVoided } from '../../../../store/record-lists';
import { activeReceiptsInOrder, hasOnlyVoidReceipts } from '../../../rules/line-quantities';
import { linesOfSameGoods } from '../../../rules/purchase-lines';
import type { ProcurementOverview, TransitLineRow } from '../../overview/procurement-overview';

export interface ReceiveTarget {
  row: TransitLineRow;
  /** In the cargo, or of the line outside any. */
  availablePieces: number;
  /** What the order still expects, wherever it is. */
  orderRemainingPieces: number;
  /** No receipt of the line can come before it. */
  latestReceiptDayKey: DayKey | undefined;
  /** The line's product was received by mistake and taken back: another may be chosen. */
  isLinkLoose: boolean;
  /**
   * What has come of the same order by the same name, in another colour: by now it may be called otherwise, or be sold out
   * and put away.
   */
  sameGoodsId: string | null;
}

export function receiveTargetNow(opened: TransitLineRow, overview: ProcurementOverview): ReceiveTarget {
  const row = findRow(opened, overview) ?? {
    ...opened,
    remainingQuantityPieces: 0,
    unassignedQuantityPieces: 0,
  };
  const isFromCargo = row.receiveSource === 'cargo';
  const availablePieces = isFromCargo ? row.remainingQuantityPieces : row.unassignedQuantityPieces;
  const lineRow = overview.transitLineRows.find(
    ({ purchaseLineId }) => purchaseLineId === row.purchaseLineId,
  );
  return {
    row,
    availablePieces,
    orderRemainingPieces: lineRow?.remainingQuantityPieces ?? availablePieces,
    latestReceiptDayKey: activeReceiptsInOrder({ id: row.purchaseLineId }, overview.purchaseReceipts).at(-1)
      ?.receivedDayKey,
    isLinkLoose: hasOnlyVoidReceipts({
      purchaseLineId: row.purchaseLineId,
      receipts: overview.purchaseReceipts,
      corrections: overview.procurementCorrections,
    }),
    sameGoodsId: findSameGoods(row, overview),
  };
}

function findSameGoods(
  row: TransitLineRow,
  { purchaseLines, purchaseReceipts }: ProcurementOverview,
): string | null {
  const lineIds = linesOfSameGoods(row, purchaseLines).map(({ id }) => id);
  const received = purchaseReceipts.find(
    (receipt) => lineIds.includes(receipt.purchaseLineId) && isNotVoided(receipt),
  );
  return received?.productId ?? null;
}

function findRow(opened: TransitLineRow, { transitLineRows, cargoRows }: ProcurementOverview) {
  if (opened.receiveSource === 'unassigned') {
    return transitLineRows.find(({ purchaseLineId }) => purchaseLineId === opened.purchaseLineId);
  }
  return cargoRows
    .flatMap(({ items }) => items)
    .find(({ cargoItemId }) => cargoItemId === opened.cargoItemId);
}
