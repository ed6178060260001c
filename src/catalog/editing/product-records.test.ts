import { describe, expect, test } from 'vitest';
import { sampleId, sampleProduct, sampleVariant } from '../../domain/commands/sample-records';
import { initialStockQuantitiesByVariant } from './initial-stock';
import { mergeTypedProduct, type ProductInput, productInputOf, validateProductInput } from './product-input';
import {
  applyProductEdit,
  buildProductWithAccountingVariant,
  buildProductWithColorVariants,
} from './product-records';

const input: ProductInput = {
  modelName: '  Kids Soft ',
  category: ' Куртка  LC ',
  colors: [' Красный ', 'красный', ' ', 'Синий'],
  sizeRangeText: '42–56',
  piecesPerPack: 0,
  notes: ' ',
  defaultUnitCost: 75_000,
  defaultWholesalePrice: 110_000,
  defaultRetailPrice: 135_000,
};
const now = 5;

test('texts are cleaned, and a colour counts once however it is written', () => {
  expect(validateProductInput(input)).toEqual({
    ...input,
    modelName: 'Kids Soft',
    category: 'Куртка LC',
    colors: ['Красный', 'Синий'],
    piecesPerPack: null,
    notes: null,
  });
});

test.each<[Partial<ProductInput>, string]>([
  [{ modelName: '  ' }, 'Заполните поле «Название / код».'],
  [{ modelName: 'а'.repeat(121) }, 'Максимальная длина поля «Название / код» — 120 символов.'],
  [{ category: 'а'.repeat(81) }, 'Максимальная длина поля «Тип + бренд» — 80 символов.'],
  [{ colors: ['а'.repeat(81)] }, 'Максимальная длина поля «Цвет» — 80 символов.'],
  [
    { colors: Array.from({ length: 513 }, (_, index) => `${index}`) },
    'У товара может быть не более 512 цветов.',
  ],
])('what does not fit is refused: %#', (changes, message) => {
  expect(() => validateProductInput({ ...input, ...changes })).toThrow(message);
});

test('stock in total lies on one variant without a colour, stock by colour on one for each', () => {
  const total = buildProductWithAccountingVariant(input, now);
  expect(total.product).toMatchObject({
    colors: ['Красный', 'Синий'],
    searchText: 'kids soft куртка lc красный синий',
  });
  expect(total.variants).toMatchObject([
    {
      productId: total.product.id,
      color: null,
      variantKey: '__empty__',
      searchText: 'куртка lc kids soft 42–56',
    },
  ]);
  expect(buildProductWithColorVariants(input, now).variants).toMatchObject([
    { color: 'Красный', variantKey: 'красный', defaultRetailPrice: 135_000 },
    { color: 'Синий', variantKey: 'синий' },
  ]);
  expect(() => buildProductWithColorVariants({ ...input, colors: [' '] }, now)).toThrow(
    'добавьте хотя бы один цвет',
  );
});

describe('an edit', () => {
  const black = sampleVariant({ color: 'чёрный', defaultWholesalePrice: 100 });
  const white = sampleVariant({
    id: sampleId(20),
    color: 'белый',
    defaultWholesalePrice: 120,
    createdAt: 2_000,
  });
  const stored = { product: sampleProduct({ tags: ['cut:slim'] }), variants: [black, white] };
  const pricesAfter = (changes: Partial<ProductInput>, variants = stored.variants) =>
    applyProductEdit(
      { ...stored, variants },
      { ...productInputOf(stored.product, variants), ...changes },
      now,
    ).variants.map(({ defaultWholesalePrice }) => defaultWholesalePrice);

  test('leaves each variant its own price until the price is changed', () => {
    expect(pricesAfter({ modelName: 'Куртка 2' })).toEqual([100, 120]);
    expect(pricesAfter({ defaultWholesalePrice: 110 })).toEqual([110, 110]);
  });

  test('gives all variants what was entered when none stands for the others', () => {
    const merged = stored.variants.map((variant) => ({ ...variant, mergedIntoVariantId: sampleId(90) }));
    expect(pricesAfter({ defaultWholesalePrice: 100 }, merged)).toEqual([100, 100]);
  });

  test('finds the variants by the new name, and keeps the tags', () => {
    const { product, variants } = applyProductEdit(stored, { ...input, modelName: 'Парка' }, now);
    expect(product).toMatchObject({
      modelName: 'Парка',
      tags: ['cut:slim'],
      createdAt: 1_000,
      updatedAt: now,
    });
    expect(variants.map(({ searchText }) => searchText)).toEqual([
      'куртка lc парка чёрный 42–56',
      'куртка lc парка белый 42–56',
    ]);
  });

  test('gives a product without variants its first one', () => {
    expect(applyProductEdit({ ...stored, variants: [] }, input, now).variants).toMatchObject([
      { color: null, isActive: true, createdAt: now },
    ]);
  });

  test('writes only what was typed over what another phone has changed since', () => {
    const opened = productInputOf(stored.product, stored.variants);
    const typed = { ...opened, colors: ['Хаки'], defaultRetailPrice: 150 };
    const meanwhile = { ...opened, colors: ['Бордо'], defaultUnitCost: 90_000 };
    expect(mergeTypedProduct({ typed, opened, stored: meanwhile })).toEqual({
      ...meanwhile,
      colors: ['Хаки', 'Бордо'],
      defaultRetailPrice: 150,
    });
  });
});

describe('entered quantities', () => {
  const byColor = buildProductWithColorVariants(input, now).variants;
  const total = buildProductWithAccountingVariant(input, now).variants;
  const red = { color: 'Красный', quantity: 5 };

  test('go to the variants of their colours', () => {
    expect(
      initialStockQuantitiesByVariant('by-color', byColor, [red, { color: 'Синий', quantity: 0 }]),
    ).toEqual([{ variantId: byColor[0]?.id, quantity: 5 }]);
    expect(initialStockQuantitiesByVariant('total', total, [{ color: null, quantity: 7 }])).toEqual([
      { variantId: total[0]?.id, quantity: 7 },
    ]);
  });

  test.each([
    ['total', [{ color: null, quantity: 0 }], 'Укажите начальный остаток больше нуля.'],
    ['total', [red, red], 'Не удалось подготовить учетную позицию'],
    ['by-color', [{ color: 'красный', quantity: 5 }], 'Не удалось найти созданный цветовой вариант'],
  ] as const)('are refused in stock %s: %#', (mode, quantities, message) => {
    const variants = mode === 'total' ? total : byColor;
    expect(() => initialStockQuantitiesByVariant(mode, variants, quantities)).toThrow(message);
  });
});
