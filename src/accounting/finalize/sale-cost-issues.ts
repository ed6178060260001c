import { addSafeIntegers } from '../../domain/format/integers';
import { defaultStoreLocationId } from '../../domain/records/locations';
import type { ProductVariant } from '../../domain/records/products';
import type { SaleDraftLine } from '../../domain/records/sale-drafts';
import type { SaleType } from '../../domain/records/sales';
import { groupStockByVariant, type StockRows } from '../../store/figures/variant-stock';
import { scanLotsForZeroCost, variantHasLotHistory } from './lot-allocation';

const costIssueReasons = {
  'missing-default-unit-cost': {
    message: 'Не указана текущая себестоимость для новых приходов и оформления продажи.',
    isOwnerFixable: true,
  },
  'legacy-zero-cost-lots': {
    message: 'В истории остались партии без себестоимости. Нужна проверка и исправление истории.',
    isOwnerFixable: false,
  },
} as const;

export type CostIssueReason = keyof typeof costIssueReasons;

type SoldLine = Pick<SaleDraftLine, 'id' | 'variantId' | 'itemLabel' | 'quantity'>;

/** Why a line can't be costed: without its cost the profit of the sale would be wrong for ever. */
export interface CostIssue extends Omit<SoldLine, 'id'> {
  lineId: string;
  reason: CostIssueReason;
  message: string;
  isOwnerFixable: boolean;
}

export class SaleCostIssueError extends Error {
  override readonly name = 'SaleCostIssueError';
  readonly code = 'sale-cost-issues';
  readonly costIssues: CostIssue[];

  constructor(costIssues: readonly CostIssue[]) {
    super(costIssueBlockMessage(costIssues));
    this.costIssues = costIssues.map((issue) => ({ ...issue }));
  }
}

export function findSaleCostIssues({
  saleType,
  lines,
  variants,
  stockLots = [],
  stockMovements = [],
  storeLocationId = defaultStoreLocationId,
}: Partial<StockRows> & {
  saleType: SaleType;
  lines: readonly SoldLine[];
  variants: readonly ProductVariant[];
  storeLocationId?: string;
}): CostIssue[] {
  const stockOf = groupStockByVariant({ stockLots, stockMovements });
  const variantsById = new Map(variants.map((variant) => [variant.id, variant]));
  const requested = new Map<string, number>();
  const reachesZeroCostLot = (variantId: string, requestedQuantity: number) =>
    scanLotsForZeroCost({ variantId, requestedQuantity, storeLocationId, ...stockOf(variantId) })
      .hasNonPositiveUnitCost;

  return lines.flatMap((line) => {
    const variant = variantsById.get(line.variantId);
    if (variant === undefined) return [];
    if (saleType === 'return' || !variantHasLotHistory(variant.id, stockOf(variant.id))) {
      return variant.defaultUnitCost > 0 ? [] : [costIssue(line, 'missing-default-unit-cost')];
    }
    // Only the line whose pieces reach the old lot first is at fault.
    const before = requested.get(variant.id) ?? 0;
    const after = addSafeIntegers(before, line.quantity, 'Requested sale quantity');
    requested.set(variant.id, after);
    return reachesZeroCostLot(variant.id, after) && !reachesZeroCostLot(variant.id, before)
      ? [costIssue(line, 'legacy-zero-cost-lots')]
      : [];
  });
}

function costIssue({ id, variantId, itemLabel, quantity }: SoldLine, reason: CostIssueReason): CostIssue {
  return { lineId: id, variantId, itemLabel, quantity, reason, ...costIssueReasons[reason] };
}

export function costIssueBlockMessage(issues: readonly CostIssue[]): string {
  const labelsOf = (reason: CostIssueReason) =>
    issues
      .filter((issue) => issue.reason === reason)
      .map(({ itemLabel }) => itemLabel)
      .join(', ');
  const missing = labelsOf('missing-default-unit-cost');
  return missing
    ? `Оформление заблокировано: укажите текущую себестоимость по позициям ${missing}.`
    : `Оформление заблокировано: в истории остались партии без себестоимости по позициям ${labelsOf('legacy-zero-cost-lots')}. Сначала выполните проверку и исправление истории.`;
}

export function throwIfCostIssues(issues: readonly CostIssue[]): void {
  if (issues.length > 0) throw new SaleCostIssueError(issues);
}
