/** For what follows from one list alone: readers hand out the same list until something in it changes. */
export function oncePerList<Item, Result>(
  compute: (items: readonly Item[]) => Result,
): (items: readonly Item[]) => Result {
  const results = new WeakMap<readonly Item[], { result: Result }>();
  return (items) => {
    const known = results.get(items) ?? { result: compute(items) };
    results.set(items, known);
    return known.result;
  };
}
