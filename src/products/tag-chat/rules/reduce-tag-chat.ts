import type { SideQuestionAction, TagChatAction, TagChatEffect } from './actions';
import { customValueMaxLength } from './answer-choices';
import { isGarmentType, isSeason, tagAnswerGroupRules } from './answers';
import type { TagChatContext, TagChatConversation } from './conversation';
import {
  addToLog,
  applyChosenValues,
  cloneConversation,
  confirmTickedDetails,
  currentQuestion,
  leaveQuestion,
  logExchange,
  openEditor,
} from './conversation-steps';
import { submitCustomValue } from './custom-value';
import { isIgnoredWord } from './learned-words';
import { finishProduct, requestSave } from './saving';
import {
  acceptCorrection,
  applyAmbiguousOption,
  askWhatWordIs,
  chooseLearnGroup,
  isSameWord,
  learnPendingValue,
} from './side-questions';
import { sendText } from './typed-reply';
import { revertLoggedChange } from './undo';

/** An action that doesn't apply gives back the very conversation. */
export function reduceTagChat(
  conversation: TagChatConversation,
  action: TagChatAction,
  context: TagChatContext,
): { conversation: TagChatConversation; effect: TagChatEffect | null } {
  if (conversation.saving && action.type !== 'setCustomDraft') return { conversation, effect: null };
  const changed = cloneConversation(conversation);
  const outcome = perform(changed, action, context);
  return outcome === 'refused' ? { conversation, effect: null } : { conversation: changed, effect: outcome };
}

function perform(
  conversation: TagChatConversation,
  action: TagChatAction,
  context: TagChatContext,
): TagChatEffect | null | 'refused' {
  const question = currentQuestion(conversation);
  const { pending, picks } = conversation;
  switch (action.type) {
    case 'send': {
      const text = action.text.trim();
      return text === '' ? 'refused' : sendText(conversation, text, context);
    }
    case 'choose': {
      const { group, values } = action;
      const isValid = group === 'season' ? isSeason : group === 'garmentType' ? isGarmentType : () => true;
      if (!values.every(isValid)) return 'refused';
      applyChosenValues(conversation, group, values, { type: 'choice', group, values });
      return null;
    }
    case 'togglePick': {
      if (question !== 'details') return 'refused';
      const { value } = action;
      const isTicked = picks.includes(value);
      // A sixth one would be dropped without a word when they are confirmed.
      if (!isTicked && picks.length >= tagAnswerGroupRules.details.max) return 'refused';
      conversation.picks = isTicked ? picks.filter((pick) => pick !== value) : [...picks, value];
      return null;
    }
    case 'confirmPicks': {
      const answer = { type: 'choice', group: 'details', values: picks } as const;
      const isConfirmed = confirmTickedDetails(
        conversation,
        picks.length > 0 ? answer : { type: 'noDetails' },
      );
      return isConfirmed ? null : 'refused';
    }
    case 'skipQuestion':
      if (question === null) return 'refused';
      leaveQuestion(conversation, question, true);
      return null;
    case 'expand':
      conversation.expanded = pending ? 'learn' : question;
      return null;
    case 'openCustom':
      conversation.customOpen = true;
      conversation.customDraft = '';
      return null;
    case 'setCustomDraft':
      conversation.customDraft = action.text.slice(0, customValueMaxLength);
      return null;
    case 'submitCustom':
      return submitCustomValue(conversation, context);
    case 'edit':
      openEditor(conversation, action.group, false);
      return null;
    case 'revert':
      revertLoggedChange(conversation, action.logIndex, action.change);
      return null;
    case 'save':
      return requestSave(conversation);
    case 'postpone':
      return { type: 'postpone' };
    case 'nextProduct':
      addToLog(conversation, { kind: 'user', message: { type: 'nextProduct' } });
      confirmTickedDetails(conversation);
      return finishProduct(conversation);
    default:
      return answerSideQuestion(conversation, action);
  }
}

function answerSideQuestion(conversation: TagChatConversation, action: SideQuestionAction): null | 'refused' {
  const { pending } = conversation;
  switch (action.type) {
    case 'confirmFuzzy': {
      if (pending?.type !== 'fuzzy') return 'refused';
      const { word, group, value } = pending;
      logExchange(conversation, { type: 'fuzzy', word, group, value }, { type: 'fuzzyYes', group, value });
      acceptCorrection(conversation, pending);
      return null;
    }
    case 'rejectFuzzy': {
      if (pending?.type !== 'fuzzy') return 'refused';
      const { word, group, value, modes } = pending;
      logExchange(conversation, { type: 'fuzzy', word, group, value }, { type: 'fuzzyNo' });
      askWhatWordIs(conversation, word, null, modes);
      return null;
    }
    case 'chooseAmbiguous': {
      const option = pending?.type === 'ambiguous' && pending.ambiguity.options[action.optionIndex];
      if (!option) return 'refused';
      const { id, word } = pending.ambiguity;
      const { group, value } = option;
      logExchange(
        conversation,
        { type: 'ambiguous', id, word },
        group === 'both' ? { type: 'both' } : { type: 'choice', group, values: [value] },
      );
      applyAmbiguousOption(conversation, pending, option);
      return null;
    }
    case 'learnGroup': {
      if (pending?.type !== 'unknown' || pending.step !== 'group') return 'refused';
      const { group } = action;
      logExchange(conversation, { type: 'unknownWord', word: pending.word }, { type: 'learnGroup', group });
      chooseLearnGroup(conversation, pending, group);
      return null;
    }
    case 'learnValue': {
      if (pending?.type !== 'unknown' || pending.step !== 'value') return 'refused';
      const { word, group } = pending;
      const { value } = action;
      logExchange(
        conversation,
        { type: 'learnValue', word, group },
        isSameWord(value, word) ? { type: 'learnNew', word } : { type: 'choice', group, values: [value] },
      );
      learnPendingValue(conversation, pending, value);
      return null;
    }
    case 'teach':
      if (isIgnoredWord(conversation, action.word)) return 'refused';
      askWhatWordIs(conversation, action.word, currentQuestion(conversation), {});
      return null;
    case 'dismissPending':
      conversation.pending = null;
      conversation.expanded = null;
      return null;
  }
}
