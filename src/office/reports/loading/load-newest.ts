import { groupBy } from '../../../domain/collections';
import type { DayKey } from '../../../domain/format/days';

interface DatedDay {
  dayKey: DayKey;
  /** When its newest row was written, which may be days later. */
  latestAt: number;
}

/** The newest rows of many days, which are read some at a time until no other one can hold a newer row. */
export async function loadNewest<Row>({
  days,
  daysPerPart,
  count,
  load,
  timeOf,
  compare,
}: {
  days: readonly DatedDay[];
  daysPerPart: number;
  count: number;
  load: (dayKeys: readonly DayKey[]) => Promise<readonly Row[]>;
  timeOf: (row: Row) => number;
  compare: (left: Row, right: Row) => number;
}): Promise<Row[]> {
  const latestFirst = [...groupBy(days, ({ dayKey }) => dayKey)]
    .map(([dayKey, ofStores]) => ({
      dayKey,
      latestAt: Math.max(...ofStores.map(({ latestAt }) => latestAt)),
    }))
    .sort((left, right) => right.latestAt - left.latestAt);
  let newest: Row[] = [];
  for (let from = 0; from < latestFirst.length; from += daysPerPart) {
    const part = latestFirst.slice(from, from + daysPerPart);
    const oldest = newest[count - 1];
    if (oldest && part[0] && timeOf(oldest) > part[0].latestAt) break;
    const rows = await load(part.map(({ dayKey }) => dayKey));
    newest = [...newest, ...rows].sort(compare).slice(0, count);
  }
  return newest;
}
