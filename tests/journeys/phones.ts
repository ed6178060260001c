import { copyFile, mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { type Browser, type BrowserContext, chromium, type Page } from 'playwright';
import { build, preview } from 'vite';
import { expect } from 'vitest';
import { findChromium } from '../../scripts/chromium.mjs';
import type { Business, Member } from '../server/business';
import { giveClock, type PhoneClock } from './clock';

declare global {
  interface Window {
    seller: typeof import('./seller');
  }
}

/** Waits of the app pass that much faster: a run of a minute sees retries that take half an hour. */
const timeSpeed = 20;
const sellerPage = 'tests/journeys/seller.html';
const updatedSellerPage = 'tests/journeys/updated-seller.html';

/** A phone with its own data and its own clock; what it stores outlasts its pages. */
export interface Phone {
  name: string;
  member: Member;
  context: BrowserContext;
  page: Page;
}

export interface PhoneShop {
  buy: (member: Member, clock?: PhoneClock) => Promise<Phone>;
  /** Pages that are opened from now on are of the next build. */
  releaseUpdate: () => Promise<void>;
  close: () => Promise<void>;
}

/** One file for all pages: a phone that is switched on again must not load hundreds of modules on a busy machine. */
export async function openPhoneShop(apiBaseUrl: string): Promise<PhoneShop> {
  process.env.VITE_API_BASE_URL = apiBaseUrl;
  const outDir = await mkdtemp(join(tmpdir(), 'mabrel-phones-'));
  const common = { configFile: false, logLevel: 'error' } as const;
  const input = [sellerPage, updatedSellerPage];
  await build({ ...common, build: { outDir, minify: false, rolldownOptions: { input } } });
  const server = await preview({ ...common, build: { outDir }, preview: { open: false } });
  const browser = await chromium.launch({ executablePath: findChromium() ?? undefined });
  return {
    buy: async (member, clock) => {
      const context = await newPhoneContext(browser, server.resolvedUrls?.local[0], clock);
      return { name: member.username, member, context, page: await openApp(context) };
    },
    releaseUpdate: () => copyFile(join(outDir, updatedSellerPage), join(outDir, sellerPage)),
    close: async () => {
      await browser.close();
      await server.close();
      await rm(outDir, { recursive: true, force: true });
    },
  };
}

async function newPhoneContext(
  browser: Browser,
  baseURL: string | undefined,
  clock?: PhoneClock,
): Promise<BrowserContext> {
  const context = await browser.newContext({
    baseURL,
    ignoreHTTPSErrors: true,
  });
  await giveClock(context, clock);
  await context.addInitScript(shortenWaits, timeSpeed);
  return context;
}

function shortenWaits(timeSpeed: number): void {
  const { setTimeout: later } = globalThis;
  // The time limits of requests are multiples of three seconds, and no other wait is: a busy machine needs them whole.
  const shorten = (delayMs: number) => (delayMs % 3_000 === 0 ? delayMs : delayMs / timeSpeed);
  globalThis.setTimeout = ((work: TimerHandler, delayMs = 0, ...values: unknown[]) =>
    later(work, shorten(delayMs), ...values)) as typeof setTimeout;
}

/** Only the way to the business's server is cut: the app itself opens without a connection too. */
export async function setConnected(
  { context }: Phone,
  isConnected: boolean,
  requests = '**/api/**',
): Promise<void> {
  if (isConnected) await context.unroute(requests);
  else await context.route(requests, (route) => route.abort('internetdisconnected'));
}

/** The app comes up with whatever the phone has stored. */
export async function openApp(context: BrowserContext): Promise<Page> {
  const page = await context.newPage();
  await page.goto(`/${sellerPage}`);
  await untilReady(page);
  return page;
}

/** A window that gives way to a newer build loads its page anew. */
export async function untilReady(page: Page): Promise<void> {
  await page.waitForFunction(() => 'seller' in window);
}

export async function signIn({ page, member: { email, password } }: Phone): Promise<void> {
  if (await page.evaluate(() => window.seller.isSignedIn())) return;
  await page.evaluate((account) => window.seller.signIn(account.email, account.password), {
    email,
    password,
  });
}

/** A phone that somebody works with, in his store. */
export async function buySignedInPhone(
  shop: PhoneShop,
  { members }: Business,
  username: string,
): Promise<Phone> {
  const member = members.find((row) => row.username === username);
  if (!member) throw new Error('Nobody goes by this name.');
  const phone = await shop.buy(member);
  await signIn(phone);
  await sync(phone);
  await phone.page.evaluate(() => window.seller.confirmStore());
  return phone;
}

/** Until nothing is left that can go out. A run that began without the connection may still be ending. */
export async function sync({ page }: Phone): Promise<void> {
  await expect
    .poll(
      async () => {
        await page.evaluate(() => window.seller.sync());
        return page.evaluate(() => window.seller.countUnsent());
      },
      { timeout: 40_000 },
    )
    .toBe(0);
}
