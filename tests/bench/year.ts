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
  receipts: 30_000,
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

/**
 * One year of a busy shop, the same at every run, through the same schemas as the app's own records. In an older shop the
 * goods of earlier years are archived, and most customers of back then have not come since: only the best seller and the
 * best customer have been there all the time.
 */
export function buildYear(now: number, yearsAgo: number): Tables {
  const random = randomSource(20261222 + yearsAgo);
  const size = yearSize;
  const idOf = (kind: number, name: keyof typeof yearSize, index: number) =>
    yearId(kind, yearsAgo * size[name] + index);
  const at = (share: number) => Math.floor(now - (yearsAgo + 1 - share) * 365 * day - (1 - share) * day);
  const stamps = (time: number) => ({ createdAt: time, updatedAt: time });

  const products = times(size.products, (index) => {
    const modelName = `${models[index % 10]} ${cuts[index % 8]} ${100 + index}`;
    const category = models[index % 10] ?? null;
    const searchText = modelName.toLowerCase();
    return {
      id: idOf(1, 'products', index),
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
      id: idOf(2, 'variants', index),
      productId: product?.id,
      color,
      sizeRangeText: '46-54',
      piecesPerPack: 10,
      searchText: `${product?.searchText} ${color}`,
      variantKey: color,
      defaultUnitCost: price - 20_000,
      defaultWholesalePrice: price,
      defaultRetailPrice: price + 30_000,
      isActive: yearsAgo === 0,
      ...stamps(at(0)),
    };
  });
  const stockLots = times(size.lots, (index) => {
    const variant = variants[index % variants.length];
    const createdAt = at(index / size.lots / 2);
    const origin = { originType: 'receive', originRef: variant?.productId, note: null };
    return {
      id: idOf(3, 'lots', index),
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
      id: idOf(4, 'customers', index),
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
  const stockMovements: object[] = times(size.receipts, (index) => {
    const lot = stockLots[index % stockLots.length];
    const createdAt = lot?.createdAt ?? 0;
    const isBestSeller = yearsAgo === 0 && index === 0;
    const what = {
      variantId: lot?.variantId,
      lotId: lot?.id,
      movementType: 'receive',
      quantityDelta: isBestSeller ? 1_000_000 : 100,
      refSaleId: null,
    };
    return { id: idOf(5, 'receipts', index), ...movement, ...what, dayKey: toDayKey(createdAt), createdAt };
  });
  const sales: object[] = [];
  const saleLines: object[] = [];
  const saleLineLotAllocations: object[] = [];
  const payments: object[] = [];
  const paymentAllocations: object[] = [];
  for (let index = 0; index < size.sales; index += 1) {
    const createdAt = at(index / size.sales);
    const dayKey = toDayKey(createdAt);
    const saleId = idOf(6, 'sales', index);
    const someCustomer = random.upTo(10) < 7 ? idOf(4, 'customers', random.upTo(size.customers)) : null;
    const customerId = index % 100 === 0 ? bestCustomerId : someCustomer;
    const lineCount = index % 3 === 0 ? 4 : 3;
    let total = 0;
    for (let line = 0; line < lineCount; line += 1) {
      const position = saleLines.length;
      const someLot = random.upTo(size.lots);
      const isBestSeller = line === 0 && index % 10 === 0;
      const lotIndex = isBestSeller ? 0 : someLot;
      const variant = variants[lotIndex % variants.length];
      const variantId = isBestSeller ? yearId(2, 0) : variant?.id;
      const lotId = isBestSeller ? yearId(3, 0) : stockLots[lotIndex]?.id;
      const unitCost = stockLots[lotIndex]?.unitCost;
      const quantity = 1 + random.upTo(10);
      const price = variant?.defaultWholesalePrice ?? 0;
      const costTotal = (unitCost ?? 0) * quantity;
      const lineId = idOf(7, 'lines', position);
      const goods = {
        variantId,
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
      const take = { lotId, quantity, unitCost, costTotal };
      saleLineLotAllocations.push({ id: idOf(8, 'lines', position), saleLineId: lineId, ...take, createdAt });
      const what = { variantId, lotId, movementType: 'sale', quantityDelta: -quantity };
      stockMovements.push({
        id: idOf(9, 'lines', position),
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
    const paymentId = idOf(10, 'sales', index);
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
    paymentAllocations.push({ id: idOf(11, 'sales', index), paymentId, saleId, amount: paid, createdAt });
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

/** The rows of a table are alike: what the schema adds to the first, it adds to all of them. */
export function parseTables(tables: Record<string, readonly object[]>): Tables {
  return Object.fromEntries(
    Object.entries(tables).map(([name, rows]) => {
      const parsed = recordSchemas[name as keyof TableRecords].parse(rows[0]);
      return [name, rows.map((row) => ({ ...parsed, ...row }))];
    }),
  );
}

export function times<Item>(count: number, build: (index: number) => Item): Item[] {
  return Array.from({ length: count }, (_none, index) => build(index));
}
