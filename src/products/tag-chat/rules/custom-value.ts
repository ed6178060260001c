import type { TagChatEffect } from './actions';
import { customValueMaxLength, isCustomAnswerGroup } from './answer-choices';
import type { TagChatContext, TagChatConversation } from './conversation';
import { applyChosenValues, currentQuestion } from './conversation-steps';
import { learnWord, newTagValue } from './learned-words';
import { sendText } from './typed-reply';
import { normalizeTagChatText, wordsOf } from './words/chat-text';
import { parserVocabulary } from './words/lexicon';
import { parseTagChatMessage } from './words/parse-message';
import { sizeRunsFromAnswer } from './words/size-expressions';
import { isSilentWord } from './words/word-tables';

/** A value of the owner's own. A command typed into its field is a command all the same. */
export function submitCustomValue(
  conversation: TagChatConversation,
  context: TagChatContext,
): TagChatEffect | null {
  const group = currentQuestion(conversation);
  const text = conversation.customDraft.trim().slice(0, customValueMaxLength);
  if (group === null || !isCustomAnswerGroup(group) || text === '') return null;
  const { ignored } = conversation;
  const learned = parserVocabulary(conversation, context);
  const parse = parseTagChatMessage(text, { learned, ignored, catalog: context.catalog });
  const isCommand = parse.commands.length > 0 && wordsOf(normalizeTagChatText(text)).every(isSilentWord);
  if (isCommand || parse.copyFrom || parse.copyMissing) {
    conversation.customOpen = false;
    conversation.customDraft = '';
    return sendText(conversation, text, context);
  }
  if (group === 'size') {
    const values = sizeRunsFromAnswer(text);
    applyChosenValues(conversation, group, values, { type: 'choice', group, values });
    return null;
  }
  const known = parse.changes.find((change) => change.op === 'set' && change.group === group)?.value;
  const value = known ?? newTagValue(text);
  if (!known) learnWord(conversation, { group, value, word: value });
  applyChosenValues(conversation, group, [value], { type: 'choice', group, values: [value] });
  return null;
}
