import { accessSync, constants, existsSync } from 'node:fs';
import { createRequire } from 'node:module';
import { delimiter, join } from 'node:path';

const names = ['chromium', 'chromium-browser', 'google-chrome', 'google-chrome-stable', 'chrome'];

/** The browser that the tests drive: CHROMIUM_PATH, else one on PATH, else Playwright's own, else null. */
export function findChromium() {
  const onPath = (process.env.PATH ?? '')
    .split(delimiter)
    .flatMap((folder) => names.map((name) => join(folder, name)));
  const candidates = [process.env.CHROMIUM_PATH ?? '', ...onPath, playwrightChromium()];
  return candidates.find((path) => path !== '' && isExecutable(path)) ?? null;
}

function playwrightChromium() {
  if (!existsSync('node_modules/playwright')) return '';
  return createRequire(import.meta.url)('playwright').chromium.executablePath();
}

/** @param {string} path */
function isExecutable(path) {
  try {
    accessSync(path, constants.X_OK);
    return true;
  } catch {
    return false;
  }
}
