import type { TaggingQueueEntry } from '../../../catalog/attributes/tagging-queue';
import { mergeAnswerChanges } from './answer-changes';
import {
  answerValues,
  isAnswerEmpty,
  questionsFor,
  type TagAnswerGroup,
  type TagAnswers,
  tagAnswerGroupRules,
  tagSummaryOrder,
} from './answers';
import { decodeTagAnswers } from './catalog-context';
import type {
  AnswerReason,
  AnswerReasons,
  ChatNote,
  TagChatContext,
  TagChatConversation,
} from './conversation';
import { addNote, addToLog } from './conversation-steps';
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
export interface EarlierAnswers {
  answers: TagAnswers;
  reasons: AnswerReasons;
  /** A product that was saved opens at its summary; of one that was left, the empty groups are asked. */
  openAt: 'summary' | 'questions';
}

export function startConversation(
  entry: TaggingQueueEntry,
  context: Pick<TagChatContext, 'storedValues'>,
  { learned, ignored, note, firstInSession, earlier }: ConversationStart,
): TagChatConversation {
  const { product, guess } = entry;
  const { answers, extraTags } = decodeTagAnswers(product);
  const given =
    earlier ?? answersFromProduct(entry, answers, parserVocabulary({ learned }, context), ignored);
  const isDefault = (reason: { kind: string } | null) => reason?.kind === 'catalogDefault';
  const conversation: TagChatConversation = {
    productId: product.id,
    productName: product.modelName,
    answers: given.answers,
    reasons: given.reasons,
    extraTags,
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

/** What the product's tags say, then its name and category, then its variants. */
function answersFromProduct(
  { product, guess }: TaggingQueueEntry,
  stored: TagAnswers,
  learned: readonly LearnedTagWord[],
  ignored: readonly string[],
): Pick<EarlierAnswers, 'answers' | 'reasons'> {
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
  return { answers, reasons };
}
