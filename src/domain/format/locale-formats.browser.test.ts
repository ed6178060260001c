import { expect, test } from 'vitest';
import { supportedUiLocales } from '../text/translate';
import { compareLocalizedLabels, sortByLocalizedLabel } from './collation';
import { formatDate, formatDayKey, formatDayKeyWithWeekday, formatMonthYear, formatTime } from './dates';
import { formatNumber, localeDecimalSeparator } from './numbers';

// These run in the browser because its language data differs from Node's: it has none for Uzbek.

const justAfterMidnight = new Date('2025-01-04T19:07:00Z');

test('dates and times are those of Tashkent, in the order of the language', () => {
  expect(formatDate(justAfterMidnight, 'ru')).toBe('05.01.2025');
  expect(formatDate(justAfterMidnight.getTime(), 'uz-Latn')).toBe('05/01/2025');
  expect(formatTime(justAfterMidnight)).toBe('00:07');
  expect(() => formatTime(Number.NaN)).toThrow('Invalid date value');
});

test('day keys are shown as their own date', () => {
  expect(formatDayKey('2025-01-05', 'uz-Latn')).toBe('05/01/2025');
  expect(formatDayKey('2025-02-30', 'ru')).toBe('2025-02-30');
  expect(formatDayKeyWithWeekday('2025-01-06', 'uz-Latn')).toBe('Dushanba, 6-yanvar');
  const russian = new Intl.DateTimeFormat('ru', { weekday: 'long', day: 'numeric', month: 'long' });
  for (let month = 0; month < 12; month += 1) {
    const date = new Date(2025, month, 6 + month);
    const dayKey = `2025-${String(month + 1).padStart(2, '0')}-${String(6 + month).padStart(2, '0')}`;
    expect(formatDayKeyWithWeekday(dayKey, 'ru').toLowerCase()).toBe(russian.format(date));
  }
  expect(formatDayKeyWithWeekday('2025-01-06', 'ru')).toBe('Понедельник, 6 января');
  expect(formatMonthYear(2025, 12, 'ru')).toBe('Декабрь 2025');
  for (const month of [0, 13, 1.5]) {
    expect(() => formatMonthYear(2025, month, 'ru')).toThrow(
      'Month and year must form a valid calendar month',
    );
  }
});

test('Uzbek numbers are written like Russian ones', () => {
  expect(formatNumber(-1_234_567.5, 'ru')).toBe('-1\u00a0234\u00a0567,5');
  expect(formatNumber(-1_234_567.5, 'uz-Latn')).toBe('-1\u00a0234\u00a0567,5');
  expect(localeDecimalSeparator('uz-Latn')).toBe(',');
});

test.each(supportedUiLocales)('labels in %s sort by numbers, then by their stable keys', (locale) => {
  const items = ['Товар 10', 'яблоко', 'Яблоко', 'Товар 2'].map((label, index) => ({
    label,
    id: `${9 - index}`,
  }));
  const sorted = sortByLocalizedLabel({
    items,
    labelOf: (item) => item.label,
    stableKeyOf: (item) => item.id,
    locale,
  });
  expect(sorted.map((item) => item.label)).toEqual(['Товар 2', 'Товар 10', 'Яблоко', 'яблоко']);
  expect(items[0]?.label).toBe('Товар 10');
  const same = { left: 'а', right: 'А', leftStableKey: '1', rightStableKey: '1', locale };
  expect(compareLocalizedLabels(same)).toBe(0);
});
