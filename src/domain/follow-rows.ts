interface Identified {
  id: string;
}

/** The rows that only the earlier list holds, and those that only the later one does. */
export interface RowDifference<Row> {
  gone: readonly Row[];
  come: readonly Row[];
}

/** Quick where both hold mostly the same rows in the order of their ids, right for any two lists. */
export function rowDifference<Row extends Identified>(
  before: readonly Row[],
  after: readonly Row[],
): RowDifference<Row> {
  const gone: Row[] = [];
  const come: Row[] = [];
  let [left, right] = [0, 0];
  while (left < before.length || right < after.length) {
    const [old, fresh] = [before[left], after[right]];
    if (old === fresh) {
      left += 1;
      right += 1;
    } else if (old && (!fresh || old.id <= fresh.id)) {
      gone.push(old);
      left += 1;
    } else if (fresh) {
      come.push(fresh);
      right += 1;
    }
  }
  return { gone, come };
}

/**
 * Counts a long list once, and from then on only what has changed in it since it was last asked. A change must leave
 * the last count as it is, because somebody may still be showing it.
 */
export function followRows<Row extends Identified, Count>(
  countAll: (rows: readonly Row[]) => Count,
  countChange: (last: Count, difference: RowDifference<Row>) => Count,
): (rows: readonly Row[]) => Count {
  let last: { rows: readonly Row[]; count: Count } | null = null;
  return (rows) => {
    if (last?.rows === rows) return last.count;
    last = { rows, count: last ? countFrom(last, rows) : countAll(rows) };
    return last.count;
  };

  function countFrom(known: { rows: readonly Row[]; count: Count }, rows: readonly Row[]): Count {
    const difference = rowDifference(known.rows, rows);
    const changed = difference.gone.length + difference.come.length;
    if (changed === 0) return known.count;
    return changed > rows.length / 2 ? countAll(rows) : countChange(known.count, difference);
  }
}
