import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { type Browser, type BrowserContext, chromium, type Page } from 'playwright';
import { build, preview } from 'vite';
import { findChromium } from '../../scripts/chromium.mjs';
import type { Member } from '../server/business';

declare global {
  interface Window {
    seller: typeof import('./seller');
  }
}

/** Waits of the app pass that much faster: a run of a minute sees retries that take half an hour. */
const timeSpeed = 20;
const sellerPage = 'tests/journeys/seller.html';

/** A phone with its own data and its own clock; what it stores outlasts its pages. */
export interface Phone {
  name: string;
  member: Member;
  context: BrowserContext;
  page: Page;
}

export interface PhoneShop {
  buy: (member: Member, clockAheadMs: number) => Promise<Phone>;
  close: () => Promise<void>;
}

/** One file for all pages: a phone that is switched on again must not load hundreds of modules on a busy machine. */
export async function openPhoneShop(apiBaseUrl: string): Promise<PhoneShop> {
  process.env.VITE_API_BASE_URL = apiBaseUrl;
  const outDir = await mkdtemp(join(tmpdir(), 'mabrel-phones-'));
  const common = { configFile: false, logLevel: 'error' } as const;
  await build({ ...common, build: { outDir, minify: false, rolldownOptions: { input: sellerPage } } });
  const server = await preview({ ...common, build: { outDir }, preview: { open: false } });
  const browser = await chromium.launch({ executablePath: findChromium() ?? undefined });
  return {
    buy: async (member, clockAheadMs) => {
      const context = await newPhoneContext(browser, server.resolvedUrls?.local[0], clockAheadMs);
      return { name: member.username, member, context, page: await openApp(context) };
    },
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
  clockAheadMs: number,
): Promise<BrowserContext> {
  const context = await browser.newContext({
    baseURL,
    ignoreHTTPSErrors: true,
  });
  await context.addInitScript(setClock, { clockAheadMs, timeSpeed });
  return context;
}

function setClock({ clockAheadMs, timeSpeed }: { clockAheadMs: number; timeSpeed: number }): void {
  const RealDate = Date;
  const now = () => RealDate.now() + clockAheadMs;
  globalThis.Date = new Proxy(RealDate, {
    construct: (target, values) => Reflect.construct(target, values.length > 0 ? values : [now()]),
    get: (target, name) => (name === 'now' ? now : Reflect.get(target, name)),
  });
  const { setTimeout: later } = globalThis;
  globalThis.setTimeout = ((work: TimerHandler, delayMs = 0, ...values: unknown[]) =>
    later(work, delayMs / timeSpeed, ...values)) as typeof setTimeout;
}

/** Only the way to the business's server is cut: the app itself opens without a connection too. */
export async function setConnected({ context }: Phone, isConnected: boolean): Promise<void> {
  if (isConnected) await context.unroute('**/api/**');
  else await context.route('**/api/**', (route) => route.abort('internetdisconnected'));
}

/** The app comes up with whatever the phone has stored. */
export async function openApp(context: BrowserContext): Promise<Page> {
  const page = await context.newPage();
  await page.goto(`/${sellerPage}`);
  await page.waitForFunction(() => 'seller' in window);
  return page;
}

export async function signIn({ page, member: { email, password } }: Phone): Promise<void> {
  if (await page.evaluate(() => window.seller.isSignedIn())) return;
  await page.evaluate((account) => window.seller.signIn(account.email, account.password), {
    email,
    password,
  });
}
