import { expect, test } from 'vitest';
import { sampleId, sampleProduct, sampleVariant } from '../../domain/commands/sample-records';
import type { GarmentType, Season } from '../../domain/records/products';
import { catalogAttributeDefaults, guessProductAttributes } from './attribute-guess';
import { describeProducts } from './described-products';

const guess = (modelName: string, category: string | null = null) =>
  guessProductAttributes({ product: { modelName, category, notes: null }, variants: [] });

test.each<[string, Season | null, GarmentType | null, string?]>([
  ['Пуховик зимний', 'winter', 'puffer', 'пуховик'],
  ['Шорты', 'summer', 'shorts', 'шорты'],
  ['Капри', 'summer', 'pants', 'капри'],
  ['Каприз', null, null],
  ['Куртка на меху', null, 'jacket', 'куртка'],
  ['Пальто фиолетовое', null, 'coat', 'пальто'],
  ['Куртка каштановая', null, 'jacket', 'куртка'],
  ['Платье летнее', 'summer', 'dress', 'платье'],
  ['Штаны', null, 'pants', 'штаны'],
  ['Изабель', null, null],
  ['Термобельё', null, 'underwear', 'термобельё'],
  ['Бельё', null, 'underwear', 'бельё'],
  ['Юбка костюмка', null, 'skirt', 'юбка'],
  ['Жилет костюмный', null, 'vest', 'жилет'],
  ['Костюм спортивный', null, 'suit', 'костюм'],
  ['Брюки джинсовые', null, 'jeans', 'джинсовые'],
  ['Джинсовая куртка', null, 'jacket', 'куртка'],
  ['Джинсовые шорты', 'summer', 'shorts', 'шорты'],
  ['Sweat-shirt', null, 'hoodie', 'sweat shirt'],
  ["Erkaklar ko'ylagi, ko'ylak", null, 'shirt', 'koʻylak'],
  ['2620', null, null],
])('%s: %s, %s', (modelName, season, garmentType, word) => {
  expect(guess(modelName)).toMatchObject({
    season,
    garmentType,
    garmentTypeReason: word ? { kind: 'keyword', word } : null,
    sizeRuns: [],
    sizeRunReason: null,
  });
});

test('the reason names the word that tells the season, not one that only looks like it', () => {
  expect(guess('Платье фиолетовое, лето').seasonReason).toEqual({ kind: 'keyword', word: 'лето' });
});

test('the category says more about the type than the name', () => {
  expect(guess('Брюки', 'Джинсы')).toMatchObject({
    garmentType: 'jeans',
    garmentTypeReason: { kind: 'category', category: 'Джинсы' },
  });
});

const merged = { mergedIntoVariantId: sampleId(90) };
const sized = (sizeRangeText: string | null, changes = {}) => sampleVariant({ sizeRangeText, ...changes });

test('the three most frequent size runs of the variants count, merged ones left out', () => {
  const variants = [
    ...['58-62', '42-56', '42-56', 'S-XL', '3XL', '3'].map((size) => sized(size)),
    ...['M-XXL', 'M-XXL', 'M-XXL'].map((size) => sized(size, merged)),
  ];
  expect(guessProductAttributes({ product: sampleProduct({}), variants })).toMatchObject({
    sizeRuns: ['42–56', '58–62', 'S–XL'],
    sizeRunReason: { kind: 'variantSize', text: '42-56' },
  });
});

test('where a product says nothing, it is taken for what most tagged products are', () => {
  const tagged = { tagsConfirmedAt: 1 };
  const products = [
    sampleProduct({ ...tagged, garmentType: 'coat', sizeRuns: ['S–XL'] }),
    sampleProduct({ ...tagged, garmentType: 'sweater', sizeRuns: ['42–56', '58–62'] }),
    sampleProduct({ ...tagged, garmentType: 'sweater', sizeRuns: ['42–56'] }),
    ...[1, 2, 3].map(() => sampleProduct({ garmentType: 'dress', sizeRuns: ['46'] })),
    ...[1, 2, 3].map(() =>
      sampleProduct({ ...tagged, garmentType: 'skirt', mergedIntoProductId: sampleId(91) }),
    ),
  ];
  const defaults = catalogAttributeDefaults(describeProducts(products));
  const product = sampleProduct({ modelName: '2620', category: null, notes: null });

  expect(guessProductAttributes({ product, variants: [sized(null)], defaults })).toMatchObject({
    garmentType: 'sweater',
    garmentTypeReason: { kind: 'catalogDefault' },
    sizeRuns: ['42–56'],
    sizeRunReason: { kind: 'catalogDefault' },
  });
});
