import { expect, test } from 'vitest';
import { sampleProduct, sampleVariant } from '../../domain/commands/sample-records';
import { testId, testNow } from '../../store/test-device';
import { testPurchase, testPurchaseLine, testReceipt, testSupplier } from '../procurement-fixtures';
import { matchCatalogProductByModelName, pickLinkedVariant, productWithLineColor } from './receipt-catalogue';
import { latestReceiptForPrefill } from './receipt-order';

const product = sampleProduct({ colors: ['Чёрный'] });
const black = sampleVariant({ id: testId(301), color: 'Чёрный', sizeRangeText: 'M-L' });
const blue = sampleVariant({ id: testId(302), color: 'Синий' });
const away = sampleVariant({ id: testId(303), color: 'Белый', isActive: false });

test.each<[string, string | null, Partial<Parameters<typeof pickLinkedVariant>[0]>]>([
  ['of the line’s colour, however it is written', black.id, { preferredColor: ' чёрный ' }],
  [
    'of its colour, which now comes in other sizes',
    black.id,
    { preferredColor: 'Чёрный', preferredSizeRangeText: 'XL' },
  ],
  ['that is the only one left', blue.id, { productVariants: [blue, away], preferredSizeRangeText: 'XL' }],
  ['of another colour is none', null, { productVariants: [blue, away], preferredColor: 'Красный' }],
  ['is never guessed', null, {}],
  [
    'that was put away comes back with its colour',
    away.id,
    { productVariants: [blue, away], preferredColor: 'Белый' },
  ],
  ['that was chosen must be for sale', null, { linkedVariantId: away.id }],
  [
    'that the line has already may be put away',
    away.id,
    { linkedVariantId: away.id, allowInactiveLinkedVariant: true },
  ],
  ['of another product is none', null, { linkedProductId: testId(304) }],
])('the variant %s', (_name, id, wanted) => {
  const productVariants = [black, blue, away];
  expect(pickLinkedVariant({ productVariants, linkedProductId: product.id, ...wanted })?.id ?? null).toBe(id);
});

test('a name finds its product while only one that is sold has it', () => {
  const twin = sampleProduct({ id: testId(305), modelName: ' КУРТКА ' });
  const statusOf = (productVariants: (typeof black)[]) =>
    matchCatalogProductByModelName({ modelName: 'Куртка', products: [product, twin], productVariants })
      .status;
  expect(statusOf([away])).toBe('none');
  expect(statusOf([black])).toBe('matched');
  expect(statusOf([black, { ...blue, productId: twin.id }])).toBe('ambiguous');
});

test('a name finds its product whichever apostrophe it is written with, and its own before another', () => {
  const products = ['Do‘ppi', "Do'ppi"].map((modelName, index) =>
    sampleProduct({ id: testId(305 + index), modelName }),
  );
  const productVariants = products.map(({ id }) => ({ ...black, id: `${id}`, productId: id }));
  const find = (modelName: string, count: number) =>
    matchCatalogProductByModelName({ modelName, products: products.slice(0, count), productVariants })
      .product;
  expect(find("Do'ppi", 1)).toBe(products[0]);
  expect(find("Do'ppi", 2)).toBe(products[1]);
});

test('a product learns a new colour and stays as it is for one that it has', () => {
  const colored = (color: string | null, ofProduct = product) =>
    productWithLineColor({
      product: ofProduct,
      productVariants: [black, blue],
      line: testPurchaseLine({ color }),
      now: testNow,
    });
  expect(colored('чёрный')).toBeNull();
  expect(colored('Черный')).toBeNull();
  expect(colored(null)).toBeNull();
  expect(colored('Синий')).toMatchObject({ colors: ['Чёрный', 'Синий'], searchText: 'куртка чёрный синий' });

  const namedByVariants = sampleProduct({ colors: [] });
  expect(colored('Чёрный', namedByVariants)).toBeNull();
  expect(colored('Белый', namedByVariants)?.colors).toEqual(['Чёрный', 'Синий', 'Белый']);
});

test('a new receipt starts from the last one of its product in the same money, else of its supplier', () => {
  const suppliers = [
    testSupplier(),
    testSupplier({ id: testId(401) }),
    testSupplier({ id: testId(402), currency: 'KGS' }),
  ];
  const purchases = suppliers.map(({ id }, index) =>
    testPurchase({ id: testId(410 + index), supplierId: id }),
  );
  const goods = { productId: product.id, variantId: black.id };
  const receipts = [
    testReceipt({ id: testId(420), purchaseId: testId(410), createdAt: 1 }),
    testReceipt({ id: testId(421), purchaseId: testId(411), createdAt: 2, ...goods }),
    testReceipt({ id: testId(422), purchaseId: testId(412), createdAt: 3, ...goods }),
    testReceipt({ id: testId(423), purchaseId: testId(410), createdAt: 4, voidedAt: 5 }),
  ];
  const prefillFor = (linkedProductId: string | null) =>
    latestReceiptForPrefill({ purchases, suppliers, receipts, supplierId: testId(101), linkedProductId })?.id;
  expect(prefillFor(product.id)).toBe(testId(421));
  expect(prefillFor(null)).toBe(testId(420));
});
