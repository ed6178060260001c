// The open draft as a page for the printer: it says plainly that nothing is sold yet.
import { buildReceiptHtml } from '../../accounting/report/receipt-page';
import { formatDayKey } from '../../domain/format/dates';
import { lineDisplayLabel } from '../../domain/records/names';
import type { SaleType } from '../../domain/records/sales';
import type { UiLocale } from '../../domain/text/translate';
import { type SalesTextKey, translateSalesText } from '../texts/sales-texts';
import { draftSaleTypeLabel } from '../view-model/labels';
import type { SaleViewLine } from '../view-model/view-model-types';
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
  const { locale, saleType, discountLabel, subtotalLabel = null } = receipt;
  const t = (key: SalesTextKey, parameters?: Record<string, string>) =>
    translateSalesText(locale, key, parameters);
  const date = formatDayKey(receipt.dayKey, locale);
  return buildReceiptHtml({
    ...receipt,
    title: t(saleType === 'return' ? 'sales.print.title.return' : 'sales.print.title.sale', { date }),
    notice: t('sales.print.draftNotice'),
    facts: [
      [t('sales.print.meta.date'), date],
      [t('sales.print.meta.type'), draftSaleTypeLabel(saleType, locale)],
      [t('sales.print.meta.customer'), receipt.customerLabel ?? t('sales.print.value.noCustomer')],
      [t('sales.print.meta.quantity'), receipt.itemCountLabel],
      [t('sales.print.meta.note'), receipt.note?.trim() || t('sales.print.value.none')],
    ],
    tableCaption: t('sales.print.table.caption'),
    lines: receipt.lines.map((line) => ({ ...line, itemLabel: lineDisplayLabel(line) })),
    subtotalLabel,
    discountLabel: discountLabel && `- ${discountLabel}`,
    footer: t('sales.print.footer.review'),
  });
}
