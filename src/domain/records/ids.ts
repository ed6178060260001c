/** A random UUID of version 4. */
export function generateUuid(): string {
  // Pages opened over plain http have the random source, but not the generator.
  const source: Partial<Crypto> | undefined = globalThis.crypto;
  if (source?.randomUUID) return source.randomUUID();
  if (!source?.getRandomValues) {
    throw new Error('Secure random ID generation is unavailable in this runtime.');
  }
  const bytes = source.getRandomValues(new Uint8Array(16));
  bytes[6] = ((bytes[6] ?? 0) & 0x0f) | 0x40;
  bytes[8] = ((bytes[8] ?? 0) & 0x3f) | 0x80;
  return formatUuidBytes(bytes);
}

let latestTime = 0;

/** The later ones are higher: what is read by its ids comes in the order in which it was entered. */
export function generateOrderedUuid(): string {
  latestTime = Math.max(Date.now(), latestTime + 1);
  const time = latestTime.toString(16).padStart(12, '0');
  return `${time.slice(0, 8)}-${time.slice(8)}${generateUuid().slice(13)}`;
}

/** Always the same for the same record, so that whatever it gives rise to is one thing on every phone. `mark` is 1 to 15. */
export function relatedUuid(id: string, mark: number): string {
  return (Number.parseInt(id.slice(0, 1), 16) ^ mark).toString(16) + id.slice(1);
}

export function formatUuidBytes(bytes: Uint8Array): string {
  const digits = Array.from(bytes, (byte) => byte.toString(16).padStart(2, '0')).join('');
  return [
    digits.slice(0, 8),
    digits.slice(8, 12),
    digits.slice(12, 16),
    digits.slice(16, 20),
    digits.slice(20),
  ].join('-');
}
