import { answerValues, cutApplies, isAnswerEmpty, tagAnswerGroups } from './answers';
import type { CopySource, TagChatConversation } from './conversation';
import { addNote, applyAnswerChanges } from './conversation-steps';
import type { TagChange } from './words/parse-message';

/** Fills what is still empty. Without a name the source is the previous product. */
export function copyAnswersFrom(
  conversation: TagChatConversation,
  source: CopySource | null,
  name: string | null,
): void {
  if (!source) {
    addNote(conversation, { type: 'copyNoPrevious' });
    return;
  }
  const { answers } = conversation;
  const garmentType = answers.garmentType ?? source.answers.garmentType;
  const changes = tagAnswerGroups
    .filter((group) => isAnswerEmpty(answers, group) && (group !== 'cut' || cutApplies({ garmentType })))
    .flatMap((group) =>
      answerValues(source.answers, group).map((value): TagChange => ({ op: 'set', group, value })),
    );
  if (changes.length === 0) {
    addNote(conversation, { type: 'copyNothing', name });
    return;
  }
  applyAnswerChanges(conversation, changes, {
    modes: { all: 'add' },
    reason: { kind: 'copied', name },
    preLog: [{ kind: 'bot', message: { type: 'copied', name } }],
    logChanges: true,
  });
}
