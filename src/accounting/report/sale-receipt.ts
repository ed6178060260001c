// What was sold, as its receipt tells it.
import { subtractSafeIntegers } from '../../domain/format/integers';
import { multiplyMoneyAmount, sumMoneyAmounts } from '../../domain/format/money';
import { inferHistoricalDiscount } from '../../domain/records/legacy/historical-discounts';
import type { Sale, SaleLine } from '../../domain/records/sales';
import { pieceQuantityLabel, type ReportTextOptions, reportMoneyLabel } from './report-labels';

export interface SaleReceiptLine {
  id: string;
  variantId: string;
  itemLabel: string;
  quantity: number;
  quantityLabel: string;
  finalUnitPriceLabel: string;
  lineTotalLabel: string;
}

export interface SaleReceiptSummary {
  lines: SaleReceiptLine[];
  /** Both amounts are null when the sale shows no discount. */
  subtotalAmount: number | null;
  discountAmount: number | null;
}

/** Old sales hide their discount in lines that were split in two; their receipt shows it all the same. */
export function buildSaleReceiptSummary({
  sale,
  saleLines,
  ...options
}: ReportTextOptions & { sale: Sale; saleLines: readonly SaleLine[] }): SaleReceiptSummary {
  const lineOf = (line: ReceiptGoods) => receiptLine(line, sale, options);
  const storedLines = () => saleLines.map(lineOf);
  const discount = subtractSafeIntegers(sale.subtotal, sale.total, 'Persisted sale discount');
  const linesTotal = sumMoneyAmounts(saleLines.map(({ lineTotal }) => lineTotal));
  if (discount > 0 && linesTotal === sale.subtotal) {
    return { lines: storedLines(), subtotalAmount: sale.subtotal, discountAmount: discount };
  }
  const undiscounted = { lines: storedLines(), subtotalAmount: null, discountAmount: null };
  if (discount <= 0 && sale.saleType === 'return') return undiscounted;

  const inferred = inferHistoricalDiscount(saleLines.map(withBasePrice), sale.total);
  if (!inferred.hasHistoricalDiscount) return undiscounted;
  return {
    lines: inferred.groups.flatMap((group) =>
      group.hasSplitDiscountSignature
        ? lineOf({
            ...group,
            finalUnitPrice: group.baseUnitPrice,
            lineTotal: multiplyMoneyAmount(group.baseUnitPrice, group.quantity),
          })
        : group.lines.map(lineOf),
    ),
    subtotalAmount: inferred.inferredSubtotal,
    discountAmount: inferred.inferredDiscount,
  };
}

/** The oldest lines know only the price that was paid. */
function withBasePrice(line: SaleLine): SaleLine {
  return { ...line, baseUnitPrice: line.baseUnitPrice || line.finalUnitPrice };
}

type ReceiptGoods = Pick<
  SaleLine,
  'id' | 'variantId' | 'itemLabel' | 'colorNote' | 'quantity' | 'finalUnitPrice' | 'lineTotal'
>;

function receiptLine(line: ReceiptGoods, { saleType }: Sale, options: ReportTextOptions): SaleReceiptLine {
  const { id, variantId, itemLabel, colorNote, quantity, finalUnitPrice, lineTotal } = line;
  return {
    id,
    variantId,
    itemLabel: colorNote ? `${itemLabel} (${colorNote})` : itemLabel,
    quantity,
    quantityLabel: pieceQuantityLabel(quantity, options.locale),
    finalUnitPriceLabel: reportMoneyLabel(finalUnitPrice, options),
    lineTotalLabel: reportMoneyLabel(saleType === 'return' ? -lineTotal : lineTotal, options),
  };
}
