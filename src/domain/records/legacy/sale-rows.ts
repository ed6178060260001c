import { subtractSafeIntegers } from '../../format/integers';
import { multiplyMoneyAmount } from '../../format/money';
import { normalizeOptionalText } from '../names';
import { type SaleDraftLine, saleDraftLineSchema } from '../sale-drafts';
import { type Sale, type SaleLine, saleLineSchema, saleSchema } from '../sales';
import type { OldRow } from './old-row';

type LaterLineField = 'colorNote' | 'baseUnitPrice' | 'finalUnitPrice' | 'unitDiscount';

/** Lines once had a single price. */
interface SinglePrice {
  unitPrice?: number | null;
}

export type OldSale = OldRow<
  Sale,
  | 'storeId'
  | 'correctsSaleId'
  | 'status'
  | 'originType'
  | 'voidedBySaleId'
  | 'voidsSaleId'
  | 'voidReason'
  | 'finalizedByUserId'
  | 'finalizedByMembershipId'
  | 'finalizedByUsername'
  | 'finalizedByRole'
>;
export type OldDraftLine = OldRow<SaleDraftLine, LaterLineField> & SinglePrice;
export type OldSaleLine = OldRow<SaleLine, LaterLineField | 'storeId' | 'costTotal' | 'profitTotal'> &
  SinglePrice;

export function upgradeSaleVoidFields(sale: OldSale): Sale {
  return saleSchema.parse({
    ...sale,
    status: sale.status ?? 'finalized',
    voidedBySaleId: sale.voidedBySaleId ?? null,
    voidsSaleId: sale.voidsSaleId ?? null,
    voidReason: sale.voidReason ?? null,
  });
}

export function upgradeDraftLinePrices(line: OldDraftLine): SaleDraftLine {
  return saleDraftLineSchema.parse({
    ...line,
    ...readLinePrices(line, 'Legacy sale draft unit discount'),
  });
}

export function upgradeSaleLineCosts(
  line: OldSaleLine,
  unitCostByVariant: ReadonlyMap<string, number>,
): SaleLine {
  const costTotal =
    line.costTotal ?? multiplyMoneyAmount(unitCostByVariant.get(line.variantId) ?? 0, line.quantity);
  return saleLineSchema.parse({
    ...line,
    ...readLinePrices(line, 'Legacy sale unit discount'),
    costTotal,
    profitTotal:
      line.profitTotal ?? subtractSafeIntegers(line.lineTotal, costTotal, 'Legacy sale line profit'),
  });
}

function readLinePrices(line: OldDraftLine | OldSaleLine, discountLabel: string) {
  const baseUnitPrice = line.baseUnitPrice ?? line.unitPrice ?? 0;
  const finalUnitPrice = line.finalUnitPrice ?? line.unitPrice ?? baseUnitPrice;
  const unitDiscount =
    line.unitDiscount ?? Math.max(subtractSafeIntegers(baseUnitPrice, finalUnitPrice, discountLabel), 0);
  return { baseUnitPrice, finalUnitPrice, unitDiscount };
}

export function cleanDraftLineColorNote(line: OldDraftLine): SaleDraftLine {
  return saleDraftLineSchema.parse({ ...line, colorNote: normalizeOptionalText(line.colorNote) });
}

export function cleanSaleLineColorNote(line: OldSaleLine): SaleLine {
  return saleLineSchema.parse({ ...line, colorNote: normalizeOptionalText(line.colorNote) });
}
