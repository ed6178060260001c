// What kind of record a sale is, and how it is named.
import { isAdditionalDebtSale } from '../../../accounting/ledger/delivery-charge';
import { isDebtEntrySale, isImportedOpeningDebt } from '../../../accounting/ledger/reversal-links';
import { formatDayKey } from '../../../domain/format/dates';
import type { Sale } from '../../../domain/records/sales';
import type { CustomerBooks } from './customer-books';

/** Everything but the record of a void. */
export const isStandingRecord = ({ status }: Sale) => status !== 'void-reversal';
export const isOpeningBalance = ({ originType }: Sale) => originType === 'opening-balance';

/** What became of a debt entry that no longer stands. */
export function laterDebtText(sale: Sale, { t, correctionOf }: CustomerBooks): string | null {
  if (sale.status !== 'voided' || !isDebtEntrySale(sale)) return null;
  return t(
    correctionOf.has(sale.id)
      ? 'customers.selector.debtLaterCorrected'
      : 'customers.selector.debtLaterVoided',
  );
}

export function voidedDebtOf({ voidsSaleId }: Sale, { salesById, correctionOf }: CustomerBooks) {
  const source = salesById.get(voidsSaleId ?? '');
  return { source, replacement: source && correctionOf.get(source.id) };
}

export function saleDayAndAmount(sale: Sale, books: CustomerBooks): string {
  return `${formatDayKey(sale.dayKey, books.locale)} • ${signedSaleAmountText(sale, books)}`;
}

export function signedSaleAmountText({ saleType, total }: Sale, { money }: CustomerBooks): string {
  return money(saleType === 'return' ? -total : total);
}

/** Names a sale in the list of what a payment went to. */
export function saleShortLabel(sale: Sale, { t, locale }: CustomerBooks): string {
  if (isOpeningBalance(sale)) {
    return t(isAdditionalDebtSale(sale) ? 'customers.selector.aravaDebt' : 'customers.selector.openingDebt');
  }
  if (sale.saleType === 'return') return t('customers.selector.returnShort');
  return t('customers.selector.saleOnDate', { date: formatDayKey(sale.dayKey, locale) });
}

/** Ordinary sales need no word for what they are. */
export function openSaleKindLabel(sale: Sale, { t }: CustomerBooks): string | null {
  if (!isOpeningBalance(sale)) return null;
  if (isImportedOpeningDebt(sale)) return t('customers.openSales.kind.importedDebt');
  return t(
    isAdditionalDebtSale(sale) ? 'customers.selector.aravaDebt' : 'customers.openSales.kind.manualDebt',
  );
}

export function saleVoidLabel(sale: Sale, { t }: CustomerBooks): string {
  if (sale.saleType === 'return') return t('customers.openSales.voidReturn');
  return t(isDebtEntrySale(sale) ? 'customers.openSales.voidDebt' : 'customers.openSales.void');
}
