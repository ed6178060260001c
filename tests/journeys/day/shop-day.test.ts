/*
 * Plays one working day on two phones, an owner's and a seller's, against a test server, once for
 * each language of the app. Every step is done through the screens and then entered by hand in a
 * notebook of expected figures. After a step the phone that did it is usually looked through; at
 * the main points both phones and the server's rows are compared with the notebook. In the offline
 * part the owner writes in a copy of the notebook, which is merged before the next comparison. The
 * steps build on one another, so their order and amounts cannot be changed singly.
 */
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { supportedUiLocales, type UiLocale } from '../../../src/domain/text/translate';
import { createBusiness, listOf } from '../../server/business';
import { startTestServer, type TestServer } from '../../server/server';
import { type ModelHub, startModelHub } from '../../speech/model-hub';
import { writeSpokenFile } from '../../speech/spoken-file';
import { type BuiltApp, serveBuiltApp } from '../app';
import {
  china,
  classic,
  debtor,
  kids,
  linen,
  type Notebook,
  newcomer,
  newNotebook,
  noteReturn,
  noteSale,
  regular,
} from './notebook';
import { payOutAdvance, printReceipt, spend, tagForSummer, takePayment, voidSale } from './office';
import { meet, type Phone, signIn } from './phone';
import { loadCargo, orderGoods, paySupplier, receiveCargo } from './purchases';
import { correctSale, pick, say, sellForCash, sellOnDebt, sellRetail, takeBack } from './sale';
import { compareMonths, lookThrough } from './same-figures';
import { figuresOf, sellLastMonth } from './server-rows';
import { bringToShop, findOnMap, putOnMap } from './warehouse';

const jacket = 'Куртка Ветер';

let hub: ModelHub;
let server: TestServer;
let app: BuiltApp;

beforeAll(async () => {
  // The process id keeps runs at the same time from writing to one file.
  const spoken = join(tmpdir(), `mabrel-spoken-${process.pid}.wav`);
  writeSpokenFile(spoken);
  hub = await startModelHub();
  server = await startTestServer();
  // Comes last because it needs the addresses of the other two and the path of the spoken file.
  app = await serveBuiltApp({ apiBaseUrl: server.url, modelHub: hub.url, spoken });
});
// If the start failed halfway, some of these were never set, hence the question marks. The app
// goes first, as it was given the addresses of the others.
afterAll(async () => {
  await app?.close();
  await server?.close();
  hub?.close();
});

test.each(supportedUiLocales)('one working day in the shop: %s', { timeout: 600_000 }, async (locale) => {
  // Each language starts from a fresh business. It is copied into the object the server already
  // has, so whoever holds that object sees the new rows.
  Object.assign(server.business, createBusiness());
  sellLastMonth(server.business, 1_000_000);
  const [owner, seller] = await takePhones(locale);
  const notebook = newNotebook();
  /** All three: the phones on every screen, and the server. */
  const compare = async () => {
    await meet([owner, seller]);
    // Each phone has its own memory of what it last agreed with, so both can be looked through at
    // once.
    await Promise.all([lookThrough(owner, notebook), lookThrough(seller, notebook)]);
    expect(figuresOf(server.business)).toEqual(notebook);
  };
  await owner.tap('Показать прибыль');
  await compare();

  await buyJackets(owner, notebook);
  await compare();
  expect(await findOnMap(seller, jacket)).toMatch(
    new RegExp(seller.pattern('Ряд {row} · место {column}', { row: 2, column: 1 })),
  );
  await say(seller);
  await sellForCash(seller);
  // The spoken phrase has to come to five pieces: 5 × 250 000 is 1 250 000 in cash.
  noteSale(notebook, { goods: classic, pieces: 5, price: 250_000 });
  await compare();

  // Half of the day nobody has a connection, and each phone knows only what was done on it.
  for (const { page } of [owner, seller]) await page.context().setOffline(true);
  // Copied before either phone starts. With one notebook for both, the owner's offline phone would
  // be expected to show the seller's sales.
  const ownersNotebook = structuredClone(notebook);
  await Promise.all([sellAllAfternoon(seller, notebook), keepBooks(owner, ownersNotebook)]);
  // Supplier debts and spending are all that keepBooks changes, so only these are carried over. If
  // it comes to change more, that has to be added here.
  notebook.suppliers = ownersNotebook.suppliers;
  notebook.day.spent = ownersNotebook.day.spent;
  await compare();
  // Exactly three products may have confirmed tags, the number that keepBooks asks for.
  const tagged = listOf(server.business, 'products').filter(({ tagsConfirmedAt }) => tagsConfirmedAt);
  expect(tagged.map(({ seasons }) => seasons)).toEqual([['summer'], ['summer'], ['summer']]);

  await closeDay(owner, notebook);
  await compare();
  // The amount has to be the one given to sellLastMonth above.
  await compareMonths(owner, notebook, 1_000_000);
});

