// npm run bench: a year of a busy shop in the built app, on a processor slowed four times. `npm run bench reports` and
// the like measure one area, `years=3` a shop that is older, `unsent=1000` a phone after a day without a connection.
import { installChromium, installPackages } from './install.mjs';

installPackages();
installChromium();
const { runnerImport } = await import('vite');
await runnerImport('./tests/bench/main.ts');
