import { Dexie } from 'dexie';
import { afterEach, expect, it } from 'vitest';
import { openedVersionKey, posDatabaseName } from './database';
import { declareSchemaVersions, latestSchemaVersion } from './upgrades/schema-versions';

afterEach(() => Dexie.delete(posDatabaseName));

/** The app's database in a window of its own; tells every time it has been opened. */
function openWindow() {
  const openings = new BroadcastChannel('database openings');
  const page = document.createElement('iframe');
  page.srcdoc = `<script type="module">
    import { posDatabase } from '/src/store/database.ts';
    await posDatabase.open();
    new BroadcastChannel('database openings').postMessage('open');
  </script>`;
  const nextOpening = () =>
    new Promise((resolve) => {
      openings.onmessage = resolve;
    });
  const opened = nextOpening();
  document.body.append(page);
  return {
    opened,
    nextOpening,
    close: () => {
      page.remove();
      openings.close();
    },
  };
}

it('an open window lets a newer build upgrade the database and starts again', async () => {
  const oldWindow = openWindow();
  await oldWindow.opened;

  const startedAgain = oldWindow.nextOpening();
  const newer = new Dexie(posDatabaseName);
  declareSchemaVersions(newer);
  newer.version(latestSchemaVersion + 1).stores({ addedLater: 'id' });
  await newer.open();
  expect(newer.tables).toHaveLength(52);
  await startedAgain;

  oldWindow.close();
  newer.close();
});

it('a database that is older than the device remembers is upgraded all the same', async () => {
  const old = new Dexie(posDatabaseName);
  declareSchemaVersions(old, 28);
  await old.table('expenses').add({ id: 'tea' });
  old.close();
  localStorage.setItem(openedVersionKey, String(latestSchemaVersion));

  const window = openWindow();
  await window.opened;
  window.close();

  const upgraded = await new Dexie(posDatabaseName).open();
  expect(upgraded.verno).toBe(latestSchemaVersion);
  expect(await upgraded.table('expenses').get('tea')).toEqual({ id: 'tea', voidedAt: null });
  upgraded.close();
});
