import { subtractSafeIntegers } from '../../domain/format/integers';
import { computeLineTotal, computeSaleTotals, multiplyMoneyAmount } from '../../domain/format/money';
import { generateUuid } from '../../domain/records/ids';
import {
  type Payment,
  type PaymentAllocation,
  paymentAllocationSchema,
  paymentSchema,
} from '../../domain/records/payments';
import type { Product, ProductVariant } from '../../domain/records/products';
import { type SaleDraft, saleDraftSchema } from '../../domain/records/sale-drafts';
import {
  type Sale,
  type SaleLine,
  type SaleLineLotAllocation,
  saleLineLotAllocationSchema,
  saleSchema,
} from '../../domain/records/sales';
import type { StockLot } from '../../domain/records/stock';
import type { DemoCatalogue, DemoCustomers } from './demo-catalogue';
import type { DemoMoments } from './demo-moments';
import { buildDemoSaleLine } from './demo-records';

export interface DemoTrade {
  wholesale: Sale;
  retail: Sale;
  saleLines: SaleLine[];
  saleLineLotAllocations: SaleLineLotAllocation[];
  payments: Payment[];
  paymentAllocations: PaymentAllocation[];
}

/** Today's two sales: a large one that leaves a debt and a small one paid in full. */
export function buildDemoTrade(
  { products, variants, lots }: DemoCatalogue,
  customers: DemoCustomers,
  moments: DemoMoments,
): DemoTrade {
  const wholesale = buildSale({
    saleType: 'wholesale',
    customerId: customers.debtor.id,
    dayKey: moments.today,
    note: 'Крупная отгрузка по договоренности.',
    total: 1_500_000,
    paidTotal: 900_000,
    createdAt: moments.wholesaleSale,
    updatedAt: moments.wholesalePayment,
  });
  const retail = buildSale({
    saleType: 'retail',
    customerId: customers.regular.id,
    dayKey: moments.today,
    note: 'Быстрая продажа с полной оплатой.',
    total: 500_000,
    paidTotal: 500_000,
    createdAt: moments.retailSale,
    updatedAt: moments.retailSale,
  });
  const classicLabel = itemLabelOf(products.classic, variants.blackClassic);
  const linenLabel = itemLabelOf(products.linen, variants.blueLinen);
  const kidsLabel = itemLabelOf(products.kids, variants.pinkKids);
  const soldItems = [
    sellPieces(wholesale, classicLabel, lots.blackClassic, 3, 300_000),
    sellPieces(wholesale, linenLabel, lots.blueLinen, 2, 300_000),
    sellPieces(retail, classicLabel, lots.blackClassic, 1, 250_000),
    sellPieces(retail, kidsLabel, lots.pinkKids, 1, 250_000),
  ];
  const payments = [
    buildSalePayment(wholesale, moments.wholesalePayment),
    buildSalePayment(retail, moments.retailSale),
  ];
  return {
    wholesale,
    retail,
    saleLines: soldItems.map((item) => item.line),
    saleLineLotAllocations: soldItems.map((item) => item.allocation),
    payments,
    paymentAllocations: payments.map((payment) => allocatePayment(payment)),
  };
}

function buildSale(
  fields: Pick<
    Sale,
    'saleType' | 'customerId' | 'dayKey' | 'note' | 'total' | 'paidTotal' | 'createdAt' | 'updatedAt'
  >,
): Sale {
  return saleSchema.parse({
    ...fields,
    id: generateUuid(),
    status: 'finalized',
    subtotal: fields.total,
    debtRemaining: subtractSafeIntegers(fields.total, fields.paidTotal),
    voidedBySaleId: null,
    voidsSaleId: null,
    voidReason: null,
    finalizedAt: fields.createdAt,
  });
}

function sellPieces(
  sale: Sale,
  itemLabel: string,
  lot: StockLot,
  quantity: number,
  unitPrice: number,
): { line: SaleLine; allocation: SaleLineLotAllocation } {
  const line = buildDemoSaleLine({
    id: generateUuid(),
    saleId: sale.id,
    variantId: lot.variantId,
    itemLabel,
    quantity,
    baseUnitPrice: unitPrice,
    finalUnitPrice: unitPrice,
    unitCost: lot.unitCost,
  });
  const allocation = saleLineLotAllocationSchema.parse({
    id: generateUuid(),
    saleLineId: line.id,
    lotId: lot.id,
    quantity,
    unitCost: lot.unitCost,
    costTotal: multiplyMoneyAmount(lot.unitCost, quantity),
    createdAt: sale.createdAt,
  });
  return { line, allocation };
}

function buildSalePayment(sale: Sale, createdAt: number): Payment {
  return paymentSchema.parse({
    id: generateUuid(),
    saleId: sale.id,
    customerId: sale.customerId,
    dayKey: sale.dayKey,
    amount: sale.paidTotal,
    kind: 'sale-time',
    method: 'cash',
    note: 'Оплата при продаже',
    createdAt,
  });
}

function allocatePayment(payment: Payment): PaymentAllocation {
  return paymentAllocationSchema.parse({
    id: generateUuid(),
    paymentId: payment.id,
    saleId: payment.saleId,
    amount: payment.amount,
    createdAt: payment.createdAt,
  });
}

export function buildDemoDraft(
  { products, variants }: DemoCatalogue,
  customers: DemoCustomers,
  { openDraft, today }: DemoMoments,
): SaleDraft {
  const variant = variants.sandClassic;
  const quantity = 2;
  const line = {
    id: generateUuid(),
    variantId: variant.id,
    itemLabel: itemLabelOf(products.classic, variant),
    quantity,
    baseUnitPrice: variant.defaultWholesalePrice,
    finalUnitPrice: variant.defaultWholesalePrice,
    unitDiscount: 0,
    lineTotal: computeLineTotal(quantity, variant.defaultWholesalePrice),
  };
  return saleDraftSchema.parse({
    id: generateUuid(),
    status: 'draft',
    saleType: 'wholesale',
    customerId: customers.regular.id,
    dayKey: today,
    note: 'Показать новые размеры и отложить решение.',
    ...computeSaleTotals([line], 0),
    lines: [line],
    createdAt: openDraft,
    updatedAt: openDraft,
  });
}

function itemLabelOf(product: Product, variant: ProductVariant): string {
  return [product.modelName, variant.color, variant.sizeRangeText].join(' / ');
}
