import type { Page } from 'playwright';
import { expect, test } from 'vitest';
import { serveBuiltApp } from './app';

const link = `https://example.uz/${'kurtka_zimnyaya_'.repeat(20)}`;
const texts = [
  'modelName',
  'category',
  'color',
  'sizeRangeText',
  'notes',
  'name',
  'shopName',
  'phone',
  'itemLabel',
  'label',
];

test('a link pasted into any text leaves the navigation under the thumb', async () => {
  const app = await serveBuiltApp();
  try {
    const page = await app.openDemo();
    const [productId, customerId, purchaseId, supplierId] = await page.evaluate(pasteEverywhere, {
      link,
      texts,
    });
    const details = [
      `products/${productId}`,
      `customers/${customerId}`,
      `purchases/${purchaseId}`,
      `suppliers/${supplierId}`,
    ];
    for (const path of ['', 'sales/new', 'products', 'customers', 'purchases', ...details]) {
      await page.goto(new URL(`/${path}`, page.url()).href);
      await page.getByRole('main').getByText('https://example.uz/').first().waitFor();
      expect(await widthOf(page), path).toBe(390);
    }
    await page.getByRole('link', { name: 'Товары' }).tap();
    await page.getByLabel('Поиск товаров').fill(link);
    await page.getByText('По запросу').waitFor();
    expect(await widthOf(page), 'nothing found').toBe(390);
  } finally {
    await app.close();
  }
});

const widthOf = (page: Page) => page.evaluate(() => document.documentElement.scrollWidth);

/** As long as the fields take it. Returns the first product, customer, purchase and supplier. */
async function pasteEverywhere({
  link,
  texts,
}: {
  link: string;
  texts: readonly string[];
}): Promise<IDBValidKey[]> {
  const [{ name = '' } = {}] = await indexedDB.databases();
  const opening = indexedDB.open(name);
  await new Promise((done) => opening.addEventListener('success', done));
  const tables = ['products', 'customers', 'purchases', 'suppliers'];
  const others = ['productVariants', 'purchaseLines', 'stockLocations', 'saleLines'];
  const transaction = opening.result.transaction([...tables, ...others], 'readwrite');
  const firstIds: IDBValidKey[] = [];
  for (const table of [...tables, ...others]) {
    const rows = transaction.objectStore(table).openCursor();
    rows.addEventListener('success', () => {
      const cursor = rows.result;
      if (cursor === null) return;
      if (tables.includes(table)) firstIds[tables.indexOf(table)] ??= cursor.primaryKey;
      const pasted = texts.filter((text) => typeof cursor.value[text] === 'string');
      const entries = pasted.map((text) => [text, link.slice(0, text === 'name' ? 120 : 80)]);
      cursor.update({ ...cursor.value, ...Object.fromEntries(entries) });
      cursor.continue();
    });
  }
  await new Promise((done) => transaction.addEventListener('complete', done));
  return firstIds;
}
