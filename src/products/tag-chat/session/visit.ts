// One visit of the chat, from product to product.
import type { AttributeChange } from '../../../catalog/attributes/product-attributes';
import type { TaggingQueueEntry } from '../../../catalog/attributes/tagging-queue';
import type { HiddenTagOptions } from '../../../domain/records/app-settings';
import type { ChatNote, TagChatContext, TagChatConversation } from '../rules/conversation';
import type { EarlierAnswers, KnownAnswers } from '../rules/start-conversation';
import type { TagChatData } from './tag-chat-data';
import type { TagChatMemory } from './tag-chat-memory';

export interface TagChatSessionState {
  /** False until the catalogue is there; only then having nothing open says something. */
  readonly hasBegun: boolean;
  readonly open: OpenTalk | null;
  /** In the order in which they were saved. */
  readonly saved: readonly SavedTagging[];
  /** The last save can still be taken back. */
  readonly canReopenLastSave: boolean;
  readonly isReopening: boolean;
  readonly memory: TagChatMemory;
  readonly kept: KeptAnswers;
  /** What the next talk begins with. */
  readonly carryNote: ChatNote | null;
  readonly hasPostponed: boolean;
  readonly introShown: boolean;
  /** When nothing was left after something had been saved. */
  readonly finishedAt: number | null;
}

/** The product stays until its talk is over, whatever becomes of its stock. */
interface OpenTalk {
  entry: TaggingQueueEntry;
  conversation: TagChatConversation;
  /** It began with answers of before that are not saved. */
  isResumed: boolean;
}

export interface SavedTagging extends KnownAnswers {
  entry: TaggingQueueEntry;
  change: AttributeChange;
  /** On the clock of the catalogue's `readAt`. */
  savedAt: number;
}

/** By product: what was answered before the product was postponed or left. */
export type KeptAnswers = ReadonlyMap<string, EarlierAnswers>;

/** Where the visit takes its products from. */
export interface ChatSource {
  data: TagChatData;
  hiddenOptions: HiddenTagOptions;
  /** Given when the chat is about one product alone. */
  focusProductId: string | null;
}

export function beginVisit(memory: TagChatMemory, kept: KeptAnswers): TagChatSessionState {
  return {
    hasBegun: false,
    open: null,
    saved: [],
    canReopenLastSave: false,
    isReopening: false,
    memory,
    kept,
    carryNote: null,
    hasPostponed: false,
    introShown: false,
    finishedAt: null,
  };
}

/** Those that come after the open one; what was postponed comes last. */
export function upcomingProducts(
  { open, saved, memory, hasPostponed }: TagChatSessionState,
  { data, focusProductId }: ChatSource,
): TaggingQueueEntry[] {
  if (focusProductId !== null) {
    const isOver = open !== null || saved.length > 0 || hasPostponed;
    return isOver ? [] : [data.entryOf(focusProductId) ?? []].flat();
  }
  const done = new Set(saved.map(({ entry }) => entry.product.id));
  const postponements = new Map(memory.postponedIds.map((id, index) => [id, index]));
  const placeOf = ({ product }: TaggingQueueEntry) => postponements.get(product.id) ?? -1;
  const waiting = data.entries.filter(
    ({ product }) => !done.has(product.id) && product.id !== open?.entry.product.id,
  );
  // Of thousands only these few need sorting, at every tap.
  const postponed = waiting.filter((entry) => placeOf(entry) >= 0);
  return [
    ...waiting.filter((entry) => placeOf(entry) < 0),
    ...postponed.sort((left, right) => placeOf(left) - placeOf(right)),
  ];
}

export function chatContext(
  { saved, canReopenLastSave, isReopening }: TagChatSessionState,
  { data, hiddenOptions }: Pick<ChatSource, 'data' | 'hiddenOptions'>,
): TagChatContext {
  const savedNow = saved.map(({ entry, answers }) => ({ name: entry.product.modelName, answers })).reverse();
  return {
    ...data.known,
    catalog: [...savedNow, ...data.known.catalog],
    previous: savedNow[0] ?? null,
    canReopenLastSave: canReopenLastSave && !isReopening,
    hiddenOptions,
  };
}
