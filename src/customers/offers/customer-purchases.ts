import { addToSum } from '../../domain/collections';
import { compareTexts } from '../../domain/format/collation';
import { subtractSafeIntegers } from '../../domain/format/integers';
import { canonicalProductIdMap } from '../../domain/records/merged-goods';
import type { Product, ProductVariant } from '../../domain/records/products';
import type {
  CustomerPurchaseLineSummary,
  CustomerPurchaseSaleSummary,
} from '../../domain/records/projections';
import type { LastSale } from '../../store/figures/last-sales';

/** What of a product the customer kept. */
export interface CustomerPurchase {
  productId: string;
  quantity: number;
  lastBoughtAt: number;
}

export type PurchaseSale = Pick<CustomerPurchaseSaleSummary, 'id' | 'status' | 'saleType' | 'finalizedAt'> & {
  customerId: string | null;
};
export type PurchaseLine = Pick<CustomerPurchaseLineSummary, 'saleId' | 'variantId' | 'quantity'>;

interface SoldGoods {
  sales: readonly PurchaseSale[];
  saleLines: readonly PurchaseLine[];
  productOfVariant: (variantId: string) => string | undefined;
}

/** A variant's product, or the one that it was merged into in the end, however many steps away. */
export function canonicalProductFinder(
  products: readonly Product[],
  variants: readonly ProductVariant[],
): { productOfVariant: SoldGoods['productOfVariant']; resolveMergedProductId: (id: string) => string } {
  const mergeTargets = canonicalProductIdMap(products);
  function resolveMergedProductId(productId: string): string {
    const visited = new Set<string>();
    let current = productId;
    while (!visited.has(current)) {
      visited.add(current);
      current = mergeTargets.get(current) ?? current;
    }
    return current;
  }
  // Asked for each of a year's lines.
  const productByVariant = new Map(
    variants.map(({ id, productId }) => [id, resolveMergedProductId(productId)]),
  );
  return { resolveMergedProductId, productOfVariant: (variantId) => productByVariant.get(variantId) };
}

/** The newest first; a product that came back whole stays in the list with nothing kept. */
export function summarizeCustomerPurchases({
  customerId,
  ...goods
}: SoldGoods & { customerId: string }): CustomerPurchase[] {
  const bought = new Map<string, number>();
  const returned = new Map<string, number>();
  const lastBoughtAt = new Map<string, number>();
  const ofCustomer = (sale: PurchaseSale) => sale.customerId === customerId && sale.status === 'finalized';
  forEachSoldProduct(goods, ofCustomer, (productId, { saleType, finalizedAt }, quantity) => {
    if (saleType === 'return') {
      addToSum(returned, productId, quantity, 'Customer returned quantity');
    } else {
      addToSum(bought, productId, quantity, 'Customer bought quantity');
      lastBoughtAt.set(productId, Math.max(lastBoughtAt.get(productId) ?? 0, finalizedAt));
    }
  });
  const keptOf = (productId: string, quantity: number) =>
    Math.max(0, subtractSafeIntegers(quantity, returned.get(productId) ?? 0, 'Customer kept quantity'));
  return [...bought]
    .map(([productId, quantity]) => ({
      productId,
      quantity: keptOf(productId, quantity),
      lastBoughtAt: lastBoughtAt.get(productId) ?? 0,
    }))
    .sort(
      (left, right) =>
        right.lastBoughtAt - left.lastBoughtAt ||
        right.quantity - left.quantity ||
        compareTexts(left.productId, right.productId),
    );
}

export function lastSaleTimeByProduct(
  lastSales: readonly LastSale[],
  productOfVariant: SoldGoods['productOfVariant'],
): Map<string, number> {
  const times = new Map<string, number>();
  for (const { variantId, soldAt } of lastSales) {
    const productId = productOfVariant(variantId);
    if (productId) times.set(productId, Math.max(times.get(productId) ?? 0, soldAt));
  }
  return times;
}

function forEachSoldProduct(
  { sales, saleLines, productOfVariant }: SoldGoods,
  isWanted: (sale: PurchaseSale) => boolean,
  visit: (productId: string, sale: PurchaseSale, quantity: number) => void,
): void {
  const wanted = new Map(sales.filter(isWanted).map((sale) => [sale.id, sale]));
  for (const { saleId, variantId, quantity } of saleLines) {
    const sale = wanted.get(saleId);
    const productId = sale && productOfVariant(variantId);
    if (sale && productId) visit(productId, sale, quantity);
  }
}

/** What lies in the cart weighs as much as what the customer buys most. */
export function addSaleProductsToPurchases(
  purchases: readonly CustomerPurchase[],
  saleProductIds: readonly string[],
  now: number,
): CustomerPurchase[] {
  const inSale = new Set(saleProductIds);
  const quantity = Math.max(1, ...purchases.map((purchase) => purchase.quantity));
  return [
    ...purchases.filter(({ productId }) => !inSale.has(productId)),
    ...[...inSale].sort().map((productId) => ({ productId, quantity, lastBoughtAt: now })),
  ];
}
