/*
 * Collects the values that a question can offer and puts them in order. The question's group
 * decides the source: the context for sizes, a fixed order for garment types, the chat's
 * vocabulary for the rest. Groups whose options can be hidden are then filtered and sorted by use.
 */
import { garmentTypeValues, productSeasonValues } from '../../../catalog/attributes/product-attributes';
import { type TagOptionGroup, tagOptionGroups } from '../../../domain/records/app-settings';
import { garmentTypeChipOrder } from '../rules/answer-choices';
import { answerValues, type TagAnswerGroup } from '../rules/answers';
import type { TagChatContext, TagChatConversation } from '../rules/conversation';
import { lexiconValuesOfGroup, parserVocabulary, type TagWordGroup } from '../rules/words/lexicon';

/** The answers that a question offers, the most usual ones first; seasons have chips of their own. */
export function questionOptions(
  group: TagAnswerGroup,
  conversation: TagChatConversation,
  context: TagChatContext,
): string[] {
  const current = answerValues(conversation.answers, group);
  switch (group) {
    case 'season':
      return [];
    case 'size': {
      const { sizeDefaultHint } = conversation;
      // The Set keeps the first place of each value: options S and M, hint M and current XL give
      // S, M, XL. The current sizes are added so that one from outside the options still has a
      // chip.
      return [
        ...new Set([...context.sizeOptions, ...(sizeDefaultHint ? [sizeDefaultHint] : []), ...current]),
      ];
    }
    case 'garmentType':
      return rankOptionValues(
        group,
        [...garmentTypeChipOrder, ...garmentTypeValues, ...current],
        current,
        context,
      );
    default:
      return rankOptionValues(group, groupVocabulary(group, conversation, context), current, context);
  }
}

/** All values of a group that the chat knows words for. */
export function groupVocabulary(
  group: TagWordGroup,
  conversation: TagChatConversation,
  context: TagChatContext,
): readonly string[] {
  if (group === 'season') return productSeasonValues;
  return lexiconValuesOfGroup(group, parserVocabulary(conversation, context));
}

function rankOptionValues(
  group: TagAnswerGroup,
  values: readonly string[],
  current: readonly string[],
  { hiddenOptions, usage }: TagChatContext,
): string[] {
  // Other groups have no entry in hiddenOptions or usage, so their values keep the given order.
  if (!isPrunableGroup(group)) return [...values];
  const hidden: readonly string[] = hiddenOptions[group];
  const usesOf = (value: string) => usage[group].get(value) ?? 0;
  // A current value stays even when hidden. The sort is stable, so values used equally often keep
  // their earlier order.
  return [...new Set(values)]
    .filter((value) => current.includes(value) || !hidden.includes(value))
    .sort((left, right) => usesOf(right) - usesOf(left));
}

/** Its options can be hidden. */
export function isPrunableGroup(group: TagAnswerGroup): group is TagOptionGroup {
  return (tagOptionGroups as readonly string[]).includes(group);
}
