import { Dexie } from 'dexie';
import { afterEach, expect, it } from 'vitest';
import { posDatabaseName } from './database';
import { declareSchemaVersions, latestSchemaVersion } from './upgrades/schema-versions';

afterEach(() => Dexie.delete(posDatabaseName));

it('an open window lets a newer build upgrade the database and starts again', async () => {
  const openings = new BroadcastChannel('database openings');
  const nextOpening = () =>
    new Promise((resolve) => {
      openings.onmessage = resolve;
    });
  const oldWindow = document.createElement('iframe');
  oldWindow.srcdoc = `<script type="module">
    import { posDatabase } from '/src/store/database.ts';
    await posDatabase.open();
    new BroadcastChannel('database openings').postMessage('open');
  </script>`;
  const started = nextOpening();
  document.body.append(oldWindow);
  await started;

  const startedAgain = nextOpening();
  const newer = new Dexie(posDatabaseName);
  declareSchemaVersions(newer);
  newer.version(latestSchemaVersion + 1).stores({ addedLater: 'id' });
  await newer.open();
  expect(newer.tables).toHaveLength(52);
  await startedAgain;

  oldWindow.remove();
  openings.close();
  newer.close();
});
