// What the catalogue's products teach the chat.
import { decodeProductTags } from '../../../catalog/attributes/product-tags';
import { tagValuesInUse } from '../../../catalog/attributes/values-in-use';
import { type TagOptionGroup, tagOptionGroups } from '../../../domain/records/app-settings';
import { livingProducts } from '../../../domain/records/merged-goods';
import type { Product } from '../../../domain/records/products';
import { answerValues, type TagAnswers } from './answers';
import type { CopySource, TagUsage } from './conversation';
import type { LearnedTagWord } from './words/lexicon';

type TaggedProduct = Pick<Product, 'seasons' | 'garmentType' | 'sizeRuns' | 'tags'>;

interface DecodedAnswers {
  readonly answers: TagAnswers;
  /** Tags of no kind. */
  readonly extraTags: readonly string[];
}

/** After each save the whole catalogue is looked at again, and one product has changed. */
const decodedProducts = new WeakMap<TaggedProduct, DecodedAnswers>();

export function decodeTagAnswers(product: TaggedProduct): DecodedAnswers {
  const known = decodedProducts.get(product);
  if (known) return known;
  const { other, ...tags } = decodeProductTags(product.tags);
  const { seasons = [], garmentType = null, sizeRuns = [] } = product;
  const decoded = { answers: { season: seasons, garmentType, size: sizeRuns, ...tags }, extraTags: other };
  decodedProducts.set(product, decoded);
  return decoded;
}

export function countTagUsage(products: readonly Product[]): TagUsage {
  const counts = (): Map<string, number> => new Map();
  const usage: Record<TagOptionGroup, Map<string, number>> = {
    garmentType: counts(),
    cut: counts(),
    fabric: counts(),
    details: counts(),
    style: counts(),
  };
  for (const product of livingProducts(products)) {
    const { answers } = decodeTagAnswers(product);
    for (const group of tagOptionGroups) {
      for (const value of answerValues(answers, group)) {
        usage[group].set(value, (usage[group].get(value) ?? 0) + 1);
      }
    }
  }
  return usage;
}

/** Each value on a product is a word for itself. */
export function storedTagWords(products: readonly Product[]): LearnedTagWord[] {
  return tagValuesInUse(products).flatMap(({ group, value }) =>
    group === 'sizeGroup' ? [] : { group, value, word: value },
  );
}

/** The products to copy from, the newest first. */
export function confirmedTagCatalog(products: readonly Product[]): CopySource[] {
  return livingProducts(products)
    .filter(({ tagsConfirmedAt }) => tagsConfirmedAt)
    .sort((left, right) => (right.tagsConfirmedAt ?? 0) - (left.tagsConfirmedAt ?? 0))
    .map((product) => ({ name: product.modelName, answers: decodeTagAnswers(product).answers }));
}
