// The open draft as a page of its own for the printer: it says plainly that nothing is sold yet.

import { formatDayKey } from '../../domain/format/dates';
import { keepDigitGroupsTogether } from '../../domain/format/money';
import type { SaleType } from '../../domain/records/sales';
import type { UiLocale } from '../../domain/text/translate';
import { escapeHtml } from '../../ui/print-window';
import { type SalesTextKey, translateSalesText } from '../texts/sales-texts';
import { draftSaleTypeLabel, lineDisplayLabel } from '../view-model/labels';
import type { SaleViewLine } from '../view-model/view-model-types';
import { draftReceiptStyle } from './draft-receipt-style';
import type { DraftReceiptLabels } from './finalize-sheet-types';

export interface DraftReceipt extends Omit<DraftReceiptLabels, 'subtotalLabel'> {
  locale: UiLocale;
  saleType: SaleType;
  dayKey: string;
  customerLabel: string | null;
  note: string | null;
  itemCountLabel: string;
  lines: readonly Pick<
    SaleViewLine,
    'itemLabel' | 'colorNote' | 'quantityLabel' | 'finalUnitPriceLabel' | 'lineTotalLabel'
  >[];
  subtotalLabel?: string | null;
}

export function buildDraftReceiptHtml(receipt: DraftReceipt): string {
  const { locale, saleType, subtotalLabel, discountLabel } = receipt;
  const t = (key: SalesTextKey, parameters?: Record<string, string>) =>
    escapeHtml(translateSalesText(locale, key, parameters));
  const date = formatDayKey(receipt.dayKey, locale);
  const title = t(saleType === 'return' ? 'sales.print.title.return' : 'sales.print.title.sale', { date });
  const metaRows = [
    [t('sales.print.meta.date'), escapeHtml(date)],
    [t('sales.print.meta.type'), escapeHtml(draftSaleTypeLabel(saleType, locale))],
    [
      t('sales.print.meta.customer'),
      receipt.customerLabel === null ? t('sales.print.value.noCustomer') : escapeHtml(receipt.customerLabel),
    ],
    [t('sales.print.meta.quantity'), escapeHtml(receipt.itemCountLabel)],
    [t('sales.print.meta.note'), escapeHtml(receipt.note?.trim() ?? '') || t('sales.print.value.none')],
  ];
  const columns = {
    product: t('sales.print.table.product'),
    quantity: t('sales.print.table.quantity'),
    price: t('sales.print.table.price'),
    amount: t('sales.print.table.amount'),
  };
  const lineRow = (line: DraftReceipt['lines'][number]) => `<tr>
<td>${escapeHtml(lineDisplayLabel(line))}</td>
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
<style>${draftReceiptStyle}</style>
</head>
<body>
<main>
<button type="button" class="screen-only" data-close-window>${t('sales.print.action.close')}</button>
<h1>${title}</h1>
<p class="screen-only">${t('sales.print.instructions')}</p>
<p class="notice">${t('sales.print.draftNotice')}</p>
<dl>
${metaRows.map(([label, value]) => labelledRow(label, value)).join('\n')}
</dl>
<table>
<caption>${t('sales.print.table.caption')}</caption>
<thead><tr>${Object.values(columns)
    .map((column) => `<th scope="col">${column}</th>`)
    .join('')}</tr></thead>
<tbody>
${receipt.lines.map(lineRow).join('\n')}
</tbody>
</table>
<dl class="totals">
${subtotalLabel ? labelledRow(t('sales.print.total.subtotal'), escapeHtml(subtotalLabel)) : ''}
${discountLabel ? labelledRow(t('sales.print.total.discount'), `- ${escapeHtml(discountLabel)}`) : ''}
${labelledRow(t('sales.print.total.total'), escapeHtml(receipt.totalLabel), 'total')}
</dl>
<footer>${t('sales.print.footer.review')}</footer>
</main>
</body>
</html>`;
}

/** The columns are narrow: a figure breaks before its unit, never between its digits. */
function valueCell(column: string, value: string): string {
  return `<td data-label="${column}">${escapeHtml(keepDigitGroupsTogether(value))}</td>`;
}

/** Both texts are ready for the page. */
function labelledRow(label = '', value = '', className = ''): string {
  return `<div class="${className}"><dt>${label}</dt><dd>${value}</dd></div>`;
}
