// What the catalogue's products teach the chat.
import type { DescribedProduct } from '../../../catalog/attributes/described-products';
import { tagValuesInUse } from '../../../catalog/attributes/values-in-use';
import { groupBy } from '../../../domain/collections';
import type { TagOptionGroup } from '../../../domain/records/app-settings';
import { decodeProductTags } from '../../../domain/records/product-tags';
import type { Product } from '../../../domain/records/products';
import type { TagAnswers } from './answers';
import type { CopySource, TagUsage } from './conversation';
import type { LearnedTagWord } from './words/lexicon';

/**
 * The only fields that decoding reads, so a caller need not have a whole product.
 */
type TaggedProduct = Pick<Product, 'seasons' | 'garmentType' | 'sizeRuns' | 'tags'>;

interface DecodedAnswers {
  readonly answers: TagAnswers;
  /** Tags of no kind. */
  readonly extraTags: readonly string[];
}

/**
 * Season, type and sizes come from fields of their own, all other answers from the tags. Missing
 * fields become an empty list or null, and tags of no kind are split off so that they don't get in
 * among the answers.
 */
export function decodeTagAnswers(product: TaggedProduct): DecodedAnswers {
  const { other, ...tags } = decodeProductTags(product.tags);
  const { seasons = [], garmentType = null, sizeRuns = [] } = product;
  return { answers: { season: seasons, garmentType, size: sizeRuns, ...tags }, extraTags: other };
}

export function countTagUsage(products: readonly DescribedProduct[]): TagUsage {
  const counts = (): Map<string, number> => new Map();
  // Seasons and sizes are not counted; these are the groups whose options are ranked by use.
  const usage: Record<TagOptionGroup, Map<string, number>> = {
    garmentType: counts(),
    cut: counts(),
    fabric: counts(),
    details: counts(),
    style: counts(),
  };
  const add = (group: TagOptionGroup, value: string, count: number) =>
    usage[group].set(value, (usage[group].get(value) ?? 0) + count);
  for (const { garmentType } of products) if (garmentType) add('garmentType', garmentType, 1);
  // Products with the same tags are decoded once and counted together: three of them add 3 to each
  // of their values.
  for (const [list, { length }] of groupBy(products, ({ tags }) => tags)) {
    const tags = decodeProductTags(list);
    for (const group of ['cut', 'fabric', 'details', 'style'] as const) {
      // Brings single values and lists into one form: null gives nothing, a string one value,
      // details each of theirs.
      for (const value of [tags[group] ?? []].flat()) add(group, value, length);
    }
  }
  return usage;
}

/** Each value on a product is a word for itself. */
export function storedTagWords(products: readonly DescribedProduct[]): LearnedTagWord[] {
  // The empty list drops size groups from the result.
  return tagValuesInUse(products).flatMap(({ group, value }) =>
    group === 'sizeGroup' ? [] : { group, value, word: value },
  );
}

/** The products to copy from, the newest first. */
export function confirmedTagCatalog(products: readonly DescribedProduct[]): CopySource[] {
  // A product without a confirmation time is left out. filter returns a new array, so sorting
  // doesn't reorder the caller's list.
  return products
    .filter(({ tagsConfirmedAt }) => tagsConfirmedAt)
    .sort((left, right) => (right.tagsConfirmedAt ?? 0) - (left.tagsConfirmedAt ?? 0))
    .map((product) => ({
      name: product.modelName,
      // Of thousands hardly one is ever copied.
      get answers() {
        // Decoded again at each read, so keep the result if it is needed more than once.
        return decodeTagAnswers(product).answers;
      },
    }));
}
