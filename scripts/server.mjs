/*
 * Imports vite only after the install, since a static import would be resolved before it.
 */
import { installPackages } from './install.mjs';

installPackages();
const { runnerImport } = await import('vite');
await runnerImport('./tests/server/main.ts');
