// What was tapped on the lines stands on screen at once, with everything that follows from it.
import { sumSafeIntegers } from '../../domain/format/integers';
import type { MoneyConfig } from '../../domain/format/money';
import { computeLineTotal, computeSaleTotals, formatMoneyAmount } from '../../domain/format/money';
import { formatCount } from '../../domain/format/numbers';
import type { UiLocale } from '../../domain/text/translate';
import { pieceUnitForms } from '../../domain/text/unit-forms';
import type { LineEdit } from '../view-model/unstored-line-edits';
import type { SaleViewModel } from '../view-model/view-model-types';

/** The price itself stands in its field, which follows what is stored. */
export function showAskedEdits(
  view: SaleViewModel,
  askedByLine: ReadonlyMap<string, LineEdit>,
  locale: UiLocale,
  moneyConfig: MoneyConfig,
): SaleViewModel {
  if (askedByLine.size === 0) return view;
  const money = (amount: number) => formatMoneyAmount(amount, locale, moneyConfig);
  try {
    const lines = view.lines.map((line) => {
      const { quantity = line.quantity, unitPrice = line.finalUnitPrice } = askedByLine.get(line.id) ?? {};
      if (quantity === line.quantity && unitPrice === line.finalUnitPrice) return line;
      const lineTotal = computeLineTotal(quantity, unitPrice);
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
