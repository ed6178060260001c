import type { SaleDraft, SaleDraftLine } from '../../domain/records/sale-drafts';
import type { PiecesByLine } from '../screen/use-finalize-preparation';

/** Of a draft as it is stored, or with the lines as they are shown. */
export const lineQuantitiesOf = ({
  customerId,
  saleType,
  lines,
}: Pick<SaleDraft, 'customerId' | 'saleType'> & {
  lines: readonly Pick<SaleDraftLine, 'id' | 'finalUnitPrice' | 'quantity'>[];
}): PiecesByLine =>
  new Map(
    lines.map(({ id, finalUnitPrice, quantity }) => [
      `${saleType} ${customerId} ${id} ${finalUnitPrice}`,
      quantity,
    ]),
  );

export function sameLineQuantities(left: PiecesByLine, right: PiecesByLine): boolean {
  return left.size === right.size && [...left].every(([lineId, quantity]) => right.get(lineId) === quantity);
}

/** The checkout opens only over what the seller sees: screen and stored draft have to agree first. */
export function finalizeOpenDecision(
  expected: PiecesByLine,
  shown: PiecesByLine,
  stored: PiecesByLine,
): { kind: 'advance'; lineQuantities: PiecesByLine } | { kind: 'open' } | { kind: 'wait' } {
  if (!sameLineQuantities(stored, expected)) return { kind: 'advance', lineQuantities: stored };
  return { kind: sameLineQuantities(shown, expected) ? 'open' : 'wait' };
}
