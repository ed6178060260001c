export function distinctNonEmptyStrings(values: Iterable<unknown>): string[] {
  const texts = new Set<string>();
  for (const value of values) {
    if (typeof value === 'string' && value !== '') {
      texts.add(value);
    }
  }
  return [...texts];
}

/** The last record given for an id, in the place where that id first appeared. */
export function uniqueById<Row extends { id: string }>(records: Iterable<Row>): Row[] {
  const byId = new Map<string, Row>();
  for (const record of records) {
    byId.set(record.id, record);
  }
  return [...byId.values()];
}

export function isNotVoided(record: { voidedAt?: number | null }): boolean {
  return record.voidedAt === null || record.voidedAt === undefined;
}
