export type JsonValue =
  | string
  | number
  | boolean
  | null
  | readonly JsonValue[]
  | { readonly [member: string]: JsonValue | undefined };

function isJsonList(value: JsonValue): value is readonly JsonValue[] {
  return Array.isArray(value);
}

/**
 * A copy whose objects all hold their members in one order, whatever order they were built in: by UTF-16
 * code units, except that JavaScript itself moves whole-number keys to the front, in numeric order.
 */
export function sortJsonKeys(value: JsonValue): JsonValue {
  if (value === null || typeof value !== 'object') return value;
  if (isJsonList(value)) return value.map(sortJsonKeys);

  const members: [string, JsonValue][] = [];
  for (const key of Object.keys(value).sort()) {
    const member = value[key];
    if (member !== undefined) members.push([key, sortJsonKeys(member)]);
  }
  return Object.fromEntries(members);
}

/** The one JSON text of a value; equal values give equal texts. */
export function toCanonicalJson(value: JsonValue): string {
  return JSON.stringify(sortJsonKeys(value));
}
