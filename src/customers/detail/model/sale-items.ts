// Sales, returns and debt entries in the customer's timeline, and the records that void them.
import { isAdditionalDebtSale } from '../../../accounting/ledger/delivery-charge';
import { formatFinalizedBy } from '../../../accounting/ledger/finalizer';
import { isDebtEntrySale } from '../../../accounting/ledger/reversal-links';
import { formatDayKey } from '../../../domain/format/dates';
import type { Sale } from '../../../domain/records/sales';
import { labelForSaleType } from '../../../domain/text/labels';
import { type CustomerBooks, isOtherStoreRecord, storeLabelOf } from './customer-books';
import { isOpeningBalance, isStandingRecord, laterDebtText, voidedDebtOf } from './sale-labels';
import type { CustomerTimelineItem } from './timeline-item';

type SaleWording = Pick<CustomerTimelineItem, 'eventKind' | 'category' | 'title' | 'subtitle'>;

export function saleTimelineItem(sale: Sale, books: CustomerBooks): CustomerTimelineItem {
  const id = `sale:${sale.id}`;
  return {
    ...wordingOf(sale, books),
    id,
    sourceId: sale.id,
    sourceType: 'sale',
    storeLabel: storeLabelOf(sale, books),
    isOtherStore: isOtherStoreRecord(sale, books),
    occurredAt: sale.finalizedAt,
    dayKey: sale.dayKey,
    amountValue: sale.total,
    isPendingSync: books.pendingSaleIds.has(sale.id),
    balanceSnapshot: books.balanceSnapshots.get(id) ?? null,
    isDebtEntry: isStandingRecord(sale) && isDebtEntrySale(sale),
  };
}

function wordingOf(sale: Sale, books: CustomerBooks): SaleWording {
  if (!isStandingRecord(sale)) {
    return isOpeningBalance(sale) ? debtVoidWording(sale, books) : saleVoidWording(sale, books);
  }
  const { t, locale } = books;
  const isVoided = sale.status === 'voided';
  if (isOpeningBalance(sale)) {
    return {
      eventKind: 'opening-debt',
      category: 'debt',
      title: t(
        isAdditionalDebtSale(sale) ? 'customers.selector.aravaDebt' : 'customers.selector.debtCreated',
      ),
      subtitle: debtSubtitle(sale, books),
    };
  }
  if (sale.saleType === 'return') {
    return {
      eventKind: 'return',
      category: 'return',
      title: t('customers.selector.returnedGoods'),
      subtitle: t(isVoided ? 'customers.selector.returnVoided' : 'customers.selector.returnFinalized'),
    };
  }
  return {
    eventKind: 'sale',
    category: 'purchase',
    title: t('customers.selector.boughtGoods'),
    subtitle: t('customers.selector.saleSubtitle', {
      type: labelForSaleType(sale.saleType, locale),
      status: t(isVoided ? 'customers.selector.saleLaterVoided' : 'customers.selector.saleFinalized'),
    }),
  };
}

function debtSubtitle(sale: Sale, books: CustomerBooks): string {
  const { t, money, salesById } = books;
  const later = laterDebtText(sale, books);
  if (later !== null) return later;
  const corrected = isDebtEntrySale(sale) ? salesById.get(sale.correctsSaleId ?? '') : undefined;
  if (corrected) {
    return joined(
      t('customers.selector.debtCorrectedFrom', { amount: money(corrected.total) }),
      bySeller('customers.selector.correctedBy', sale, books),
    );
  }
  if (isAdditionalDebtSale(sale)) return t('customers.selector.aravaDebtDetail');
  return t(isDebtEntrySale(sale) ? 'customers.selector.manualDebt' : 'customers.selector.openingDebt');
}

const joined = (...parts: (string | null)[]) => parts.filter(Boolean).join(' · ');

/** The owner does not tell himself what he did. */
function bySeller(
  key: 'customers.selector.correctedBy' | 'customers.selector.voidedBy',
  sale: Sale,
  { t, locale }: CustomerBooks,
): string | null {
  return sale.finalizedByRole === 'seller' ? t(key, { name: formatFinalizedBy(sale, null, locale) }) : null;
}

function debtVoidWording(record: Sale, books: CustomerBooks): SaleWording {
  const { t, money, locale } = books;
  const { source, replacement } = voidedDebtOf(record, books);
  return {
    eventKind: 'sale-void',
    category: 'debt',
    title: t(replacement ? 'customers.selector.debtCorrectedTitle' : 'customers.selector.debtVoidedTitle'),
    subtitle: joined(
      replacement
        ? t('customers.selector.debtCorrectedSubtitle', {
            from: money(record.total),
            to: money(replacement.total),
          })
        : t('customers.selector.debtVoidedSubtitle', {
            date: formatDayKey((source ?? record).dayKey, locale),
          }),
      bySeller(replacement ? 'customers.selector.correctedBy' : 'customers.selector.voidedBy', record, books),
    ),
  };
}

function saleVoidWording(record: Sale, { t, locale, salesById }: CustomerBooks): SaleWording {
  const source = salesById.get(record.voidsSaleId ?? '');
  const isReturn = source?.saleType === 'return';
  return {
    eventKind: 'sale-void',
    category: isReturn ? 'return' : 'purchase',
    title: t(
      record.saleType === 'return'
        ? 'customers.selector.voidedReturnTitle'
        : 'customers.selector.voidedSaleTitle',
    ),
    subtitle: source
      ? t('customers.selector.voidSubtitle', {
          operation: t(isReturn ? 'customers.selector.returnWord' : 'customers.selector.saleWord'),
          date: formatDayKey(source.dayKey, locale),
        })
      : t('customers.selector.voidRecord'),
  };
}
