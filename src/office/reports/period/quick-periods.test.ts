/*
 * Checks what midnight does to an open report: the end of an all-time range moves on to the new
 * day, while today and seven days keep theirs.
 */
import { expect, test } from 'vitest';
import { periodRangeForPreset, type ReportPreset } from '../../../accounting/report/report-periods';
import { rangeOnDay } from './quick-periods';

test.each<[ReportPreset, lastDay: string]>([
  ['all', '2026-12-25'],
  ['today', '2026-12-24'],
  ['7d', '2026-12-24'],
])('a report of "%s" that is open over midnight ends on %s', (preset, lastDay) => {
  const chosen = periodRangeForPreset(preset, '2026-12-24');
  expect(rangeOnDay(chosen, '2026-12-25').endDayKey).toBe(lastDay);
});
