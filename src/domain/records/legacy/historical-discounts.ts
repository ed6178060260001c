import { groupBy } from '../../collections';
import { addSafeIntegers, subtractSafeIntegers, sumSafeIntegers } from '../../format/integers';
import { multiplyMoneyAmount, sumMoneyAmounts } from '../../format/money';
import { type SaleDraft, type SaleDraftLine, saleDraftSchema } from '../sale-drafts';
import { type Sale, saleSchema } from '../sales';

/*
 * Old versions spread a discount over the pieces of a line by splitting it in two, one at a unit price that is
 * 1 lower: 3 pieces at 99 and 7 at 100 are 10 pieces at 100 with a discount of 3.
 */

export type DiscountLine = Omit<SaleDraftLine, 'colorNote' | 'unitDiscount'> & { colorNote?: string | null };

export interface DiscountGroup<Line extends DiscountLine> {
  id: string;
  variantId: string;
  itemLabel: string;
  colorNote: string | null;
  baseUnitPrice: number;
  quantity: number;
  totalAmount: number;
  lines: Line[];
  hasSplitDiscountSignature: boolean;
}

export interface HistoricalDiscount<Line extends DiscountLine> {
  groups: DiscountGroup<Line>[];
  inferredSubtotal: number;
  inferredDiscount: number;
  hasHistoricalDiscount: boolean;
}

export function splitDiscountGroupKey(line: DiscountLine): string {
  return [line.variantId, line.itemLabel, line.colorNote ?? '', line.baseUnitPrice].join('\u0000');
}

export function detectSplitDiscountSignature(lines: readonly DiscountLine[]): boolean {
  const [lower, higher, ...others] = [...new Set(lines.map((line) => line.finalUnitPrice))].sort(
    (left, right) => left - right,
  );
  if (lower === undefined || higher === undefined || others.length > 0) return false;
  if (higher !== addSafeIntegers(lower, 1, 'Split discount unit price')) return false;
  return lines.every((line) => line.lineTotal === multiplyMoneyAmount(line.finalUnitPrice, line.quantity));
}

export function groupLinesForDiscountInference<Line extends DiscountLine>(
  saleLines: readonly Line[],
): DiscountGroup<Line>[] {
  const groups = groupBy(saleLines, splitDiscountGroupKey).values();
  return [...groups].flatMap((lines) => (lines[0] ? [summarizeGroup(lines[0], lines)] : []));
}

function summarizeGroup<Line extends DiscountLine>(first: Line, lines: Line[]): DiscountGroup<Line> {
  return {
    id: first.id,
    variantId: first.variantId,
    itemLabel: first.itemLabel,
    colorNote: first.colorNote ?? null,
    baseUnitPrice: first.baseUnitPrice,
    quantity: sumSafeIntegers(
      lines.map((line) => line.quantity),
      'Grouped sale quantity',
    ),
    totalAmount: sumMoneyAmounts(lines.map((line) => line.lineTotal)),
    lines,
    hasSplitDiscountSignature: detectSplitDiscountSignature(lines),
  };
}

export function inferHistoricalDiscount<Line extends DiscountLine>(
  lines: readonly Line[],
  total: number,
): HistoricalDiscount<Line> {
  const groups = groupLinesForDiscountInference(lines);
  const inferredSubtotal = sumMoneyAmounts(
    groups.map((group) =>
      group.hasSplitDiscountSignature
        ? multiplyMoneyAmount(group.baseUnitPrice, group.quantity)
        : group.totalAmount,
    ),
  );
  const inferredDiscount = Math.max(
    subtractSafeIntegers(inferredSubtotal, total, 'Historical sale discount'),
    0,
  );
  return {
    groups,
    inferredSubtotal,
    inferredDiscount,
    hasHistoricalDiscount: inferredDiscount > 0 && groups.some((group) => group.hasSplitDiscountSignature),
  };
}

export function restoreHistoricalSaleSubtotal(sale: Sale, lines: readonly DiscountLine[]): Sale {
  if (sale.originType !== 'sale' || !mayHideDiscount(sale)) return sale;
  const { hasHistoricalDiscount, inferredSubtotal } = inferHistoricalDiscount(lines, sale.total);
  return hasHistoricalDiscount ? saleSchema.parse({ ...sale, subtotal: inferredSubtotal }) : sale;
}

export function restoreHistoricalDraftSubtotal(draft: SaleDraft): SaleDraft {
  if (!mayHideDiscount(draft)) return draft;
  const { hasHistoricalDiscount, inferredSubtotal } = inferHistoricalDiscount(draft.lines, draft.total);
  return hasHistoricalDiscount ? saleDraftSchema.parse({ ...draft, subtotal: inferredSubtotal }) : draft;
}

function mayHideDiscount(
  sale: Pick<Sale | SaleDraft, 'status' | 'saleType' | 'subtotal' | 'total'>,
): boolean {
  return sale.status === 'finalized' && sale.saleType !== 'return' && sale.subtotal <= sale.total;
}
