// Several stores side by side.
import { reportMoneyLabel } from '../../../accounting/report/report-labels';
import { recordCountForms } from '../../../accounting/report/report-unit-forms';
import { compareLocalizedLabels } from '../../../domain/format/collation';
import { subtractSafeIntegers } from '../../../domain/format/integers';
import { formatCount, formatSignedCount } from '../../../domain/format/numbers';
import type { UiLocale } from '../../../domain/text/translate';
import { pieceUnitForms } from '../../../domain/text/unit-forms';
import type { ReportStoreOption } from '../scope/report-scope';
import { buildOwnerReport, type ReportBuildContext } from './build-owner-report';

export interface StoreComparisonRow {
  storeId: string;
  storeName: string;
  color: string | null;
  grossSalesTotal: number;
  grossSalesLabel: string;
  collectedLabel: string;
  cashAfterExpensesLabel: string;
  profitAfterExpensesTotal: number;
  profitAfterExpensesLabel: string;
  finalizedSalesLabel: string;
  totalSoldQuantityLabel: string;
}

/** The store that sold most comes first; none unless stores are compared. */
export function buildStoreComparisonRows(
  { range, scope, data }: ReportBuildContext,
  stores: readonly ReportStoreOption[],
  locale: UiLocale,
): StoreComparisonRow[] {
  if (scope.kind !== 'stores' || !scope.isCompared) return [];
  const figuresOnly = { ...data, books: { ...data.books, goods: null, settlements: [] } };
  return stores
    .filter(({ id }) => scope.storeIds.includes(id))
    .map((store): StoreComparisonRow => {
      const scopeOfStore = { ...scope, storeIds: [store.id] };
      const summary = buildOwnerReport({ range, scope: scopeOfStore, data: figuresOnly }, locale);
      const { grossSalesTotal, collectedTotal, cashTotal, profitTotal, expensesTotal } = summary;
      const moneyLabel = (amount: number) => reportMoneyLabel(amount, { ...data.names, locale });
      const cashAfterExpenses = subtractSafeIntegers(cashTotal, expensesTotal, 'Store cash after expenses');
      const profitAfterExpensesTotal = subtractSafeIntegers(
        profitTotal,
        expensesTotal,
        'Store profit after expenses',
      );
      return {
        storeId: store.id,
        storeName: store.name,
        color: store.color,
        grossSalesTotal,
        grossSalesLabel: moneyLabel(grossSalesTotal),
        collectedLabel: moneyLabel(collectedTotal),
        cashAfterExpensesLabel: moneyLabel(cashAfterExpenses),
        profitAfterExpensesTotal,
        profitAfterExpensesLabel: moneyLabel(profitAfterExpensesTotal),
        finalizedSalesLabel: formatCount(summary.finalizedSalesCount, locale, recordCountForms),
        totalSoldQuantityLabel: formatSignedCount(summary.totalSoldQuantity, locale, pieceUnitForms),
      };
    })
    .sort(
      (left, right) =>
        right.grossSalesTotal - left.grossSalesTotal ||
        compareLocalizedLabels({
          left: left.storeName,
          right: right.storeName,
          leftStableKey: left.storeId,
          rightStableKey: right.storeId,
          locale,
        }),
    );
}
