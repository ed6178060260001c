import type { TransferDraft } from '../../domain/records/transfer-drafts';
import { mergeTransferLinesByRoute, type RoutedGoods } from '../stock/transfer-lines';
import { transferLineExecutableQuantity } from '../transfer-line-rules';

/** What the picked lines move, one line for each variant and way. */
export function executableTransferLines({ lines }: Pick<TransferDraft, 'lines'>): RoutedGoods[] {
  const moved = lines.map(({ variantId, fromLocationId, toLocationId, ...line }) => ({
    variantId,
    fromLocationId,
    toLocationId,
    quantity: transferLineExecutableQuantity(line),
  }));
  return mergeTransferLinesByRoute(moved.filter(({ quantity }) => quantity > 0));
}
