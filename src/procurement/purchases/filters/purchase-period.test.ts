import { expect, test } from 'vitest';
import { type PurchasePeriod, purchasePeriodLabel, purchasePeriodRange } from './purchase-period';

test.each<[PurchasePeriod, string, string | null]>([
  [{ type: 'all' }, 'всё время', null],
  [{ type: 'days', days: 7 }, '7 дней', '2024-03-14 2024-03-20'],
  [{ type: 'days', days: 30 }, '30 дней', '2024-02-20 2024-03-20'],
  [{ type: 'custom', from: '2024-03-05', to: '2024-03-08' }, '03-05 — 03-08', '2024-03-05 2024-03-08'],
])('%j is called «%s» and holds the days %s', (period, label, days) => {
  expect(purchasePeriodLabel(period, 'ru')).toBe(label);
  const range = purchasePeriodRange(period, '2024-03-20');
  expect(range && `${range.startDayKey} ${range.endDayKey}`).toBe(days);
});
