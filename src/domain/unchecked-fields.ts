// Single members of what nobody has checked yet: answers of the server, and records of other versions.

export function isPlainObject(value: unknown): value is Record<string, unknown> {
  return typeof value === 'object' && value !== null && !Array.isArray(value);
}

function readField(payload: unknown, name: string): unknown {
  return isPlainObject(payload) ? payload[name] : null;
}

export function readTextField(payload: unknown, name: string): string | null {
  const value = readField(payload, name);
  return typeof value === 'string' && value !== '' ? value : null;
}

export function readCountField(payload: unknown, name: string): number | null {
  const value = readField(payload, name);
  return typeof value === 'number' && Number.isSafeInteger(value) && value >= 0 ? value : null;
}

export function readBooleanField(payload: unknown, name: string): boolean | null {
  const value = readField(payload, name);
  return typeof value === 'boolean' ? value : null;
}
