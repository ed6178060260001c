import { groupBy } from '../../domain/collections';
import { formatDate, formatDayKey, formatTime } from '../../domain/format/dates';
import { sumSafeIntegers } from '../../domain/format/integers';
import { formatCount } from '../../domain/format/numbers';
import type { AdjustmentReason, MovementType, StockMovement } from '../../domain/records/stock';
import { labelForStockMovementType } from '../../domain/text/labels';
import { shownNote } from '../../domain/text/own-notes';
import type { UiLocale } from '../../domain/text/translate';
import { pieceUnitForms } from '../../domain/text/unit-forms';
import type { GoodsLabeller } from './goods-labels';
import type { MovementDay } from './movement-days';
import { signedPieceQuantityLabel } from './report-labels';
import type { MovementSummaryRow, RecentMovementRow } from './report-rows';
import { type ReportTextKey, translateReportText } from './report-texts';
import { recordCountForms } from './report-unit-forms';

const movementTypeOrder: readonly MovementType[] = [
  'opening',
  'receive',
  'sale',
  'return',
  'sale-void',
  'adjustment',
  'transfer-in',
  'transfer-out',
  'merge-out',
  'merge-in',
];

export const recentMovementLimit = 8;

export function summarizeMovementsByType(
  days: readonly MovementDay[],
  locale: UiLocale,
): MovementSummaryRow[] {
  const byType = groupBy(days, ({ movementType }) => movementType);
  return movementTypeOrder.flatMap((movementType) => {
    const ofType = byType.get(movementType);
    if (!ofType) return [];
    const netQuantityDelta = sumSafeIntegers(
      ofType.map(({ quantityDelta }) => quantityDelta),
      'Stock movement net quantity',
    );
    const count = countMovements(ofType);
    return {
      movementType,
      movementLabel: labelForStockMovementType(movementType, locale),
      count,
      countLabel: formatCount(count, locale, recordCountForms),
      netQuantityDelta,
      quantityLabel: signedPieceQuantityLabel(netQuantityDelta, locale),
    };
  });
}

export const countMovements = (days: readonly MovementDay[]) =>
  days.reduce((count, { rowCount }) => count + rowCount, 0);

export function buildRecentMovementRows({
  movements,
  labelsOf,
  locale,
}: {
  movements: readonly StockMovement[];
  labelsOf: GoodsLabeller;
  locale: UiLocale;
}): RecentMovementRow[] {
  return movements.map((movement) => {
    const { id, variantId, movementType, quantityDelta, countedOnHand, note, dayKey, createdAt } = movement;
    const { productLabel, variantLabel } = labelsOf(variantId);
    return {
      id,
      variantId,
      productLabel,
      variantLabel,
      movementType,
      quantityDelta,
      countedOnHand,
      adjustmentReason: movement.reason,
      note,
      dayKey,
      createdAt,
      movementLabel: labelForStockMovementType(movementType, locale),
      deltaLabel: signedPieceQuantityLabel(quantityDelta, locale),
      detailLabel: movementDetailLabel(movement, locale),
      timeLabel: `${formatDate(createdAt, locale)} · ${formatTime(createdAt)}`,
    };
  });
}

function movementDetailLabel(movement: StockMovement, locale: UiLocale): string {
  const { movementType, countedOnHand, reason, dayKey } = movement;
  const note = shownNote(movement.note, locale);
  if (movementType !== 'adjustment' || countedOnHand === null) return note || formatDayKey(dayKey, locale);
  const count = {
    counted: formatCount(countedOnHand, locale, pieceUnitForms),
    reason: translateReportText(locale, adjustmentReasonKeys[reason ?? 'notSpecified']),
  };
  return note
    ? translateReportText(locale, 'mobileReports.movements.adjustment.detailWithNote', { ...count, note })
    : translateReportText(locale, 'mobileReports.movements.adjustment.detail', count);
}

const adjustmentReasonKeys = {
  'count-correction': 'mobileReports.movements.adjustment.reason.countCorrection',
  damage: 'mobileReports.movements.adjustment.reason.damage',
  missing: 'mobileReports.movements.adjustment.reason.missing',
  other: 'mobileReports.movements.adjustment.reason.other',
  notSpecified: 'mobileReports.movements.adjustment.reason.notSpecified',
} as const satisfies Record<AdjustmentReason | 'notSpecified', ReportTextKey>;
