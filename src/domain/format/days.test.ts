import { expect, test } from 'vitest';
import { addDaysToDayKey, dayKeyToDottedDate, isDayKeyInRange, parseDayKey, toDayKey } from './days';

test('the business day changes at 19:00 UTC, whatever the zone of the device', () => {
  expect(toDayKey(new Date('2025-01-01T18:59:59.999Z'))).toBe('2025-01-01');
  expect(toDayKey(Date.parse('2025-01-01T19:00:00Z'))).toBe('2025-01-02');
});

test.each([
  ['2024-02-28', 1, '2024-02-29'],
  ['2024-03-01', -1, '2024-02-29'],
  ['2023-03-01', -1, '2023-02-28'],
  ['2024-12-31', 1, '2025-01-01'],
  ['2025-01-31', 365, '2026-01-31'],
])('%s moved by %d days is %s', (dayKey, days, moved) => {
  expect(addDaysToDayKey(dayKey, days)).toBe(moved);
});

test('both bounds belong to a range', () => {
  const days = ['2024-12-31', '2025-01-01', '2025-01-31', '2025-02-01'];
  expect(days.filter((day) => isDayKeyInRange(day, '2025-01-01', '2025-01-31'))).toEqual(days.slice(1, 3));
});

test.each([
  '2025-2-01',
  '2025-02-29',
  '2025-02-30',
  '2025-00-10',
  '2025-13-01',
  '2025-01-01 ',
  '',
  'сегодня',
])('%j names no day', (text) => {
  expect(parseDayKey(text)).toBeNull();
});

test('a leap day is a day', () => {
  expect(parseDayKey('2024-02-29')?.toISOString()).toBe('2024-02-29T12:00:00.000Z');
});

test('only a text of three parts is turned round', () => {
  expect(['2025-01-05', '2025-01', '2025--05', '2025-01-05-1'].map(dayKeyToDottedDate)).toEqual([
    '05.01.2025',
    '2025-01',
    '2025--05',
    '2025-01-05-1',
  ]);
});
