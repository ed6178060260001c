import type { AttributeChange, AttributeValueRef } from '../../catalog/attributes/product-attributes';
import { translateProductAttributesText } from '../../catalog/attributes/product-attributes-texts';
import { removeProductTag, undoTagChange } from '../../catalog/editing/product-tags';
import { useToast } from '../../ui/toasts';
import { useInstantMap } from '../../ui/use-instant-map';
import { useText } from '../../ui/use-text';

/** The screen is read again; until then a second tap means the first. */
const tagGoesWithinMs = 2_000;

const keyOf = ({ group, value }: AttributeValueRef) => `${group}:${value}`;

/** A tag goes at the first tap; the notice that says so can bring it back. */
export function useTagRemoval(productId: string) {
  const text = useText(translateProductAttributesText);
  const toast = useToast();
  const removing = useInstantMap<true>();
  const noticeId = `product-tags-${productId}-removed`;

  async function remove(tag: AttributeValueRef, label: string) {
    const key = keyOf(tag);
    if (removing.now().has(key)) return;
    removing.set(key, true);
    try {
      tellRemoved(tag, label, await removeProductTag(productId, tag));
      setTimeout(() => removing.set(key, null), tagGoesWithinMs);
    } catch {
      removing.set(key, null);
      toast.error(text('mobileProductAttributes.productCard.removeFailed'));
    }
  }

  async function restore(tag: AttributeValueRef, removal: AttributeChange) {
    removing.set(keyOf(tag), null);
    try {
      await undoTagChange(productId, removal);
    } catch {
      toast.error(text('mobileProductAttributes.productCard.restoreFailed'));
    }
  }

  function tellRemoved(tag: AttributeValueRef, value: string, removal: AttributeChange) {
    const isUntaggedNow = removal.before.tagsConfirmedAt !== null && removal.after.tagsConfirmedAt === null;
    toast.success(text('mobileProductAttributes.productCard.removed', { value }), {
      id: noticeId,
      description: isUntaggedNow && text('mobileProductAttributes.productCard.removedLastSeason'),
      action: {
        label: text('mobileProductAttributes.productCard.undo'),
        onClick: () => void restore(tag, removal),
      },
    });
  }

  return {
    isGoing: (tag: AttributeValueRef) => removing.entries.has(keyOf(tag)),
    remove,
    dismissNotice: () => toast.dismiss(noticeId),
  };
}
