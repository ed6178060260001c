import { tableReader } from './table-readers';

// The app reads parts and sums of these: ten years of them do not fit into a phone's memory.

export const loadLocalSales = tableReader('sales');
export const loadLocalSaleLines = tableReader('saleLines');
export const loadLocalPayments = tableReader('payments');
export const loadLocalPaymentAllocations = tableReader('paymentAllocations');
export const loadLocalStockLots = tableReader('stockLots');
export const loadLocalStockMovements = tableReader('stockMovements');
