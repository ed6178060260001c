import tailwindcss from '@tailwindcss/vite';
import react from '@vitejs/plugin-react';
import { defineConfig, loadEnv } from 'vite';
import { contentPolicy } from './scripts/content-policy.ts';
import { firstLoadSize } from './scripts/first-load-size.ts';
import { firstScreenFiles } from './scripts/first-screen-files.ts';

export default defineConfig(({ mode }) => {
  const settings = loadEnv(mode, process.cwd());
  return {
    plugins: [
      react(),
      tailwindcss(),
      contentPolicy({
        server: settings.VITE_API_BASE_URL,
        liveUpdates: settings.VITE_LIVE_UPDATE_ORIGIN,
        modelHub: settings.VITE_MODEL_HUB,
      }),
      firstScreenFiles(),
      firstLoadSize(),
    ],
    build: {
      target: 'es2022',
      // A screen shares some forty small files: to announce each of them costs a cheap phone more than it saves.
      modulePreload: false,
      rolldownOptions: {
        output: {
          codeSplitting: {
            groups: [
              // A phone has several cores: each of these is read by its own, while one long file would wait for one of them.
              { name: 'react', test: /node_modules[\\/](react|react-dom|scheduler)[\\/]/, priority: 4 },
              { name: 'libraries', test: /node_modules[\\/](dexie|react-router|zod)[\\/]/, priority: 3 },
              { name: 'start', tags: ['$initial'], priority: 2 },
              // The day begins on this screen, so all that it needs comes in one piece.
              { name: 'sale', test: /sales[\\/]SalesNewPage/, priority: 1 },
            ],
          },
        },
      },
    },
  };
});
