import { fail, installChromium, installPackages, succeeds } from './install.mjs';

installPackages();
installChromium();

const steps = [
  ['types', 'tsc', '--project', '.'],
  ['lint and format', 'biome', 'ci', '--error-on-warnings', '.'],
  ['tests', 'vitest', 'run', '--project', 'logic', '--project', 'browser'],
  ['build', 'vite', 'build'],
  // Each brings a browser: all at once they take as long, and quick taps come too late to be quick.
  ['journeys', 'vitest', 'run', '--project', 'journeys', '--maxWorkers', '50%'],
];

for (const [name, ...command] of steps) {
  console.log(`\n— ${name}`);
  if (!succeeds('npx', ['--no-install', ...command])) fail(`\nFailed: ${name}`);
}
