import { subtractSafeIntegers } from '../../domain/format/integers';
import { multiplyMoneyAmount } from '../../domain/format/money';
import type { SaleLine } from '../../domain/records/sales';
import type { StockLot, StockMovement } from '../../domain/records/stock';
import { allocateToOpenSales, type SaleBalance, sumAmounts } from '../ledger/customer-ledger';
import type { BuildRecordsInput, BuiltRecords } from './build-sale-records';
import type { ReturnFinalizePreview } from './finalize-checks';
import {
  buildFinalizeContext,
  buildFinalizedDraft,
  buildFinalizedSale,
  buildPaymentAllocationRecord,
  buildReturnLot,
  buildSaleLineRecord,
  buildSalePayment,
  buildSaleStockMovement,
} from './finalize-records';
import { throwIfCostIssues } from './sale-cost-issues';

/** Returned goods come back as new lots, at what they would cost today. */
export function buildReturnRecords({
  draft,
  preview,
  variants,
  openSales,
  deferInventoryResolutionToServer,
  deferDebtOffsetAllocationToServer,
  paymentNote,
  ...place
}: BuildRecordsInput<ReturnFinalizePreview> & {
  openSales: readonly SaleBalance[];
  deferDebtOffsetAllocationToServer: boolean;
}): BuiltRecords {
  const context = buildFinalizeContext({ draft, ...place });
  const isOffset = preview.returnResolution === 'debt-offset';
  const paidDebts =
    isOffset && !deferDebtOffsetAllocationToServer
      ? allocateToOpenSales({ paymentAmount: preview.debtOffsetAmount, openSales })
      : [];
  if (!deferDebtOffsetAllocationToServer && sumAmounts(paidDebts) !== preview.debtOffsetAmount) {
    throw new Error('Долг клиента уже изменился. Обновите данные и повторите возврат.');
  }
  if (!deferInventoryResolutionToServer) throwIfCostIssues(preview.costIssues);

  const { subtotal, total, normalizedLines } = preview;
  const amounts = { subtotal, total, paidTotal: 0, debtRemaining: 0 };
  const sale = buildFinalizedSale(context, draft, 'return', amounts);

  const variantsById = new Map(variants.map((variant) => [variant.id, variant]));
  const saleLines: SaleLine[] = [];
  const stockLots: StockLot[] = [];
  const stockMovements: StockMovement[] = [];
  for (const line of normalizedLines) {
    const { variantId, quantity } = line;
    const variant = variantsById.get(variantId);
    if (variants.length > 0 && variant === undefined) {
      throw new Error('Один из товаров в возврате больше не найден.');
    }
    const unitCost = variant?.defaultUnitCost ?? 0;
    const costTotal = multiplyMoneyAmount(unitCost, quantity);
    const profitTakenBack = subtractSafeIntegers(costTotal, line.lineTotal, 'Return line profit effect');
    const lot = buildReturnLot(context, variantId, unitCost);
    const movement = { variantId, lotId: lot.id, movementType: 'return', quantityDelta: quantity } as const;
    stockLots.push(lot);
    saleLines.push(buildSaleLineRecord(context, line, costTotal, profitTakenBack));
    stockMovements.push(buildSaleStockMovement(context, movement));
  }

  const payment = buildSalePayment(context, {
    amount: total,
    kind: isOffset ? 'return-debt-offset' : 'return-cash',
    method: isOffset ? 'other' : (preview.refundMethod ?? 'cash'),
    note: paymentNote,
  });
  const storeBySale = new Map(openSales.map(({ saleId, storeId }) => [saleId, storeId]));
  return {
    finalizedDraft: buildFinalizedDraft(context, draft, normalizedLines, amounts),
    sale,
    saleLines,
    saleLineLotAllocations: [],
    stockLots,
    payment,
    paymentAllocations: paidDebts.map(({ saleId, amount }) =>
      buildPaymentAllocationRecord(context, {
        paymentId: payment.id,
        saleId,
        storeId: storeBySale.get(saleId) ?? context.storeId,
        amount,
      }),
    ),
    stockMovements,
  };
}
