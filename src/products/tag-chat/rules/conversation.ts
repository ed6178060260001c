// One talk about one product: what is known, what is still to ask, and what has been said.
import type { HiddenTagOptions, TagOptionGroup } from '../../../domain/records/app-settings';
import type { Described } from '../../../domain/records/product-attributes';
import type { GarmentType, Season } from '../../../domain/records/products';
import type { LearnableTagGroup, TagLearnChoice } from './answer-choices';
import type { TagAnswerGroup, TagAnswers } from './answers';
import type { TagAmbiguity } from './words/ambiguous-stems';
import type { LearnedTagWord, TagWordGroup } from './words/lexicon';
import type { ChangeModes } from './words/message-grammar';

export interface TagChatConversation {
  readonly productId: string;
  readonly productName: string;
  /** As the talk began: only what is different by now was answered in it. */
  readonly opened: Described;
  answers: TagAnswers;
  reasons: AnswerReasons;
  /** The product's tags of no kind, kept as they are. */
  extraTags: readonly string[];
  /** Groups still to ask, in the order of the questions. */
  queue: readonly TagAnswerGroup[];
  log: readonly TranscriptEntry[];
  /** Details that are ticked but not yet confirmed. */
  picks: readonly string[];
  /** The group whose chips are all shown, or "learn" for the values of a word that is being taught. */
  expanded: TagAnswerGroup | 'learn' | null;
  customOpen: boolean;
  customDraft: string;
  editing: TagAnswerGroup | null;
  pending: PendingPrompt | null;
  undo: readonly UndoSnapshot[];
  /** Groups whose hint the owner refused. */
  rejectedHints: readonly TagAnswerGroup[];
  /** What a word of the product's texts suggests. */
  readonly seasonKeywordHint: { value: Season; word: string } | null;
  /** What most products are. */
  readonly typeDefaultHint: GarmentType | null;
  readonly sizeDefaultHint: string | null;
  learned: readonly LearnedTagWord[];
  ignored: readonly string[];
  /** From the request to save until its outcome. */
  saving: boolean;
}

export type AnswerReasons = Readonly<Partial<Record<TagAnswerGroup, AnswerReason>>>;

/** Where the value of a group comes from. */
export type AnswerReason =
  | { kind: 'name' | 'keyword' | 'ambiguous'; word: string }
  | { kind: 'category'; category: string }
  | { kind: 'learned' | 'corrected'; word: string; value: string }
  /** Without a name it is the previous product. */
  | { kind: 'copied'; name: string | null }
  | { kind: 'hint'; hint: HintReason }
  | { kind: 'variantSize' | 'catalogDefault' | 'tapped' | 'typed' | 'newWord' | 'restored' };

export interface TagHint {
  group: TagAnswerGroup;
  value: string;
  reason: HintReason;
}

export type HintReason =
  | { kind: 'material' | 'nameKeyword'; word: string }
  | { kind: 'sameModel'; name: string }
  | { kind: 'catalogDefault' };

export interface GroupValues {
  group: TagAnswerGroup;
  values: readonly string[];
}

export interface GroupValue {
  group: TagAnswerGroup;
  value: string;
}

export interface AppliedChange extends GroupValue {
  op: 'add' | 'remove';
}

export type TranscriptEntry =
  | { kind: 'user'; message: UserMessage }
  | { kind: 'bot'; message: BotMessage; muted?: boolean }
  /** With a word that the owner may teach. */
  | { kind: 'note'; note: ChatNote; teach?: string }
  | {
      kind: 'changes';
      applied: readonly AppliedChange[];
      /** What each group that was touched holds after the change. */
      values: readonly GroupValues[];
      reverted: boolean;
    };

export type UserMessage =
  | { type: 'text'; text: string }
  | ({ type: 'choice' } & GroupValues)
  | { type: 'learnGroup'; group: TagLearnChoice }
  | { type: 'learnNew'; word: string }
  | ({ type: 'fuzzyYes' } & GroupValue)
  | { type: 'skip' | 'nextProduct' | 'noDetails' | 'fuzzyNo' | 'both' };

export type BotMessage =
  | { type: 'intro'; known: readonly GroupValues[] }
  | { type: 'introEmpty' | 'tip' }
  | { type: 'question'; group: TagAnswerGroup }
  | ({ type: 'fuzzy'; word: string } & GroupValue)
  | { type: 'ambiguous'; id: TagAmbiguity['id']; word: string }
  | { type: 'unknownWord'; word: string }
  | { type: 'learnValue'; word: string; group: LearnableTagGroup }
  | { type: 'learnedNew'; group: LearnableTagGroup; value: string }
  | ({ type: 'learnedSynonym'; word: string } & GroupValue)
  /** Without a name it is the previous product. */
  | { type: 'copied'; name: string | null };

export type ChatNote =
  | { type: 'saved' | 'postponed' | 'reopened' | 'review' | 'copyMissing'; name: string }
  | { type: 'copyNothing'; name: string | null }
  | ({ type: 'removedValue' | 'restoredValue' | 'rejectedHint' } & GroupValue)
  | { type: 'notUnderstoodWords'; words: readonly string[] }
  | { type: 'ignoredWord'; word: string }
  | { type: PlainNoteType };

type PlainNoteType =
  | 'noSeason'
  | 'noSeasonSave'
  | 'undone'
  | 'nothingToUndo'
  | 'copyNoPrevious'
  | 'alreadySet'
  | 'alreadyAbsent'
  | 'withoutThis'
  | 'chooseOrType'
  | 'chooseOwn'
  | 'whatToChange'
  | 'helpShown'
  | 'helpSummary'
  | 'nextHint'
  | 'thanks'
  | 'notUnderstood'
  | 'skippedWord'
  | 'saveFailed';

/** A question about a typed word, asked before the talk goes on. */
export type PendingPrompt =
  | { type: 'fuzzy'; word: string; group: TagWordGroup; value: string; modes: ChangeModes }
  | { type: 'ambiguous'; ambiguity: TagAmbiguity; modes: ChangeModes }
  /** `expect` is the question that the word came as an answer to. */
  | {
      type: 'unknown';
      step: 'group';
      word: string;
      expect: TagAnswerGroup | null;
      modes: ChangeModes;
    }
  | {
      type: 'unknown';
      step: 'value';
      word: string;
      group: LearnableTagGroup;
      modes: ChangeModes;
    };

export interface UndoSnapshot {
  answers: TagAnswers;
  reasons: AnswerReasons;
  queue: readonly TagAnswerGroup[];
  /** Of the entry that tells of the change. */
  logIndex: number | null;
}

/** What the chat knows beside the talk itself. */
export interface TagChatContext {
  /** Saved in this visit, newest first, then all confirmed ones. */
  catalog: readonly CopySource[];
  /** The newest one saved in this visit. */
  previous: CopySource | null;
  sizeOptions: readonly string[];
  /** The values that products hold, each as a word for itself. */
  storedValues: readonly LearnedTagWord[];
  canReopenLastSave: boolean;
  hiddenOptions: HiddenTagOptions;
  /** How many products have each value. */
  usage: TagUsage;
}

export type TagUsage = Readonly<Record<TagOptionGroup, ReadonlyMap<string, number>>>;

/** A product to copy from. */
export interface CopySource {
  name: string;
  answers: TagAnswers;
}
