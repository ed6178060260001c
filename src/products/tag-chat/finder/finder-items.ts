import { compareRussianNumbers, compareTexts } from '../../../domain/format/collation';
import { normalizeForSearch } from '../../../domain/records/names';
import type { TagChatData } from '../session/tag-chat-data';

export interface FinderItem {
  id: string;
  modelName: string;
  category: string | null;
  onHand: number;
  isConfirmed: boolean;
  /** Ready for comparing. */
  texts: { modelName: string; all: string };
}

export function finderItems({
  rows,
  descriptionOf,
}: Pick<TagChatData, 'rows' | 'descriptionOf'>): FinderItem[] {
  return rows
    .filter(({ row }) => !row.isArchived)
    .map(({ row: { id, modelName, category, totalOnHand }, texts }) => ({
      id,
      modelName,
      category,
      onHand: totalOnHand,
      isConfirmed: Boolean(descriptionOf(id)?.tagsConfirmedAt),
      texts: {
        modelName: texts.modelName,
        all: [texts.modelName, texts.productText, normalizeForSearch(category ?? '')].join(' '),
      },
    }));
}

/** Every word must be found; what begins with the query comes first, and what still needs tags before the rest. */
export function searchFinderItems(items: readonly FinderItem[], typed: string): FinderItem[] {
  const query = normalizeForSearch(typed);
  const words = query.split(/\s+/u);
  const rankOf = ({ texts: { modelName } }: FinderItem) =>
    modelName.startsWith(query) ? 0 : modelName.includes(query) ? 1 : 2;
  return items
    .filter(({ texts }) => words.every((word) => texts.all.includes(word)))
    .sort(
      (left, right) =>
        rankOf(left) - rankOf(right) ||
        Number(left.isConfirmed) - Number(right.isConfirmed) ||
        compareRussianNumbers(left.modelName, right.modelName) ||
        compareTexts(left.id, right.id),
    );
}
