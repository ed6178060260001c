import { isSameList } from './collections';

/** What was built last time by key, and of what, so that after a sale only the goods sold are built anew. */
export type KeptEntries<Entry> = Map<string, { madeOf: readonly unknown[]; entry: Entry }>;

export function keptEntry<Entry>(
  kept: KeptEntries<Entry>,
  key: string,
  madeOf: readonly unknown[],
  build: () => Entry,
): Entry {
  const last = kept.get(key);
  if (last && isSameList(last.madeOf, madeOf)) return last.entry;
  const entry = build();
  kept.set(key, { madeOf, entry });
  return entry;
}
