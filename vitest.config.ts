import { tmpdir } from 'node:os';
import { join } from 'node:path';
import tailwindcss from '@tailwindcss/vite';
import react from '@vitejs/plugin-react';
import { playwright } from '@vitest/browser-playwright';
import { defineConfig } from 'vitest/config';
import { findChromium } from './scripts/chromium.mjs';

const browserTests = 'src/**/*.browser.test.{ts,tsx}';

const nativePlugins = [
  '@capacitor/app',
  '@capacitor/haptics',
  '@capacitor/push-notifications',
  '@capawesome/capacitor-live-update',
];

export default defineConfig({
  // Two runs at the same time must not share prepared packages.
  cacheDir: join(tmpdir(), `mabrel-vitest-${process.pid}`),
  test: {
    projects: [
      {
        test: {
          name: 'logic',
          environment: 'node',
          include: ['src/**/*.test.ts'],
          exclude: [browserTests],
          testTimeout: 60_000,
        },
      },
      {
        plugins: [react(), tailwindcss()],
        // Packages that code loads later: found in the middle of a test, they would reload its page.
        optimizeDeps: { include: nativePlugins },
        test: {
          name: 'browser',
          include: [browserTests],
          setupFiles: ['tests/empty-device.ts'],
          testTimeout: 60_000,
          hookTimeout: 60_000,
          expect: { poll: { timeout: 30_000 } },
          browser: {
            enabled: true,
            headless: true,
            screenshotFailures: false,
            viewport: { width: 390, height: 844 },
            provider: playwright({
              launchOptions: { executablePath: findChromium() ?? undefined },
              // On a busy machine a click would miss the sheet that is still sliding in.
              contextOptions: { reducedMotion: 'reduce' },
            }),
            instances: [{ browser: 'chromium' }],
          },
        },
      },
      {
        test: {
          name: 'journeys',
          environment: 'node',
          include: ['tests/**/*.test.ts'],
          testTimeout: 180_000,
          hookTimeout: 180_000,
          expect: { poll: { timeout: 60_000 } },
        },
      },
    ],
  },
});
