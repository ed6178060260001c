// What stands under the talk: the open question with its answers, or what is about to be saved.
import type { TagOptionGroup } from '../../../domain/records/app-settings';
import {
  chipCaps,
  isCustomAnswerGroup,
  type LearnableTagGroup,
  learnGroupChoices,
  learnValueChipCap,
  seasonChipCombos,
  type TagLearnChoice,
} from '../rules/answer-choices';
import { answerValues, cutApplies, type TagAnswerGroup, tagSummaryOrder } from '../rules/answers';
import type {
  AnswerReason,
  PendingPrompt,
  TagChatContext,
  TagChatConversation,
  TagHint,
} from '../rules/conversation';
import { currentQuestion } from '../rules/conversation-steps';
import { hintForQuestion } from '../rules/hints';
import type { TagAmbiguity } from '../rules/words/ambiguous-stems';
import { groupVocabulary, isPrunableGroup, questionOptions } from './question-options';

/**
 * Exactly one of these is shown at a time, and type tells which.
 */
export type QuestionView =
  | { type: 'fuzzy'; word: string; group: TagAnswerGroup; value: string }
  | { type: 'ambiguous'; ambiguity: TagAmbiguity }
  | { type: 'unknownWord'; word: string; choices: readonly TagLearnChoice[] }
  | LearnValueView
  | SummaryView
  | GroupQuestionView;

export interface LearnValueView {
  type: 'learnValue';
  word: string;
  group: LearnableTagGroup;
  values: readonly string[];
  /**
   * Values held back by the cap; zero when the list is shown whole.
   */
  moreCount: number;
  /** The word may be a value of its own. */
  allowNew: boolean;
}

export interface SummaryView {
  type: 'summary';
  saving: boolean;
  rows: readonly SummaryRowView[];
}

export interface SummaryRowView {
  group: TagAnswerGroup;
  values: readonly string[];
  /**
   * Filled only on the size row, since the size group has no row of its own.
   */
  sizeGroup: string | null;
  reason: AnswerReason | null;
}

export interface GroupQuestionView {
  type: 'question';
  group: TagAnswerGroup;
  editing: boolean;
  /**
   * The stored answer. For details it can differ from the ticks, which count only once they are
   * confirmed.
   */
  current: readonly string[];
  chips: readonly AnswerChipView[];
  moreCount: number;
  canCustom: boolean;
  customOpen: boolean;
  picksCount: number;
  canConfirm: boolean;
  canSkip: boolean;
  hint: TagHint | null;
  /** Given where options can be hidden. */
  pruning: { group: TagOptionGroup; options: readonly string[]; hidden: readonly string[] } | null;
}

export interface AnswerChipView {
  /**
   * Built from the group and its values, such as 'season:summer+demi', so it stays the same when
   * chips change places.
   */
  id: string;
  values: readonly string[];
  selected: boolean;
  suggested: boolean;
}

/**
 * A pending question about a typed word comes before everything else. Then comes the group being
 * edited or the first in the queue, and the summary only when neither is left.
 */
export function buildQuestionView(conversation: TagChatConversation, context: TagChatContext): QuestionView {
  const { pending } = conversation;
  if (pending) return sideQuestion(pending, conversation, context);
  const group = currentQuestion(conversation);
  return group ? groupQuestion(group, conversation, context) : summaryOf(conversation);
}

function sideQuestion(
  pending: PendingPrompt,
  conversation: TagChatConversation,
  context: TagChatContext,
): QuestionView {
  if (pending.type === 'fuzzy') {
    const { word, group, value } = pending;
    return { type: 'fuzzy', word, group, value };
  }
  if (pending.type === 'ambiguous') return { type: 'ambiguous', ambiguity: pending.ambiguity };
  const { word } = pending;
  if (pending.step === 'group') {
    const { expect } = pending;
    // Moves the expected group to the front and leaves the others in order: with 'fabric' expected
    // the list is fabric, season, cut, details, style, ignore. toSorted makes a copy, because
    // learnGroupChoices is shared.
    const choices = learnGroupChoices.toSorted(
      (left, right) => Number(right === expect) - Number(left === expect),
    );
    return { type: 'unknownWord', word, choices };
  }
  const { group } = pending;
  const candidates = groupVocabulary(group, conversation, context);
  // Seasons are shown whole. For other groups 20 candidates give 7 values and a moreCount of 13,
  // until the list is expanded.
  const isWhole = group === 'season' || conversation.expanded === 'learn';
  const values = isWhole ? candidates : candidates.slice(0, learnValueChipCap);
  const moreCount = candidates.length - values.length;
  return { type: 'learnValue', word, group, values, moreCount, allowNew: group !== 'season' };
}

