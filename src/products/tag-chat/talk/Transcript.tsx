// What has been said about the product so far.
import type { Ref } from 'react';
import { attributeValueLabel } from '../../../catalog/attributes/attribute-labels';
import { translateProductAttributesText } from '../../../catalog/attributes/product-attributes-texts';
import { CloseIcon } from '../../../ui/icons';
import { classNames } from '../../../ui/styles';
import { useText } from '../../../ui/use-text';
import type { TagChatAction } from '../rules/actions';
import type { AppliedChange, TagChatConversation, TranscriptEntry } from '../rules/conversation';
import { normalizeTagChatText } from '../rules/words/chat-text';
import { Bubble } from './Bubble';
import { ChatChip } from './ChatChip';
import {
  answerItemsText,
  botMessageText,
  type ChatText,
  capitalized,
  noteText,
  userMessageText,
} from './chat-texts';

interface TranscriptProps {
  /** The words of his last answer that were not understood. */
  unknownWordsRef: Ref<HTMLLIElement>;
  conversation: TagChatConversation;
  onAction: (action: TagChatAction) => void;
}

export function Transcript({ unknownWordsRef, conversation, onAction }: TranscriptProps) {
  const text = useText(translateProductAttributesText);
  const { log, productName, ignored, learned } = conversation;
  const known = new Set([...ignored, ...learned.map(({ word }) => word)].map(normalizeTagChatText));
  return (
    <ol aria-label={text('mobileProductAttributes.chat.aria', { name: productName })}>
      {log.map((entry, index) => {
        const isAnswer = entry.kind === 'user' || log[index - 1]?.kind === 'user';
        const isTeachable =
          entry.kind === 'note' && Boolean(entry.teach) && !known.has(normalizeTagChatText(entry.teach));
        return (
          <li
            // biome-ignore lint/suspicious/noArrayIndexKey: what has been said keeps its place
            key={index}
            ref={isTeachable && index === log.length - 1 ? unknownWordsRef : undefined}
            className={index === 0 ? undefined : isAnswer ? 'mt-3' : 'mt-1'}
          >
            <TranscriptEntryView entry={entry} index={index} isTeachable={isTeachable} onAction={onAction} />
          </li>
        );
      })}
    </ol>
  );
}

interface TranscriptEntryProps extends Pick<TranscriptProps, 'onAction'> {
  entry: TranscriptEntry;
  index: number;
  isTeachable: boolean;
}

function TranscriptEntryView({ entry, index, isTeachable, onAction }: TranscriptEntryProps) {
  const text = useText(translateProductAttributesText);
  switch (entry.kind) {
    case 'user':
      return <Bubble mine>{capitalized(userMessageText(text, entry.message))}</Bubble>;
    case 'bot':
      return entry.muted ? (
        <p className="py-1 text-small text-pretty text-ink-muted">{botMessageText(text, entry.message)}</p>
      ) : (
        <Bubble>{botMessageText(text, entry.message)}</Bubble>
      );
    case 'note': {
      const { note, teach } = entry;
      const bubble = <Bubble quiet>{noteText(text, note)}</Bubble>;
      if (!teach || !isTeachable) return bubble;
      return (
        <div className="flex flex-wrap items-center gap-x-2 gap-y-1">
          {bubble}
          <ChatChip look="own" onClick={() => onAction({ type: 'teach', word: teach })}>
            {text('mobileProductAttributes.note.teach', { word: teach })}
          </ChatChip>
        </div>
      );
    }
    case 'changes': {
      const items = answerItemsText(text, entry.values);
      if (entry.reverted) {
        return <Bubble quiet>{text('mobileProductAttributes.bot.changesUndone', { items })}</Bubble>;
      }
      return (
        <>
          <Bubble>{text('mobileProductAttributes.bot.changes', { items })}</Bubble>
          {entry.applied.length > 0 && (
            <div className="mt-1 flex flex-wrap gap-2">
              {entry.applied.map((change) => (
                <ChangeChip
                  key={[change.op, change.group, change.value].join(':')}
                  change={change}
                  text={text}
                  onRevert={() => onAction({ type: 'revert', logIndex: index, change })}
                />
              ))}
            </div>
          )}
        </>
      );
    }
  }
}

interface ChangeChipProps {
  change: AppliedChange;
  text: ChatText;
  onRevert: () => void;
}

/** What was understood; a tap takes it back. */
function ChangeChip({ change: { op, group, value }, text, onRevert }: ChangeChipProps) {
  const label = attributeValueLabel(text, group, value);
  return (
    <button
      type="button"
      aria-label={text('mobileProductAttributes.action.revert', { value: label })}
      onClick={onRevert}
      className={classNames(
        'tap-44 inline-flex min-h-9 max-w-full items-center gap-1.5 rounded-full py-0.5 pr-2.5 pl-3 text-small font-medium wrap-anywhere transition-[scale] active:scale-[0.97]',
        op === 'add' ? 'bg-success-tint text-success' : 'bg-surface text-ink-muted',
      )}
    >
      {op === 'add' ? '+' : '−'} {label}
      <CloseIcon className="size-4" />
    </button>
  );
}
