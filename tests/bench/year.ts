import { toDayKey } from '../../src/domain/format/days';
import {
  buildDefaultContainers,
  buildStoreLocation,
  defaultStoreLocationId,
} from '../../src/domain/records/locations';
import { recordSchemas, type TableRecords } from '../../src/domain/records/record-schemas';
import { buildDefaultRoleProfiles, buildDemoSettings } from '../../src/store/demo/demo-data-set';
import { randomSource } from '../random';

export const yearSize = {
  products: 3_000,
  variants: 9_000,
  lots: 12_000,
  customers: 1_500,
  sales: 30_000,
  lines: 100_000,
};

export type Tables = { [Name in keyof TableRecords]?: TableRecords[Name][] };

const day = 86_400_000;
const models = [
  'Брюки',
  'Джинсы',
  'Куртка',
  'Пальто',
  'Рубашка',
  'Платье',
  'Свитер',
  'Юбка',
  'Худи',
  'Жилет',
];
const cuts = ['классика', 'слим', 'палаццо', 'карго', 'оверсайз', 'клёш', 'зауженные', 'прямые'];
const colours = ['чёрный', 'синий', 'серый', 'бежевый', 'белый', 'хаки'];
const names = [
  'Акмаль',
  'Дилноза',
  'Жасур',
  'Мадина',
  'Рустам',
  'Севара',
  'Тимур',
  'Умида',
  'Фарход',
  'Шахноза',
];

