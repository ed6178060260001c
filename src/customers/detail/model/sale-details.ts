// What the opened row of a sale, a return or a debt entry tells, and of the records that void them.
import { isAdditionalDebtSale } from '../../../accounting/ledger/delivery-charge';
import { formatFinalizedBy } from '../../../accounting/ledger/finalizer';
import { isDebtEntrySale } from '../../../accounting/ledger/reversal-links';
import type { SaleVoidPreview } from '../../../accounting/voids/void-rules';
import { voidBlockingText } from '../../../accounting/voids/void-sheet-model';
import { formatCount } from '../../../domain/format/numbers';
import type { SaleDraftLine } from '../../../domain/records/sale-drafts';
import type { Sale, SaleLine, VoidReason } from '../../../domain/records/sales';
import { labelForSaleStatus } from '../../../domain/text/labels';
import { shownNote } from '../../../domain/text/own-notes';
import { pieceUnitForms } from '../../../domain/text/unit-forms';
import { type CustomerBooks, dateTimeLabel, splitReturnPayment, storeLabelOf } from './customer-books';
import type { RecordTextKey } from './record-texts';
import {
  isOpeningBalance,
  isStandingRecord,
  laterDebtText,
  saleDayAndAmount,
  saleVoidLabel,
  signedSaleAmountText,
  voidedDebtOf,
} from './sale-labels';
import type { SaleShareReceipt } from './share-receipts';
import { noActions, presentFacts, type TimelineDetailLine, type TimelineDetails } from './timeline-item';

/** What is read of a sale when its row is opened. */
export interface OpenedSale {
  lines: readonly SaleLine[];
  /** Of the goods that this device knows. */
  productIdOfVariant: ReadonlyMap<string, string>;
  /** Null for sales that lie on other devices only. */
  preview: SaleVoidPreview | null;
}

export function saleTimelineDetails(sale: Sale, opened: OpenedSale, books: CustomerBooks): TimelineDetails {
  if (!isStandingRecord(sale)) {
    return isOpeningBalance(sale) ? debtVoidDetails(sale, books) : saleVoidDetails(sale, opened, books);
  }
  return {
    ...noActions,
    lines: saleLineDetailRows(opened.lines, opened.productIdOfVariant, books),
    facts: saleFacts(sale, books),
    note: isAdditionalDebtSale(sale) ? null : shownNote(sale.note, books.locale),
    ...saleVoidActions(sale, opened.preview, books),
    shareReceipt:
      sale.originType === 'sale' && sale.saleType !== 'return' && sale.status === 'finalized'
        ? saleShareReceipt(sale, opened.lines, books)
        : null,
  };
}

function debtVoidDetails(record: Sale, books: CustomerBooks): TimelineDetails {
  const { t, money, locale } = books;
  const { source, replacement } = voidedDebtOf(record, books);
  return {
    ...noActions,
    lines: [],
    note: record.note,
    facts: presentFacts([
      storeFact(record, books),
      [
        t('customers.selector.operation'),
        t(replacement ? 'customers.selector.debtCorrection' : 'customers.selector.debtVoid'),
      ],
      [t('customers.selector.voidAmount'), money(record.total)],
      [t('customers.selector.debtNewAmount'), replacement ? money(replacement.total) : null],
      [t('customers.selector.reason'), voidReasonText(record, books)],
      [
        t(replacement ? 'customers.selector.correctedByLabel' : 'customers.selector.voidedByLabel'),
        formatFinalizedBy(record, null, locale),
      ],
      voidedAtFact(record, books),
      sourceFact(source, books),
    ]),
  };
}

function saleVoidDetails(record: Sale, opened: OpenedSale, books: CustomerBooks): TimelineDetails {
  const { t, money, salesById } = books;
  return {
    ...noActions,
    lines: saleLineDetailRows(opened.lines, opened.productIdOfVariant, books),
    note: shownNote(record.note, books.locale),
    facts: presentFacts([
      storeFact(record, books),
      [
        t('customers.selector.operation'),
        t(record.saleType === 'return' ? 'customers.selector.voidReturn' : 'customers.selector.voidSale'),
      ],
      [t('customers.selector.voidAmount'), money(record.total)],
      [t('customers.selector.reason'), voidReasonText(record, books)],
      voidedAtFact(record, books),
      sourceFact(salesById.get(record.voidsSaleId ?? ''), books),
    ]),
  };
}

type Fact = [label: string, value: string | null];

export function storeFact(record: { storeId?: string | null }, books: CustomerBooks): Fact {
  return [books.t('customers.selector.store'), storeLabelOf(record, books)];
}

/** The record of a void stands under the day of what it voids, whenever it was made. */
function voidedAtFact(record: Sale | undefined, { t, locale }: CustomerBooks): Fact {
  return [t('customers.selector.voidedAt'), record ? dateTimeLabel(record.finalizedAt, locale) : null];
}

function sourceFact(source: Sale | undefined, books: CustomerBooks): Fact {
  return [books.t('customers.selector.sourceOperation'), source ? saleDayAndAmount(source, books) : null];
}

const voidReasonKeys: Record<VoidReason, RecordTextKey> = {
  'entry-error': 'customers.voidReason.entryError',
  'cancelled-before-delivery': 'customers.voidReason.cancelled',
  'duplicate-sale': 'customers.voidReason.duplicate',
  other: 'customers.voidReason.other',
};

