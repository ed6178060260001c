import { addToSum } from '../../domain/collections';
import { subtractSafeIntegers } from '../../domain/format/integers';
import { isCountableAmount, sumMoneyAmounts } from '../../domain/format/money';
import type { PaymentMethod } from '../../domain/records/payments';
import type { ProductVariant } from '../../domain/records/products';
import type { SaleDraft, SaleDraftLine } from '../../domain/records/sale-drafts';
import { translateShellText } from '../../domain/text/shell-texts';
import { TranslatedError } from '../../domain/text/validation-texts';
import type { StockRows } from '../../store/figures/variant-stock';
import { isRetailSaleType, isReturnSaleType, recomputeDraftLine } from '../drafts/draft-rules';
import { assertWholeAmount } from '../ledger/customer-ledger';
import { type CostIssue, findSaleCostIssues } from './sale-cost-issues';

/** How a sale is paid: the customer's credit first, then money; what remains is debt. */
export interface SalePaymentSplit {
  paymentAmountNow: number;
  appliedCustomerCredit: number;
  appliedPaymentAmountNow: number;
  createdCustomerCredit: number;
  paidTotal: number;
  availableCustomerCredit: number;
  paymentMethod: PaymentMethod | null;
  outstandingAmount: number;
}

export interface StockShortage {
  variantId: string;
  itemLabel: string;
  requestedQuantity: number;
  onHand: number;
  shortage: number;
}

interface PricedLines {
  normalizedLines: SaleDraftLine[];
  subtotal: number;
  total: number;
  costIssues: CostIssue[];
  requiresCustomer: boolean;
}

export interface SaleFinalizePreview extends PricedLines, SalePaymentSplit {
  shortages: StockShortage[];
}

/** "debt-offset" takes the return off what the customer owes; the rest stays with him as credit. */
export type ReturnResolution = 'cash' | 'debt-offset';

export interface ReturnFinalizePreview extends PricedLines {
  returnResolution: ReturnResolution;
  refundMethod: PaymentMethod | null;
  debtOffsetAmount: number;
  customerCreditAmount: number;
}

export function splitSalePayment({
  saleTotal,
  paymentAmountNow,
  paymentMethod,
  availableCustomerCredit,
  customerId,
}: {
  saleTotal: number;
  paymentAmountNow: number;
  paymentMethod: PaymentMethod | null;
  availableCustomerCredit: number;
  customerId: string | null;
}): SalePaymentSplit {
  assertWholeAmount(saleTotal, 'Сумма продажи должна быть целым числом от 0 и больше.');
  assertWholeAmount(paymentAmountNow, 'Сумма, полученная сейчас, должна быть целым числом от 0 и больше.');
  assertWholeAmount(availableCustomerCredit, 'Кредит клиента должен быть целым числом от 0 и больше.');

  const appliedCustomerCredit = Math.min(availableCustomerCredit, saleTotal);
  const afterCredit = saleTotal - appliedCustomerCredit;
  const appliedPaymentAmountNow = Math.min(paymentAmountNow, afterCredit);
  const createdCustomerCredit = paymentAmountNow - appliedPaymentAmountNow;
  if (createdCustomerCredit > 0 && !customerId) {
    throw new Error('Переплату можно сохранить только по выбранному клиенту.');
  }
  if (paymentAmountNow > 0 && !paymentMethod) {
    throw new Error('Выберите способ оплаты, если деньги получены сейчас.');
  }
  return {
    paymentAmountNow,
    appliedCustomerCredit,
    appliedPaymentAmountNow,
    createdCustomerCredit,
    paidTotal: sumMoneyAmounts([appliedCustomerCredit, appliedPaymentAmountNow]),
    availableCustomerCredit,
    paymentMethod: paymentAmountNow > 0 ? paymentMethod : null,
    outstandingAmount: afterCredit - appliedPaymentAmountNow,
  };
}

