import type { AttributeChange, AttributeValueRef } from '../../catalog/attributes/product-attributes';
import { translateProductAttributesText } from '../../catalog/attributes/product-attributes-texts';
import { removeProductTag, undoTagChange } from '../../catalog/editing/product-tags';
import { useToast } from '../../ui/toasts';
import { useSingleRun } from '../../ui/use-single-run';
import { useText } from '../../ui/use-text';

/** A tag goes at the first tap; the notice that says so can bring it back. */
export function useTagRemoval(productId: string) {
  const text = useText(translateProductAttributesText);
  const toast = useToast();
  const { isRunning, run } = useSingleRun();
  const noticeId = `product-tags-${productId}-removed`;

  const remove = (value: AttributeValueRef, label: string) =>
    run(async () => {
      try {
        tellRemoved(label, await removeProductTag(productId, value));
      } catch {
        toast.error(text('mobileProductAttributes.productCard.removeFailed'));
      }
    });

  const restore = (removal: AttributeChange) =>
    run(async () => {
      try {
        await undoTagChange(productId, removal);
      } catch {
        toast.error(text('mobileProductAttributes.productCard.restoreFailed'));
      }
    });

  function tellRemoved(value: string, removal: AttributeChange) {
    const isUntaggedNow = removal.before.tagsConfirmedAt !== null && removal.after.tagsConfirmedAt === null;
    toast.success(text('mobileProductAttributes.productCard.removed', { value }), {
      id: noticeId,
      description: isUntaggedNow && text('mobileProductAttributes.productCard.removedLastSeason'),
      action: {
        label: text('mobileProductAttributes.productCard.undo'),
        onClick: () => void restore(removal),
      },
    });
  }

  return { isBusy: isRunning, remove, dismissNotice: () => toast.dismiss(noticeId) };
}
