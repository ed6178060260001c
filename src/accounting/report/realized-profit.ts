import { subtractSafeIntegers } from '../../domain/format/integers';
import { sumMoneyAmounts, sumSignedMoneyAmounts } from '../../domain/format/money';
import type { Sale, SaleLine } from '../../domain/records/sales';

type ProfitSale = Pick<Sale, 'saleType' | 'originType' | 'total'>;
type ProfitLine = Pick<SaleLine, 'costTotal'>;

/** Of a return: what taking the goods back did to the profit. Where no goods are known there is none. */
export function realizedSaleProfit({
  sale,
  lines,
}: {
  sale: ProfitSale;
  lines: readonly ProfitLine[];
}): number {
  if (sale.originType === 'opening-balance' || lines.length === 0) return 0;
  const cost = sumMoneyAmounts(lines.map(({ costTotal }) => costTotal));
  return sale.saleType === 'return'
    ? subtractSafeIntegers(cost, sale.total, 'Realized return profit effect')
    : subtractSafeIntegers(sale.total, cost, 'Realized sale profit');
}

export function realizedProfitTotal({
  sales,
  linesBySale,
}: {
  sales: readonly (ProfitSale & Pick<Sale, 'id'>)[];
  linesBySale: ReadonlyMap<string, readonly ProfitLine[]>;
}): number {
  return sumSignedMoneyAmounts(
    sales.map((sale) => realizedSaleProfit({ sale, lines: linesBySale.get(sale.id) ?? [] })),
  );
}
