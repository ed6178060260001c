// A question about a word that the owner has typed.
import { attributeValueLabel } from '../../../catalog/attributes/attribute-labels';
import { translateProductAttributesText } from '../../../catalog/attributes/product-attributes-texts';
import { Button } from '../../../ui/Button';
import { useText } from '../../../ui/use-text';
import type { TagChatAction } from '../rules/actions';
import { ChatChip } from '../talk/ChatChip';
import { botMessageText, learnLabel } from '../talk/chat-texts';
import { ChipRow, QuestionBubble } from './QuestionBubble';
import type { GroupQuestionView, QuestionView, SummaryView } from './question-view';

interface SideQuestionProps {
  view: Exclude<QuestionView, GroupQuestionView | SummaryView>;
  onAction: (action: TagChatAction) => void;
}

export function SideQuestion({ view, onAction }: SideQuestionProps) {
  const text = useText(translateProductAttributesText);
  return (
    <>
      <QuestionBubble
        title={botMessageText(
          text,
          view.type === 'ambiguous' ? { ...view.ambiguity, type: 'ambiguous' } : view,
        )}
      />
      <ChipRow>
        <SideAnswers view={view} onAction={onAction} />
      </ChipRow>
      <Button look="text" className="mt-1" onClick={() => onAction({ type: 'dismissPending' })}>
        {text('mobileProductAttributes.action.skip')}
      </Button>
    </>
  );
}

function SideAnswers({ view, onAction }: SideQuestionProps) {
  const text = useText(translateProductAttributesText);
  switch (view.type) {
    case 'fuzzy':
      return (
        <>
          <ChatChip onClick={() => onAction({ type: 'confirmFuzzy' })}>
            {text('mobileProductAttributes.chip.fuzzyYes', {
              value: attributeValueLabel(text, view.group, view.value),
            })}
          </ChatChip>
          <ChatChip look="quiet" onClick={() => onAction({ type: 'rejectFuzzy' })}>
            {text('mobileProductAttributes.chip.fuzzyNo')}
          </ChatChip>
        </>
      );
    case 'ambiguous':
      return view.ambiguity.options.map(({ group, value }, optionIndex) => (
        <ChatChip
          key={`${group}:${value}`}
          onClick={() => onAction({ type: 'chooseAmbiguous', optionIndex })}
        >
          {group === 'both'
            ? text('mobileProductAttributes.chip.both')
            : attributeValueLabel(text, group, value)}
        </ChatChip>
      ));
    case 'unknownWord':
      return view.choices.map((group) => (
        <ChatChip
          key={group}
          look={group === 'ignore' ? 'quiet' : 'plain'}
          onClick={() => onAction({ type: 'learnGroup', group })}
        >
          {learnLabel(text, group)}
        </ChatChip>
      ));
    case 'learnValue':
      return (
        <>
          {view.allowNew && (
            <ChatChip look="suggested" onClick={() => onAction({ type: 'learnValue', value: view.word })}>
              {text('mobileProductAttributes.chip.learnNew', { word: view.word })}
            </ChatChip>
          )}
          {view.values.map((value) => (
            <ChatChip key={value} onClick={() => onAction({ type: 'learnValue', value })}>
              {attributeValueLabel(text, view.group, value)}
            </ChatChip>
          ))}
          {view.moreCount > 0 && (
            <ChatChip look="quiet" onClick={() => onAction({ type: 'expand' })}>
              {text('mobileProductAttributes.chip.more', { count: view.moreCount })}
            </ChatChip>
          )}
        </>
      );
  }
}
