// A receipt as a page of its own for the printer, of a draft as of a finished sale.
import { keepDigitGroupsTogether } from '../../domain/format/money';
import type { UiLocale } from '../../domain/text/translate';
import { escapeHtml } from '../../ui/print-window';
import { translateSaleRecordText } from '../ledger/sale-record-texts';
import { receiptStyle } from './receipt-style';

/** Plain texts, ready to be read. */
export interface ReceiptPage {
  locale: UiLocale;
  title: string;
  /** Stands in a frame under the title. */
  notice?: string;
  facts: readonly (readonly [label: string, value: string])[];
  tableCaption: string;
  lines: readonly {
    itemLabel: string;
    quantityLabel: string;
    finalUnitPriceLabel: string;
    lineTotalLabel: string;
  }[];
  subtotalLabel: string | null;
  /** With its minus. */
  discountLabel: string | null;
  totalLabel: string;
  footer: string;
}

export function buildReceiptHtml(page: ReceiptPage): string {
  const { locale, notice, subtotalLabel, discountLabel } = page;
  const text = (key: Parameters<typeof translateSaleRecordText>[1]) =>
    escapeHtml(translateSaleRecordText(locale, key));
  const title = escapeHtml(page.title);
  const columns = {
    product: text('sales.print.table.product'),
    quantity: text('sales.print.table.quantity'),
    price: text('sales.print.table.price'),
    amount: text('sales.print.table.amount'),
  };
  const lineRow = (line: ReceiptPage['lines'][number]) => `<tr>
<td>${escapeHtml(line.itemLabel)}</td>
${valueCell(columns.quantity, line.quantityLabel)}
${valueCell(columns.price, line.finalUnitPriceLabel)}
${valueCell(columns.amount, line.lineTotalLabel)}
</tr>`;

  return `<!doctype html>
<html lang="${locale}">
<head>
<meta charset="utf-8">
<meta name="viewport" content="width=device-width, initial-scale=1">
<title>${title}</title>
<style>${receiptStyle}</style>
</head>
<body>
<main>
<button type="button" class="screen-only" data-close-window>${text('sales.print.action.close')}</button>
<h1>${title}</h1>
<p class="screen-only">${text('sales.print.instructions')}</p>
${notice ? `<p class="notice">${escapeHtml(notice)}</p>` : ''}
<dl>
${page.facts.map(([label, value]) => labelledRow(escapeHtml(label), value)).join('\n')}
</dl>
<table>
<caption>${escapeHtml(page.tableCaption)}</caption>
<thead><tr>${Object.values(columns)
    .map((column) => `<th scope="col">${column}</th>`)
    .join('')}</tr></thead>
<tbody>
${page.lines.map(lineRow).join('\n')}
</tbody>
</table>
<dl class="totals">
${subtotalLabel ? labelledRow(text('sales.print.total.subtotal'), subtotalLabel) : ''}
${discountLabel ? labelledRow(text('sales.print.total.discount'), discountLabel) : ''}
${labelledRow(text('sales.print.total.total'), page.totalLabel, 'total')}
</dl>
<footer>${escapeHtml(page.footer)}</footer>
</main>
</body>
</html>`;
}

/** The columns are narrow: a figure breaks before its unit, never between its digits. */
function valueCell(column: string, value: string): string {
  return `<td data-label="${column}">${escapeHtml(keepDigitGroupsTogether(value))}</td>`;
}

/** The label is ready for the page, the value is not. */
function labelledRow(label: string, value: string, className = ''): string {
  return `<div class="${className}"><dt>${label}</dt><dd>${escapeHtml(value)}</dd></div>`;
}
