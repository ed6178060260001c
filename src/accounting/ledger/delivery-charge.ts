import { normalizeSearchText } from '../../domain/records/names';
import type { Sale } from '../../domain/records/sales';

/** The note of the debt that a checkout adds for the delivery, and by which it is known again. */
export const additionalDebtNote = 'Doziv';
const additionalDebtNotes = ['doziv', 'arava'];

/** The delivery charge that a checkout adds as a debt of its own. */
export function isAdditionalDebtSale({ originType, note }: Sale): boolean {
  return originType === 'opening-balance' && additionalDebtNotes.includes(normalizeSearchText(note ?? ''));
}

/**
 * The charge that was added together with a sale and still stands. Nothing but their common moment links the two, and
 * either may have been corrected since.
 */
export function standingDeliveryCharge(sale: Sale, customerSales: readonly Sale[]): Sale | null {
  const salesById = new Map(customerSales.map((row) => [row.id, row]));
  function enteredAt(row: Sale): number {
    const corrected = salesById.get(row.correctsSaleId ?? '');
    return corrected ? enteredAt(corrected) : row.finalizedAt;
  }
  const charge = customerSales.find(
    (row) =>
      row.id !== sale.id &&
      row.status === 'finalized' &&
      isAdditionalDebtSale(row) &&
      enteredAt(row) === enteredAt(sale),
  );
  return charge ?? null;
}
