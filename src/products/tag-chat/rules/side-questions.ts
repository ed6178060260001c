// Questions about a typed word: whether it is misspelt, which of its meanings is meant, what it is at all.
import type { TagLearnChoice } from './answer-choices';
import { isSeason, type TagAnswerGroup } from './answers';
import type { PendingPrompt, TagChatContext, TagChatConversation } from './conversation';
import { addNote, applyAnswerChanges } from './conversation-steps';
import { learnWord, newTagValue, readLearnChoice } from './learned-words';
import type { TagAmbiguityOption } from './words/ambiguous-stems';
import { normalizeTagChatText, wordsOf } from './words/chat-text';
import { plainWords } from './words/intents';
import { parserVocabulary } from './words/lexicon';
import type { ChangeModes } from './words/message-grammar';
import { parseTagChatMessage, type TagChange, type TagChatParse } from './words/parse-message';

type Prompt<Type extends PendingPrompt['type']> = Extract<PendingPrompt, { type: Type }>;
type GroupStep = Extract<PendingPrompt, { step: 'group' }>;
type ValueStep = Extract<PendingPrompt, { step: 'value' }>;

export function askWhatWordIs(
  conversation: TagChatConversation,
  word: string,
  expect: TagAnswerGroup | null,
  modes: ChangeModes,
): void {
  conversation.pending = { type: 'unknown', step: 'group', word, expect, modes };
}

export function acceptCorrection(conversation: TagChatConversation, prompt: Prompt<'fuzzy'>): void {
  const { word, group, value, modes } = prompt;
  conversation.pending = null;
  learnWord(conversation, { group, value, word });
  applyAnswerChanges(conversation, [{ op: 'set', group, value }], {
    modes,
    reason: { kind: 'corrected', word, value },
    logChanges: true,
  });
}

export function applyAmbiguousOption(
  conversation: TagChatConversation,
  { ambiguity, modes }: Prompt<'ambiguous'>,
  chosen: TagAmbiguityOption,
): void {
  conversation.pending = null;
  const options = chosen.group === 'both' ? ambiguity.options : [chosen];
  const changes = options.flatMap((option): TagChange[] =>
    option.group === 'both' ? [] : [{ op: 'set', ...option }],
  );
  applyAnswerChanges(conversation, changes, {
    modes,
    reason: { kind: 'ambiguous', word: ambiguity.word },
    logChanges: true,
  });
}

export function chooseLearnGroup(
  conversation: TagChatConversation,
  { word, modes }: Pick<GroupStep, 'word' | 'modes'>,
  group: TagLearnChoice,
): void {
  if (group === 'ignore') {
    conversation.pending = null;
    conversation.ignored = [...conversation.ignored, word];
    addNote(conversation, { type: 'ignoredWord', word });
  } else {
    conversation.pending = { type: 'unknown', step: 'value', word, group, modes };
    conversation.expanded = null;
  }
}

export function isSameWord(value: string, word: string): boolean {
  return normalizeTagChatText(value) === normalizeTagChatText(word);
}

/** The word is a new value, or another word for one that is known. */
export function learnPendingValue(
  conversation: TagChatConversation,
  { word, group, modes }: ValueStep,
  chosen: string,
): void {
  if (group === 'season' && !isSeason(chosen)) return;
  const isNew = isSameWord(chosen, word);
  const value = isNew ? newTagValue(chosen) : chosen;
  conversation.pending = null;
  conversation.expanded = null;
  learnWord(conversation, { group, value, word });
  applyAnswerChanges(conversation, [{ op: 'set', group, value }], {
    modes,
    reason: isNew ? { kind: 'newWord' } : { kind: 'learned', word, value },
    preLog: [
      {
        kind: 'bot',
        message: isNew
          ? { type: 'learnedNew', group, value }
          : { type: 'learnedSynonym', word, group, value },
      },
    ],
    logChanges: true,
  });
}

