// npm run pictures: the widget page and the app's screens, in both languages and themes, into pictures/.
import { mkdirSync, rmSync } from 'node:fs';
import { installChromium, installPackages } from './install.mjs';

installPackages();
installChromium();
const { chromium } = await import('playwright');
const { build, preview } = await import('vite');
const { findChromium } = await import('./chromium.mjs');
const { pictureSteps } = await import('./picture-steps.mjs');

const folder = 'pictures';
const looks = ['ru', 'uz-Latn'].flatMap((locale) => ['light', 'dark'].map((theme) => ({ locale, theme })));
const failures = [];

// Without a server address the app stops at its error card; the demo never calls the address.
process.env.VITE_API_BASE_URL ||= 'https://api.mabrel.example';
rmSync(folder, { recursive: true, force: true });
mkdirSync(folder);
// Built, the screens open as quickly as on a phone, and a file saved meanwhile changes nothing.
const outDir = `${folder}/app`;
// The app's own files are cut for one page alone.
const rolldownOptions = { input: ['index.html', 'kit.html'], output: { codeSplitting: true } };
await build({ build: { outDir, rolldownOptions }, logLevel: 'warn' });
const server = await preview({ build: { outDir }, preview: { port: 5190 }, logLevel: 'warn' });
const address = server.resolvedUrls?.local[0] ?? 'http://localhost:5190/';
const browser = await chromium.launch({ executablePath: findChromium() ?? undefined });
for (const look of looks) await takePictures(look);
await browser.close();
await server.close();
rmSync(outDir, { recursive: true });

for (const failure of failures) console.error(failure);
process.exit(failures.length > 0 ? 1 : 0);

/** @param {{ locale: string, theme: string }} look */
async function takePictures({ locale, theme }) {
  const context = await browser.newContext({
    viewport: { width: 390, height: 844 },
    deviceScaleFactor: 2,
    hasTouch: true,
    reducedMotion: 'reduce',
  });
  context.setDefaultTimeout(30_000);
  await context.addInitScript(
    ([storedLocale, storedTheme]) => {
      localStorage.setItem('quillet:ui-locale', storedLocale);
      localStorage.setItem('quillet:theme-mode', storedTheme);
    },
    [locale, theme],
  );
  const page = await context.newPage();
  const steps = [{ name: 'widgets', open: openWidgets, fullPage: true }, ...pictureSteps];
  for (const [index, step] of steps.entries()) {
    const name = `${String(index).padStart(2, '0')}-${step.name}-${locale}-${theme}`;
    try {
      await step.open(page);
      await page.evaluate(() => document.fonts.ready);
      await page.screenshot({
        path: `${folder}/${name}.png`,
        fullPage: step.fullPage ?? false,
        timeout: 90_000,
      });
    } catch (error) {
      // One broken step must not cost the pictures of the others.
      failures.push(`${name}: ${error instanceof Error ? error.message : error}`);
      await page.screenshot({ path: `${folder}/${name}-FAILED.png` }).catch(() => undefined);
    }
  }
  await context.close();
}

/** @param {import('playwright').Page} page */
async function openWidgets(page) {
  await page.goto(`${address}kit.html`);
  await page.getByRole('heading', { level: 1 }).first().waitFor();
}
