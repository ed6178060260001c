import type { TaggingQueueEntry } from '../../../catalog/attributes/tagging-queue';
import { mergeAttributes, withProposals } from '../../../domain/records/product-attributes';
import type { Product } from '../../../domain/records/products';
import { mergeAnswerChanges } from './answer-changes';
import {
  answerValues,
  isAnswerEmpty,
  questionsFor,
  type TagAnswerGroup,
  tagAnswerGroupRules,
  tagSummaryOrder,
} from './answers';
import { decodeTagAnswers } from './catalog-context';
import type { AnswerReason, ChatNote, TagChatContext, TagChatConversation } from './conversation';
import { addNote, addToLog } from './conversation-steps';
import { buildProductTagsInput } from './saving';
import { type LearnedTagWord, parserVocabulary } from './words/lexicon';
import { parseTagChatMessage } from './words/parse-message';

export interface ConversationStart {
  learned: readonly LearnedTagWord[];
  ignored: readonly string[];
  /** What became of the product before, or why this one is open. */
  note: ChatNote | null;
  /** Only the first talk of a visit tells how to answer. */
  firstInSession: boolean;
  earlier: EarlierAnswers | null;
}

/** Answers that were given before. */
export interface EarlierAnswers extends KnownAnswers {
  /** A product that was saved opens at its summary; of one that was left, the empty groups are asked. */
  openAt: 'summary' | 'questions';
}

export type KnownAnswers = Pick<TagChatConversation, 'opened' | 'answers' | 'reasons'>;

export function startConversation(
  entry: TaggingQueueEntry,
  context: Pick<TagChatContext, 'storedValues'>,
  { learned, ignored, note, firstInSession, earlier }: ConversationStart,
): TagChatConversation {
  const { product, guess } = entry;
  const given = earlier
    ? answersOverProduct(earlier, product)
    : answersFromProduct(entry, parserVocabulary({ learned }, context), ignored);
  const isDefault = (reason: { kind: string } | null) => reason?.kind === 'catalogDefault';
  const conversation: TagChatConversation = {
    productId: product.id,
    productName: product.modelName,
    ...given,
    extraTags: decodeTagAnswers(product).extraTags,
    queue: [],
    log: [],
    picks: [],
    expanded: null,
    customOpen: false,
    customDraft: '',
    editing: null,
    pending: null,
    undo: [],
    rejectedHints: [],
    seasonKeywordHint:
      guess.season && guess.seasonReason ? { value: guess.season, word: guess.seasonReason.word } : null,
    typeDefaultHint: isDefault(guess.garmentTypeReason) ? guess.garmentType : null,
    sizeDefaultHint: isDefault(guess.sizeRunReason) ? (guess.sizeRuns[0] ?? null) : null,
    learned,
    ignored,
    saving: false,
  };
  if (note) addNote(conversation, note);
  if (earlier?.openAt === 'summary') return conversation;
  conversation.queue = questionsFor(conversation.answers).filter((group) =>
    isAnswerEmpty(conversation.answers, group),
  );
  sayWhatIsKnown(conversation);
  if (firstInSession) addToLog(conversation, { kind: 'bot', message: { type: 'tip' }, muted: true });
  return conversation;
}

function sayWhatIsKnown(conversation: TagChatConversation): void {
  const known = tagSummaryOrder
    .map((group) => ({ group, values: answerValues(conversation.answers, group) }))
    .filter(({ values }) => values.length > 0);
  const message = known.length > 0 ? ({ type: 'intro', known } as const) : ({ type: 'introEmpty' } as const);
  addToLog(conversation, { kind: 'bot', message });
}

/** Another owner may have tagged the product since: his answers join them. */
function answersOverProduct({ opened, answers, reasons }: KnownAnswers, product: Product): KnownAnswers {
  const stored = withProposals(product, opened);
  const typed = buildProductTagsInput({ answers, extraTags: decodeTagAnswers(product).extraTags });
  const merged = mergeAttributes({ typed, opened, stored });
  return { opened: stored, answers: decodeTagAnswers(merged).answers, reasons };
}

/** What the product's tags say, then its name and category, then its variants. */
function answersFromProduct(
  { product, guess }: TaggingQueueEntry,
  learned: readonly LearnedTagWord[],
  ignored: readonly string[],
): KnownAnswers {
  const { answers: stored, extraTags } = decodeTagAnswers(product);
  const reasons: Partial<Record<TagAnswerGroup, AnswerReason>> = {};
  const text = `${product.modelName.replace(/\d+/g, ' ')} ${product.category ?? ''}`;
  const named = parseTagChatMessage(text, { learned, ignored, exactOnly: true }).changes.filter((change) => {
    const { op, group } = change;
    if (op !== 'set' || group === 'size' || !isAnswerEmpty(stored, group)) return false;
    if (reasons[group] && !tagAnswerGroupRules[group].multi) return false;
    reasons[group] ??= { kind: 'name', word: change.word ?? change.value };
    return true;
  });
  let { answers } = mergeAnswerChanges(stored, named, { all: 'add' });
  const { garmentType, garmentTypeReason, sizeRuns, sizeRunReason } = guess;
  if (!answers.garmentType && garmentTypeReason && garmentTypeReason.kind !== 'catalogDefault') {
    answers = { ...answers, garmentType };
    reasons.garmentType = garmentTypeReason;
  }
  if (answers.size.length === 0 && sizeRunReason?.kind === 'variantSize') {
    answers = { ...answers, size: sizeRuns };
    reasons.size = { kind: 'variantSize' };
  }
  return { opened: buildProductTagsInput({ answers, extraTags }), answers, reasons };
}
