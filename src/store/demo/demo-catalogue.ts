import type { Customer } from '../../domain/records/customers';
import { generateUuid } from '../../domain/records/ids';
import { buildProductSearchText } from '../../domain/records/names';
import { type Product, type ProductVariant, productSchema } from '../../domain/records/products';
import { buildStockLot, type StockLot } from '../../domain/records/stock';
import type { DemoMoments } from './demo-moments';
import { buildDemoCustomer, buildDemoVariant } from './demo-records';

export type DemoCatalogue = ReturnType<typeof buildDemoCatalogue>;

export function buildDemoCatalogue({ twoDaysAgo, yesterday }: DemoMoments) {
  const products = {
    classic: buildProduct('2512 Классик', 'Рубашки', 'Ходовая модель для оптовых продаж.', twoDaysAgo),
    linen: buildProduct('2345 Лён', 'Рубашки', null, twoDaysAgo),
    kids: buildProduct('Kids Soft', 'Детское', null, yesterday),
    basic: buildProduct('City Basic', 'Повседневное', null, yesterday),
  };
  const variants = {
    blackClassic: buildVariant(
      products.classic,
      'Чёрный',
      '2XL-5XL',
      [165_000, 250_000, 290_000],
      twoDaysAgo,
    ),
    sandClassic: buildVariant(
      products.classic,
      'Песочный',
      '2XL-5XL',
      [160_000, 245_000, 285_000],
      twoDaysAgo,
    ),
    blueLinen: buildVariant(products.linen, 'Синий', '48-52', [120_000, 195_000, 225_000], yesterday),
    pinkKids: buildVariant(products.kids, 'Розовый', '6-10', [75_000, 110_000, 135_000], yesterday),
    oliveBasic: buildVariant(products.basic, 'Оливковый', 'M-L', [90_000, 140_000, 180_000], yesterday),
  };
  const lots = {
    blackClassic: buildLot(variants.blackClassic, 'Партия для C1', twoDaysAgo),
    blueLinen: buildLot(variants.blueLinen, 'Приход сразу в магазин', yesterday),
    pinkKids: buildLot(variants.pinkKids, 'Партия на витрину', yesterday),
  };
  return { products, variants, lots };
}

function buildProduct(modelName: string, category: string, notes: string | null, createdAt: number): Product {
  return productSchema.parse({
    id: generateUuid(),
    modelName,
    searchText: buildProductSearchText(modelName, category),
    category,
    notes,
    createdAt,
    updatedAt: createdAt,
  });
}

function buildVariant(
  product: Product,
  color: string,
  sizeRangeText: string,
  [defaultUnitCost, defaultWholesalePrice, defaultRetailPrice]: [number, number, number],
  createdAt: number,
): ProductVariant {
  return buildDemoVariant({
    id: generateUuid(),
    productId: product.id,
    productName: product.modelName,
    color,
    sizeRangeText,
    defaultUnitCost,
    defaultWholesalePrice,
    defaultRetailPrice,
    createdAt,
  });
}

function buildLot(variant: ProductVariant, note: string, createdAt: number): StockLot {
  return buildStockLot({
    variantId: variant.id,
    unitCost: variant.defaultUnitCost,
    originType: 'receive',
    note,
    createdAt,
  });
}

export type DemoCustomers = ReturnType<typeof buildDemoCustomers>;

export function buildDemoCustomers({ twoDaysAgo, yesterday }: DemoMoments) {
  return {
    newcomer: buildNumberedCustomer(1, twoDaysAgo),
    debtor: buildNumberedCustomer(2, yesterday),
    regular: buildNumberedCustomer(3, yesterday),
  };
}

function buildNumberedCustomer(number: number, createdAt: number): Customer {
  return buildDemoCustomer({
    id: generateUuid(),
    name: `Демо-клиент ${number}`,
    shopName: `Демо-лавка ${number}`,
    phone: `+998 00 000 000${number}`,
    createdAt,
  });
}
