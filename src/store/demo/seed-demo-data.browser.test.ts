import { Dexie } from 'dexie';
import { beforeEach, describe, expect, it } from 'vitest';
import { posDatabase } from '../database';
import { seedDemoData } from './seed-demo-data';

const id = (number: number) => `00000000-0000-4000-9000-${String(number).padStart(12, '0')}`;

beforeEach(async () => {
  await Promise.all(posDatabase.tables.map((table) => table.clear()));
});

describe('seeding the demo', () => {
  it('fills an empty database once', async () => {
    await seedDemoData();
    const products = await posDatabase.products.toArray();
    await seedDemoData();

    expect(products).toHaveLength(4);
    expect(await posDatabase.products.toArray()).toEqual(products);
    expect(await posDatabase.stockLocations.count()).toBe(4);
    expect(await posDatabase.appSettings.get('app')).toMatchObject({ seedVersion: 8 });
  });

  it('writes nothing when one record is refused', async () => {
    Dexie.debug = false; // it would print the refusal that this test wants
    await posDatabase.stockLocations.add({
      id: '00000000-0000-4000-8000-000000000001',
      key: 'store',
      label: 'Магазин',
      kind: 'store',
      isSystem: true,
      isActive: true,
      sortOrder: 0,
      createdAt: 1,
      updatedAt: 1,
    });
    await expect(seedDemoData()).rejects.toThrow();
    expect(await posDatabase.products.count()).toBe(0);
  });

  it('never adds a second shop to records that are already there', async () => {
    await seedDemoData();
    await posDatabase.appSettings.clear();
    await seedDemoData();
    expect(await posDatabase.products.count()).toBe(4);
    const settings = await posDatabase.appSettings.get('app');
    expect(settings?.roleProfiles.map((profile) => profile.role)).toEqual(['owner', 'seller']);
  });

  it('translates the English demo data of early releases in place', async () => {
    const times = { createdAt: 1, updatedAt: 1 };
    await posDatabase.table('products').add({
      id: id(1),
      modelName: '2512 Classic',
      category: 'Shirts',
      searchText: '2512 classic',
      ...times,
    });
    await posDatabase.table('productVariants').add({
      id: id(2),
      productId: id(1),
      color: 'Black',
      size: 'XL',
      defaultWholesalePrice: 250_000,
      defaultRetailPrice: 290_000,
      isActive: true,
      ...times,
    });
    await posDatabase.table('saleLines').add({
      id: id(3),
      saleId: id(4),
      variantId: id(2),
      itemLabel: '2512 Classic / Black / XL',
      quantity: 2,
      unitPrice: 200_000,
      lineTotal: 400_000,
    });
    await posDatabase.table('appSettings').add({
      id: 'app',
      seedVersion: 3,
      roleProfiles: [{ id: id(5), role: 'staff', label: 'Staff profile' }],
      ...times,
    });

    await seedDemoData();

    expect(await posDatabase.products.toArray()).toMatchObject([
      { modelName: '2512 Классик', category: 'Рубашки', notes: null, searchText: '2512 классик рубашки' },
    ]);
    expect(await posDatabase.productVariants.toArray()).toMatchObject([
      { color: 'Чёрный', sizeRangeText: 'XL', variantKey: 'чёрный::xl', defaultUnitCost: 250_000 },
    ]);
    expect(await posDatabase.saleLines.toArray()).toMatchObject([
      {
        itemLabel: '2512 Классик / Чёрный / XL',
        baseUnitPrice: 200_000,
        finalUnitPrice: 200_000,
        unitDiscount: 0,
        costTotal: 0,
        profitTotal: 400_000,
      },
    ]);
    expect(await posDatabase.stockLocations.count()).toBe(4);
    expect(await posDatabase.appSettings.get('app')).toMatchObject({
      seedVersion: 8,
      roleProfiles: [{ id: id(5), role: 'seller', label: 'Профиль продавца' }],
      createdAt: 1,
    });
  });
});
