// The quantities that were tapped stand on screen at once, with everything that follows from them.
import { sumSafeIntegers } from '../../domain/format/integers';
import type { MoneyConfig } from '../../domain/format/money';
import { computeLineTotal, computeSaleTotals, formatMoneyAmount } from '../../domain/format/money';
import { formatCount } from '../../domain/format/numbers';
import type { UiLocale } from '../../domain/text/translate';
import { pieceUnitForms } from '../../domain/text/unit-forms';
import type { SaleViewModel } from '../view-model/view-model-types';

/** Pieces by line id. */
export type AskedQuantities = ReadonlyMap<string, number>;

export function showAskedQuantities(
  view: SaleViewModel,
  asked: AskedQuantities,
  locale: UiLocale,
  moneyConfig: MoneyConfig,
): SaleViewModel {
  const isChanged = view.lines.some(({ id, quantity }) => (asked.get(id) ?? quantity) !== quantity);
  if (!isChanged) return view;
  const money = (amount: number) => formatMoneyAmount(amount, locale, moneyConfig);
  try {
    const lines = view.lines.map((line) => {
      const quantity = asked.get(line.id) ?? line.quantity;
      if (quantity === line.quantity) return line;
      const lineTotal = computeLineTotal(quantity, line.finalUnitPrice);
      return {
        ...line,
        quantity,
        quantityLabel: formatCount(quantity, locale, pieceUnitForms),
        lineTotal,
        lineTotalLabel: money(lineTotal),
      };
    });
    const { subtotal, total } = computeSaleTotals(lines, 0);
    const totals = { subtotal, subtotalLabel: money(subtotal), total, totalLabel: money(total) };
    const itemCount = sumSafeIntegers(lines.map(({ quantity }) => quantity));
    return {
      ...view,
      ...totals,
      lines,
      activeDrafts: view.activeDrafts.map((tab) =>
        tab.id === view.draft?.id ? { ...tab, itemCount, total, totalLabel: money(total) } : tab,
      ),
    };
  } catch {
    // Too much to count: the draft refuses it as well and says so.
    return view;
  }
}
