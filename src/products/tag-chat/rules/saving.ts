import type { ProductTagsInput } from '../../../catalog/editing/product-tags';
import { encodeProductTags } from '../../../domain/records/product-tags';
import type { TagChatEffect } from './actions';
import { isAnswerEmpty } from './answers';
import type { TagChatConversation } from './conversation';
import { addNote, resetQuestionInput } from './conversation-steps';

export function buildProductTagsInput({
  answers,
  extraTags,
}: Pick<TagChatConversation, 'answers' | 'extraTags'>): ProductTagsInput {
  const { season, garmentType, size, ...tags } = answers;
  return {
    seasons: season,
    garmentType,
    sizeRuns: size,
    tags: encodeProductTags({ ...tags, other: extraTags }),
  };
}

/** Without a season a product can't be offered to anybody, so it isn't saved. */
export function requestSave(conversation: TagChatConversation): TagChatEffect | null {
  if (conversation.saving) return null;
  if (isAnswerEmpty(conversation.answers, 'season')) {
    addNote(conversation, { type: 'noSeasonSave' });
    const others = conversation.queue.filter((group) => group !== 'season');
    conversation.queue = ['season', ...others];
    conversation.editing = null;
    resetQuestionInput(conversation);
    return null;
  }
  conversation.saving = true;
  conversation.pending = null;
  return { type: 'save', input: { ...buildProductTagsInput(conversation), opened: conversation.opened } };
}

export function finishProduct(conversation: TagChatConversation): TagChatEffect | null {
  return isAnswerEmpty(conversation.answers, 'season') ? { type: 'postpone' } : requestSave(conversation);
}
