import { type CommandType, commandTypes } from '../../src/domain/commands/command-payloads';
import { type Random, randomSource } from '../random';
import { assignStore, type Business } from '../server/business';
import type { Fault } from '../server/faults';
import type { TestServer } from '../server/server';
import { openApp, type Phone, type PhoneShop, setConnected, signIn, untilReady } from './phones';
import type { Deed } from './seller';

export type PhoneDeed = Deed & { note: string };

const faults: readonly Fault[] = [
  'cut',
  'lose-answer',
  'lose-answer',
  'slow-body',
  'cut-body',
  { status: 429, headers: { 'Retry-After': '1' } },
  { status: 503 },
];

/** A busy machine may need all of it; an idle one is done in a moment. */
const patienceMs = 180_000;

/**
 * All phones work at once, while the network and the batteries fail them. Returns what they did. On a busy machine the
 * day is over only when somebody has signed a record.
 */
export async function workThroughDay(
  phones: readonly Phone[],
  server: TestServer,
  seed: number,
  dayMs: number,
): Promise<PhoneDeed[]> {
  const random = randomSource(seed);
  server.faults.whenever(() => (random.chance(0.15) ? (random.pick(faults) ?? null) : null));
  const end = Date.now() + dayMs;
  const deeds: PhoneDeed[] = [];
  const isOver = () => {
    const now = Date.now();
    return now >= end && (deeds.some(({ isSigned }) => isSigned) || now >= end + patienceMs);
  };
  await Promise.all(
    phones.map((phone, index) => work(phone, randomSource(seed * 100 + index), deeds, isOver)),
  );
  server.faults.whenever(null);
  return deeds;
}

const troublesComeEveryMs = 60_000;

/** What befalls the server itself, and all phones with it, in the course of the day; on a long one again and again. */
export async function haveTroubles(server: TestServer, shop: PhoneShop, dayMs: number): Promise<void> {
  const rounds = Math.max(1, Math.round(dayMs / troublesComeEveryMs));
  for (let round = 0; round < rounds; round += 1) await haveEachTrouble(server, shop, dayMs / rounds);
}

async function haveEachTrouble(server: TestServer, shop: PhoneShop, periodMs: number): Promise<void> {
  await wait(periodMs * 0.1);
  server.beginGeneration();
  await wait(periodMs * 0.1);
  server.faults.lasting = buildTooOld;
  await wait(periodMs * 0.05);
  server.faults.lasting = null;
  await shop.releaseUpdate();
  await wait(periodMs * 0.05);
  server.expireSessions();
  const restore = server.backUp();
  await wait(periodMs * 0.2);
  restore();
  await wait(periodMs * 0.1);
  swapSellers(server.business);
  await wait(periodMs * 0.1);
  swapRoles(server);
  await wait(periodMs * 0.1);
  server.expireSessions({ refreshTokensToo: true });
}

/** Until the phones have their update. */
const buildTooOld: Fault = {
  status: 426,
  body: {
    versionCode: 201,
    minSupportedAppVersionCode: 201,
    downloadUrl: null,
    releaseTitle: null,
    releaseNotes: [],
  },
};

/** Each goes on in the other's store, with whatever his phone has not sent yet. */
function swapSellers(business: Business): void {
  const [first, second] = business.members.filter(({ role }) => role === 'seller');
  if (!first?.storeId || !second?.storeId) throw new Error('Two sellers have a store each.');
  const [firstStoreId, secondStoreId] = [first.storeId, second.storeId];
  assignStore(business, first, secondStoreId, Date.now());
  assignStore(business, second, firstStoreId, Date.now());
}

/** An owner goes on as a seller, and a seller as an owner. One of them has to sign in for it, the other's refresh tells. */
function swapRoles(server: TestServer): void {
  const { business } = server;
  const owner = business.members.findLast(({ role }) => role === 'owner');
  const seller = business.members.find(({ role }) => role === 'seller');
  if (!owner || !seller?.storeId) throw new Error('There are owners, and sellers with a store.');
  assignStore(business, owner, seller.storeId, Date.now());
  server.changeRole(owner, 'seller', { refreshTokensToo: false });
  server.changeRole(seller, 'owner', { refreshTokensToo: true });
}

const longestClosingMs = 3_000;

async function work(phone: Phone, random: Random, deeds: PhoneDeed[], isOver: () => boolean): Promise<void> {
  for (let step = 0; !isOver(); step += 1) {
    const note = `${phone.name} ${step}`;
    // A phone that cannot sign in or is switched off just has not done it.
    const doing = doNextThing(phone, random, note).catch(() => null);
    if (random.chance(0.06)) {
      await wait(random.upTo(150));
      // One that gives way to a newer build at this moment stays open, and its closing never ends.
      await Promise.race([phone.page.close(), wait(longestClosingMs)]);
      await doing;
      phone.page = await openApp(phone.context);
    }
    const deed = await doing;
    if (deed) deeds.push({ ...deed, note });
  }
}

