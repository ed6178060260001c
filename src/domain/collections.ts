import { addSafeIntegers } from './format/integers';

/** The items by key, each group in the given order. */
export function groupBy<Item, Key>(items: Iterable<Item>, keyOf: (item: Item) => Key): Map<Key, Item[]> {
  const groups = new Map<Key, Item[]>();
  for (const item of items) {
    const key = keyOf(item);
    const group = groups.get(key);
    if (group) group.push(item);
    else groups.set(key, [item]);
  }
  return groups;
}

/** Answers with the items of a key, none where there are none. */
export function listsBy<Item, Key>(
  items: Iterable<Item>,
  keyOf: (item: Item) => Key,
): (key: Key) => readonly Item[] {
  const groups = groupBy(items, keyOf);
  return (key) => groups.get(key) ?? [];
}

export function byId<Row extends { id: string }>(rows: Iterable<Row>): Map<string, Row> {
  return new Map(Array.from(rows, (row) => [row.id, row]));
}

/** Adds to a sum kept by key; the label names the sum in the error of an overflow. */
export function addToSum<Key>(sums: Map<Key, number>, key: Key, amount: number, label: string): void {
  sums.set(key, addSafeIntegers(sums.get(key) ?? 0, amount, label));
}

export function sumByKey<Item, Key>(
  items: Iterable<Item>,
  keyOf: (item: Item) => Key,
  amountOf: (item: Item) => number,
  label: string,
): Map<Key, number> {
  const sums = new Map<Key, number>();
  for (const item of items) addToSum(sums, keyOf(item), amountOf(item), label);
  return sums;
}

export function isSameList(left: readonly unknown[], right: readonly unknown[]): boolean {
  return left.length === right.length && left.every((value, index) => value === right[index]);
}
