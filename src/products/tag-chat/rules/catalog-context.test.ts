/*
 * Checks what four sample products teach the chat: usage counts, words and sources to copy from. D
 * is merged into A and must leave no trace in any of them.
 */
import { expect, test } from 'vitest';
import { describeProducts } from '../../../catalog/attributes/described-products';
import { sampleProduct } from '../../../domain/commands/sample-records';
import { confirmedTagCatalog, countTagUsage, storedTagWords } from './catalog-context';

const products = describeProducts([
  sampleProduct({
    modelName: 'A',
    garmentType: 'pants',
    tags: ['details:карман', 'Хит'],
    tagsConfirmedAt: 1,
  }),
  sampleProduct({
    modelName: 'B',
    garmentType: 'pants',
    tags: ['fabric:Пике', 'sizeGroup:ботал'],
    tagsConfirmedAt: 2,
  }),
  sampleProduct({ modelName: 'C', tags: ['fabric:пике'] }),
  sampleProduct({ modelName: 'D', mergedIntoProductId: 'A', tags: ['cut:мом'], tagsConfirmedAt: 3 }),
]);

test('merged products teach nothing', () => {
  const { garmentType, cut, fabric } = countTagUsage(products);
  // The count for Пике is 1, because the пике of C is not added to it.
  expect([garmentType.get('pants'), cut.size, fabric.get('Пике')]).toEqual([2, 0, 1]);
  // Neither the tag without a kind, Хит, nor the size group becomes a word.
  expect(storedTagWords(products)).toEqual([
    { group: 'details', value: 'карман', word: 'карман' },
    { group: 'fabric', value: 'Пике', word: 'Пике' },
  ]);
});

test('what can be copied comes newest first', () => {
  // C was never confirmed, so it is missing here.
  expect(confirmedTagCatalog(products).map(({ name }) => name)).toEqual(['B', 'A']);
});
