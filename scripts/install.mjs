import { spawnSync } from 'node:child_process';
import { createHash } from 'node:crypto';
import { existsSync, readFileSync, writeFileSync } from 'node:fs';
import { findChromium } from './chromium.mjs';

const stamp = 'node_modules/.installed-lock';

/** Installs the packages of the lock file, unless exactly these are there already. */
export function installPackages() {
  const wanted = createHash('sha256').update(readFileSync('package-lock.json')).digest('hex');
  if (existsSync(stamp) && readFileSync(stamp, 'utf8') === wanted) return;
  if (!succeeds('npm', ['ci', '--no-audit', '--no-fund'])) {
    fail('Packages could not be installed. Behind a proxy, run: npm config set proxy http://HOST:PORT');
  }
  writeFileSync(stamp, wanted);
}

/** Finds a Chromium for the tests, or installs one: the system's package first, then Playwright's own. */
export function installChromium() {
  if (findChromium() !== null) return;
  const asRoot = process.getuid?.() === 0 ? [] : ['sudo', '-n'];
  const apt = (...args) => {
    const [command, ...rest] = [...asRoot, 'apt-get', '-q', '-y', ...args];
    return succeeds(command, rest, { DEBIAN_FRONTEND: 'noninteractive' });
  };
  if (process.platform === 'linux' && apt('update') && apt('install', 'chromium') && findChromium()) return;
  if (succeeds('npx', ['playwright', 'install', 'chromium']) && findChromium() !== null) return;
  fail(
    'The tests need Chromium, which could not be installed: install it and set CHROMIUM_PATH to its program.',
  );
}

/** @param {string} command @param {string[]} args @param {Record<string, string>} [env] */
export function succeeds(command, args, env = {}) {
  const shell = process.platform === 'win32';
  return spawnSync(command, args, { stdio: 'inherit', shell, env: { ...process.env, ...env } }).status === 0;
}

/** @param {string} message @returns {never} */
export function fail(message) {
  console.error(message);
  process.exit(1);
}
