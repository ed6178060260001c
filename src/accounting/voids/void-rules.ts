import type { ProductVariant } from '../../domain/records/products';
import type { Sale, SaleLine } from '../../domain/records/sales';
import type { StockMovement } from '../../domain/records/stock';
import type { MovedLotPieces } from '../../store/stock-balances';
import { type AccountingRows, computeSaleBalances } from '../ledger/customer-ledger';
import { isDebtEntrySale } from '../ledger/reversal-links';
import { type VoidBlockingCode, voidBlockingMessagesRu } from './void-blocking';
import { debtEntryCreditReleases } from './void-debt-entry-rules';
import {
  checkSalePaymentHistory,
  noMoney,
  type PaymentCheck,
  type SalePaymentRows,
  type VoidMoney,
} from './void-payment-rules';
import { checkReturnPaymentHistory } from './void-return-rules';
import {
  expectedVoidMovementType,
  matchSaleStockMovements,
  returnStockStillAvailable,
} from './void-stock-rules';

export interface VoidEligibility {
  canVoid: boolean;
  blockingCode: VoidBlockingCode | null;
  blockingReason: string | null;
}

/** The verdict on a void, with everything that the void needs. */
export interface SaleVoidPreview
  extends VoidMoney,
    Pick<Sale, 'status' | 'saleType' | 'originType' | 'customerId'> {
  saleId: string;
  saleTotal: number;
  saleTimePaidAmount: number;
  currentOutstandingAmount: number;
  isDebtEntry: boolean;
  eligibility: VoidEligibility;
  matchedStockMovements: StockMovement[];
}

export interface SaleVoidRows extends Omit<SalePaymentRows, 'sale'> {
  sale: Sale | null | undefined;
  saleLines: readonly SaleLine[];
  productVariants?: readonly ProductVariant[];
  stockMovements: readonly StockMovement[];
  /** For a return: what lies in stock now. */
  currentStockMovements?: readonly MovedLotPieces[];
  /** For a return set off against debt: everything that the customer's balance follows from. */
  customerAccountingRows?: AccountingRows;
}

export function previewSaleVoid(rows: SaleVoidRows): SaleVoidPreview {
  const { sale } = rows;
  if (!sale) throw new Error('Продажа не найдена.');
  const { blockingCode, matchedStockMovements, money } = checkVoid({ ...rows, sale });
  return {
    saleId: sale.id,
    status: sale.status,
    saleType: sale.saleType,
    originType: sale.originType,
    customerId: sale.customerId,
    saleTotal: sale.total,
    saleTimePaidAmount: saleTimePaidAmount({ ...rows, sale }),
    currentOutstandingAmount: computeSaleBalances({ ...rows, sales: [sale] })[0]?.outstandingAmount ?? 0,
    isDebtEntry: isDebtEntrySale(sale),
    eligibility: {
      canVoid: blockingCode === null,
      blockingCode,
      blockingReason: blockingCode && voidBlockingMessagesRu[blockingCode],
    },
    matchedStockMovements,
    ...money,
  };
}

interface Verdict {
  blockingCode: VoidBlockingCode | null;
  matchedStockMovements: StockMovement[];
  money: VoidMoney;
}

type RowsOfSale = SaleVoidRows & { sale: Sale };

/** The first check that blocks decides. */
function checkVoid(rows: RowsOfSale): Verdict {
  const { sale, saleLines, stockMovements, currentStockMovements } = rows;
  if (sale.status === 'voided') return refuse('already-voided');
  if (sale.status === 'void-reversal') return refuse('reversal-cannot-be-voided');
  if (sale.originType === 'opening-balance') {
    return isDebtEntrySale(sale) ? previewDebtEntryVoid(rows) : refuse('opening-balance');
  }
  if (hasMergedVariant(rows)) return refuse('merged-product');

  const stock = matchSaleStockMovements(sale, saleLines, stockMovements);
  if (stock.blockingCode) return refuse(stock.blockingCode, stock.movements);
  const verdict = toVerdict(checkPaymentHistoryForVoid(rows), stock.movements);
  const isBlockedByStock =
    verdict.blockingCode === null &&
    currentStockMovements !== undefined &&
    expectedVoidMovementType(sale) === 'return' &&
    !returnStockStillAvailable(stock.movements, currentStockMovements);
  return isBlockedByStock ? refuse('return-stock-unavailable', stock.movements) : verdict;
}

export function checkPaymentHistoryForVoid(rows: RowsOfSale): PaymentCheck {
  return rows.sale.saleType === 'return'
    ? checkReturnPaymentHistory(rows, rows.customerAccountingRows)
    : checkSalePaymentHistory(rows);
}

function previewDebtEntryVoid(rows: RowsOfSale): Verdict {
  const hasItems =
    rows.saleLines.length > 0 || rows.stockMovements.some(({ refSaleId }) => refSaleId === rows.sale.id);
  return hasItems ? refuse('debt-entry-has-items') : toVerdict(debtEntryCreditReleases(rows), []);
}

function hasMergedVariant({ saleLines, productVariants = [] }: RowsOfSale): boolean {
  const merged = new Set(productVariants.filter((row) => row.mergedIntoVariantId).map(({ id }) => id));
  return saleLines.some(({ variantId }) => merged.has(variantId));
}

function saleTimePaidAmount({ sale, payments }: RowsOfSale): number {
  if (sale.saleType !== 'return') return sale.paidTotal;
  const refund = payments.find(
    ({ saleId, kind }) => saleId === sale.id && (kind === 'return-cash' || kind === 'return-debt-offset'),
  );
  return refund?.amount ?? 0;
}

function refuse(blockingCode: VoidBlockingCode, matchedStockMovements: StockMovement[] = []): Verdict {
  return { blockingCode, matchedStockMovements, money: noMoney };
}

function toVerdict(check: PaymentCheck, matchedStockMovements: StockMovement[]): Verdict {
  if (check.blockingCode !== null) return refuse(check.blockingCode, matchedStockMovements);
  const { blockingCode, ...money } = check;
  return { blockingCode, matchedStockMovements, money };
}
