import type { TagChatEffect } from './actions';
import { tagAnswerGroupRules } from './answers';
import type { AppliedChange, TagChatContext, TagChatConversation, TranscriptEntry } from './conversation';
import { addNote, applyAnswerChanges, resetQuestionInput } from './conversation-steps';

/** Answers and questions stand again as before the last change; taught words stay. */
export function undoLastChange(
  conversation: TagChatConversation,
  { canReopenLastSave }: Pick<TagChatContext, 'canReopenLastSave'>,
): TagChatEffect | null {
  const last = conversation.undo.at(-1);
  if (!last) {
    if (canReopenLastSave) return { type: 'reopenLastSave' };
    addNote(conversation, { type: 'nothingToUndo' });
    return null;
  }
  conversation.undo = conversation.undo.slice(0, -1);
  conversation.answers = last.answers;
  conversation.reasons = last.reasons;
  conversation.queue = last.queue;
  conversation.editing = null;
  conversation.pending = null;
  resetQuestionInput(conversation);
  changeLogEntry(conversation, last.logIndex, (entry) => ({ ...entry, reverted: true }));
  addNote(conversation, { type: 'undone' });
  return null;
}

/** Takes back one value of a change that the transcript tells of. */
export function revertLoggedChange(
  conversation: TagChatConversation,
  logIndex: number,
  change: AppliedChange,
): void {
  const entry = conversation.log[logIndex];
  if (entry?.kind !== 'changes' || entry.reverted) return;
  const { group } = change;
  const isSingle = !tagAnswerGroupRules[group].multi;
  const taken = entry.applied.filter((applied) =>
    isSingle
      ? applied.group === group
      : applied.group === group && applied.op === change.op && applied.value === change.value,
  );
  if (taken.length === 0) return;
  const { op, value } = taken.find((applied) => applied.op === 'remove') ?? change;
  changeLogEntry(conversation, logIndex, (changes) => ({
    ...changes,
    applied: changes.applied.filter((applied) => !taken.includes(applied)),
  }));
  const isRestored = op === 'remove';
  const hasChanged = applyAnswerChanges(conversation, [{ op: isRestored ? 'set' : 'remove', group, value }], {
    modes: { all: 'add' },
    reason: { kind: 'restored' },
    logChanges: false,
  });
  if (hasChanged)
    addNote(conversation, { type: isRestored ? 'restoredValue' : 'removedValue', group, value });
}

type ChangesEntry = Extract<TranscriptEntry, { kind: 'changes' }>;

function changeLogEntry(
  conversation: TagChatConversation,
  logIndex: number | null,
  change: (entry: ChangesEntry) => ChangesEntry,
): void {
  conversation.log = conversation.log.map((entry, index) =>
    index === logIndex && entry.kind === 'changes' ? change(entry) : entry,
  );
}
