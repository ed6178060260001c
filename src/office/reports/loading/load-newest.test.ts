import { expect, test } from 'vitest';
import { randomSource } from '../../../../tests/random';
import { loadNewest } from './load-newest';

test('the newest rows are found whichever day they belong to, and old days are not read', async () => {
  const { upTo } = randomSource(3);
  for (let round = 0; round < 200; round += 1) {
    const rows = Array.from({ length: upTo(60) }, (_, id) => {
      const day = upTo(20);
      // Now and then something is entered for a day that has long gone.
      return { id, dayKey: String(day), createdAt: upTo(8) === 0 ? upTo(200) : day * 10 + upTo(10) };
    });
    const days = rows.map(({ dayKey, createdAt }) => ({ dayKey, latestAt: createdAt }));
    const read: string[] = [];
    const compare = (left: (typeof rows)[number], right: (typeof rows)[number]) =>
      right.createdAt - left.createdAt || left.id - right.id;
    const newest = await loadNewest({
      days,
      daysPerPart: 1 + upTo(3),
      count: 5,
      load: async (dayKeys) => {
        read.push(...dayKeys);
        return rows.filter(({ dayKey }) => dayKeys.includes(dayKey));
      },
      timeOf: ({ createdAt }) => createdAt,
      compare,
    });
    expect(newest).toEqual(rows.toSorted(compare).slice(0, 5));
    expect(read.length).toBeLessThanOrEqual(9);
  }
});