async function doNextThing(phone: Phone, random: Random, note: string): Promise<Deed> {
  const [dice, seed] = [random.upTo(20), random.upTo(2 ** 31)];
  if (dice <= 3) await setConnected(phone, dice > 0);
  await signIn(phone);
  if (dice >= 17) await phone.page.evaluate(() => window.seller.sync());
  if (dice === 19) await phone.page.evaluate((seed) => window.seller.answerCards(seed), seed);
  if (dice % 4 === 0) await phone.page.evaluate(() => window.seller.readFigures());
  return phone.page.evaluate((deed) => window.seller.act(deed.seed, deed.note), { seed, note });
}

/** Two or three are mostly enough. A busy machine is slower, but needs no more of them. */
const mostRounds = 20;
const mostTries = 10;

/** Does everything that a phone can do, one thing after another, until the server has seen each of these commands. */
export async function sendEveryCommand(phone: Phone, server: TestServer, seed: number): Promise<void> {
  const random = randomSource(seed);
  await setConnected(phone, true);
  await signIn(phone);
  const names = await phone.page.evaluate(() => window.seller.deedNames);
  for (let turn = 0; unsentCommands(server).length > 0 && turn < mostRounds * names.length; turn += 1) {
    await fulfil(phone, random, names[turn % names.length]);
  }
}

/** What is refused is tried again with other goods, customers or purchases. */
async function fulfil({ page }: Phone, random: Random, wish: string | undefined): Promise<void> {
  for (let attempt = 0; attempt < mostTries; attempt += 1) {
    const seed = random.upTo(2 ** 31);
    const deed = { seed, note: `${wish} ${seed}`, wish };
    const { refusal } = await page.evaluate(
      ({ seed, note, wish }) => window.seller.act(seed, note, wish),
      deed,
    );
    if (refusal === null) return;
  }
}

/** What no phone of today sends: older ones did, and the server still takes it. */
const retiredCommands: readonly CommandType[] = [
  'product.upsert',
  'cargo.delete',
  'customer.delete',
  'draft.upsert',
  'draft.delete',
  'location.setActive',
  'sale.correct-customer',
  'sale.correct-line-variant',
  'sale.correct-lines',
];

/** A new command needs a deed that sends it. */
export function unsentCommands({ journal }: TestServer): CommandType[] {
  const sent = new Set([...journal.values()].map(({ type }) => type));
  return commandTypes.filter((type) => !sent.has(type) && !retiredCommands.includes(type));
}

/**
 * In the evening everybody has a connection and nobody sells any more, so that all can be brought to an end. The longer
 * the day was, the more there is to settle.
 */
export async function finishDay(phones: readonly Phone[], server: TestServer, dayMs: number): Promise<void> {
  const end = Date.now() + patienceMs + dayMs;
  for (let round = 0; Date.now() < end; round += 1) {
    // One that gives way to a newer build at this moment has its turn in the next round.
    const cursors = await Promise.all(phones.map((phone) => finishQueue(phone, round).catch(() => null)));
    // Only now: a phone that was done early has not seen what the others have sent since.
    if (cursors.every((cursor) => cursor === server.business.changes.length)) return;
    // A run may still be under way.
    await wait(100);
  }
}

/** Returns how far the phone has come, or null while it has something to send. */
async function finishQueue(phone: Phone, round: number): Promise<number | null> {
  await setConnected(phone, true);
  await untilReady(phone.page);
  // The phone's other window may be signing in at this moment.
  await signIn(phone).catch(() => undefined);
  await phone.page.evaluate(() => window.seller.sync());
  await phone.page.evaluate((seed) => window.seller.answerCards(seed), round);
  const { unsettled, lastCursor } = await phone.page.evaluate(() => window.seller.readQueue());
  return unsettled.length === 0 ? lastCursor : null;
}

/** A day that hangs fails with what each phone was doing. */
export async function endsWithin<Result>(
  limitMs: number,
  phones: readonly Phone[],
  day: () => Promise<Result>,
): Promise<Result> {
  let timer: ReturnType<typeof setTimeout> | undefined;
  const late = new Promise<never>((_resolve, reject) => {
    const tell = async () => reject(new Error(`Still at work:\n${(await tellStates(phones)).join('\n')}`));
    timer = setTimeout(tell, limitMs);
  });
  return Promise.race([day(), late]).finally(() => clearTimeout(timer));
}

function tellStates(phones: readonly Phone[]): Promise<string[]> {
  return Promise.all(
    phones.map(async ({ name, page }) => {
      const state = page.evaluate(() => window.seller.tellState()).catch(String);
      const noAnswer = wait(10_000).then(() => 'no answer');
      return `${name}: ${JSON.stringify(await Promise.race([state, noAnswer]))}`;
    }),
  );
}

function wait(delayMs: number): Promise<void> {
  return new Promise((done) => setTimeout(done, delayMs));
}
