// What happens in a visit. Each step gives a new visit, or the same one when there is nothing to do.
import type { TaggingQueueEntry } from '../../../catalog/attributes/tagging-queue';
import { decodeTagAnswers } from '../rules/catalog-context';
import type { TagChatConversation } from '../rules/conversation';
import { markSaveFailed } from '../rules/conversation-steps';
import { startConversation } from '../rules/start-conversation';
import type { TagChatData } from './tag-chat-data';
import {
  type ChatSource,
  chatContext,
  type SavedTagging,
  type TagChatSessionState,
  upcomingProducts,
} from './visit';

/** Follows the catalogue, and opens the next product when the last one is done. */
export function goOn(visit: TagChatSessionState, source: ChatSource, now: number): TagChatSessionState {
  if (visit.isReopening || visit.open?.conversation.saving) return visit;
  const begun = visit.hasBegun ? visit : { ...visit, hasBegun: true };
  const current = takeBackRefused(begun, source.data);
  // Only one that was deleted or merged into another can't be saved any more.
  if (current.open && source.data.descriptionOf(current.open.entry.product.id)) return current;
  const waiting = { ...current, open: null };
  const [next] = upcomingProducts(waiting, source);
  if (next) return openProduct(waiting, source, next);
  if (current.saved.length === 0) return current.open ? waiting : current;
  return current.finishedAt === null ? { ...waiting, finishedAt: now } : current;
}

/**
 * The tags travel with the whole product, and the server refuses it when somebody has changed it meanwhile. Then the
 * product is untagged again, and only needs to be confirmed once more.
 */
function takeBackRefused(
  visit: TagChatSessionState,
  { descriptionOf, readAt }: TagChatData,
): TagChatSessionState {
  const refused = visit.saved.filter(({ entry, savedAt }) => {
    const product = descriptionOf(entry.product.id);
    return readAt > savedAt && product && !product.tagsConfirmedAt;
  });
  if (refused.length === 0) return visit;
  const kept = new Map(visit.kept);
  for (const { entry, opened, answers, reasons } of refused) {
    kept.set(entry.product.id, { opened, answers, reasons, openAt: 'summary' });
  }
  return {
    ...visit,
    kept,
    saved: visit.saved.filter((record) => !refused.includes(record)),
    canReopenLastSave: visit.canReopenLastSave && !refused.some((record) => record === visit.saved.at(-1)),
  };
}

function openProduct(
  visit: TagChatSessionState,
  source: ChatSource,
  entry: TaggingQueueEntry,
): TagChatSessionState {
  const { id, modelName: name, tagsConfirmedAt } = entry.product;
  const isReview = source.focusProductId !== null && Boolean(tagsConfirmedAt);
  const kept = visit.kept.get(id) ?? null;
  const isReopened = kept?.openAt === 'summary';
  const { answers } = decodeTagAnswers(entry.product);
  const stored = { opened: entry.product, answers, reasons: {} };
  const conversation = startConversation(entry, chatContext(visit, source), {
    learned: visit.memory.learned,
    ignored: visit.memory.ignored,
    note: isReview ? { type: 'review', name } : isReopened ? { type: 'reopened', name } : visit.carryNote,
    firstInSession: !isReview && !visit.introShown,
    earlier: isReview ? { ...(kept ?? stored), openAt: 'summary' } : kept,
  });
  return {
    ...visit,
    open: { entry, conversation, isResumed: kept !== null },
    kept: isReopened ? new Map(visit.kept).set(id, { ...kept, openAt: 'questions' }) : visit.kept,
    carryNote: null,
    introShown: true,
    finishedAt: null,
  };
}

export function withConversation(
  visit: TagChatSessionState,
  conversation: TagChatConversation,
): TagChatSessionState {
  if (!visit.open) return visit;
  const { learned, ignored, opened, answers, reasons, productId } = conversation;
  const { memory, open, kept } = visit;
  const hasLearned = learned !== memory.learned || ignored !== memory.ignored;
  const hasAnswered = answers !== open.conversation.answers;
  return {
    ...visit,
    open: { ...open, conversation },
    memory: hasLearned ? { ...memory, learned, ignored } : memory,
    kept: hasAnswered
      ? new Map(kept).set(productId, { opened, answers, reasons, openAt: 'questions' })
      : kept,
  };
}

export function withSaved(visit: TagChatSessionState, record: SavedTagging): TagChatSessionState {
  const { id, modelName: name } = record.entry.product;
  const kept = new Map(visit.kept);
  kept.delete(id);
  return {
    ...visit,
    open: null,
    saved: [...visit.saved, record],
    canReopenLastSave: true,
    memory: withoutPostponement(visit.memory, id),
    kept,
    carryNote: { type: 'saved', name },
  };
}

export function withFailedSave(visit: TagChatSessionState): TagChatSessionState {
  const { open } = visit;
  return {
    ...visit,
    isReopening: false,
    open: open && { ...open, conversation: markSaveFailed(open.conversation) },
  };
}

/** After this the save before can't be taken back any more. */
export function withPostponed(visit: TagChatSessionState): TagChatSessionState {
  if (!visit.open) return visit;
  const { id, modelName: name } = visit.open.entry.product;
  const memory = withoutPostponement(visit.memory, id);
  return {
    ...visit,
    open: null,
    canReopenLastSave: false,
    memory: { ...memory, postponedIds: [...memory.postponedIds, id] },
    carryNote: { type: 'postponed', name },
    hasPostponed: true,
  };
}

/** The product of the last save is open again, with all that was answered. */
export function withReopened(
  visit: TagChatSessionState,
  { entry, opened, answers, reasons }: SavedTagging,
  source: ChatSource,
): TagChatSessionState {
  const { id } = entry.product;
  const kept = new Map(visit.kept).set(id, { opened, answers, reasons, openAt: 'summary' as const });
  const saved = visit.saved.filter((record) => record.entry !== entry);
  return openProduct(
    { ...visit, saved, kept, canReopenLastSave: false, isReopening: false, open: null },
    source,
    entry,
  );
}

function withoutPostponement(
  memory: TagChatSessionState['memory'],
  productId: string,
): TagChatSessionState['memory'] {
  if (!memory.postponedIds.includes(productId)) return memory;
  return { ...memory, postponedIds: memory.postponedIds.filter((id) => id !== productId) };
}
