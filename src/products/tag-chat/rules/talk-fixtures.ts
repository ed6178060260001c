import { catalogAttributeDefaults } from '../../../catalog/attributes/attribute-guess';
import { describeProducts } from '../../../catalog/attributes/described-products';
import { focusedTaggingEntry } from '../../../catalog/attributes/tagging-queue';
import { sampleProduct, sampleVariant } from '../../../domain/commands/sample-records';
import { emptyHiddenTagOptions } from '../../../domain/records/app-settings';
import type { Product } from '../../../domain/records/products';
import type { TagChatAction, TagChatEffect } from './actions';
import { answerValues, emptyTagAnswers, type TagAnswers, tagAnswerGroups } from './answers';
import { confirmedTagCatalog, countTagUsage, storedTagWords } from './catalog-context';
import type { ChatNote, CopySource, TagChatContext } from './conversation';
import { currentQuestion } from './conversation-steps';
import { reduceTagChat } from './reduce-tag-chat';
import { type ConversationStart, startConversation } from './start-conversation';

interface TalkOptions extends Partial<ConversationStart> {
  product?: Partial<Product>;
  sizes?: readonly string[];
  /** The rest of the catalogue. */
  others?: readonly Product[];
  context?: Partial<TagChatContext>;
}

/** A talk about a product, answered like the owner does: by words and by taps. */
export function talkAbout(modelName: string, options: TalkOptions = {}) {
  const { product: changes, sizes = [], others = [], context: contextChanges, ...start } = options;
  const product = sampleProduct({ modelName, ...changes });
  const described = describeProducts(others);
  const entry = focusedTaggingEntry({
    productId: product.id,
    products: [product],
    variants: sizes.map((sizeRangeText) => sampleVariant({ sizeRangeText })),
    rows: [],
    defaults: catalogAttributeDefaults(described),
  });
  if (!entry) throw new Error(`${modelName} can't be tagged`);
  const context: TagChatContext = {
    catalog: confirmedTagCatalog(described),
    previous: null,
    sizeOptions: [],
    storedValues: storedTagWords(described),
    canReopenLastSave: false,
    hiddenOptions: emptyHiddenTagOptions(),
    usage: countTagUsage(described),
    ...contextChanges,
  };
  let conversation = startConversation(entry, context, {
    learned: [],
    ignored: [],
    note: null,
    firstInSession: false,
    earlier: null,
    ...start,
  });

  function act(action: TagChatAction): TagChatEffect | null {
    const result = reduceTagChat(conversation, action, context);
    conversation = result.conversation;
    return result.effect;
  }

  return {
    context,
    act,
    /** The effect of the last message. */
    say: (...texts: string[]) =>
      texts.reduce<TagChatEffect | null>((_, text) => act({ type: 'send', text }), null),
    get conversation() {
      return conversation;
    },
    get question() {
      return currentQuestion(conversation);
    },
    /** "winter | jacket | флис": what is known, group by group. */
    get known() {
      return knownOf(conversation.answers);
    },
    get notes(): ChatNote['type'][] {
      return conversation.log.flatMap((entryOfLog) =>
        entryOfLog.kind === 'note' ? entryOfLog.note.type : [],
      );
    },
  };
}

export function knownOf(answers: TagAnswers): string {
  return tagAnswerGroups
    .map((group) => answerValues(answers, group).join(' + '))
    .filter(Boolean)
    .join(' | ');
}

export function savedProduct(name: string, answers: Partial<TagAnswers>): CopySource {
  return { name, answers: { ...emptyTagAnswers, ...answers } };
}