function groupQuestion(
  group: TagAnswerGroup,
  conversation: TagChatConversation,
  context: TagChatContext,
): GroupQuestionView {
  const { answers, picks, customOpen } = conversation;
  const isEditing = conversation.editing === group;
  const current = answerValues(answers, group);
  const hint = hintForQuestion(conversation, context, group);
  const options = questionOptions(group, conversation, context);
  const chips =
    group === 'season' ? seasonChips(current, hint) : optionChips(group, options, hint, conversation);
  // Season chips don't come from options, which is empty for that group, so 0 − 6 is raised to 0
  // for moreCount. Details can be confirmed without ticks while editing, which is how all of them
  // are taken away; confirmTickedDetails has the same condition. Season can be skipped only while
  // editing an existing answer, in line with leaveQuestion.
  return {
    type: 'question',
    group,
    editing: isEditing,
    current,
    chips,
    moreCount: Math.max(options.length - chips.length, 0),
    canCustom: isCustomAnswerGroup(group),
    customOpen,
    picksCount: picks.length,
    canConfirm: group === 'details' && (picks.length > 0 || isEditing),
    canSkip: group !== 'season' || (isEditing && current.length > 0),
    hint,
    pruning: isPrunableGroup(group) ? { group, options, hidden: context.hiddenOptions[group] } : null,
  };
}

function seasonChips(current: readonly string[], hint: TagHint | null): AnswerChipView[] {
  // Combinations are compared as joined text, so the order of seasons counts. A hint must have the
  // same form: 'summer+demi' marks that pair.
  const idOf = (seasons: readonly string[]) => seasons.join('+');
  const chips = seasonChipCombos.map((values) => ({
    id: `season:${idOf(values)}`,
    values,
    selected: idOf(values) === idOf(current),
    suggested: idOf(values) === hint?.value,
  }));
  return suggestedFirst(chips);
}

function optionChips(
  group: Exclude<TagAnswerGroup, 'season'>,
  options: readonly string[],
  hint: TagHint | null,
  { answers, expanded, learned, picks }: TagChatConversation,
): AnswerChipView[] {
  const current = answerValues(answers, group);
  // Details show the unconfirmed ticks. Elsewhere a chip is selected only if its value is the
  // whole answer: with sizes 50 and 52 stored, neither chip is.
  const isChosen = (value: string) =>
    group === 'details' ? picks.includes(value) : current.length === 1 && current[0] === value;
  const ordered = suggestedFirst(
    options.map((value) => ({
      id: `${group}:${value}`,
      values: [value],
      selected: isChosen(value),
      suggested: value === hint?.value,
    })),
  );
  // The size group has no entry in chipCaps, so it is never folded.
  const cap = expanded === group || group === 'sizeGroup' ? ordered.length : chipCaps[group];
  // What was chosen or taught is never folded away.
  const alwaysShown = [
    ...current,
    ...learned.filter((word) => word.group === group).map(({ value }) => value),
  ];
  // The index is taken after suggested chips have moved to the front. With a cap of 6, a current
  // value in tenth place is still shown, which makes seven chips.
  const isShown = ({ values }: AnswerChipView, index: number) =>
    index < cap || values.some((value) => alwaysShown.includes(value));
  return ordered.filter(isShown);
}

function suggestedFirst(chips: readonly AnswerChipView[]): AnswerChipView[] {
  // The sort is stable: only suggested chips move, and the ranking of the rest is kept.
  return chips.toSorted((left, right) => Number(right.suggested) - Number(left.suggested));
}

function summaryOf({ answers, reasons, saving }: TagChatConversation): SummaryView {
  // A dress gets no cut row, unless a cut is already stored; that one stays visible so that it can
  // be edited.
  const rows = tagSummaryOrder
    .filter((group) => group !== 'cut' || cutApplies(answers) || answers.cut !== null)
    .map((group) => {
      const values = answerValues(answers, group);
      // Reasons are not deleted when a group is emptied, so one is passed on only while there are
      // values. The final null also covers a group without a reason.
      return {
        group,
        values,
        sizeGroup: group === 'size' ? answers.sizeGroup : null,
        reason: (values.length > 0 && reasons[group]) || null,
      };
    });
  return { type: 'summary', saving, rows };
}
