// Drafts at the checkout for tests.

import { customerBalanceLabel } from '../../customers/balances/balance-labels';
import { defaultMoneyConfig, formatMoneyAmount } from '../../domain/format/money';
import type { CorrectionSummary, SaleViewLine, SelectedCustomer } from '../view-model/view-model-types';
import type { CheckoutDraft } from './finalize-sheet-types';

export function sampleViewLine(fields: Partial<SaleViewLine> = {}): SaleViewLine {
  const { quantity = 2, finalUnitPrice = 500 } = fields;
  const lineTotal = quantity * finalUnitPrice;
  return {
    id: 'line',
    variantId: 'variant',
    itemLabel: '2512 Классик / Чёрный',
    colorNote: null,
    quantity,
    baseUnitPrice: finalUnitPrice,
    finalUnitPrice,
    unitDiscount: 0,
    lineTotal,
    productId: 'product',
    productLabel: '2512 Классик',
    categoryLabel: null,
    variantLabel: 'Чёрный',
    piecesPerPack: null,
    storeOnHand: 10,
    warehouseOnHand: 0,
    defaultUnitCost: 300,
    quantityLabel: `${quantity} шт.`,
    finalUnitPriceLabel: formatMoneyAmount(finalUnitPrice, 'ru'),
    lineTotalLabel: formatMoneyAmount(lineTotal, 'ru'),
    unitCostLabel: '',
    storeOnHandLabel: '',
    warehouseOnHandLabel: '',
    costIssueLabel: null,
    costIssueReason: null,
    isCostFixable: false,
    stockWarningLabel: null,
    ...fields,
  };
}

export const lineWithoutCost = sampleViewLine({
  defaultUnitCost: 0,
  costIssueLabel: 'Нет себестоимости.',
  costIssueReason: 'missing-default-unit-cost',
  isCostFixable: true,
});

/** Above 0 the customer owes, below 0 he has credit to spend. */
export function sampleCustomer(outstandingBalance = 0): SelectedCustomer {
  return {
    id: 'customer',
    name: 'Азиз ака',
    subtitle: '',
    photoId: null,
    isHidden: false,
    outstandingBalance,
    outstandingLabel: customerBalanceLabel(outstandingBalance, 'ru'),
    availableCredit: Math.max(-outstandingBalance, 0),
  };
}

export function sampleCorrection(fields: Partial<CorrectionSummary> = {}): CorrectionSummary {
  return {
    isSourceVoided: false,
    sourceCustomerId: 'customer',
    originalTotal: 800,
    originalDiscountAmount: 0,
    originalPaidTotal: 300,
    originalDebtRemaining: 500,
    suggestedMode: 'partial',
    suggestedPaymentAmount: 300,
    suggestedPaymentMethod: 'card',
    availableCustomerCreditAdjustment: 0,
    restoredQuantityByVariant: new Map(),
    ...fields,
  };
}

/** One line of 1 000 for a customer without debt. */
export function sampleCheckoutDraft(fields: Partial<CheckoutDraft> = {}): CheckoutDraft {
  const { lines = [sampleViewLine()] } = fields;
  return {
    saleType: 'wholesale',
    total: lines.reduce((sum, { lineTotal }) => sum + lineTotal, 0),
    moneyConfig: defaultMoneyConfig,
    lines,
    selectedCustomer: fields.saleType === 'retail' ? null : sampleCustomer(),
    correction: null,
    canFixCost: false,
    ...fields,
  };
}
