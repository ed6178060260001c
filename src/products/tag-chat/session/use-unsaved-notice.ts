import { type RefObject, useEffect, useEffectEvent } from 'react';
import { translateProductAttributesText } from '../../../catalog/attributes/product-attributes-texts';
import { type ProductTagsForm, saveProductTags } from '../../../catalog/editing/product-tags';
import { useToast } from '../../../ui/toasts';
import { useText } from '../../../ui/use-text';
import { reduceTagChat } from '../rules/reduce-tag-chat';
import { type ChatSource, chatContext, type TagChatSessionState } from './visit';

interface LeavingChat {
  latestVisit: RefObject<TagChatSessionState>;
  latestSource: RefObject<ChatSource | null>;
  /** False once he has gone on to another screen, not only to another product. */
  isChatOpen: RefObject<boolean>;
}

/** The chat has said that it understood: whoever leaves it then takes his answers for saved. */
export function useUnsavedNotice({ latestVisit, latestSource, isChatOpen }: LeavingChat): void {
  const text = useText(translateProductAttributesText);
  const toast = useToast();

  const tellUnsaved = useEffectEvent(() => {
    const { open } = latestVisit.current;
    const source = latestSource.current;
    if (!open || !source || open.conversation.saving) return;
    if (!open.isResumed && open.conversation.undo.length === 0) return;
    const { id, modelName, tagsConfirmedAt } = open.entry.product;
    const comesUpAgain = isChatOpen.current && !tagsConfirmedAt;
    if (comesUpAgain) return;
    const context = chatContext(latestVisit.current, source);
    const { effect } = reduceTagChat(open.conversation, { type: 'nextProduct' }, context);
    toast.info(text('mobileProductAttributes.left.unsaved'), {
      description: modelName,
      // Without a season there is nothing to save yet.
      action:
        effect?.type === 'save'
          ? {
              label: text('mobileProductAttributes.summary.save'),
              onClick: () => void save(id, modelName, effect.input),
            }
          : undefined,
    });
  });
  useEffect(() => () => tellUnsaved(), []);

  async function save(productId: string, description: string, input: ProductTagsForm) {
    try {
      await saveProductTags(productId, input);
      toast.success(text('mobileProductAttributes.left.saved'), { description });
    } catch {
      toast.error(text('mobileProductAttributes.error.save'), { description });
    }
  }
}
