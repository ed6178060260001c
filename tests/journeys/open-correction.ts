import type { Page } from 'playwright';
import { buildCorrectionDraft } from '../../src/accounting/voids/corrections';
import type { Sale, SaleLine } from '../../src/domain/records/sales';
import { posDatabaseName } from '../../src/store/database';

/** Leaves the draft that the day book makes of a sale, and goes to it by the address that the day book uses. */
export async function openCorrectionOfLatestSale(page: Page): Promise<void> {
  const sales = await readAll<Sale>(page, 'sales');
  const sale = sales.toSorted((left, right) => right.createdAt - left.createdAt)[0]!;
  const saleLines = await readAll<SaleLine>(page, 'saleLines');
  const draft = buildCorrectionDraft(
    sale,
    saleLines.filter(({ saleId }) => saleId === sale.id),
  );
  await page.evaluate(
    ([name, row]) =>
      new Promise<void>((resolve, reject) => {
        const opening = indexedDB.open(name);
        opening.onerror = () => reject(opening.error);
        opening.onsuccess = () => {
          const database = opening.result;
          const writing = database.transaction('saleDrafts', 'readwrite');
          writing.objectStore('saleDrafts').put(row);
          writing.onerror = () => reject(writing.error);
          writing.oncomplete = () => {
            database.close();
            resolve();
          };
        };
      }),
    [posDatabaseName, draft] as const,
  );
  await page.goto(new URL(`/sales/new?draft=${draft.id}`, page.url()).href);
}

function readAll<Row>(page: Page, table: string): Promise<Row[]> {
  return page.evaluate(
    ([name, store]) =>
      new Promise<Row[]>((resolve, reject) => {
        const opening = indexedDB.open(name);
        opening.onerror = () => reject(opening.error);
        opening.onsuccess = () => {
          const database = opening.result;
          const reading = database.transaction(store).objectStore(store).getAll();
          reading.onerror = () => reject(reading.error);
          reading.onsuccess = () => {
            database.close();
            resolve(reading.result);
          };
        };
      }),
    [posDatabaseName, table] as const,
  );
}
