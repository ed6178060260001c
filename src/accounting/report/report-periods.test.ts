import { expect, test } from 'vitest';
import { shortDayLabel, weekdayShortLabel } from './report-labels';
import {
  customReportRange,
  monthReportRange,
  periodRangeForPreset,
  previousReportRange,
  rangeDayKeys,
  reportRangeLabelRu,
} from './report-periods';

test.each([
  ['today', '2025-03-01', 'today', '2025-03-01'],
  ['custom', '2025-03-01', 'today', '2025-03-01'],
  ['7d', '2025-03-03', '7d', '2025-02-25'],
  ['30d', '2025-03-01', '30d', '2025-01-31'],
  ['all', '2025-03-01', 'all', '0000-01-01'],
] as const)('the preset %s on %s is %s from %s', (preset, today, resultingPreset, startDayKey) => {
  expect(periodRangeForPreset(preset, today)).toEqual({
    preset: resultingPreset,
    startDayKey,
    endDayKey: today,
  });
});

test.each([
  { year: 2024, month: 2, days: ['2024-02-01', '2024-02-29'] },
  { year: 2025, month: 0, days: ['2025-01-01', '2025-01-31'] },
  { year: 2025, month: 13, days: ['2025-12-01', '2025-12-31'] },
])('month $month of $year lasts from $days.0 to $days.1', ({ year, month, days: [start = '', end = ''] }) => {
  expect(monthReportRange(year, month)).toEqual(customReportRange(start, end));
});

test.each([
  { range: ['2025-03-01', '2025-03-31'], label: 'Март 2025', previous: ['2025-02-01', '2025-02-28'] },
  { range: ['2025-01-01', '2025-01-31'], label: 'Январь 2025', previous: ['2024-12-01', '2024-12-31'] },
  {
    range: ['2025-03-02', '2025-03-31'],
    label: '02.03.2025 - 31.03.2025',
    previous: ['2025-01-31', '2025-03-01'],
  },
  { range: ['2025-01-05', '2025-01-05'], label: '05.01.2025', previous: ['2025-01-04', '2025-01-04'] },
  { range: ['2025-01-07', '2025-01-05'], label: '07.01.2025 - 05.01.2025', previous: null },
])('$label is compared with $previous', ({ range: [start = '', end = ''], label, previous }) => {
  const range = customReportRange(start, end);
  expect(reportRangeLabelRu(range)).toBe(label);
  const before = previousReportRange(range);
  expect(before && [before.startDayKey, before.endDayKey]).toEqual(previous);
});

test('all time has no period before it and is not told day by day', () => {
  const always = periodRangeForPreset('all', '2025-01-01');
  expect(reportRangeLabelRu(always)).toBe('Все время');
  expect(previousReportRange(always)).toBeNull();
  expect(rangeDayKeys(always)).toEqual([]);
});

test('up to 62 days are listed one by one', () => {
  const days = rangeDayKeys(customReportRange('2025-01-01', '2025-03-03'));
  expect([days.length, days[31], days.at(-1)]).toEqual([62, '2025-02-01', '2025-03-03']);
  expect(rangeDayKeys(customReportRange('2025-01-01', '2025-03-04'))).toEqual([]);
});

test('a day is short in either language', () => {
  expect([shortDayLabel('2025-03-09', 'ru'), weekdayShortLabel('2025-03-09', 'ru')]).toEqual(['09.03', 'Вс']);
  expect([shortDayLabel('2025-03-07', 'uz-Latn'), weekdayShortLabel('2025-03-07', 'uz-Latn')]).toEqual([
    '07/03',
    'Jum',
  ]);
  expect([shortDayLabel('soon', 'ru'), weekdayShortLabel('soon', 'ru')]).toEqual(['soon', '']);
});