async function takePhones(locale: UiLocale): Promise<[owner: Phone, seller: Phone]> {
  const phoneOf = (name: string) => {
    const member = server.business.members.find(({ username }) => username === name);
    if (!member) throw new Error(`Nobody is called ${name}.`);
    return signIn(app, member, locale);
  };
  return Promise.all([phoneOf('madina'), phoneOf('dilnoza')]);
}

async function buyJackets(owner: Phone, notebook: Notebook): Promise<void> {
  await orderGoods(owner, { goods: jacket, pieces: 36, packSize: 12, price: 68 });
  // The debt to the supplier arises with the order, before the cargo comes: 36 × 68 = 2 448 in his
  // money.
  notebook.suppliers[china] += 36 * 68;
  await lookThrough(owner, notebook);

  await loadCargo(owner, { goods: jacket, usd: 18 });
  await receiveCargo(owner, { place: 'C1', usdPerPiece: 18 / 36, wholesale: 180_000, retail: 220_000 });
  // The price in yuan and the way in dollars, at the rates of the day, rounded up as prices are.
  const cost = Math.ceil(((68 / 7.2 + 18 / 36) * 12_650) / 5_000) * 5_000;
  // 68 / 7.2 + 0.5 is about 9.94 dollars, or some 125 797 at 12 650, which goes up to 130 000.
  notebook.goods[jacket] = { shop: 0, warehouse: 36, cost };
  await lookThrough(owner, notebook);
  await putOnMap(owner, jacket, { row: 2, column: 1 });
}

async function sellAllAfternoon(seller: Phone, notebook: Notebook): Promise<void> {
  const { goods, customers, day } = notebook;
  await bringToShop(seller, jacket, { packs: 2 });
  // Two packs of 12 leave the warehouse, so 24 of the 36 are in the shop. The cost stays as it
  // was.
  goods[jacket] = { shop: 24, warehouse: 12, cost: goods[jacket]?.cost ?? 0 };
  await lookThrough(seller, notebook);

  const onDebt = { goods: jacket, price: 180_000, debtor: newcomer };
  await pick(seller, jacket);
  await sellOnDebt(seller, newcomer);
  // Picking the goods once is entered as 12 pieces, the size of a pack: 2 160 000 of debt.
  noteSale(notebook, { ...onDebt, pieces: 12 });
  await lookThrough(seller, notebook);
  await correctSale(seller, newcomer);
  // A correction is entered as a sale of minus one piece, which leaves 11 sold and 1 980 000 owed.
  noteSale(notebook, { ...onDebt, pieces: -1 });
  await lookThrough(seller, notebook);

  await takeBack(seller, linen, regular);
  noteReturn(notebook, linen, 195_000, regular);
  await lookThrough(seller, notebook);

  await takePayment(seller, debtor, 200_000);
  // A payment changes two figures, the customer's balance and the day's repaid debt. With only one
  // of them entered, the next look fails.
  customers[debtor] -= 200_000;
  day.debtPaid += 200_000;
  await lookThrough(seller, notebook);

  await sellRetail(seller, kids);
  noteSale(notebook, { goods: kids, pieces: 1, price: 135_000 });
  await lookThrough(seller, notebook);
}

async function keepBooks(owner: Phone, notebook: Notebook): Promise<void> {
  await spend(owner, 'Обед', 50_000);
  notebook.day.spent += 50_000;
  await lookThrough(owner, notebook);

  // Tags are in none of the notebook's figures, so they are checked later, in the server's rows.
  await tagForSummer(owner, 3);
  await paySupplier(owner, 1_000);
  notebook.suppliers[china] -= 1_000;
  await lookThrough(owner, notebook);
}

async function closeDay(owner: Phone, notebook: Notebook): Promise<void> {
  const { customers, day } = notebook;
  await payOutAdvance(owner, regular);
  // An advance is a negative balance, so taking it away adds: -195 000 puts 195 000 on the
  // payouts. This has to come before the balance is set to zero.
  day.advancesPaidOut -= customers[regular];
  customers[regular] = 0;
  await lookThrough(owner, notebook);

  await voidSale(owner, kids);
  noteSale(notebook, { goods: kids, pieces: -1, price: 135_000 });
  await lookThrough(owner, notebook);

  const receipt = await printReceipt(owner, newcomer);
  // Eleven pieces, not twelve: the receipt has to follow the corrected sale, 11 × 180 000 = 1 980
  // 000.
  expect(receipt).toMatch(new RegExp(`${jacket} 11 .* 180 000 .* 1 980 000 `));
}
