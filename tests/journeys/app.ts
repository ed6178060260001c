// The built app as it is delivered, on a phone-sized screen.
import { execFile } from 'node:child_process';
import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { promisify } from 'node:util';
import { type Browser, type BrowserContext, chromium, type Page } from 'playwright';
import { preview } from 'vite';
import { findChromium } from '../../scripts/chromium.mjs';
import { phoneDemoStorageKey } from '../../src/platform/run-mode';
import { giveClock } from './clock';

export interface BuiltApp {
  /** A new phone, standing on the login screen. Only an app that was built for a server has one. */
  openPhone: () => Promise<Page>;
  /** A new phone with the demo's goods and customers on it, standing on its first screen; in a folder its data last. */
  openDemo: (folder?: string) => Promise<Page>;
  close: () => Promise<void>;
}

export interface BuiltAppOptions {
  apiBaseUrl?: string;
  modelHub?: string;
  /** A sound file that the phone's microphone hears once. */
  spoken?: string;
}

/** The app in `dist`, or one built here for these addresses. */
export async function serveBuiltApp({ spoken, ...addresses }: BuiltAppOptions = {}): Promise<BuiltApp> {
  const isBuiltHere = Object.values(addresses).some(Boolean);
  const outDir = isBuiltHere ? await buildFor(addresses) : 'dist';
  const server = await preview({
    build: { outDir },
    preview: { port: 4190, open: false },
    logLevel: 'error',
  });
  const address = server.resolvedUrls?.local[0];
  if (address === undefined) throw new Error('The built app is not served.');
  const args = spoken
    ? [
        '--use-fake-device-for-media-stream',
        '--use-fake-ui-for-media-stream',
        `--use-file-for-fake-audio-capture=${spoken}%noloop`,
      ]
    : [];
  const browser = await chromium.launch({
    executablePath: findChromium() ?? undefined,
    // As on a phone, where a pull at the top loads the page anew.
    args: ['--pull-to-refresh=1', ...args],
  });
  return {
    async openPhone() {
      const page = await (await newPhone(browser)).newPage();
      await page.goto(address);
      return page;
    },
    async openDemo(folder) {
      const context = await newPhone(browser, folder);
      // A build without a server has no login to start the demo from.
      await context.addInitScript((key) => localStorage.setItem(key, '1'), phoneDemoStorageKey);
      const page = await context.newPage();
      await page.goto(address);
      await page.getByRole('navigation').first().waitFor();
      return page;
    },
    async close() {
      await browser.close();
      await server.close();
      if (isBuiltHere) await rm(outDir, { recursive: true });
    },
  };
}

/** What stands on the paper. On a phone its window stays until the user closes it. */
export async function textOfPrint(page: Page, print: () => Promise<void>): Promise<string> {
  const paper = page.evaluate(
    () =>
      new Promise<string>((resolve) => {
        const { open } = window;
        window.open = (...place) => {
          window.open = open;
          const opened = open.apply(window, place);
          if (!opened) return opened;
          opened.print = () => {
            // biome-ignore lint/performance/useDomNodeTextContent: on paper its lines stand apart.
            resolve(opened.document.body.innerText);
            opened.close();
          };
          return opened;
        };
      }),
  );
  await print();
  return (await paper).replace(/\s+/g, ' ');
}

/** In a process of its own, because a test's own environment would make it a development build. */
async function buildFor({ apiBaseUrl = '', modelHub = '' }: BuiltAppOptions): Promise<string> {
  const outDir = await mkdtemp(join(tmpdir(), 'mabrel-app-'));
  const settings = { VITE_API_BASE_URL: apiBaseUrl, VITE_MODEL_HUB: modelHub };
  const env = { ...process.env, NODE_ENV: 'production', ...settings };
  const command = ['node_modules/vite/bin/vite.js', 'build', '--bypass-lock', '--outDir', outDir];
  await promisify(execFile)(process.execPath, command, { env });
  return outDir;
}

async function newPhone(browser: Browser, folder?: string): Promise<BrowserContext> {
  const options = {
    viewport: { width: 390, height: 844 },
    hasTouch: true,
    isMobile: true,
    locale: 'ru-RU',
    timezoneId: 'Asia/Tashkent',
    reducedMotion: 'reduce',
    ignoreHTTPSErrors: true,
  } as const;
  const context = await (folder === undefined
    ? browser.newContext(options)
    : chromium.launchPersistentContext(folder, { ...options, executablePath: findChromium() ?? undefined }));
  await giveClock(context);
  // Many phones may share one busy machine.
  context.setDefaultTimeout(60_000);
  return context;
}
