import { groupBy } from '../../domain/collections';
import { compareLocalizedLabels, compareTexts } from '../../domain/format/collation';
import type { SaleDraftLine } from '../../domain/records/sale-drafts';
import type { Sale, SaleLine } from '../../domain/records/sales';

type SignedLine = Pick<
  SaleDraftLine,
  'variantId' | 'colorNote' | 'quantity' | 'finalUnitPrice' | 'unitDiscount' | 'lineTotal'
>;

/** Equal for two lists that hold the same lines in any order. */
export function saleLineSignature(lines: readonly SignedLine[]): string {
  return lines
    .toSorted(compareLines)
    .map(({ variantId, colorNote, quantity, finalUnitPrice, unitDiscount, lineTotal }) =>
      [variantId, colorNote ?? '', quantity, finalUnitPrice, unitDiscount, lineTotal].join(':'),
    )
    .join('|');
}

function compareLines(a: SignedLine, b: SignedLine): number {
  const [noteA, noteB] = [a.colorNote ?? '', b.colorNote ?? ''];
  return (
    compareTexts(a.variantId, b.variantId) ||
    compareLocalizedLabels({
      left: noteA,
      right: noteB,
      leftStableKey: noteA,
      rightStableKey: noteB,
      locale: 'ru',
    }) ||
    a.finalUnitPrice - b.finalUnitPrice ||
    a.unitDiscount - b.unitDiscount ||
    a.quantity - b.quantity ||
    a.lineTotal - b.lineTotal
  );
}

/** The earlier sale that this one would repeat: a busy seller taps twice, or enters the same cart again. */
export function findDuplicateFinalizedSale({
  candidateSale,
  candidateSaleLines,
  sales,
  saleLines,
}: {
  candidateSale: Pick<Sale, 'id' | 'customerId' | 'dayKey' | 'saleType' | 'total'>;
  candidateSaleLines: readonly SignedLine[];
  sales: readonly Sale[];
  saleLines: readonly SaleLine[];
}): Sale | null {
  if (!candidateSale.customerId) return null;
  const linesBySale = groupBy(saleLines, ({ saleId }) => saleId);
  const signature = saleLineSignature(candidateSaleLines);
  const duplicate = sales.find(
    (sale) =>
      sale.status === 'finalized' &&
      sale.id !== candidateSale.id &&
      sale.customerId === candidateSale.customerId &&
      sale.dayKey === candidateSale.dayKey &&
      sale.saleType === candidateSale.saleType &&
      sale.total === candidateSale.total &&
      saleLineSignature(linesBySale.get(sale.id) ?? []) === signature,
  );
  return duplicate ?? null;
}

/** Sales without a customer that look like repeats of each other, with the size of their group. */
export function findAnonymousDuplicateSales({
  dayKey,
  sales,
  saleLines,
}: {
  dayKey: string;
  sales: readonly Sale[];
  saleLines: readonly SaleLine[];
}): Map<string, number> {
  const linesBySale = groupBy(saleLines, ({ saleId }) => saleId);
  const anonymous = sales.filter(
    (sale) => sale.status === 'finalized' && sale.customerId === null && sale.dayKey === dayKey,
  );
  const lookAlikes = groupBy(anonymous, ({ id, saleType, total }) =>
    [saleType, dayKey, total, saleLineSignature(linesBySale.get(id) ?? [])].join('|'),
  );
  const sizes = new Map<string, number>();
  for (const group of lookAlikes.values()) {
    if (group.length > 1) for (const { id } of group) sizes.set(id, group.length);
  }
  return sizes;
}
