/**
 * Gives the last result again while its lists hold the same rows. The readers hand out a new list every time, but in it
 * the same rows, as long as nobody has changed them.
 */
export function whileSameRows<Input extends object, Result>(
  compute: (input: Input) => Result,
): (input: Input) => Result {
  let last: { input: Input; result: Result } | null = null;
  return (input) => {
    if (last === null || !isSameData(last.input, input)) last = { input, result: compute(input) };
    return last.result;
  };
}

/** Small tables are read from disk each time, so that equal rows of theirs are other objects. */
export function isSameData(left: unknown, right: unknown): boolean {
  if (left === right) return true;
  if (Array.isArray(left) && Array.isArray(right)) {
    return left.length === right.length && left.every((value, index) => isSameData(value, right[index]));
  }
  if (left instanceof Map && right instanceof Map) return isSameData([...left], [...right]);
  if (left instanceof Set && right instanceof Set) return isSameData([...left], [...right]);
  if (!isPlainObject(left) || !isPlainObject(right)) return false;
  const fields = Object.keys(right);
  return (
    Object.keys(left).length === fields.length &&
    fields.every((field) => field in left && isSameData(left[field], right[field]))
  );
}

function isPlainObject(value: unknown): value is Record<string, unknown> {
  return typeof value === 'object' && value !== null && Object.getPrototypeOf(value) === Object.prototype;
}