/** A debt entry that stands twice is no sale. */
function voidReasonText({ voidReason, originType }: Sale, { t }: CustomerBooks): string | null {
  if (!voidReason) return null;
  const isDoubleDebt = originType === 'opening-balance' && voidReason === 'duplicate-sale';
  return t(isDoubleDebt ? 'customers.selector.voidReason.duplicateDebt' : voidReasonKeys[voidReason]);
}

function saleFacts(sale: Sale, books: CustomerBooks) {
  const { t, money, balanceOfSale } = books;
  const isReturn = sale.saleType === 'return';
  return presentFacts([
    storeFact(sale, books),
    [t('customers.selector.status'), statusText(sale, books)],
    [t('customers.selector.amount'), signedSaleAmountText(sale, books)],
    isReturn
      ? [t('customers.selector.returnSettlement'), returnSettlementText(sale, books)]
      : [t('customers.selector.paidImmediately'), money(sale.paidTotal)],
    isReturn
      ? [t('customers.selector.returnDebtEffect'), returnDebtEffectText(sale, books)]
      : [
          t('customers.selector.currentOperationDebt'),
          sale.status === 'voided'
            ? t('customers.selector.voidedDebtIgnored')
            : money(balanceOfSale.get(sale.id)?.outstandingAmount ?? 0),
        ],
    [t('customers.selector.voidReason'), voidReasonText(sale, books)],
    voidedAtFact(books.salesById.get(sale.voidedBySaleId ?? ''), books),
  ]);
}

function statusText(sale: Sale, books: CustomerBooks): string {
  const { t, locale } = books;
  if (sale.saleType === 'return') {
    return t(
      sale.status === 'voided'
        ? 'customers.selector.returnLaterVoided'
        : 'customers.selector.returnCompleted',
    );
  }
  if (!isOpeningBalance(sale)) return labelForSaleStatus(sale.status, locale);
  const standing = isAdditionalDebtSale(sale)
    ? 'customers.selector.aravaDebtDetail'
    : 'customers.selector.openingDebt';
  return laterDebtText(sale, books) ?? t(standing);
}

function returnSettlementText(sale: Sale, books: CustomerBooks): string {
  const { t, money, primaryPaymentOfSale } = books;
  const payment = primaryPaymentOfSale.get(sale.id);
  if (payment === undefined) return t('customers.selector.noPayout');
  if (payment.kind !== 'return-debt-offset') {
    return t('customers.selector.paidOut', { amount: money(payment.amount) });
  }
  const { offsetTotal, keptCredit } = splitReturnPayment(payment, books);
  if (keptCredit === 0) return t('customers.selector.offsetAmount', { amount: money(payment.amount) });
  return offsetTotal > 0
    ? t('customers.selector.offsetAndCreditAmount', { amount: money(offsetTotal), credit: money(keptCredit) })
    : t('customers.selector.creditAmount', { amount: money(keptCredit) });
}

function returnDebtEffectText(sale: Sale, books: CustomerBooks): string {
  const { t, primaryPaymentOfSale } = books;
  const payment = primaryPaymentOfSale.get(sale.id);
  if (payment?.kind !== 'return-debt-offset') return t('customers.selector.returnNoDebt');
  return t(
    splitReturnPayment(payment, books).keptCredit > 0
      ? 'customers.selector.returnKeptCredit'
      : 'customers.selector.returnReducedDebt',
  );
}

function saleVoidActions(sale: Sale, preview: SaleVoidPreview | null, books: CustomerBooks) {
  const canVoid = preview?.eligibility.canVoid ?? false;
  return {
    voidActionLabel: canVoid ? saleVoidLabel(sale, books) : null,
    correctActionLabel: canVoid && isDebtEntrySale(sale) ? books.t('customers.openSales.correctDebt') : null,
    voidBlockedReason: preview && voidBlockingText(preview, books.locale),
  };
}

export function saleLineDetailRows(
  lines: readonly (SaleLine | SaleDraftLine)[],
  productIdOfVariant: ReadonlyMap<string, string>,
  { t, money, locale }: CustomerBooks,
): TimelineDetailLine[] {
  return lines.map(({ id, variantId, itemLabel, quantity, finalUnitPrice, lineTotal }) => {
    const productId = productIdOfVariant.get(variantId);
    return {
      id,
      primaryLabel: itemLabel,
      secondaryLabel:
        finalUnitPrice > 0 ? t('customers.line.unitPrice', { amount: money(finalUnitPrice) }) : null,
      quantityLabel: formatCount(quantity, locale, pieceUnitForms),
      amountLabel: money(lineTotal),
      href: productId ? `/products/${encodeURIComponent(productId)}` : null,
      outcome: null,
    };
  });
}

function saleShareReceipt(
  sale: Sale,
  lines: readonly SaleLine[],
  { balanceOfSale, stores }: CustomerBooks,
): SaleShareReceipt {
  const { id: saleId, dayKey, finalizedAt, subtotal, total, storeId } = sale;
  const balance = balanceOfSale.get(saleId);
  return {
    saleId,
    dayKey,
    finalizedAt,
    storeName: stores.find(({ id }) => id === storeId)?.name ?? null,
    lines: lines.map(({ id, itemLabel, quantity, finalUnitPrice, lineTotal }) => ({
      id,
      itemLabel,
      quantity,
      unitPrice: finalUnitPrice,
      lineTotal,
    })),
    subtotal,
    total,
    paidAmount: balance?.paidAmount ?? sale.paidTotal,
    outstandingAmount: balance?.outstandingAmount ?? sale.debtRemaining,
  };
}