/** Years of a busy shop, the same at every run, through the same schemas as the app's own records. */
export function buildYears(now: number, years: number): Tables {
  const random = randomSource(20261222);
  const size = Object.fromEntries(
    Object.entries(yearSize).map(([name, count]) => [name, count * years]),
  ) as typeof yearSize;
  const at = (share: number) => Math.floor(now - years * 365 * day + share * (years * 365 - 1) * day);
  const stamps = (time: number) => ({ createdAt: time, updatedAt: time });

  const products = times(size.products, (index) => {
    const modelName = `${models[index % 10]} ${cuts[index % 8]} ${100 + index}`;
    const category = models[index % 10] ?? null;
    const searchText = modelName.toLowerCase();
    return {
      id: yearId(1, index),
      modelName,
      category,
      searchText,
      colors: colours.slice(0, 3),
      notes: null,
      ...stamps(at(0)),
    };
  });
  const variants = times(size.variants, (index) => {
    const product = products[index % products.length];
    const color = colours[index % 6] ?? '';
    const price = 80_000 + random.upTo(40) * 5_000;
    return {
      id: yearId(2, index),
      productId: product?.id,
      color,
      sizeRangeText: '46-54',
      piecesPerPack: 10,
      searchText: `${product?.searchText} ${color}`,
      variantKey: color,
      defaultUnitCost: price - 20_000,
      defaultWholesalePrice: price,
      defaultRetailPrice: price + 30_000,
      isActive: true,
      ...stamps(at(0)),
    };
  });
  const stockLots = times(size.lots, (index) => {
    const variant = variants[index % variants.length];
    const createdAt = at(index / size.lots / 2);
    const origin = { originType: 'receive', originRef: variant?.productId, note: null };
    return {
      id: yearId(3, index),
      variantId: variant?.id,
      unitCost: variant?.defaultUnitCost,
      ...origin,
      createdAt,
    };
  });
  const customers = times(size.customers, (index) => {
    const name = `${names[index % 10]} ${index}`;
    const phone = `+998 90 ${String(1_000_000 + index * 37)}`;
    const contact = { name, shopName: index % 3 ? null : `Ряд ${index % 40}`, phone };
    return {
      id: yearId(4, index),
      ...contact,
      searchText: `${name} ${phone}`.toLowerCase(),
      ...stamps(at(0)),
    };
  });

  const movement = {
    reason: null,
    countedOnHand: null,
    note: null,
    transferGroupId: null,
    locationId: defaultStoreLocationId,
  };
  const stockMovements: object[] = times(30_000 * years, (index) => {
    const lot = stockLots[index % stockLots.length];
    const createdAt = lot?.createdAt ?? 0;
    const isBestSeller = index === 0;
    const what = {
      variantId: lot?.variantId,
      lotId: lot?.id,
      movementType: 'receive',
      quantityDelta: isBestSeller ? 20_000 * years : 100,
      refSaleId: null,
    };
    return { id: yearId(5, index), ...movement, ...what, dayKey: toDayKey(createdAt), createdAt };
  });
  const sales: object[] = [];
  const saleLines: object[] = [];
  const saleLineLotAllocations: object[] = [];
  const payments: object[] = [];
  const paymentAllocations: object[] = [];
  for (let index = 0; index < size.sales; index += 1) {
    const createdAt = at(index / size.sales);
    const dayKey = toDayKey(createdAt);
    const saleId = yearId(6, index);
    const someCustomer = random.upTo(10) < 7 ? yearId(4, random.upTo(size.customers)) : null;
    const customerId = index % 100 === 0 ? bestCustomerId : someCustomer;
    const lineCount = index % 3 === 0 ? 4 : 3;
    let total = 0;
    for (let line = 0; line < lineCount; line += 1) {
      const position = saleLines.length;
      const someLot = random.upTo(size.lots);
      const lotIndex = line === 0 && index % 10 === 0 ? 0 : someLot;
      const lot = stockLots[lotIndex];
      const variant = variants[lotIndex % variants.length];
      const quantity = 1 + random.upTo(10);
      const price = variant?.defaultWholesalePrice ?? 0;
      const costTotal = (lot?.unitCost ?? 0) * quantity;
      const lineId = yearId(7, position);
      const goods = {
        variantId: variant?.id,
        itemLabel: products[lotIndex % products.length]?.modelName,
        colorNote: null,
      };
      const amounts = {
        baseUnitPrice: price,
        finalUnitPrice: price,
        unitDiscount: 0,
        lineTotal: price * quantity,
      };
      const cost = { costTotal, profitTotal: price * quantity - costTotal };
      saleLines.push({ id: lineId, saleId, ...goods, quantity, ...amounts, ...cost });
      const take = { lotId: lot?.id, quantity, unitCost: lot?.unitCost, costTotal };
      saleLineLotAllocations.push({ id: yearId(8, position), saleLineId: lineId, ...take, createdAt });
      const what = { variantId: variant?.id, lotId: lot?.id, movementType: 'sale', quantityDelta: -quantity };
      stockMovements.push({
        id: yearId(9, position),
        ...movement,
        ...what,
        refSaleId: saleId,
        dayKey,
        createdAt,
      });
      total += price * quantity;
    }
    const paid = customerId && random.upTo(4) === 0 ? Math.floor(total / 2) : total;
    sales.push({
      id: saleId,
      status: 'finalized',
      saleType: customerId ? 'wholesale' : 'retail',
      originType: 'sale',
      customerId,
      dayKey,
      note: null,
      subtotal: total,
      total,
      paidTotal: paid,
      debtRemaining: total - paid,
      voidedBySaleId: null,
      voidsSaleId: null,
      voidReason: null,
      ...stamps(createdAt),
      finalizedAt: createdAt,
    });
    const paymentId = yearId(10, index);
    const subject = {
      saleId,
      customerId,
      dayKey,
      amount: paid,
      kind: 'sale-time',
      method: 'cash',
      note: null,
    };
    payments.push({ id: paymentId, ...subject, createdAt });
    paymentAllocations.push({ id: yearId(11, index), paymentId, saleId, amount: paid, createdAt });
  }

  const tables = {
    products,
    productVariants: variants,
    stockLots,
    customers,
    stockMovements,
    sales,
    saleLines,
    saleLineLotAllocations,
    payments,
    paymentAllocations,
    stockLocations: [buildStoreLocation(at(0)), ...buildDefaultContainers(at(0))],
    appSettings: [buildDemoSettings(buildDefaultRoleProfiles(), at(0), now)],
  };
  return parseTables(tables);
}

/** He buys every hundredth time. */
export const bestCustomerId = yearId(4, 0);

/** Every tenth sale holds one. */
export const bestProductId = yearId(1, 0);

/** The same row of the same table has the same id wherever the year is built. */
export function yearId(kind: number, index: number): string {
  return `${kind.toString(16).padStart(8, '0')}-0000-4000-8000-${index.toString(16).padStart(12, '0')}`;
}

export function parseTables(tables: Record<string, readonly object[]>): Tables {
  return Object.fromEntries(
    Object.entries(tables).map(([name, rows]) => {
      const schema = recordSchemas[name as keyof TableRecords];
      return [name, rows.map((row) => schema.parse(row))];
    }),
  );
}

export function times<Item>(count: number, build: (index: number) => Item): Item[] {
  return Array.from({ length: count }, (_none, index) => build(index));
}
