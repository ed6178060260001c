// What the chat suggests as an answer. Nothing of it counts before the owner has agreed.
import type { Season } from '../../../domain/records/products';
import { answerValues, type TagAnswerGroup, type TagAnswers } from './answers';
import type { TagChatContext, TagChatConversation, TagHint } from './conversation';

/** By fabric, detail or cut. */
const materialSeasonHints = new Map<string, Season>([
  ...['флис', 'утеплённые', 'подклад', 'шерсть', 'кашемир', 'твид'].map(
    (value) => [value, 'winter'] as const,
  ),
  ...['лён', 'хб', 'холодок', 'шифон', 'капри', 'шорты'].map((value) => [value, 'summer'] as const),
  ...['вельвет', 'велюр', 'трикотаж', 'джинса'].map((value) => [value, 'demi'] as const),
]);

/** The first that has a season of its own decides. */
export function seasonHintFromAnswers(answers: TagAnswers): { value: Season; because: string } | null {
  const materials = (['fabric', 'details', 'cut'] as const).flatMap((group) => answerValues(answers, group));
  for (const because of materials) {
    const value = materialSeasonHints.get(because);
    if (value) return { value, because };
  }
  return null;
}

export function hintForQuestion(
  conversation: TagChatConversation,
  context: Pick<TagChatContext, 'catalog'>,
  group: TagAnswerGroup | null,
): TagHint | null {
  if (group === null || conversation.rejectedHints.includes(group)) return null;
  switch (group) {
    case 'season':
      return seasonHint(conversation);
    case 'cut':
      return sameModelHint(conversation.productName, context.catalog);
    case 'garmentType':
      return catalogDefaultHint(group, conversation.typeDefaultHint);
    case 'size':
      return catalogDefaultHint(group, conversation.sizeDefaultHint);
    default:
      return null;
  }
}

function seasonHint({ answers, seasonKeywordHint }: TagChatConversation): TagHint | null {
  const byMaterial = seasonHintFromAnswers(answers);
  if (byMaterial) {
    const { value, because } = byMaterial;
    return { group: 'season', value, reason: { kind: 'material', word: because } };
  }
  if (!seasonKeywordHint) return null;
  const { value, word } = seasonKeywordHint;
  return { group: 'season', value, reason: { kind: 'nameKeyword', word } };
}

/** Names begin with the model's number; the same model in another cloth has the same cut. */
function sameModelHint(productName: string, catalog: TagChatContext['catalog']): TagHint | null {
  const model = /\d{3,5}/.exec(productName)?.[0];
  if (model === undefined) return null;
  for (const source of catalog) {
    const { name } = source;
    if (!name.startsWith(model) || name === productName) continue;
    const { cut } = source.answers;
    if (cut) return { group: 'cut', value: cut, reason: { kind: 'sameModel', name } };
  }
  return null;
}

function catalogDefaultHint(group: TagAnswerGroup, value: string | null): TagHint | null {
  return value === null ? null : { group, value, reason: { kind: 'catalogDefault' } };
}