export function previewSaleFinalize({
  draft,
  paymentAmountNow,
  paymentMethod,
  purchaseDiscountAmount = 0,
  currentOnHandByVariant,
  availableCustomerCredit = 0,
  variants = [],
  stockLots,
  stockMovements,
  storeLocationId,
}: StockRows & {
  draft: SaleDraft;
  paymentAmountNow: number;
  paymentMethod: PaymentMethod | null;
  purchaseDiscountAmount?: number;
  currentOnHandByVariant: ReadonlyMap<string, number>;
  availableCustomerCredit?: number;
  variants?: readonly ProductVariant[];
  storeLocationId: string;
}): SaleFinalizePreview {
  assertOpenDraft(draft);
  if (isReturnSaleType(draft.saleType)) {
    throw new Error('Черновик возврата нужно проводить через режим возврата.');
  }
  const { lines, subtotal } = priceLines(draft, 'В продаже должна быть хотя бы одна строка.');
  assertWholeAmount(purchaseDiscountAmount, 'Общая скидка должна быть целым числом от 0 и больше.');
  if (purchaseDiscountAmount > subtotal) {
    throw new Error('Общая скидка не может быть больше суммы продажи.');
  }
  const total = subtractSafeIntegers(subtotal, purchaseDiscountAmount, 'Discounted sale total');
  const { saleType, customerId } = draft;
  const split = splitSalePayment({
    saleTotal: total,
    paymentAmountNow,
    paymentMethod,
    availableCustomerCredit,
    customerId,
  });
  const shortages = findStockShortages(lines, currentOnHandByVariant);
  const costIssues = findSaleCostIssues({
    saleType,
    lines,
    variants,
    stockLots,
    stockMovements,
    storeLocationId,
  });

  const leavesDebt = split.outstandingAmount > 0;
  if (leavesDebt && isRetailSaleType(saleType)) {
    throw new Error('Розничную продажу можно оформить только полностью оплаченной.');
  }
  if (leavesDebt && !customerId) throw new Error('Для продажи с долгом нужно выбрать клиента.');
  if (shortages.length > 0) {
    const labels = shortages.map(({ itemLabel }) => itemLabel).join(', ');
    throw new Error(`В магазине не хватает остатка по позициям: ${labels}.`);
  }
  return {
    normalizedLines: lines,
    subtotal,
    total,
    ...split,
    shortages,
    costIssues,
    requiresCustomer: leavesDebt,
  };
}

export function previewReturnFinalize({
  draft,
  returnResolution,
  refundMethod,
  customerOutstanding = 0,
  allowCustomerCredit,
  variants = [],
}: {
  draft: SaleDraft;
  returnResolution: ReturnResolution;
  refundMethod: PaymentMethod | null;
  customerOutstanding?: number;
  allowCustomerCredit: boolean;
  variants?: readonly ProductVariant[];
}): ReturnFinalizePreview {
  assertOpenDraft(draft);
  if (!isReturnSaleType(draft.saleType)) {
    throw new Error('Возврат можно оформить только из черновика возврата.');
  }
  const { lines, subtotal: total } = priceLines(draft, 'В возврате должна быть хотя бы одна строка.');
  assertWholeAmount(customerOutstanding, 'Текущий долг клиента должен быть целым числом от 0 и больше.');

  const isOffset = returnResolution === 'debt-offset';
  if (!isOffset && !refundMethod) throw new Error('Выберите способ возврата денег.');
  if (isOffset && !draft.customerId) {
    throw new Error('Для возврата в счет долга нужно выбрать клиента.');
  }
  if (isOffset && !allowCustomerCredit) {
    if (customerOutstanding === 0) {
      throw new Error('У выбранного клиента сейчас нет долга для зачета возврата.');
    }
    if (total > customerOutstanding) {
      throw new Error('Сумма возврата не может быть больше текущего долга клиента.');
    }
  }
  const debtOffsetAmount = isOffset ? Math.min(total, customerOutstanding) : 0;
  return {
    normalizedLines: lines,
    subtotal: total,
    total,
    returnResolution,
    refundMethod: isOffset ? null : refundMethod,
    costIssues: findSaleCostIssues({ saleType: 'return', lines, variants }),
    requiresCustomer: isOffset,
    debtOffsetAmount,
    customerCreditAmount: isOffset ? total - debtOffsetAmount : 0,
  };
}

function assertOpenDraft({ status }: SaleDraft): void {
  if (status !== 'draft') throw new Error('Оформить можно только активный черновик.');
}

function priceLines(draft: SaleDraft, whenEmpty: string): { lines: SaleDraftLine[]; subtotal: number } {
  const lines = normalizeDraftLines(draft.lines);
  if (lines.length === 0) throw new Error(whenEmpty);
  const subtotal = sumMoneyAmounts(lines.map(({ lineTotal }) => lineTotal));
  if (!isCountableAmount(subtotal)) {
    throw new TranslatedError((locale) => translateShellText(locale, 'money.input.tooLarge'));
  }
  return { lines, subtotal };
}

/** The records of a sale never depend on totals that were stored with the draft. */
export function normalizeDraftLines(lines: readonly SaleDraftLine[]): SaleDraftLine[] {
  return lines.map((line) => recomputeDraftLine(line, {}));
}

export function findStockShortages(
  lines: readonly Pick<SaleDraftLine, 'variantId' | 'itemLabel' | 'quantity'>[],
  currentOnHandByVariant: ReadonlyMap<string, number>,
): StockShortage[] {
  const requested = new Map<string, number>();
  const labels = new Map<string, string>();
  for (const { variantId, itemLabel, quantity } of lines) {
    addToSum(requested, variantId, quantity, 'Requested sale quantity');
    labels.set(variantId, itemLabel);
  }
  return [...requested].flatMap(([variantId, requestedQuantity]) => {
    const onHand = currentOnHandByVariant.get(variantId) ?? 0;
    const shortage = subtractSafeIntegers(requestedQuantity, onHand, 'Stock shortage quantity');
    const itemLabel = labels.get(variantId) ?? '';
    return shortage > 0 ? [{ variantId, itemLabel, requestedQuantity, onHand, shortage }] : [];
  });
}
