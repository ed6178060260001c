// A typed message: what it tells is taken in, what it wants is done, and what is unclear is asked.
import type { TagChatEffect } from './actions';
import { isLearnableTagGroup } from './answer-choices';
import { isAnswerEmpty, type TagAnswerGroup } from './answers';
import type { TagChatContext, TagChatConversation } from './conversation';
import {
  addNote,
  addToLog,
  applyAnswerChanges,
  confirmTickedDetails,
  currentQuestion,
  leaveQuestion,
  openEditor,
} from './conversation-steps';
import { copyAnswersFrom } from './copy-answers';
import { hintForQuestion } from './hints';
import { finishProduct, requestSave } from './saving';
import { askWhatWordIs, resolvePendingReply } from './side-questions';
import { undoLastChange } from './undo';
import { plainWords, type TagChatCommand } from './words/intents';
import { parserVocabulary } from './words/lexicon';
import { parseTagChatMessage, type TagChange, type TagChatParse } from './words/parse-message';

interface TypedReply {
  /** The message in its comparison form. */
  plain: string;
  parse: TagChatParse<TagChatContext['catalog'][number]>;
  question: TagAnswerGroup | null;
}

export function sendText(
  conversation: TagChatConversation,
  text: string,
  context: TagChatContext,
): TagChatEffect | null {
  addToLog(conversation, { kind: 'user', message: { type: 'text', text } });
  if (resolvePendingReply(conversation, text, context)) return null;
  conversation.pending = null;
  return handleTypedReply(conversation, text, context);
}

function handleTypedReply(
  conversation: TagChatConversation,
  text: string,
  context: TagChatContext,
): TagChatEffect | null {
  const question = currentQuestion(conversation);
  const parse = parseTagChatMessage(text, {
    learned: parserVocabulary(conversation, context),
    ignored: conversation.ignored,
    catalog: context.catalog,
    expect: question,
  });
  const reply: TypedReply = { plain: plainWords(text), parse, question };
  const wants = (command: TagChatCommand) => parse.commands.includes(command);
  if (wants('undo')) return undoLastChange(conversation, context);
  if (wants('nextProduct')) {
    confirmTickedDetails(conversation);
    return finishProduct(conversation);
  }
  if (wants('later')) {
    confirmTickedDetails(conversation);
    return { type: 'postpone' };
  }
  if (wants('help')) {
    showHelp(conversation, question);
    return null;
  }
  const hasCopied = copyAsAsked(conversation, reply, context);
  const hasChanged = changeAsTold(conversation, reply, hasCopied);
  const [group] = parse.edits;
  if (group && group === question) showHelp(conversation, question);
  else if (group) openEditor(conversation, group, parse.asks);
  const isHandled = hasCopied || hasChanged || group !== undefined;
  if (!isHandled) {
    if (wants('yes')) return agree(conversation, reply, context);
    if (wants('no')) return disagree(conversation, question, context);
    if (wants('skip') || wants('next')) return goOn(conversation, question, wants('next'));
    if (thanks.test(` ${reply.plain} `)) {
      addNote(conversation, { type: 'thanks' });
      return null;
    }
  }
  askAboutWords(conversation, reply, isHandled);
  return null;
}

const thanks = / (?:спасибо|спс|пасиб|рахмат|rahmat|raxmat) /;
const saveWords = /сохран|saqla/;
const doneWords = / (?:готово|все|больше ничего|хватит|tayyor|boʻldi|boldi) /;

function showHelp(conversation: TagChatConversation, question: TagAnswerGroup | null): void {
  if (question) conversation.expanded = question;
  addNote(conversation, { type: question ? 'helpShown' : 'helpSummary' });
}

function copyAsAsked(
  conversation: TagChatConversation,
  { parse: { commands, copyFrom, copyMissing } }: TypedReply,
  { previous }: TagChatContext,
): boolean {
  const copiesPrevious = commands.includes('copyPrevious');
  if (copiesPrevious) copyAnswersFrom(conversation, previous, null);
  if (copyFrom) copyAnswersFrom(conversation, copyFrom, copyFrom.name);
  else if (copyMissing) addNote(conversation, { type: 'copyMissing', name: copyMissing });
  return copiesPrevious || copyFrom !== null || copyMissing !== null;
}

