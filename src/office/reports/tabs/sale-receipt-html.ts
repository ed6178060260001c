// The receipt of a finished sale for the printer, also of a voided one.
import { translateSaleRecordText } from '../../../accounting/ledger/sale-record-texts';
import { buildReceiptHtml } from '../../../accounting/report/receipt-page';
import type { SalesHistoryRow } from '../../../accounting/report/sales-history-rows';
import { keepDigitGroupsTogether } from '../../../domain/format/money';
import type { UiLocale } from '../../../domain/text/translate';

/**
 * Turns a row of the sales history into the complete HTML of its receipt by adding titles,
 * captions and facts to the row's finished labels.
 */
export function buildSaleReceiptHtml(locale: UiLocale, sale: SalesHistoryRow): string {
  // The key type is taken from the translator's own second parameter, so an unknown key fails to
  // compile.
  const t = (key: Parameters<typeof translateSaleRecordText>[1]) => translateSaleRecordText(locale, key);
  // Chooses the title and the footer together, so a return never gets the footer of a sale.
  const kind = sale.isReturn ? 'return' : 'sale';
  // The row is spread first, so fields named after it win over its own, as discountLabel does by
  // gaining a minus sign. A missing payment note is printed as "none", whereas the void reason
  // gets a line only when there is one.
  return buildReceiptHtml({
    ...sale,
    locale,
    title: t(`sales.history.print.title.${kind}`),
    facts: [
      [t('sales.print.meta.date'), sale.dayLabel],
      [t('sales.history.print.meta.time'), sale.timeLabel],
      [t('sales.history.print.meta.status'), sale.statusLabel],
      [t('sales.print.meta.customer'), sale.customerName],
      [t('sales.history.print.meta.finalizedBy'), sale.finalizerLabel],
      [sale.initialPaymentContextLabel, keepDigitGroupsTogether(sale.initialPaymentLabel)],
      [t('sales.history.print.meta.debt'), sale.debtLabel],
      [t('sales.history.print.meta.paymentNote'), sale.paymentNoteLabel ?? t('sales.print.value.none')],
      ...(sale.voidReasonLabel
        ? [[t('sales.history.print.meta.voidReason'), sale.voidReasonLabel] as const]
        : []),
    ],
    tableCaption: t('sales.history.print.table.caption'),
    discountLabel: sale.discountLabel && `−${sale.discountLabel}`,
    footer: t(`sales.history.print.footer.${kind}`),
  });
}
