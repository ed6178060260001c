import { Dexie } from 'dexie';
import { afterEach, expect, it } from 'vitest';
import { waitMs } from '../platform/idle';
import { withCrossTabLock } from '../platform/locks';
import { openedVersionKey, posDatabase, posDatabaseName } from './database';
import { testId, testStore } from './test-device';
import { declareSchemaVersions, latestSchemaVersion } from './upgrades/schema-versions';

afterEach(() => Dexie.delete(posDatabaseName));

/** The app's database in a window of its own; tells every time it has been opened. */
function openWindow() {
  const openings = new BroadcastChannel('database openings');
  const page = document.createElement('iframe');
  page.srcdoc = `<script type="module">
    import { posDatabase } from '/src/store/database.ts';
    await posDatabase.open();
    window.fetch = async () => new Response();
    document.addEventListener('lose', () => {
      IDBFactory.prototype.open = () => {
        throw new DOMException('Connection lost', 'UnknownError');
      };
      posDatabase.backendDB().dispatchEvent(new Event('close'));
    });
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
    tell: (event: 'freeze' | 'resume' | 'lose') => page.contentDocument?.dispatchEvent(new Event(event)),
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

it('a stopped page holds up no other one, and answers once it is seen again', async () => {
  await posDatabase.open();
  const begun = posDatabase.backendDB().transaction('expenses', 'readwrite');
  const calledOff = new Promise((resolve) => begun.addEventListener('abort', resolve));
  document.dispatchEvent(new Event('freeze'));
  await calledOff;

  let isRead = false;
  const reading = posDatabase.expenses.count().then((count) => {
    isRead = true;
    return count;
  });
  const other = await new Dexie(posDatabaseName).open();
  await other.table('expenses').add({ id: 'tea' });
  expect(isRead).toBe(false);
  other.close();

  document.dispatchEvent(new Event('resume'));
  expect(await reading).toBe(1);
  posDatabase.close();
});

it('what a stopped page does under a lock goes on once it is seen again', async () => {
  await posDatabase.open();
  await withCrossTabLock('first load', () =>
    posDatabase.transaction('rw', posDatabase.stores, async () => {
      await posDatabase.stores.add(testStore({ id: testId(1) }));
      document.dispatchEvent(new Event('freeze'));
      document.dispatchEvent(new Event('resume'));
      await posDatabase.stores.add(testStore({ id: testId(2) }));
    }),
  );
  expect(await posDatabase.stores.count()).toBe(2);
  posDatabase.close();
});

it('a page that slept while a newer build upgraded the database starts again', async () => {
  const old = openWindow();
  await old.opened;
  old.tell('freeze');
  const newer = new Dexie(posDatabaseName);
  declareSchemaVersions(newer);
  newer.version(latestSchemaVersion + 1).stores({ addedLater: 'id' });
  const startedAgain = old.nextOpening();
  await newer.open();
  expect(await Promise.race([startedAgain, waitMs(300)])).toBeUndefined();
  old.tell('resume');
  await startedAgain;
  old.close();
  newer.close();
});

it('a page that gets its database no more, as in Safari, starts again', async () => {
  const page = openWindow();
  await page.opened;
  const startedAgain = page.nextOpening();
  page.tell('lose');
  await startedAgain;
  page.close();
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
