// The single steps of a talk. They change the conversation that they are given: the reducer hands them a copy.
// What it holds is replaced, never changed, so the copy need not be deep.
import { mergeAnswerChanges } from './answer-changes';
import {
  answerValues,
  isAnswerEmpty,
  questionsFor,
  type TagAnswerGroup,
  type TagAnswers,
  tagAnswerGroupRules,
} from './answers';
import type {
  AnswerReason,
  AppliedChange,
  BotMessage,
  ChatNote,
  GroupValues,
  TagChatConversation,
  TranscriptEntry,
  UserMessage,
} from './conversation';
import type { ChangeModes } from './words/message-grammar';
import type { TagChange } from './words/parse-message';

export function cloneConversation(conversation: TagChatConversation): TagChatConversation {
  return { ...conversation };
}

/** Null when there is nothing left to ask: then the summary is shown. */
export function currentQuestion({
  editing,
  queue,
}: Pick<TagChatConversation, 'editing' | 'queue'>): TagAnswerGroup | null {
  return editing ?? queue[0] ?? null;
}

export function addToLog(conversation: TagChatConversation, ...entries: TranscriptEntry[]): void {
  conversation.log = [...conversation.log, ...entries];
}

export function addNote(conversation: TagChatConversation, note: ChatNote, teach?: string): void {
  addToLog(conversation, { kind: 'note', note, ...(teach === undefined ? {} : { teach }) });
}

export function logExchange(
  conversation: TagChatConversation,
  question: BotMessage,
  answer: UserMessage,
): void {
  addToLog(conversation, ...exchange(question, answer));
}

function exchange(question: BotMessage, answer: UserMessage): TranscriptEntry[] {
  return [
    { kind: 'bot', message: question },
    { kind: 'user', message: answer },
  ];
}

export function resetQuestionInput(conversation: TagChatConversation): void {
  conversation.picks = [];
  conversation.expanded = null;
  conversation.customOpen = false;
  conversation.customDraft = '';
}

export interface ChangeOptions {
  modes?: ChangeModes;
  reason: AnswerReason;
  /** What is said before the change, also when nothing changes. */
  preLog?: readonly TranscriptEntry[];
  /** A change by words is told back, with a way to take it back; a tapped answer speaks for itself. */
  logChanges: boolean;
}

/** True when something changed; then it can be undone. */
export function applyAnswerChanges(
  conversation: TagChatConversation,
  changes: readonly TagChange[],
  { modes = {}, reason, preLog = [], logChanges }: ChangeOptions,
): boolean {
  const question = currentQuestion(conversation);
  const { answers, applied } = mergeAnswerChanges(conversation.answers, changes, modes);
  addToLog(conversation, ...preLog);
  if (applied.length === 0) return false;
  const { answers: before, reasons, queue, log } = conversation;
  conversation.undo = [
    ...conversation.undo,
    { answers: before, reasons, queue, logIndex: logChanges ? log.length : null },
  ];
  const added = applied.filter(({ op }) => op === 'add').map(({ group }) => [group, reason] as const);
  conversation.reasons = { ...reasons, ...Object.fromEntries(added) };
  conversation.answers = answers;
  conversation.queue = nextQuestions(queue, answers, applied);
  conversation.editing = null;
  if (currentQuestion(conversation) !== question) resetQuestionInput(conversation);
  if (logChanges) {
    const values = valuesAfter(answers, applied);
    addToLog(conversation, { kind: 'changes', applied, values, reverted: false });
  }
  return true;
}

/** What was answered or skipped is not asked again, unless this change emptied it. */
function nextQuestions(
  queue: readonly TagAnswerGroup[],
  answers: TagAnswers,
  applied: readonly AppliedChange[],
): TagAnswerGroup[] {
  const emptied = applied.filter(({ op, group }) => op === 'remove' && group !== 'details');
  return questionsFor(answers).filter(
    (group) =>
      isAnswerEmpty(answers, group) &&
      (group === 'season' || queue.includes(group) || emptied.some((change) => change.group === group)),
  );
}

function valuesAfter(answers: TagAnswers, applied: readonly AppliedChange[]): GroupValues[] {
  const groups = new Set(applied.map(({ group }) => group));
  return [...groups].map((group) => ({ group, values: answerValues(answers, group) }));
}

/** The chosen values are all that the group shall have. To choose what is there confirms it. */
export function applyChosenValues(
  conversation: TagChatConversation,
  group: TagAnswerGroup,
  values: readonly string[],
  answer: UserMessage | null,
): void {
  const dropped = tagAnswerGroupRules[group].multi
    ? answerValues(conversation.answers, group).filter((value) => !values.includes(value))
    : [];
  const hasChanged = applyAnswerChanges(
    conversation,
    [
      ...dropped.map((value): TagChange => ({ op: 'remove', group, value })),
      ...values.map((value): TagChange => ({ op: 'set', group, value })),
    ],
    {
      modes: { all: 'add' },
      reason: { kind: 'tapped' },
      preLog: answer ? exchange({ type: 'question', group }, answer) : [],
      logChanges: false,
    },
  );
  if (!hasChanged) closeQuestion(conversation, group);
}

/** Ticks count for whoever goes on without tapping "Готово". False when there is nothing to confirm. */
export function confirmTickedDetails(
  conversation: TagChatConversation,
  answer: UserMessage | null = null,
): boolean {
  const { editing, picks } = conversation;
  const isAsked = currentQuestion(conversation) === 'details';
  // Whoever edits may have taken all ticks away.
  if (!isAsked || (picks.length === 0 && editing !== 'details')) return false;
  applyChosenValues(conversation, 'details', picks, answer);
  return true;
}

function closeQuestion(conversation: TagChatConversation, group: TagAnswerGroup): void {
  conversation.queue = conversation.queue.filter((waiting) => waiting !== group);
  conversation.editing = null;
  resetQuestionInput(conversation);
}

/** Without an answer; only the season must have one. */
export function leaveQuestion(
  conversation: TagChatConversation,
  group: TagAnswerGroup,
  logIt: boolean,
): void {
  if (conversation.editing === group) {
    conversation.editing = null;
    resetQuestionInput(conversation);
  } else if (group === 'season') {
    addNote(conversation, { type: 'noSeason' });
  } else {
    if (logIt) logExchange(conversation, { type: 'question', group }, { type: 'skip' });
    closeQuestion(conversation, group);
  }
}

export function openEditor(
  conversation: TagChatConversation,
  group: TagAnswerGroup,
  expandAll: boolean,
): void {
  conversation.pending = null;
  conversation.editing = group;
  resetQuestionInput(conversation);
  if (group === 'details') conversation.picks = conversation.answers.details;
  if (expandAll) conversation.expanded = group;
}

export function markSaveFailed(conversation: TagChatConversation): TagChatConversation {
  const failed = cloneConversation(conversation);
  failed.saving = false;
  addNote(failed, { type: 'saveFailed' });
  return failed;
}
