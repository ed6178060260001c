/*
 * Installs the packages if needed, then runs vite's development server and opens the browser.
 */
import { installPackages, succeeds } from './install.mjs';

installPackages();
succeeds('npx', ['vite', '--open']);