function changeAsTold(
  conversation: TagChatConversation,
  { parse, question }: TypedReply,
  hasCopied: boolean,
): boolean {
  const { changes, modes } = parse;
  if (changes.length === 0) return false;
  const isAboutDetails = question === 'details' && changes.some(({ group }) => group === question);
  const ticked = isAboutDetails ? conversation.picks : [];
  const hasChanged = applyAnswerChanges(
    conversation,
    [...ticked.map((value): TagChange => ({ op: 'set', group: 'details', value })), ...changes],
    { modes, reason: { kind: 'typed' }, logChanges: true },
  );
  // «Стандарт» tells the sizes as well as «42-56».
  const isSizeGroup =
    question === 'size' && changes.some(({ op, group }) => op === 'set' && group === 'sizeGroup');
  if (hasChanged || hasCopied) {
    if (isSizeGroup) leaveQuestion(conversation, question, false);
    return true;
  }
  const isSet = changes.some(({ op }) => op === 'set');
  const isAnswer =
    question !== null &&
    (isSizeGroup || changes.some(({ group }) => group === question)) &&
    (question !== 'season' || !isAnswerEmpty(conversation.answers, question));
  addNote(conversation, { type: isSet ? 'alreadySet' : isAnswer ? 'withoutThis' : 'alreadyAbsent' });
  if (isAnswer) leaveQuestion(conversation, question, false);
  return true;
}

function agree(
  conversation: TagChatConversation,
  { plain, question }: TypedReply,
  context: TagChatContext,
): TagChatEffect | null {
  if (confirmTickedDetails(conversation)) return null;
  if (question === null || saveWords.test(plain)) return requestSave(conversation);
  const hint = hintForQuestion(conversation, context, question);
  if (doneWords.test(` ${plain} `)) {
    if (question === 'season' && isAnswerEmpty(conversation.answers, question)) {
      addNote(conversation, { type: 'noSeasonSave' });
    } else leaveQuestion(conversation, question, false);
  } else if (hint) {
    applyAnswerChanges(conversation, [{ op: 'set', group: hint.group, value: hint.value }], {
      reason: { kind: 'hint', hint: hint.reason },
      logChanges: true,
    });
  } else addNote(conversation, { type: 'chooseOrType' });
  return null;
}

function disagree(
  conversation: TagChatConversation,
  question: TagAnswerGroup | null,
  context: TagChatContext,
): null {
  const hint = hintForQuestion(conversation, context, question);
  if (hint) {
    conversation.rejectedHints = [...conversation.rejectedHints, hint.group];
    addNote(conversation, { type: 'rejectedHint', group: hint.group, value: hint.value });
  } else if (question === null) addNote(conversation, { type: 'whatToChange' });
  else if (question === 'season') addNote(conversation, { type: 'chooseOwn' });
  else leaveQuestion(conversation, question, false);
  return null;
}

function goOn(
  conversation: TagChatConversation,
  question: TagAnswerGroup | null,
  isNext: boolean,
): TagChatEffect | null {
  if (question === null) {
    if (isNext) return requestSave(conversation);
    addNote(conversation, { type: 'nextHint' });
  } else if (!isNext || !confirmTickedDetails(conversation)) leaveQuestion(conversation, question, false);
  return null;
}

/** One question at a time; after a message that was understood otherwise, unknown words are only told. */
function askAboutWords(
  conversation: TagChatConversation,
  { parse: { ambiguous, fuzzy, unknown, unknownGroups, modes }, question }: TypedReply,
  isHandled: boolean,
): void {
  const [ambiguity] = ambiguous;
  const [guess] = fuzzy;
  const [word] = unknown;
  if (ambiguity) conversation.pending = { type: 'ambiguous', ambiguity, modes };
  else if (guess) conversation.pending = { type: 'fuzzy', ...guess, modes };
  else if (word !== undefined) {
    const group = unknownGroups.get(word);
    if (group && isLearnableTagGroup(group)) {
      conversation.pending = { type: 'unknown', step: 'value', word, group, modes };
    } else if (isHandled) addNote(conversation, { type: 'notUnderstoodWords', words: unknown }, word);
    else askWhatWordIs(conversation, word, question, modes);
  } else if (!isHandled) addNote(conversation, { type: 'notUnderstood' });
}
