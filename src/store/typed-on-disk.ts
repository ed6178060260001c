import { pause } from '../platform/idle';
import {
  openCartPrefix,
  persistentStore,
  subscribeToTyping,
  tellThisWindow,
  typedPrefixes,
  unfinishedWorkPrefix,
} from '../platform/key-value-store';
import { answerOf, databaseOpener, settled } from './plain-indexed-db';

/**
 * What is typed is read from the browser's small storage, which reaches the disk only after up to a minute. So the same
 * texts also lie here, where a write waits for the disk. Both know the number of the last save: after a dead battery the
 * small storage has an older one.
 */
interface TypedTexts {
  saveNumber: number;
  texts: [key: string, text: string][];
}

const saveNumberKey = 'quillet:typed-save-number';
const storeName = 'typed';
const onlyKey = 'texts';

const openTyped = databaseOpener('quillet-typed', (database) => void database.createObjectStore(storeName));

const readSaveNumber = () => Number(persistentStore.read(saveNumberKey));

/** Keys, and prefixes of which all was removed. */
const changedSinceStart = new Set<string>();

/**
 * Resolves once the small storage has back what it had lost. Until then nothing is saved: it would take the place of what
 * was lost. Without a database everybody types as before.
 */
export function keepTypedOnDisk(): Promise<void> {
  changedSinceStart.clear();
  subscribeToTyping(noteChange);
  underWay = putBack().catch(() => undefined);
  return underWay;
}

function noteChange(key: string): void {
  changedSinceStart.add(key);
  save();
}

async function putBack(): Promise<void> {
  const numberAtStart = readSaveNumber();
  const transaction = (await openTyped()).transaction(storeName);
  const saved = await answerOf<TypedTexts | undefined>(transaction.objectStore(storeName).get(onlyKey));
  // Another window may have put it back.
  if (saved === undefined || saved.saveNumber <= numberAtStart || readSaveNumber() !== numberAtStart) return;
  persistentStore.write(saveNumberKey, String(saved.saveNumber));
  // Whoever has typed there already has gone on from what he saw.
  const changed = new Set(changedSinceStart);
  const removed = typedPrefixes.filter((prefix) => changed.has(prefix));
  const isUntouched = ([key]: [key: string, text: string]) =>
    !changed.has(key) && !removed.some((prefix) => key.startsWith(prefix));
  const returned = saved.texts.filter(isUntouched);
  // Taught words are never given up, and older builds did not save them here.
  const givenUpPrefixes = [unfinishedWorkPrefix, openCartPrefix];
  const outdated = givenUpPrefixes.flatMap(persistentStore.readAllUnder).filter(isUntouched);
  for (const [key] of outdated) persistentStore.remove(key);
  for (const [key, text] of returned) persistentStore.write(key, text);
  for (const [key] of [...outdated, ...returned]) tellThisWindow(key);
}

let underWay = Promise.resolve();
let next: Promise<void> | null = null;

/** What has been typed until now is on the disk, or finds no room there. */
export const whenTypedIsOnDisk = () => next ?? underWay;

/** By then a tap shows what it did, and the next one has hardly come. */
const restMs = 400;
const betweenSavesMs = 1_000;
let savedAt = 0;
let timer = 0;

/**
 * For what was written without waiting for the disk. The browser keeps one log for all databases of the app, so the next
 * write that does wait takes it along. It holds up all others, and therefore comes between two taps.
 */
export function reachDiskSoon(): void {
  clearTimeout(timer);
  timer = window.setTimeout(save, Math.max(restMs, savedAt + betweenSavesMs - performance.now()));
}

/** One write at a time: what is typed meanwhile goes with the next. What found no room tries again with the next letter. */
function save(): void {
  clearTimeout(timer);
  next ??= underWay.then(pause).then(() => {
    next = null;
    underWay = writeTexts().catch(() => undefined);
    return underWay;
  });
}

async function writeTexts(): Promise<void> {
  savedAt = performance.now();
  const transaction = (await openTyped()).transaction(storeName, 'readwrite', { durability: 'strict' });
  const saveNumber = readSaveNumber() + 1;
  persistentStore.write(saveNumberKey, String(saveNumber));
  const texts = typedPrefixes.flatMap(persistentStore.readAllUnder);
  transaction.objectStore(storeName).put({ saveNumber, texts } satisfies TypedTexts, onlyKey);
  await settled(transaction);
}
