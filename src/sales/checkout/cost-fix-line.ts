import { SaleCostIssueError } from '../../accounting/finalize/sale-cost-issues';
import type { UiLocale } from '../../domain/text/translate';
import { costIssueReasonText } from '../view-model/labels';
import type { SaleViewLine } from '../view-model/view-model-types';

/** The shown line whose missing unit cost stopped the sale; null for a failure that the user can't repair so. */
export function costFixLineFromError(
  error: unknown,
  lines: readonly SaleViewLine[],
  locale: UiLocale,
): SaleViewLine | null {
  if (!(error instanceof SaleCostIssueError)) return null;
  for (const { reason, isOwnerFixable, lineId, variantId } of error.costIssues) {
    if (reason !== 'missing-default-unit-cost' || !isOwnerFixable) continue;
    const line = lines.find((shown) => shown.id === lineId && shown.variantId === variantId);
    if (line === undefined) continue;
    return {
      ...line,
      defaultUnitCost: 0,
      costIssueLabel: costIssueReasonText(reason, locale),
      costIssueReason: reason,
      isCostFixable: true,
    };
  }
  return null;
}
