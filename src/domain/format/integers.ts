/** Fails with the label in the message, so that an overflow names what was being computed. */
export function assertSafeInteger(value: unknown, label: string): asserts value is number {
  if (!Number.isSafeInteger(value)) throw new RangeError(`${label} must be a safe integer.`);
}

export function addSafeIntegers(left: number, right: number, label = 'Integer sum'): number {
  return safeInteger(safeInteger(left, label) + safeInteger(right, label), label);
}

export function subtractSafeIntegers(left: number, right: number, label = 'Integer difference'): number {
  return safeInteger(safeInteger(left, label) - safeInteger(right, label), label);
}

export function multiplySafeIntegers(left: number, right: number, label = 'Integer product'): number {
  return safeInteger(safeInteger(left, label) * safeInteger(right, label), label);
}

export function sumSafeIntegers(values: readonly number[], label = 'Integer sum'): number {
  return values.reduce((sum, value) => addSafeIntegers(sum, value, label), 0);
}

function safeInteger(value: number, label: string): number {
  assertSafeInteger(value, label);
  // A product such as 0 × −5 is −0, which would be shown as "-0".
  return value === 0 ? 0 : value;
}
