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

/** History stays in the books: a deletion only makes it void. */
export function isKeptAsVoid(table: string): table is 'expenses' | 'purchaseShortages' {
  return table === 'expenses' || table === 'purchaseShortages';
}

/** A void record keeps the time at which it became that. */
export function voidedRecord<Row extends object>(record: Row, voidedAt: number): Row {
  return isNotVoided(record) ? { ...record, voidedAt } : record;
}
