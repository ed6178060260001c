import type { ProductTagsForm } from '../../../catalog/editing/product-tags';
import type { TagLearnChoice } from './answer-choices';
import type { TagAnswerGroup } from './answers';
import type { AppliedChange } from './conversation';

/** Everything that the owner can do in the chat. */
export type TagChatAction =
  | { type: 'send'; text: string }
  | { type: 'choose'; group: TagAnswerGroup; values: readonly string[] }
  | { type: 'togglePick'; value: string }
  | { type: 'setCustomDraft'; text: string }
  | { type: 'edit'; group: TagAnswerGroup }
  | { type: 'revert'; logIndex: number; change: AppliedChange }
  | Plain<'confirmPicks' | 'skipQuestion' | 'expand' | 'openCustom' | 'submitCustom'>
  | Plain<'save' | 'postpone' | 'nextProduct'>
  | SideQuestionAction;

/** Answers to a question about a typed word. */
export type SideQuestionAction =
  | { type: 'chooseAmbiguous'; optionIndex: number }
  | { type: 'learnGroup'; group: TagLearnChoice }
  | { type: 'learnValue'; value: string }
  | { type: 'teach'; word: string }
  | Plain<'confirmFuzzy' | 'rejectFuzzy' | 'dismissPending'>;

type Plain<Type extends string> = Type extends string ? { type: Type } : never;

/** What the chat asks its session to do. */
export type TagChatEffect =
  { type: 'save'; input: ProductTagsForm } | { type: 'postpone' } | { type: 'reopenLastSave' };