/** False when the reply is about something else: then it is a message like any other. */
export function resolvePendingReply(
  conversation: TagChatConversation,
  text: string,
  context: Pick<TagChatContext, 'storedValues'>,
): boolean {
  const { pending, ignored } = conversation;
  if (!pending) return false;
  const reply = parseTagChatMessage(text, { learned: parserVocabulary(conversation, context), ignored });
  if (pending.type === 'fuzzy') return resolveCorrection(conversation, pending, reply);
  if (pending.type === 'ambiguous') return resolveAmbiguity(conversation, pending, reply, text);
  return pending.step === 'group'
    ? resolveGroup(conversation, pending, reply, text)
    : resolveValue(conversation, pending, reply, text);
}

type Reply = Pick<TagChatParse<unknown>, 'commands' | 'changes' | 'modes'>;

function resolveCorrection(
  conversation: TagChatConversation,
  prompt: Prompt<'fuzzy'>,
  { commands }: Reply,
): boolean {
  if (commands.includes('yes')) acceptCorrection(conversation, prompt);
  else if (commands.includes('no')) askWhatWordIs(conversation, prompt.word, null, prompt.modes);
  else return false;
  return true;
}

const allOfThem = /(?:^| )(?:оба|обе|вместе|и то и|ikkalasi)/;
/** Enough letters to know an option whatever its ending. */
const optionKeyLength = 4;

function resolveAmbiguity(
  conversation: TagChatConversation,
  prompt: Prompt<'ambiguous'>,
  { changes, modes }: Reply,
  text: string,
): boolean {
  const { options, word } = prompt.ambiguity;
  const isNamed = ({ group, value }: TagAmbiguityOption) =>
    changes.some((change) => change.op === 'set' && change.group === group && change.value === value);
  if (options.some(isNamed)) {
    conversation.pending = null;
    applyAnswerChanges(conversation, changes, {
      modes: mergeChangeModes(prompt.modes, modes),
      reason: { kind: 'ambiguous', word },
      logChanges: true,
    });
    return true;
  }
  const reply = plainWords(text);
  const isBegun = ({ value }: TagAmbiguityOption) => {
    const key = normalizeTagChatText(value).slice(0, optionKeyLength);
    return (
      key !== '' && reply.split(' ').some((said) => said.length >= optionKeyLength && said.startsWith(key))
    );
  };
  const chosen =
    options.find(isBegun) ??
    (allOfThem.test(reply) ? options.find(({ group }) => group === 'both') : undefined);
  if (chosen) applyAmbiguousOption(conversation, prompt, chosen);
  return chosen !== undefined;
}

function resolveGroup(
  conversation: TagChatConversation,
  prompt: GroupStep,
  { changes, commands }: Reply,
  text: string,
): boolean {
  // "Ткань барби" says more than what the word is: it is an answer of its own.
  if (changes.some(({ op }) => op === 'set')) return false;
  const group = readLearnChoice(text) ?? (commands.includes('no') ? 'ignore' : null);
  if (group) chooseLearnGroup(conversation, prompt, group);
  else if (commands.includes('skip')) conversation.pending = null;
  else return false;
  return true;
}

function resolveValue(
  conversation: TagChatConversation,
  prompt: ValueStep,
  { changes, commands }: Reply,
  text: string,
): boolean {
  const named = changes.find(({ op, group }) => op === 'set' && group === prompt.group)?.value;
  const isNew =
    commands.includes('yes') ||
    wordsOf(normalizeTagChatText(text)).some((word) => /^(?:нов|yangi)/.test(word));
  if (named) learnPendingValue(conversation, prompt, named);
  else if (isNew && prompt.group !== 'season') learnPendingValue(conversation, prompt, prompt.word);
  else if (commands.includes('no') || commands.includes('skip')) {
    conversation.pending = null;
    addNote(conversation, { type: 'skippedWord' });
  } else return false;
  return true;
}

/** What the answer says of adding and replacing counts before what the question's message said. */
function mergeChangeModes(asked: ChangeModes, answered: ChangeModes): ChangeModes {
  return { ...asked, ...answered, all: answered.all ?? asked.all ?? null };
}
