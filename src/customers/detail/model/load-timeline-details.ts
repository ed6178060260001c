import { loadSaleVoidPreview } from '../../../accounting/voids/void-inputs';
import type { SaleLine } from '../../../domain/records/sales';
import { loadOtherStoreSaleLines } from '../../../store/other-stores';
import { loadOverlayPendingChanges } from '../../../store/overlay';
import { loadRecordsWhere } from '../../../store/table-readers';
import type { CustomerBooks } from './customer-books';
import { draftTimelineDetails } from './draft-items';
import { paymentTimelineDetails } from './payment-details';
import { saleTimelineDetails } from './sale-details';
import type { CustomerTimelineItem, TimelineDetails } from './timeline-item';

/** Null when the record has gone meanwhile. */
export async function loadTimelineDetails(
  { sourceType, sourceId }: CustomerTimelineItem,
  books: CustomerBooks,
): Promise<TimelineDetails | null> {
  if (sourceType === 'payment') {
    const payment = books.paymentsById.get(sourceId);
    return payment ? paymentTimelineDetails(payment, books) : null;
  }
  if (sourceType === 'draft') {
    const draft = books.drafts.find(({ id }) => id === sourceId);
    return draft ? draftTimelineDetails(draft, books) : null;
  }
  const sale = books.salesById.get(sourceId);
  if (!sale) return null;
  const [lines, preview] = await Promise.all([loadSaleLines(sourceId), loadSaleVoidPreview(sourceId)]);
  const pendingChanges = await loadOverlayPendingChanges();
  const variantIds = lines.map(({ variantId }) => variantId);
  const variants = await loadRecordsWhere('productVariants', 'id', variantIds, pendingChanges);
  const productIdOfVariant = new Map(variants.map(({ id, productId }) => [id, productId]));
  return saleTimelineDetails(sale, { lines, productIdOfVariant, preview }, books);
}

async function loadSaleLines(saleId: string): Promise<SaleLine[]> {
  const own = await loadRecordsWhere('saleLines', 'saleId', [saleId], await loadOverlayPendingChanges());
  return own.length > 0 ? own : loadOtherStoreSaleLines([saleId]);
}
