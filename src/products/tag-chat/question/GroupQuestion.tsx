// One question about the product, with its answers to tap.
import { useState } from 'react';
import {
  attributeGroupLabelKeys,
  attributeValueLabel,
  attributeValuesLabel,
} from '../../../catalog/attributes/attribute-labels';
import { translateProductAttributesText } from '../../../catalog/attributes/product-attributes-texts';
import { Button } from '../../../ui/Button';
import { useText } from '../../../ui/use-text';
import type { TagChatAction } from '../rules/actions';
import { ChatChip } from '../talk/ChatChip';
import { type ChatText, hintReasonText, questionText } from '../talk/chat-texts';
import { CustomValueForm } from './CustomValueForm';
import { HiddenOptionsEditor } from './HiddenOptionsEditor';
import { ChipRow, QuestionBubble } from './QuestionBubble';
import type { GroupQuestionView } from './question-view';

interface GroupQuestionProps {
  view: GroupQuestionView;
  customDraft: string;
  onAction: (action: TagChatAction) => void;
  onOtherProduct: () => void;
}

export function GroupQuestion({ view, customDraft, onAction, onOtherProduct }: GroupQuestionProps) {
  const text = useText(translateProductAttributesText);
  // Ends by itself with the question, as this is mounted anew for the next one.
  const [isPruning, setPruning] = useState(false);
  const { group, hint, pruning, picksCount } = view;
  const question = (
    <QuestionBubble title={titleOf(view, text)}>
      {hint && (
        <p>
          {text('mobileProductAttributes.hint', {
            value: attributeValueLabel(text, hint.group, hint.value),
            reason: hintReasonText(text, hint.reason),
          })}
        </p>
      )}
      {group === 'size' && <p>{text('mobileProductAttributes.question.sizeTip')}</p>}
    </QuestionBubble>
  );
  if (isPruning && pruning) {
    return (
      <>
        {question}
        <HiddenOptionsEditor {...pruning} onDone={() => setPruning(false)} />
      </>
    );
  }
  return (
    <>
      {question}
      <ChipRow>
        {view.chips.map(({ id, values, selected, suggested }) => {
          const [value = ''] = values;
          const isDetail = group === 'details';
          return (
            <ChatChip
              key={id}
              look={suggested ? 'suggested' : 'plain'}
              ticked={isDetail ? selected : undefined}
              chosen={selected}
              onClick={() =>
                onAction(isDetail ? { type: 'togglePick', value } : { type: 'choose', group, values })
              }
            >
              {attributeValuesLabel(text, group, values)}
            </ChatChip>
          );
        })}
        {view.moreCount > 0 && (
          <ChatChip look="quiet" onClick={() => onAction({ type: 'expand' })}>
            {text('mobileProductAttributes.chip.more', { count: view.moreCount })}
          </ChatChip>
        )}
        {view.canCustom && (
          <ChatChip look="own" onClick={() => onAction({ type: 'openCustom' })}>
            {text('mobileProductAttributes.chip.custom')}
          </ChatChip>
        )}
      </ChipRow>
      {view.customOpen && <CustomValueForm group={group} draft={customDraft} onAction={onAction} />}
      {group === 'details' && (
        <Button
          className="mt-3 w-full"
          disabled={!view.canConfirm}
          onClick={() => onAction({ type: 'confirmPicks' })}
        >
          {picksCount > 0
            ? text('mobileProductAttributes.action.doneCount', { count: picksCount })
            : text('mobileProductAttributes.action.done')}
        </Button>
      )}
      <div className="mt-1 flex flex-wrap justify-between gap-x-4">
        <Button look="text" onClick={() => onAction({ type: view.canSkip ? 'skipQuestion' : 'nextProduct' })}>
          {text(`mobileProductAttributes.action.${skipLabel(view)}`)}
        </Button>
        <Button look="text" onClick={onOtherProduct}>
          {text('mobileProductAttributes.finder.start')}
        </Button>
        {pruning && (
          <Button look="text" onClick={() => setPruning(true)}>
            {text('mobileProductAttributes.prune.start')}
          </Button>
        )}
      </div>
    </>
  );
}

function titleOf({ group, editing, current }: GroupQuestionView, text: ChatText): string {
  if (!editing) return questionText(text, group);
  return text('mobileProductAttributes.question.editing', {
    group: text(attributeGroupLabelKeys[group]),
    value: attributeValuesLabel(text, group, current),
  });
}

function skipLabel({ canSkip, editing }: GroupQuestionView) {
  if (!canSkip) return 'dontKnowNext';
  return editing ? 'keep' : 'dontKnow';
}
